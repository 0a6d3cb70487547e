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
  // How fast a trophy flies at each age, from 0 to 1. For example, 0.1 means that it flies a tenth of the remaining way
  // in one frame.
  Curve TrophyParticlePositionControl;
  float EndProgressThreshold = 0.9f;  // the age at which a trophy has arrived; 1 is its whole life
  float TargetDistance = 12;          // how far before the camera the trophies arrive

  void OnEnabled() override { _partShown = Builder->OnPartAnimation.Listen(On<&TrophyController::Emit>(this)); }
  void OnDisabled() override { _partShown = {}; }

  // The trophies fly to the icon of the player's power, at the top of the screen.
  void Update() override {
    const bool isAnyFlying = !TrophyParticles->Particles.empty();
    TopPanelUIPresenter* const panel = isAnyFlying ? Panel() : nullptr;
    if (!panel) return;

    // The trophies fly in the world, but the icon is on the screen. So find the point in the world that the player sees
    // behind the icon, at a certain distance from the camera (TargetDistance).
    const Vector2 icon = Engine::Rectangle::Of(panel->View()->TrophyRoadTweenAnimation->Owner()).ScreenArea().Center();
    const Vector3 target = Engine::Camera::Main()->ScreenToWorldPoint({icon.X, icon.Y, TargetDistance});

    for (Engine::Particle& trophy : TrophyParticles->Particles) {
      const float share = std::clamp(TrophyParticlePositionControl.At(trophy.Age()), 0.0f, 1.0f);
      trophy.Position = Engine::Lerp(trophy.Position, target, share);
      if (!HasArrived(trophy)) continue;
      trophy.RemainingLifetime = 0;       // removes the trophy
      panel->TrophyRoadAnimationEnded();  // the power counts up
    }
  }

  using Self = TrophyController;
  static constexpr Members<&Self::Builder, &Self::TrophyParticles, &Self::TrophyParticlePositionControl,
                           &Self::EndProgressThreshold, &Self::TargetDistance>
      DeclareFields;

 private:
  // Returns the panel at the top of the screen, to which the trophies fly, or null if they can't fly there now.
  static TopPanelUIPresenter* Panel() {
    ScreenContext* const screens = ScreenContext::TryCurrent();
    TopPanelUIPresenter* const panel = screens ? screens->Presenters().TryGet<TopPanelUIPresenter>() : nullptr;
    const bool canBeReached = panel && panel->View() && Engine::Camera::Main();
    return canBeReached ? panel : nullptr;
  }

  // A trophy that would disappear before the next frame counts as arrived, too.
  bool HasArrived(const Engine::Particle& trophy) const {
    return trophy.Age() > EndProgressThreshold || trophy.RemainingLifetime <= Engine::Time::Delta();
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
