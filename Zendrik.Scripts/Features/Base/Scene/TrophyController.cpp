#include "Engine/Interface/Rectangle.h"
#include "Engine/Rendering/Camera.h"
#include "Zendrik.Scripts/Features/Base/Scene/BuilderMono.h"
#include "Zendrik.Scripts/Features/Hud/TopPanel/TopPanel.h"
#include "Zendrik.Scripts/Interface/Presenters/UIPresenterService.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {

// Lets a trophy fly from each new part to the player's power at the top of the screen. The power counts up when the
// trophy arrives.
class TrophyController : public Engine::Component {
 public:
  Ref<BuilderMono> Builder;
  Ref<Engine::ParticleSystem> TrophyParticles;
  // For each moment of a trophy's flight, the share of the remaining way that it flies in a frame.
  Curve TrophyParticlePositionControl;
  float EndProgressThreshold = 0.9f;  // the age at which a trophy has arrived; 1 is its whole life
  float TargetDistance = 12;          // how far before the camera the trophies arrive

  void OnEnabled() override { _partShown = Builder->OnPartAnimation.Listen(On<&TrophyController::Emit>(this)); }
  void OnDisabled() override { _partShown = {}; }

  void Update() override {
    TopPanelUIPresenter* const panel = TrophyParticles->Particles.empty() ? nullptr : Panel();
    if (!panel) return;
    const Vector2 icon = Engine::Rectangle::Of(panel->View()->TrophyRoadTweenAnimation->Owner()).ScreenArea().Center();
    const Vector3 target = Engine::Camera::Main()->ScreenToWorldPoint({icon.X, icon.Y, TargetDistance});
    for (Engine::Particle& trophy : TrophyParticles->Particles) {
      const float share = std::clamp(TrophyParticlePositionControl.At(trophy.Age()), 0.0f, 1.0f);
      trophy.Position = Engine::Lerp(trophy.Position, target, share);
      // Before a long frame can end it unnoticed.
      if (trophy.Age() <= EndProgressThreshold && trophy.RemainingLifetime > Engine::Time::Delta()) continue;
      trophy.RemainingLifetime = 0;
      panel->TrophyRoadAnimationEnded();
    }
  }

  using Self = TrophyController;
  static constexpr Members<&Self::Builder, &Self::TrophyParticles, &Self::TrophyParticlePositionControl,
                           &Self::EndProgressThreshold, &Self::TargetDistance>
      DeclareFields;

 private:
  static TopPanelUIPresenter* Panel() {
    ScreenContext* const screens = ScreenContext::TryCurrent();
    TopPanelUIPresenter* const panel = screens ? screens->Presenters().TryGet<TopPanelUIPresenter>() : nullptr;
    return panel && panel->View() && Engine::Camera::Main() ? panel : nullptr;
  }

  void Emit(BuildingAbstractPartMono& part) {
    if (!Panel()) return;
    TrophyParticles->Owner().SetPosition(part.GetTrophyPointSpawnPosition());
    TrophyParticles->Emit(1);
    Panel()->TrophyRoadAnimationStarted();
  }

  Subscription _partShown;
};

const Engine::Register<TrophyController> classes;

}  // namespace Zendrik::Game
