// Services that work while the map is open. They show what lies over the map: popups, and the screen on which the
// player collects the supplies from their mine. While a window is open, they also keep the player from moving the map
// behind it.

#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapState.h"
#include "Zendrik.Scripts/Features/Mining/MiningScreen.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Views/ViewModel.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/World/Cameras/RaycastLockers.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

// The player has a mine, which produces supplies even while they are away. They collect these supplies on the map. So
// if the player has come from the board, this class shows the screen of the mine over the map. The close button of this
// screen leads back to the board.
class GlobalMapViewController : public IStateActivatable<GlobalMapState>, public IStateTickable<GlobalMapState> {
 public:
  GlobalMapViewController(ZendrikStateMachine& states, AutoRewardScreenViewModel& screen, ClientData& clientData)
      : _states(states), _screen(screen), _clientData(clientData) {}

  // Called when the map opens. If the player comes from the board, shows the screen of the mine over the map. There,
  // the player can collect what their mine has produced, and the close button of this screen is the only way back.
  Awaiter<> StateActivateAsync(CancellationToken token) override {
    _closed = _screen.OnCloseEvent.Listen(On<&GlobalMapViewController::Leave>(this));
    const bool comesFromBoard = _clientData.InitialGlobalMapFocus == GlobalMapFocus::Character;
    if (!comesFromBoard) co_return;  // the map only shows the way to the next base, which then opens by itself
    _screen.Show();
    co_await _screen.CreateInstanceIfRequiredAsync();
    if (token.IsCancelled()) co_return;
    if (!_screen.HasTemplateInstance()) throw Framework::InvalidOperationError("The map has no way out.");
  }

  // Called in each frame while the map is open. Updates the screen over the map, which shows how much the player's mine
  // has produced.
  void StateTick() override {
    if (_screen.HasTemplateInstance()) _screen.Tick();
  }

  void StateDeactivate() override {
    _closed = {};
    _screen.Hide();
  }

 private:
  void Leave() { _states.SwitchToPath(); }

  ZendrikStateMachine& _states;
  AutoRewardScreenViewModel& _screen;
  ClientData& _clientData;
  Subscription _closed;
};

// Opens the popups that come up by themselves on the map, such as a prize, when nothing else is going on there.
class GlobalMapIdleTriggerController : public IStateTickable<GlobalMapState> {
 public:
  GlobalMapIdleTriggerController(PopupManager& popups, ScenariosService& scenarios)
      : _popups(popups), _scenarios(scenarios) {}

  // Called in each frame while the map is open. Shows the popups that have waited for a quiet moment.
  void StateTick() override {
    if (_scenarios.NeedWait()) return;
    if (_popups.IsDue(PopupTriggerEvent::GlobalMapIdle)) Forget(_popups.TryExecute(PopupTriggerEvent::GlobalMapIdle));
  }

 private:
  PopupManager& _popups;
  ScenariosService& _scenarios;
};

// Keeps the player from tapping the pins on the map, and from dragging the map, while a window lies over it.
class PhysicRaycasterLockController : public IStateActivatable<GlobalMapState> {
 public:
  // Remembers all windows that can lie over the map, because `Update` asks them later whether they are open. A window
  // derives from one of two base classes, so there are two lists (`lockers` and `legacyLockers`).
  PhysicRaycasterLockController(All<IPhysicRaycastLocker> lockers, All<ILegacyPhysicRaycastLocker> legacyLockers,
                                CameraObject& camera)
      : _camera(camera) {
    for (IPhysicRaycastLocker& locker : lockers) _viewModels.push_back(&dynamic_cast<ViewModelBase&>(locker));
    for (auto& locker : legacyLockers) _legacyViewModels.push_back(&dynamic_cast<BindingViewModel&>(locker));
  }

  // Called when the map opens. While a window lies over the map, the player can't tap or drag the map. `Update` checks
  // this now, and again whenever a window opens or closes.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    // There are two kinds of windows. Each kind has another event that tells when the window opens or closes.
    for (ViewModelBase* window : _viewModels) {
      _onMap.Listen(window->IsShown().Changed, [this](auto&&...) { Update(); });
    }
    for (BindingViewModel* window : _legacyViewModels) {
      _onMap.Listen(window->OnShowedStatusChanged, [this](auto&&...) { Update(); });
    }
    Update();
    co_return;
  }

  // Called when the map closes. Lets the player tap things in the world again, even if a window is still open, because
  // the next scene has things to tap, too.
  void StateDeactivate() override {
    _onMap.ClearBindings();
    _camera.SetEnablePhysicRaycaster(true);
  }

 private:
  // Lets the player tap things in the world only if no window is open.
  void Update() {
    const auto isShown = [](const ViewModelBase* window) { return window->IsShown().Value(); };
    const bool isWindowOpen = std::ranges::any_of(_viewModels, isShown) ||
                              std::ranges::any_of(_legacyViewModels, &BindingViewModel::IsShowed);
    _camera.SetEnablePhysicRaycaster(!isWindowOpen);
  }

  CameraObject& _camera;
  std::vector<ViewModelBase*> _viewModels;
  std::vector<BindingViewModel*> _legacyViewModels;
  Bindings _onMap;
};

namespace {
const Services<GlobalMapViewController, GlobalMapIdleTriggerController, PhysicRaycasterLockController> services;
}  // namespace

}  // namespace Zendrik::Game
