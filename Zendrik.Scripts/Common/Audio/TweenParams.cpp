#include "Zendrik.Scripts/Common/Audio/TweenParams.h"

#include "Orvane.AudioEngine/AudioGroups.h"
#include "Orvane.DataBinding/Tweens/CounterTweens.h"
#include "Orvane.DataBinding/Tweens/LookTweens.h"
#include "Orvane.DataBinding/Tweens/TransformTweens.h"
#include "Zendrik.Scripts/Common/Audio/AudioUiConst.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<TweenParams> classes;

template <class... Kinds>
bool IsTweenOf(const DataBinding::TweenAnimation* tween) {
  return (dynamic_cast<const Kinds*>(tween) || ...);
}

// Plays a sound whenever one tween, a small animation, has completed.
class TweenSoundController final : public Tools::IController {
 public:
  TweenSoundController(TweenParams& params, AudioCore::AudioGroup& group) : _params(params), _group(group) {}

  void Activate() override {
    using namespace DataBinding;
    auto* const tween = dynamic_cast<TweenAnimation*>(_params.Tween.Get());

    // Tweens of other kinds, such as movements, make no sound.
    if (IsTweenOf<AlphaAnimation, ColorAnimation, CounterAnimation, CustomRotationTweenAnimation, LineAnimation,
                  MaterialAnimation, MaterialColorAnimation>(tween)) {
      _completions = tween->Complete.Listen(Framework::On<&TweenSoundController::Play>(this));
    }
  }
  void Deactivate() override { _completions = {}; }

 private:
  // With `isAutoStop`, the sound leaves its group as soon as it has ended.
  void Play() {
    const auto element =
        _group.CreateFromGuid(AudioUiConst::GetSoundId(_params.GroupId, _params.SoundId), /*isAutoStop=*/true);

    // Play does nothing if the sound isn't loaded yet. In this case, StartAutoLoad plays it a moment later.
    element->Data.StartAutoLoad = true;
    element->Play();
  }

  TweenParams& _params;
  AudioCore::AudioGroup& _group;
  Framework::Subscription _completions;
};

}  // namespace

Tools::EventList<TweenParams*>& TweenParams::Registered() {
  static Tools::EventList<TweenParams*> registered;
  return registered;
}

void TweenParams::OnCreated() {
  if (!Tween) Tween = Owner().Find<DataBinding::BaseTweenAnimation>();
  Registered().Add(this);
}

void TweenParams::DeclareFields(Framework::Fields<TweenParams> fields) {
  Framework::Members<&TweenParams::SoundId, &TweenParams::GroupId, &TweenParams::Tween>()(fields);
}

std::unique_ptr<Tools::IController> TweenParamsRegistrarController::CreateController(TweenParams* const& component,
                                                                                     bool) {
  return std::make_unique<TweenSoundController>(*component, _group);
}

}  // namespace Zendrik::Game
