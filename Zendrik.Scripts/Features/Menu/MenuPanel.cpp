/*
 * Creates the board's menu, ties its buttons to the session's targets, and lets it make room for
 * the window that the player chooses. MenuPanelController creates the pop-up when the scope
 * starts; the view model keeps the state and the view follows it. A tap on an entry goes through
 * Select, which raises OnSelect and opens the target. If the target raises CoversChanged(true),
 * GiveWayTo blocks the buttons, waits for the window and closes the menu. A target that doesn't
 * raise it leaves the menu open.
 */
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

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    co_await _menuFacade.CreatePopUp();
    _bindings.Listen(_menu.OnSelect, [this](const MenuTarget* target) {
      if (!target->ReportsItself()) _analytics.SendScreenSwitch(target->Name);
    });
  }
  Awaiter<> StateActivateAsync(CancellationToken) override { co_return; }
  void StateDeactivate() override { _menu.Close(); }
  void Dispose() override {
    // The listener goes first, so that OnSelect can't call this controller while the pop-up is
    // being removed.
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

// If the menu is already open, the clip with which it appears begins again.
Awaiter<> MenuPanelViewModel::Activate() {
  using enum Shared::DataObserverOptions;
  Shared::ICounterData& connected = UserData.GetCounter("fb_connected_ts");
  // emplace destroys the observer of an earlier call, so activating an open menu again doesn't
  // leave two of them. An amount above 0, such as 1, counts as connected, and 0 doesn't.
  _facebookConnectionObserver.emplace(
      connected, [this, &connected] { FacebookConnectedState.SetValue(connected.Amount() > 0); }, CallOnCreate);
  _userAvatarObserver.emplace(
      UserData.Avatar(), [this] { AvatarId.SetValue(UserData.Avatar().Value().value_or("")); }, CallOnCreate);

  // Read before ViewModel::Activate, which may change it. A closed menu needs no trigger, since
  // MenuPanelView::Activate plays the clip itself.
  const bool isAlreadyOpen = IsShown().Value();
  if (isAlreadyOpen) OnPlayFromStart.Call();
  if (IsTutorialComplete(UserData)) {
    for (const auto& [target, badge] : _notifyViewModels) badge->UpdateData();
  }
  return ViewModel::Activate();
}

Awaiter<> MenuPanelViewModel::Deactivate() {
  // The observers go before the co_await, so that changes of the user's data during the wait no
  // longer reach the view.
  _userAvatarObserver.reset();
  _facebookConnectionObserver.reset();
  co_await ViewModel::Deactivate();
  for (const auto& [target, badge] : _notifyViewModels) badge->Close();
}

void MenuPanelViewModel::Dispose() {
  // Both resets do nothing if Deactivate has already run. The badges are destroyed last, because
  // the NotifyViews were given references to them.
  _userAvatarObserver.reset();
  _facebookConnectionObserver.reset();
  ViewModel::Dispose();
  _notifyViewModels.clear();
}

void MenuPanelViewModel::CloseByPlayer() {
  // Raised ahead of Close, so that listeners hear of it before the closing begins. Dismiss and
  // StateDeactivate don't raise it.
  OnCloseTrigger.Call();
  Close();
}

// Names must match exactly: "friends" doesn't find "Friends". BindViewModel calls this for the
// template's buttons, so an unknown name throws when the view is bound and not when the player
// taps.
MenuTarget& MenuPanelViewModel::Target(std::string_view name) const {
  for (MenuTarget& target : _session.ResolveAll<MenuTarget>()) {
    if (target.Name == name) return target;
  }
  throw Framework::InvalidOperationError(fmt::format("The menu has no target {}.", name));
}

void MenuPanelViewModel::Select(MenuTarget& target) {
  // Listeners hear of the choice before the target opens. The menu isn't closed here, since that
  // depends on CoversChanged.
  OnSelect.Call(&target);
  target.Open();
}

bool MenuPanelViewModel::FacebookAvailable() const {
  const auto& networks = _socialServiceModel.AvailableSocials();
  return _appClientInfo.FacebookAvailable && std::ranges::count(networks, Network::SocialType::Facebook) > 0;
}

void MenuPanelViewModel::FacebookLogin() {
  Engine::Logger::Log("Fb auth");
  // This asks for a valid authorization and not for FacebookConnectedState, so a player whose
  // counter is above 0 can sign in again once the authorization has expired. While the service is
  // in Process, a tap does nothing.
  const bool isSignedIn =
      Network::IsValid(_socialServiceModel.GetAuthorization(Network::SocialType::Facebook).Value(), DeviceNow());
  const bool isSigningIn = _socialServiceModel.State().Value() == Network::SocialServiceState::Process;
  if (!isSignedIn && !isSigningIn) _socialServiceModel.LogIn(Network::SocialType::Facebook);
}

NotifyViewModelWithCollector& MenuPanelViewModel::Badge(MenuTarget& target) {
  // operator[] adds a null entry for a new target, which is then filled, so a target gets one
  // badge however often this is called. The returned reference stays valid until Dispose clears
  // the map.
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

void MenuPanelView::BindViewModel() {
  MenuPanelUIComponent& panel = Instance();
  MenuPanelViewModel& menu = ViewModel();
  OnClick(panel.FacebookButton, [&menu] { menu.FacebookLogin(); });
  for (const auto& button : {panel.CloseButton, panel.BackgroundCloseButton}) {
    OnClick(button, [&menu] { menu.CloseByPlayer(); });
  }

  Follow(menu.FacebookConnectedState, [&panel](bool isConnected) { panel.FacebookButtonState->SetState(isConnected); });
  // Without an avatar the id is empty, and the picture stays as it was.
  Follow(menu.AvatarId, [&panel](const std::string& id) {
    if (!id.empty()) ShowAvatar(*panel.ProfileImage, id);
  });
  // During a boss fight, the menu is drawn in another layer.
  Follow(menu.Layer, [&panel](const std::string& name) { panel.Owner().SetLayer(Engine::LayerNumber(name)); });
  Listen(menu.OnPlayFromStart, [this] { PlayShowClip(); });  // the menu appears once more
  // FacebookBlockInstancer covers the button. When the player taps there, a tooltip tells the reason.
  panel.FacebookBlockInstancer->SetActive(!menu.FacebookAvailable());

  // The template decides which buttons the menu has.
  panel.Owner().ForTree([&](Engine::Object& part) {
    auto* const lock = part.Find<FeatureLockView>();
    if (lock) lock->Initialize(menu.UserData);
    auto* const button = part.Find<MenuTargetButton>();
    if (button) BindTarget(part, menu.Target(button->Target));
  });
}

void MenuPanelView::BindTarget(Engine::Object& button, MenuTarget& target) {
  OnClick(button.Find<Engine::Button>(), [&menu = ViewModel(), &target] { menu.Select(target); });

  // CoversChanged(true) is raised when the window opens and covers the menu, and CoversChanged(false) when it closes.
  Listen(target.CoversChanged, [this, &target](bool isCovered) {
    // The window may also open while the menu is hidden, and then nothing has to give way.
    if (isCovered && ViewModel().IsShown().Value()) StartTask(GiveWayTo(target));
  });

  button.ForTree([&](Engine::Object& part) {
    auto* const badge = part.Find<NotifyUIComponent>();
    if (badge) AddView<NotifyView>(ViewModel().Badge(target), *badge);
  });
}

// Some buttons have a lock, which waits until the button's feature opens.
void MenuPanelView::UnbindViewModel() {
  // Without a root there is no tree to search. The locks aren't stored, so a walk like that in
  // BindViewModel finds them again.
  if (!Root()) return;
  Root()->ForTree([](Engine::Object& part) {
    auto* const lock = part.Find<FeatureLockView>();
    if (lock) lock->Clear();
  });
}

// GiveWayTo may have blocked the buttons.
void MenuPanelView::Activate() {
  Root()->Find<Engine::CanvasGroup>()->Interactable = true;
  Instance().FacebookButton->SetInteractable(ViewModel().FacebookAvailable());
  ActivationView::Activate();
  PlayShowClip();
}

void MenuPanelView::PlayShowClip() const {
  DataBinding::AnimationExtension::PlayFromStart(*Instance().Animation, Instance().ShowAnimationName);
}

// The menu stays until the window that the player has chosen has been loaded. Otherwise, the bright board would be seen
// for a moment.
Awaiter<> MenuPanelView::GiveWayTo(const MenuTarget& target) {
  // Blocks a second choice while the first window loads; otherwise another GiveWayTo could run
  // beside this one. The loop looks once a frame, and also ends if the menu is closed meanwhile,
  // for example because the player leaves the board.
  Root()->Find<Engine::CanvasGroup>()->Interactable = false;
  while (ViewModel().IsShown().Value() && !target.IsLoaded()) co_await Engine::NextFrame();
  co_await DataBinding::AnimationExtension::PlayFromStartAsync(Instance().Animation, "GiveWay");
  ViewModel().Close();
}

}  // namespace Zendrik::Game
