// These services show what lies over the map: popups, and the screen on which the player collects the supplies from
// their mine.

#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapState.h"
#include "Zendrik.Scripts/Features/Mining/MiningScreen.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Views/ViewModel.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/World/Cameras/RaycastLockers.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {

class GlobalMapViewController : public IStateActivatable<GlobalMapState>, public IStateTickable<GlobalMapState> {
 public:
  GlobalMapViewController(ZendrikStateMachine& states, AutoRewardScreenViewModel& screen, ClientData& clientData)
      : _states(states), _screen(screen), _clientData(clientData) {}

  // A player who comes from the board sees the screen of their mine over the map, and collects there what the mine has
  // produced. The close button of this screen leads back to the board. There is no other one.
  Awaiter<> StateActivateAsync(CancellationToken token) override {
    _closed = _screen.OnCloseEvent.Listen(On<&GlobalMapViewController::Leave>(this));
    // The map's camera begins at the player's character or, if the player comes from a base, at the bases.
    const bool comesFromBoard = _clientData.InitialGlobalMapFocus == GlobalMapFocus::Character;
    if (!comesFromBoard) co_return;  // the map only shows the way to the next base, which then opens by itself

    // Show begins to load the screen, and the next line waits until it is loaded.
    _screen.Show();
    co_await _screen.CreateInstanceIfRequiredAsync();
    if (token.IsCancelled()) co_return;
    if (!_screen.HasTemplateInstance()) throw Framework::InvalidOperationError("The map has no way out.");
  }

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
  // A window derives from one of these two base classes.
  PhysicRaycasterLockController(All<IPhysicRaycastLocker> lockers, All<ILegacyPhysicRaycastLocker> legacyLockers,
                                CameraObject& camera)
      : _camera(camera) {
    for (IPhysicRaycastLocker& locker : lockers) _viewModels.push_back(&dynamic_cast<ViewModelBase&>(locker));
    for (auto& locker : legacyLockers) _legacyViewModels.push_back(&dynamic_cast<BindingViewModel&>(locker));
  }

  // While a window lies over the map, the player can't tap or drag the map.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    for (ViewModelBase* window : _viewModels) {
      _onMap.Listen(window->IsShown().Changed, [this](auto&&...) { Update(); });
    }
    for (BindingViewModel* window : _legacyViewModels) {
      _onMap.Listen(window->OnShowedStatusChanged, [this](auto&&...) { Update(); });
    }
    Update();
    co_return;
  }

  // The next scene has things to tap too, even if a window is still open.
  void StateDeactivate() override {
    _onMap.ClearBindings();
    _camera.SetEnablePhysicRaycaster(true);
  }

 private:
  void Update() {
    const auto isShown = [](const ViewModelBase* window) { return window->IsShown().Value(); };
    const bool isWindowOpen = std::ranges::any_of(_viewModels, isShown) ||
                              std::ranges::any_of(_legacyViewModels, &BindingViewModel::IsShowed);
    _camera.SetEnablePhysicRaycaster(!isWindowOpen);  // lets the player tap things in the world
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
