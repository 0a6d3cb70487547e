#include "Engine/Particles/ParticleSystem.h"
#include "Orvane.DataBinding/Tweens/LookTweens.h"

namespace DataBinding {
namespace {

// Changes the colour of its targets. When this is done, the targets are shown and a particle system plays. If the tween
// was played backwards, the targets are hidden and the particles stop.
class RendererColorParticleEmissionAnimation : public RendererColorParamAnimation {
 public:
  Ref<Engine::ParticleSystem> ParticleSystem;

  using Self = RendererColorParticleEmissionAnimation;
  static constexpr Framework::MembersAfter<RendererColorParamAnimation, &Self::ParticleSystem> DeclareFields{};

 private:
  void OnPlay(bool isInverted) override {
    _playingInvert = isInverted;
    ValueTween::OnPlay(isInverted);
  }
  // The base class changes the colour of the targets little by little, and calls this when they have their last one.
  // Now they are shown, and a cloud of particles begins. If the colour has changed backwards, both end instead.
  void OnEndPlay() override {
    ForTargets([&](Engine::Renderer& renderer) { renderer.SetEnabled(!_playingInvert); });
    if (_playingInvert) {
      ParticleSystem->Stop();
    } else {
      ParticleSystem->Play();
    }
  }

  bool _playingInvert = false;
};

const Engine::Register<RendererColorParticleEmissionAnimation> classes;

}  // namespace
}  // namespace DataBinding
