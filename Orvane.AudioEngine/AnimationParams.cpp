#include "Orvane.AudioEngine/AnimationParams.h"

#include <algorithm>

#include "Engine/Animation/Animator.h"
#include "Orvane.AudioEngine/BaseAudioModel.h"

namespace AudioCore {
namespace {

const Engine::Register<AnimationParams> classes;

std::vector<const Engine::AnimationClip*> ClipsOf(const Engine::Object& object) {
  std::vector<const Engine::AnimationClip*> clips;
  if (const auto* animator = object.Find<Engine::Animator>()) {
    if (animator->Controller()) clips = animator->Controller()->Clips();
  } else if (auto* animation = object.Find<Engine::Animation>()) {
    for (const Engine::ClipState& state : animation->States()) clips.push_back(state.Clip.Get());
  }
  std::erase(clips, nullptr);
  return clips;
}

// Loads the sounds of one AnimationParams while it exists, and plays them when its clips ask for them.
class AudioAnimationHandlerController final : public Tools::IController {
 public:
  AudioAnimationHandlerController(BaseAudioModel& audio, AnimationParams& component, AudioGroup& group)
      : _audio(audio), _component(component), _group(group) {}

  void Activate() override {
    for (const std::string& id : _component.AudioIds) _sounds.push_back(_audio.AudioLoadModel.Load(id));
    _events = _component.OnPlayAudio.OnCall.Listen(Framework::On<&AudioAnimationHandlerController::Play>(this));
  }
  // The AnimationParams was destroyed, usually together with its object.
  void Deactivate() override {
    _events = {};
    // Short sounds may play to their ends, but music would go on for good.
    for (const AudioGroup::Element& element : _group.Elements()) {
      if (IsOwnMusic(element->Key())) element->Stop(/*immediately=*/false);
    }
    _sounds.clear();
  }

 private:
  void Play(const std::string& id) {
    if (id.empty()) return;
    const AudioGroup::Element element = _group.CreateFromGuid(id, /*isAutoStop=*/true);
    element->Data.StartAutoLoad = true;  // an event at the very beginning of a clip may come before the sound is loaded
    element->Play();
  }

  bool IsOwnMusic(std::string_view key) const {
    return std::ranges::any_of(_sounds, [&](const auto& sound) {
      return sound->Key == key && sound->Description && sound->Description->AudioElementType == AudioElementType::Music;
    });
  }

  BaseAudioModel& _audio;
  AnimationParams& _component;
  AudioGroup& _group;
  std::vector<std::shared_ptr<AudioLoadModel>> _sounds;
  Framework::Subscription _events;
};

}  // namespace

Tools::EventList<AnimationParams*>& AnimationParams::Registered() {
  static Tools::EventList<AnimationParams*> registered;
  return registered;
}

void AnimationParams::DeclareMethods(Engine::Methods<AnimationParams> methods) {
  methods("PlayAudio", &AnimationParams::PlayAudio);
}

// Lists the sounds that the object's animation clips will ask for, so that they can be loaded in advance.
void AnimationParams::OnCreated() {
  for (const Engine::AnimationClip* clip : ClipsOf(Owner())) {
    for (const Engine::ClipEvent& event : clip->Events) {
      const std::string& id = event.Argument.Text;
      const bool playsSound = event.Method == "PlayAudio" && !id.empty();
      const bool isListed = std::ranges::count(AudioIds, id) > 0;
      if (playsSound && !isListed) AudioIds.push_back(id);
    }
  }
  Registered().Add(this);  // the audio engine then loads the sounds in AudioIds
}

void AnimationParams::OnDestroyed() {
  Registered().Remove(this);
}

std::unique_ptr<Tools::IController> AnimationParamsRegistrarController::CreateController(
    AnimationParams* const& component, bool) {
  return std::make_unique<AudioAnimationHandlerController>(_audio, *component, _group);
}

}  // namespace AudioCore
