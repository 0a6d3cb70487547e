#include "Zendrik.Scripts/Features/Friends/FriendsScreen.h"

#include "Engine/Application/Application.h"
#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Messages/FriendsMessages.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Features/Friends/Timeline/TimelineMails.h"
#include "Zendrik.Scripts/Features/Hud/Badges/NotifyViewModel.h"
#include "Zendrik.Scripts/Features/Hud/MenuTargets.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {
namespace {

// This badge counts the players who want to become friends, and the friends whom the player hasn't looked at yet.
class FriendsNotifyViewModel final : public NotifyViewModelWithCollector {
 public:
  // The badge counts the players who want to become friends, and the new friends. It also counts again when the friends
  // screen is opened or closed, because the friends whom the player has seen there aren't new anymore.
  FriendsNotifyViewModel(MoreNotifyAggregator& aggregator, Shared::IUser& user, FriendsScreenViewModel& screen)
      : NotifyViewModelWithCollector(aggregator), _friends(user.ReadOnly().UserFriends) {
    UpdateOnChange(_friends.ReceivedInvites);
    UpdateOnChange(_friends.Friends);
    Listen(screen.OnShowedStatusChanged, [this](bool, BindingViewModel&) { UpdateData(); });
    UpdateData();
  }

  void UpdateData() override {
    int count = _friends.ReceivedInvites.Count();
    for (const auto& [id, knownFriend] : _friends.Friends) {
      if (!knownFriend.Viewed.Value()) ++count;
    }
    UpdateDataInternal(count);  // the number on the badge
  }

 private:
  template <class T>
  void UpdateOnChange(Framework::Replication::DictionaryData<std::int64_t, T>& users) {
    Listen(users.Added, [this](std::int64_t, T&) { UpdateData(); });
    Listen(users.Removed, [this](std::int64_t) { UpdateData(); });
    Listen(users.Cleared, [this] { UpdateData(); });
  }

  Shared::UserFriendsSharedData& _friends;
};

// At the start of a session, opens the mails (TabState::ActionTimeline) if there are new ones.
class FriendsScreenViewModelController final : public Service, public ICanShowAtStartSessionUI {
 public:
  FriendsScreenViewModelController(FriendsScreenViewModel& screen, TimelinePanelMails& mails)
      : _screen(screen), _mails(mails) {}

  // The popup opens the mails as soon as nothing happens on the board.
  std::unique_ptr<IPopupExecutor> GetPopupExecutor() override {
    // Mails that were already unread when the game was last closed aren't new.
    _mails.MarkSavedAsRead();
    const bool hasNewMails = _mails.HasUnreadMails();
    if (!hasNewMails) return nullptr;

    constexpr int sortIndex = 500;     // popups with a smaller number are shown first
    constexpr bool overLocked = true;  // no other popup may cover the mails
    return std::make_unique<SimpleTaskExecutor>([this](PopupTriggerEvent) { return ShowTimeline(); }, sortIndex,
                                                PopupTriggerEvent::PathIdle, overLocked);
  }

 private:
  Awaiter<> ShowTimeline() {
    // All mails that are shown count as read.
    while (Engine::Application::Current().IsPaused()) co_await Engine::NextFrame();
    _screen.ShowForce({}, TabState::ActionTimeline);
    co_await _screen.WaitUntilHidden();
  }

  FriendsScreenViewModel& _screen;
  TimelinePanelMails& _mails;
};

class FriendsMenuTarget final : public MenuTarget {
 public:
  FriendsMenuTarget(FriendsScreenViewModel& screen, Shared::IUser& user)
      : MenuTarget("Friends", screen), _screen(screen), _user(user) {}

  void Open() override { _screen.Show(); }
  std::unique_ptr<NotifyViewModelWithCollector> MakeBadge(MoreNotifyAggregator& aggregator) override {
    return std::make_unique<FriendsNotifyViewModel>(aggregator, _user, _screen);
  }

 private:
  FriendsScreenViewModel& _screen;
  Shared::IUser& _user;
};

const Services<FriendsScreenViewModel, FriendsScreenViewModelController, FriendsMenuTarget> services;

}  // namespace

FriendsScreenViewModel::FriendsScreenViewModel(BlurController& blur, CommandManagerModel& commands, Shared::IUser& user,
                                               UICommander& commander, FriendsReferalPopUpFacade& referral,
                                               FacebookSocialFacade& social, TimelinePanelMails& mails)
    : BlurSingletonViewModel(blur),
      _commands(commands),
      _user(user),
      _uiCommander(commander),
      _mails(mails),
      _addFriendsPanelViewModel(Model().PanelsContent, referral, user, social, commands),
      _timelinePanelViewModel(Model().PanelsContent, user, mails),
      _ratingsPanelViewModel(Model().PanelsContent, user, commands) {}

void FriendsScreenViewModel::ShowForce(Completion completion, TabState tab) {
  _firstTab = tab;
  if (HasTemplateInstance()) ShowTab(tab);
  BlurSingletonViewModel::Show(std::move(completion));
}

void FriendsScreenViewModel::HandleInstanceCreation() {
  // The screen is shown only on the board (Path).
  _uiCommander.AddViewToActivityManagementGroup(*this, ViewModelGroup::Path);
  OnCommand(Model().OpenAddFriendsTab, [this] { ShowTab(TabState::AddFriends); });
  OnCommand(Model().OpenTimelineTab, [this] { ShowTab(TabState::ActionTimeline); });
  OnCommand(Model().OpenRatingsTab, [this] { ShowTab(TabState::Ratings); });
  OnCommand(Model().Close, [this] { Hide(); });
  ShowTab(_firstTab);
}

void FriendsScreenViewModel::HandleInstanceRelease() {
  _uiCommander.RemoveViewToActivityManagementGroup(*this, ViewModelGroup::Path);
  for (BindingViewModel* panel : _panels) panel->ReleaseInstanceIfRequired();
}

void FriendsScreenViewModel::ShowTab(TabState tab) {
  if (tab == TabState::Ratings) ViewFriends();  // this tab lists all friends, so none of them is new anymore
  Model().StateIndex.SetValue(static_cast<int>(tab));
  Model().HasTimelineNotifier.SetValue(_mails.HasUnreadMails());
  Model().HasRatingNotifier.SetValue(_ratingsPanelViewModel.HasNews());
  for (BindingViewModel* panel : _panels) panel->ReleaseInstanceIfRequired();  // hides the other tabs
  _panels[static_cast<std::size_t>(tab)]->Show();
}

// Friends whom the player has seen don't count for the badge on the friends button.
void FriendsScreenViewModel::ViewFriends() {
  _commands.Send<Shared::ViewFriendsDataRequest>();
  for (const auto& [id, knownFriend] : _user.ReadOnly().UserFriends.Friends) knownFriend.Viewed.SetValue(true);
}

}  // namespace Zendrik::Game
