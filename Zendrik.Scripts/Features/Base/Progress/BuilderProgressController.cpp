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

// The panel with the base's progress appears when the banner that welcomes the player has gone.
class BuilderProgressController final : public IAnyBaseActivatable, public IAnyBaseTickable, Bindings {
 public:
  BuilderProgressController(Shared::IUser& user, ShownBuilder& shown, IUIFeedbackContext& feedback, InputService& input,
                            BuilderFinishModel& finish, IBuilderWelcomeViewController& welcome)
      : _user(user), _shown(shown), _feedback(feedback), _input(input), _finish(finish), _welcome(welcome) {}

  // The panel shows how much of the base has been built. A button on it (WeaponWidget) shows the weapon that the player
  // can make when enough is built.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    BuilderProgressUIComponent& component = *_shown.Screen().View()->BuilderProgress;
    PreparePanel(component);
    PrepareWeapons(*component.Weapon);

    // Shows the whole panel when the banner that welcomes the player has gone. Only then, a click on this button does
    // something.
    StartTask(ShowedScreenWaiting(component.Weapon->WeaponWidget));
    co_return;
  }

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
  void PreparePanel(BuilderProgressUIComponent& component) {
    const BuilderSceneRoot& root = *_shown.Root();
    const Shared::BuilderDescription& builder = *root.BuilderDescription;
    _panel.emplace(component, _feedback, root.BuilderViewDescription->ShortName);
    const auto showPercent = [this, &builder] { _panel->SetPercent(GetPercentComplete(_user, builder)); };
    for (const std::string& id : builder.Buildings) _observers.emplace_back(_user.GetBuilding(id), showPercent);
    showPercent();
  }

  void PrepareWeapons(BuilderProgressWeaponUIComponent& component) {
    const std::vector<WeaponStep> steps = GetWeaponSteps(_user, *_shown.Root()->BuilderDescription);
    component.Owner().SetActive(!steps.empty());
    if (steps.empty()) return Engine::Logger::LogError("Not found weapons");  // every base should have weapons
    _weapons.emplace(component, steps);
  }

  // Shows the panel with the base's progress as soon as the player has been welcomed. The panel also has a button with
  // the weapon that the player can make when enough of the base is built.
  Awaiter<> ShowedScreenWaiting(Ref<Engine::Button> weaponButton) {
    // Wait until the base is ready. One frame later, IsBeingWelcomed knows whether a banner welcomes the player.
    co_await Engine::Until([this] { return _shown.State().IsActivatablesCompleted(); });
    co_await Engine::NextFrame();
    co_await Engine::Until([this] { return _shown.Screen().ViewIsShowed().Value() && !IsBeingWelcomed(); });

    _panel->Activate();
    if (_weapons) ShowWeapons(weaponButton);
  }

  bool IsBeingWelcomed() const { return _welcome.WaitActivatingView() || _welcome.IsActiveView(); }

  // Shows the next weapon on a button. A tap on this button opens a list of all weapons, and any touch closes the list.
  void ShowWeapons(const Ref<Engine::Button>& weaponButton) {
    _weapons->UpdateSteps();  // puts the next weapon on the button

    // The first time that this object shows the button, the list is open already.
    const bool isFirstOpen = std::exchange(_isFirstOpen, false);
    if (isFirstOpen) _weapons->Open(/*immediately=*/true);
    Listen(_input.FingerTouched(), [this](auto&) { _weapons->Close(); });
    OnClick(weaponButton, [this] {
      const bool isBaseBusy = _finish.IsBuilderBlocked.Value();  // it shows something that nobody should interrupt
      if (!isBaseBusy) _weapons->Open(/*immediately=*/false);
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
