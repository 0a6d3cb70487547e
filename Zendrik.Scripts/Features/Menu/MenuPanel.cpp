#include "Zendrik.Scripts/Features/Menu/MenuPanel.h"

#include <fmt/format.h>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Image.h"
#include "Engine/Log/Logger.h"
#include "Engine/Objects/Layers.h"
#include "Engine/Scopes/Scope.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarImage.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Interface/FeatureLocks/FeatureLockView.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/Application/AppClientInfo.h"
#include "Zendrik.Scripts/Session/Social/SocialServiceModel.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {

// Loads the menu together with the board, and closes it when the player leaves the board.
class MenuPanelController : public IScopeStarter<PathInstaller>,
                            public IStateActivatable<PathState>,
                            public IDisposable {
 public:
  MenuPanelController(MenuPanelFactory& factory, MenuPanelViewModel& menu, AnalyticsModel& analytics)
      : _menuFacade(factory, menu), _menu(menu), _analytics(analytics) {}

  // Called when the board is loaded. Creates the menu, and reports to the analytics what the player opens in it.
  Awaiter<> ScopeStartAsync(CancellationToken) override {
    co_await _menuFacade.CreatePopUp();
    _bindings.Listen(_menu.OnSelect, [this](const MenuTarget* target) {
      if (!target->ReportsItself()) _analytics.SendScreenSwitch(target->Name);
    });
  }
  Awaiter<> StateActivateAsync(CancellationToken) override { co_return; }
  void StateDeactivate() override { _menu.Close(); }
  void Dispose() override {
    _bindings.ClearBindings();
    _menuFacade.RemovePopUp();
  }

 private:
  SingletonPopUpNViewModelLifeCycleFacade<MenuPanelFactory> _menuFacade;
  MenuPanelViewModel& _menu;
  AnalyticsModel& _analytics;
  Bindings _bindings;
};

namespace {

const Register<MenuPanelUIComponent, MenuTargetButton> classes;
const Services<MenuPanelViewModel, MenuPanelFactory, MenuPanelController> services;

}  // namespace

// Opens the menu. From now on, the menu shows the player's present picture, and whether the player has connected the
// social network. If the menu is already open, the clip with which it appears begins again.
Awaiter<> MenuPanelViewModel::Activate() {
  using enum Shared::DataObserverOptions;
  Shared::ICounterData& connected = UserData.GetCounter("fb_connected_ts");
  _facebookConnectionObserver.emplace(
      connected, [this, &connected] { FacebookConnectedState.SetValue(connected.Amount() > 0); }, CallOnCreate);
  _userAvatarObserver.emplace(
      UserData.Avatar(), [this] { AvatarId.SetValue(UserData.Avatar().Value().value_or("")); }, CallOnCreate);

  const bool isAlreadyOpen = IsShown().Value();
  if (isAlreadyOpen) OnPlayFromStart.Call();
  // After the tutorial, the badges on the menu's buttons show how much new there is. Let them count it again.
  if (IsTutorialComplete(UserData)) {
    for (const auto& [target, badge] : _notifyViewModels) badge->UpdateData();
  }
  return ViewModel::Activate();
}

// Called when the menu is closed. While it is closed, it needn't follow changes of the player's picture and of the
// social network.
Awaiter<> MenuPanelViewModel::Deactivate() {
  _userAvatarObserver.reset();
  _facebookConnectionObserver.reset();
  co_await ViewModel::Deactivate();
  for (const auto& [target, badge] : _notifyViewModels) badge->Close();
}

void MenuPanelViewModel::Dispose() {
  _userAvatarObserver.reset();
  _facebookConnectionObserver.reset();
  ViewModel::Dispose();
  _notifyViewModels.clear();
}

void MenuPanelViewModel::CloseByPlayer() {
  OnCloseTrigger.Call();
  Close();
}

// Returns what the menu can open under this name, such as "Friends".
MenuTarget& MenuPanelViewModel::Target(std::string_view name) const {
  for (MenuTarget& target : _session.ResolveAll<MenuTarget>()) {
    if (target.Name == name) return target;
  }
  throw Framework::InvalidOperationError(fmt::format("The menu has no target {}.", name));
}

void MenuPanelViewModel::Select(MenuTarget& target) {
  OnSelect.Call(&target);
  target.Open();
}

bool MenuPanelViewModel::FacebookAvailable() const {
  const auto& networks = _socialServiceModel.AvailableSocials();
  return _appClientInfo.FacebookAvailable && std::ranges::count(networks, Network::SocialType::Facebook) > 0;
}

// Called when the player presses the button of the social network. Signs the player in. Does nothing if the player is
// already signed in, or is just signing in.
void MenuPanelViewModel::FacebookLogin() {
  Engine::Logger::Log("Fb auth");
  const bool isSignedIn =
      Network::IsValid(_socialServiceModel.GetAuthorization(Network::SocialType::Facebook).Value(), DeviceNow());
  const bool isSigningIn = _socialServiceModel.State().Value() == Network::SocialServiceState::Process;
  if (!isSignedIn && !isSigningIn) _socialServiceModel.LogIn(Network::SocialType::Facebook);
}

// Returns the badge for the button that leads to this target. Creates it at the first call.
NotifyViewModelWithCollector& MenuPanelViewModel::Badge(MenuTarget& target) {
  std::unique_ptr<NotifyViewModelWithCollector>& badge = _notifyViewModels[&target];
  if (!badge) {
    badge = target.MakeBadge(_moreNotifyAggregator);
    badge->Open();  // from now on, it also counts for the badge on the menu's own button
  }
  return *badge;
}

void MenuPanelUIComponent::DeclareFields(Framework::Fields<MenuPanelUIComponent> fields) {
  using Self = MenuPanelUIComponent;
  Members<&Self::Animation, &Self::ShowAnimationName, &Self::FacebookButton, &Self::BackgroundCloseButton,
          &Self::CloseButton, &Self::ProfileImage, &Self::FacebookButtonState, &Self::FacebookBlockInstancer>()(fields);
}

// Connects the buttons of the menu, and keeps it up to date with its view model.
void MenuPanelView::BindViewModel() {
  MenuPanelUIComponent& panel = Instance();
  MenuPanelViewModel& menu = ViewModel();
  OnClick(panel.FacebookButton, [&menu] { menu.FacebookLogin(); });
  for (const auto& button : {panel.CloseButton, panel.BackgroundCloseButton}) {
    OnClick(button, [&menu] { menu.CloseByPlayer(); });
  }

  Follow(menu.FacebookConnectedState, [&panel](bool isConnected) { panel.FacebookButtonState->SetState(isConnected); });
  Follow(menu.AvatarId, [&panel](const std::string& id) {
    if (!id.empty()) ShowAvatar(*panel.ProfileImage, id);
  });
  // During a boss fight, the menu is drawn in another layer.
  Follow(menu.Layer, [&panel](const std::string& name) { panel.Owner().SetLayer(Engine::LayerNumber(name)); });
  Listen(menu.OnPlayFromStart, [this] { PlayFromStart(); });
  // If the social network isn't available, cover its button with FacebookBlockInstancer. When the player taps there, a
  // tooltip tells the reason.
  panel.FacebookBlockInstancer->SetActive(!menu.FacebookAvailable());

  // The template decides which buttons the menu has, so look for all locks and buttons in it.
  panel.Owner().ForTree([&](Engine::Object& part) {
    auto* const lock = part.Find<FeatureLockView>();
    if (lock) lock->Initialize(menu.UserData);
    auto* const button = part.Find<MenuTargetButton>();
    if (button) BindTarget(part, menu.Target(button->Target));
  });
}

// Connects a button of the menu with the window that it opens, and with the badge on it.
void MenuPanelView::BindTarget(Engine::Object& button, MenuTarget& target) {
  OnClick(button.Find<Engine::Button>(), [&menu = ViewModel(), &target] { menu.Select(target); });

  // CoversChanged is raised when the window opens in place of the menu. Then the menu closes.
  Listen(target.CoversChanged, [this, &target](bool isCovered) {
    if (isCovered && ViewModel().IsShown().Value()) StartTask(GiveWayTo(target));
  });

  // Show the badge, which is a part of the button.
  button.ForTree([&](Engine::Object& part) {
    auto* const badge = part.Find<NotifyUIComponent>();
    if (badge) AddView<NotifyView>(ViewModel().Badge(target), *badge);
  });
}

// Called when the menu's view isn't needed anymore. Some of its buttons have a lock, which waits until the button's
// feature opens. These locks stop waiting.
void MenuPanelView::UnbindViewModel() {
  if (!Root()) return;
  Root()->ForTree([](Engine::Object& part) {
    auto* const lock = part.Find<FeatureLockView>();
    if (lock) lock->Clear();
  });
}

// Called when the menu is opened. GiveWayTo may have blocked its buttons, so let the player press them again.
void MenuPanelView::Activate() {
  Root()->Find<Engine::CanvasGroup>()->Interactable = true;
  Instance().FacebookButton->SetInteractable(ViewModel().FacebookAvailable());
  ActivationView::Activate();
  PlayFromStart();
}

void MenuPanelView::PlayFromStart() const {
  DataBinding::AnimationExtension::PlayFromStart(*Instance().Animation, Instance().ShowAnimationName);
}

// Closes the menu after the player has chosen a window. The menu stays until this window has been loaded. Otherwise,
// the bright board would be seen for a moment. While the window is loading, the player can't choose another one.
Awaiter<> MenuPanelView::GiveWayTo(const MenuTarget& target) {
  Root()->Find<Engine::CanvasGroup>()->Interactable = false;
  while (ViewModel().IsShown().Value() && !target.IsLoaded()) co_await Engine::NextFrame();
  co_await DataBinding::AnimationExtension::PlayFromStartAsync(Instance().Animation, "GiveWay");
  ViewModel().Close();
}

}  // namespace Zendrik::Game
