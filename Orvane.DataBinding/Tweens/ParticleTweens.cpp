#include "Engine/Particles/ParticleSystem.h"
#include "Orvane.DataBinding/Tweens/LookTweens.h"

namespace DataBinding {
namespace {

// Afterwards its renderers show and its particles are emitted; neither after an inverted run.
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
  void OnEndPlay() override {
    ForTargets([&](Engine::Renderer& renderer) { renderer.SetEnabled(!_playingInvert); });
    _playingInvert ? ParticleSystem->Stop() : ParticleSystem->Play();
  }

  bool _playingInvert = false;
};

const Engine::Register<RendererColorParticleEmissionAnimation> classes;

}  // namespace
}  // namespace DataBinding
