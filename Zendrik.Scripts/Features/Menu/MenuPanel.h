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

// The menu that opens over the board. It has buttons for albums, trophies, friends, settings and the store.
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

  // When the player closes the menu, the bottom panel appears again. After Dismiss, it stays hidden.
  void CloseByPlayer();
  void Select(MenuTarget& target);
  void FacebookLogin();
  bool FacebookAvailable() const;
  // A badge shows how much new there is, such as 3 unread mails.
  NotifyViewModelWithCollector& Badge(MenuTarget& target);
  MenuTarget& Target(std::string_view name) const;  // for example "Friends"

  Shared::IUser& UserData;
  Trigger OnCloseTrigger, OnPlayFromStart;
  Trigger1<const MenuTarget*> OnSelect;
  Property<bool> FacebookConnectedState;
  Property<std::string> AvatarId, Layer{"UI"};

 private:
  Engine::Scope& _session;  // where Target finds the targets
  SocialServiceModel& _socialServiceModel;
  MoreNotifyAggregator& _moreNotifyAggregator;
  const AppClientInfo& _appClientInfo;
  std::map<const MenuTarget*, std::unique_ptr<NotifyViewModelWithCollector>> _notifyViewModels;
  std::optional<Shared::SharedDataObserver> _userAvatarObserver, _facebookConnectionObserver;
};

// `Target` names what the button opens, such as "Friends".
struct MenuTargetButton : Engine::Component {
  std::string Target;

  static constexpr Members<&MenuTargetButton::Target> DeclareFields;
};

struct MenuPanelUIComponent : ViewComponent {
  Ref<Engine::Animation> Animation;
  std::string ShowAnimationName = "Show";
  Ref<Engine::Button> FacebookButton, BackgroundCloseButton, CloseButton;
  Ref<Engine::Image> ProfileImage;
  Ref<DataBinding::StateElementBase> FacebookButtonState;  // 0 if the player isn't connected, otherwise 1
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
  void PlayShowClip() const;
  Awaiter<> GiveWayTo(const MenuTarget& target);
};

struct MenuPanelFactory : ViewFactory<MenuPanelUIComponent, MenuPanelViewModel, MenuPanelView> {};

}  // namespace Zendrik::Game
