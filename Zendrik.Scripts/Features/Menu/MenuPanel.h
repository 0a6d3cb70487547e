#pragma once

#include <map>
#include <optional>

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Zendrik.Scripts/Features/Hud/Badges/NotifyViewModel.h"
#include "Zendrik.Scripts/Features/Hud/MenuTargets.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

namespace Engine {
class Animation;
}

// The menu that slides in over the board: the player's picture, and the ways to albums, trophies, friends, settings and
// the store.
namespace Zendrik::Game {

struct AppClientInfo;
class SocialServiceModel;

class MenuPanelViewModel : public ViewModel<>, public IMenuPanel {
 public:
  MenuPanelViewModel(Shared::IUser& user, Engine::Scope& session, SocialServiceModel& socialServiceModel,
                     MoreNotifyAggregator& moreNotifyAggregator, const AppClientInfo& appClientInfo)
      : UserData(user),
        _session(session),
        _socialServiceModel(socialServiceModel),
        _moreNotifyAggregator(moreNotifyAggregator),
        _appClientInfo(appClientInfo) {}

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;
  void Dispose() override;
  bool IsOpen() const override { return IsShown().Value(); }
  void Dismiss() override { Close(); }
  void SetLayer(const std::string& name) override { Layer.SetValue(name); }

  // The player's own, after which the bottom panel comes back.
  void CloseByPlayer();
  void Select(MenuTarget& target);
  void FacebookLogin();
  bool FacebookAvailable() const;
  // Made and activated when it is first asked for, and from then on counted on the menu's button.
  NotifyViewModelWithCollector& Badge(MenuTarget& target);
  // Throws for a name that no target has.
  MenuTarget& Target(std::string_view name) const;

  Shared::IUser& UserData;
  Trigger OnCloseTrigger, OnPlayFromStart;
  Trigger1<const MenuTarget*> OnSelect;
  Property<bool> FacebookConnectedState;
  Property<std::string> AvatarId, Layer{"UI"};

 private:
  Engine::Scope& _session;  // the targets may need the menu themselves
  SocialServiceModel& _socialServiceModel;
  MoreNotifyAggregator& _moreNotifyAggregator;
  const AppClientInfo& _appClientInfo;
  std::map<const MenuTarget*, std::unique_ptr<NotifyViewModelWithCollector>> _notifyViewModels;
  std::optional<Shared::SharedDataObserver> _userAvatarObserver, _facebookConnectionObserver;
};

// On a button of the menu.
struct MenuTargetButton : Engine::Component {
  std::string Target;  // its name

  static constexpr Members<&MenuTargetButton::Target> DeclareFields;
};

struct MenuPanelUIComponent : ViewComponent {
  Ref<Engine::Animation> Animation;
  std::string ShowAnimationName = "Show";
  Ref<Engine::Button> FacebookButton, BackgroundCloseButton, CloseButton;
  Ref<Engine::Image> ProfileImage;
  Ref<DataBinding::StateElementBase> FacebookButtonState;  // not connected, connected
  Ref<Engine::Object> FacebookBlockInstancer;

  static void DeclareFields(Framework::Fields<MenuPanelUIComponent> fields);
};

class MenuPanelView : public ActivationView<MenuPanelViewModel, MenuPanelUIComponent> {
 public:
  using ActivationView::ActivationView;

 private:
  void BindViewModel() override;
  void BindTarget(Engine::Object& button, MenuTarget& target);
  void UnbindViewModel() override;
  void Activate() override;
  void PlayFromStart() const;
  Awaiter<> GiveWayTo(const MenuTarget& target);
};

struct MenuPanelFactory : ViewFactory<MenuPanelUIComponent, MenuPanelViewModel, MenuPanelView> {};

}  // namespace Zendrik::Game
