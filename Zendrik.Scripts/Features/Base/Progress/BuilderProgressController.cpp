#include <list>
#include <optional>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Button.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Base/Progress/BuilderProgressPanel.h"
#include "Zendrik.Scripts/Features/Base/Progress/WeaponStrip.h"
#include "Zendrik.Scripts/Features/Base/Screen/BuilderScreen.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderFinishModel.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderHooks.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"

namespace Zendrik::Game {

// Shows on a panel how much of the base has been built, and keeps this up to date. The panel appears when the banner
// that welcomes the player has gone.
class BuilderProgressController final : public IAnyBaseActivatable, public IAnyBaseTickable, Bindings {
 public:
  BuilderProgressController(Shared::IUser& user, ShownBuilder& shown, IUIFeedbackContext& feedback, InputService& input,
                            BuilderFinishModel& finish, IBuilderWelcomeViewController& welcome)
      : _user(user), _shown(shown), _feedback(feedback), _input(input), _finish(finish), _welcome(welcome) {}

  // Called when the player enters the base: prepares the panel with the base's progress, which appears a little later.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    const BuilderSceneRoot& root = *_shown.Root();
    const Shared::BuilderDescription& builder = *root.BuilderDescription;
    BuilderProgressUIComponent& component = *_shown.Screen().View()->BuilderProgress;
    _panel.emplace(component, _feedback, root.BuilderViewDescription->ShortName);

    // Show the progress now, and again whenever a building is upgraded.
    const auto showPercent = [this, &builder] { _panel->SetPercent(GetPercentComplete(_user, builder)); };
    for (const std::string& id : builder.Buildings) _observers.emplace_back(_user.GetBuilding(id), showPercent);
    showPercent();

    const std::vector<WeaponStep> steps = GetWeaponSteps(_user, builder);
    component.Weapon->Owner().SetActive(!steps.empty());
    if (steps.empty()) {  // every base should have weapons
      Engine::Logger::LogError("Not found weapons");
    } else {
      _weapons.emplace(*component.Weapon, steps);
    }
    StartTask(ShowedScreenWaiting(component.Weapon->WeaponWidget));
    co_return;
  }

  // Called in every frame in the base: continues the animations of the panel with the weapons.
  void StateTick() override {
    if (_weapons) _weapons->Tick();
  }

  void StateDeactivate() override {
    ClearBindings();
    _observers.clear();
    _weapons.reset();
    _panel.reset();
  }

 private:
  // Waits until the player has been welcomed to the base, and then shows the progress and the next weapon.
  Awaiter<> ShowedScreenWaiting(Ref<Engine::Button> weaponButton) {
    // While the banner that welcomes the player is shown, nothing else may appear at the top of the screen. Whether
    // there is a banner to wait for is known only after the first frame in which all services of the base are active.
    co_await Engine::Until([this] { return _shown.State().IsActivatablesCompleted(); });
    co_await Engine::NextFrame();
    co_await Engine::Until([this] {
      return _shown.Screen().ViewIsShowed().Value() && !_welcome.WaitActivatingView() && !_welcome.IsActiveView();
    });

    _panel->Activate();  // shows the panel with the base's progress
    if (!_weapons) co_return;
    _weapons->UpdateSteps();  // shows the next weapon on a button

    // The first time, the panel with all weapons opens by itself. Later, the player opens it with the button. Any touch
    // closes it.
    const bool isFirstOpen = std::exchange(_isFirstOpen, false);
    if (isFirstOpen) _weapons->Open(/*immediately=*/true);
    Listen(_input.FingerTouched(), [this](auto&) { _weapons->Close(); });
    OnClick(weaponButton, [this] {
      const bool isBasePlaying = _finish.IsBuilderBlocked.Value();  // nobody should interrupt that
      if (!isBasePlaying) _weapons->Open(/*immediately=*/false);
    });
  }

  Shared::IUser& _user;
  ShownBuilder& _shown;
  IUIFeedbackContext& _feedback;
  InputService& _input;
  BuilderFinishModel& _finish;
  IBuilderWelcomeViewController& _welcome;
  std::optional<BuilderProgressView> _panel;
  std::optional<BuilderProgressWeaponView> _weapons;
  std::list<Shared::SharedDataObserver> _observers;
  bool _isFirstOpen = true;
};

const Services<BuilderProgressController> services;

}  // namespace Zendrik::Game
