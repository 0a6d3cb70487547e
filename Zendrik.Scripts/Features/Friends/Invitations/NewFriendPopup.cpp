#include "Zendrik.Scripts/Features/Friends/Invitations/NewFriendPopup.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Messages/FriendsMessages.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarImage.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollProvider.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {
namespace {

// The server names one new friend at a time. When it hears that the popup was shown, it names the next.
class NewFriendNotificationController final : public IStateActivatable<PathState>, public IDisposable {
 public:
  NewFriendNotificationController(CommandManagerModel& commands, NewFriendPopupFactory& factory,
                                  NewFriendPopupViewModel& viewModel, Shared::IUser& user, IDiceRollProvider& dice,
                                  PopupManager& popups)
      : _commands(commands),
        _popup(factory, viewModel),
        _friends(user.ReadOnly().UserFriends),
        _dice(dice),
        _popups(popups) {}

  // Other servers may name several friends within one frame. The observer hears of each.
  Awaiter<> StateActivateAsync(CancellationToken) override {
    _observer.emplace(_friends, [this] { QueueAnnouncement(); }, Shared::DataObserverOptions::CallOnCreate);
    co_return;
  }
  void StateDeactivate() override { _observer.reset(); }
  void Dispose() override { _popup.RemovePopUp(); }

 private:
  void QueueAnnouncement() {
    const std::int64_t id = _friends.NewInvitedFriend.Value();
    if (id == _lastQueued || !_friends.Friends.ContainsKey(id)) return;
    _lastQueued = id;  // each friend is announced only once

    // Until the popup's turn comes, the player may have left the board. This controller has then been destroyed, and
    // `self` is null.
    const auto announce = [self = ServiceRef(*this), id](PopupTriggerEvent) {
      return self ? self->Announce(id) : Framework::ToAsync();
    };
    constexpr int sortIndex = 600;     // popups with a smaller number are shown first
    constexpr bool overLocked = true;  // no other popup may cover this one
    _popups.AddRootPopup(
        std::make_unique<SimpleTaskExecutor>(announce, sortIndex, PopupTriggerEvent::AnyPath, overLocked));
  }

  Awaiter<> Announce(std::int64_t id) {
    NewFriendPopupViewModel& popup = *co_await _popup.CreatePopUp();
    if (!_friends.Friends.ContainsKey(id)) co_return;  // the friend may have been removed meanwhile

    popup.Friend.SetValue(PlayerCard::Of(_friends.Friends[id].User));
    _dice.CanExecute = false;  // nobody can roll, not even auto roll
    co_await popup.Activate();
    _commands.Send<Shared::NewInvitedFriendShowedRequest>();  // the server then names the next new friend
    while (popup.IsShown().Value()) co_await Engine::NextFrame();
    _dice.CanExecute = true;
  }

  CommandManagerModel& _commands;
  SingletonPopUpNViewModelLifeCycleFacade<NewFriendPopupFactory> _popup;
  Shared::UserFriendsSharedData& _friends;
  IDiceRollProvider& _dice;
  PopupManager& _popups;
  std::optional<Shared::SharedDataObserver> _observer;
  std::int64_t _lastQueued = 0;
};

const Register<NewFriendPopupUIComponent> classes;
const Services<NewFriendPopupViewModel, NewFriendPopupFactory, NewFriendNotificationController> services;

}  // namespace

void NewFriendPopupUIComponent::DeclareFields(Framework::Fields<NewFriendPopupUIComponent> fields) {
  using Self = NewFriendPopupUIComponent;
  Members<&Self::Nickname, &Self::Avatar, &Self::CloseButtons>()(fields);
}

void NewFriendPopupView::BindViewModel() {
  Follow(ViewModel().Friend, [this](const PlayerCard& card) {
    Instance().Nickname->SetText(card.Name);
    ShowAvatar(*Instance().Avatar, card.AvatarId);
  });
  for (const Ref<Engine::Button>& button : Instance().CloseButtons) OnClick(button, [this] { ViewModel().Close(); });
}

}  // namespace Zendrik::Game
