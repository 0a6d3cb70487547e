#include "Zendrik.Scripts/Features/Friends/FriendsScreen.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Mailbox/MailboxSharedData.h"
#include "Orvane.Local.Shared/Messages/FriendsMessages.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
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

// Counts those who ask to be a friend, the friends that have not been looked at, and the gifts that wait.
class FriendsNotifyViewModel final : public NotifyViewModelWithCollector {
 public:
  FriendsNotifyViewModel(MoreNotifyAggregator& aggregator, Shared::IUser& user, const TimelinePanelMails& mails)
      : NotifyViewModelWithCollector(aggregator),
        _friends(user.ReadOnly().UserFriends),
        _mailbox(user.ReadOnly().Mailbox),
        _mails(mails),
        _open(user.GetCounter("friends_open")) {
    UpdateData();
  }

  void UpdateData() override {
    int count = _friends.ReceivedInvites.Count() + _mails.CountGifts();
    for (const auto& [id, known] : _friends.Friends) count += !known.Viewed.Value();
    UpdateDataInternal(_open.Amount() > 0 ? count : 0);
  }

 private:
  // An image stores every leaf of every friend and mail, so they are counted once, after it.
  void UpdateSoon() {
    if (!std::exchange(_isUpdateDue, true)) StartTask(Update());
  }
  Awaiter<> Update() {
    co_await Engine::NextFrame();
    _isUpdateDue = false;
    UpdateData();
  }

  Shared::UserFriendsSharedData& _friends;
  Shared::MailboxSharedData& _mailbox;
  const TimelinePanelMails& _mails;
  Shared::ICounterData& _open;
  bool _isUpdateDue = false;
  Shared::SharedDataObserver _friendChanges{_friends, [this] { UpdateSoon(); }};
  Shared::SharedDataObserver _mailChanges{_mailbox, [this] { UpdateSoon(); }};
  Shared::SharedDataObserver _opening{_open, [this] { UpdateData(); }};
};

// Opens the timeline at the start of a session, when mail has come since the last one.
class FriendsScreenViewModelController final : public Service, public ICanShowAtStartSessionUI {
 public:
  FriendsScreenViewModelController(FriendsScreenViewModel& screen, TimelinePanelMails& mails, Shared::IUser& user)
      : _screen(screen), _mails(mails), _user(user) {}

  std::unique_ptr<IPopupExecutor> GetPopupExecutor() override {
    _mails.MarkSavedAsRead();
    if (_user.GetCounter("friends_open").Amount() == 0 || !_mails.HasUnreadMails()) return nullptr;
    return std::make_unique<SimpleTaskExecutor>([this](PopupTriggerEvent) { return ShowTimeline(); }, 500,
                                                PopupTriggerEvent::PathIdle, true);
  }

 private:
  Awaiter<> ShowTimeline() {
    _screen.ShowForce({}, TabState::ActionTimeline);
    co_await _screen.WaitUntilHidden();
  }

  FriendsScreenViewModel& _screen;
  TimelinePanelMails& _mails;
  Shared::IUser& _user;
};

class FriendsMenuTarget final : public MenuTarget {
 public:
  FriendsMenuTarget(FriendsScreenViewModel& screen, Shared::IUser& user, const TimelinePanelMails& mails)
      : MenuTarget("Friends", screen), _screen(screen), _user(user), _mails(mails) {}

  void Open() override { _screen.Show(); }
  std::unique_ptr<NotifyViewModelWithCollector> MakeBadge(MoreNotifyAggregator& aggregator) override {
    return std::make_unique<FriendsNotifyViewModel>(aggregator, _user, _mails);
  }

 private:
  FriendsScreenViewModel& _screen;
  Shared::IUser& _user;
  const TimelinePanelMails& _mails;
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
  _uiCommander.AddViewToActivityManagementGroup(*this, ViewModelGroup::Path);
  OnCommand(Model().OpenAddFriendsTab, [this] { ShowTab(TabState::AddFriends); });
  OnCommand(Model().OpenTimelineTab, [this] { ShowTab(TabState::ActionTimeline); });
  OnCommand(Model().OpenRatingsTab, [this] { ShowTab(TabState::Ratings); });
  OnCommand(Model().Close, [this] { Hide(); });
  ShowTab(_firstTab);
  StartTask(FollowNews());
}

void FriendsScreenViewModel::HandleInstanceRelease() {
  _uiCommander.RemoveViewToActivityManagementGroup(*this, ViewModelGroup::Path);
  for (BindingViewModel* panel : _panels) panel->ReleaseInstanceIfRequired();
}

void FriendsScreenViewModel::ShowTab(TabState tab) {
  if (tab == TabState::Ratings) ViewFriends();
  Model().StateIndex.SetValue(static_cast<int>(tab));
  for (BindingViewModel* panel : _panels) panel->ReleaseInstanceIfRequired();
  _panels[static_cast<std::size_t>(tab)]->Show();
}

// Gifts and friends may also come while it is open.
Awaiter<> FriendsScreenViewModel::FollowNews() {
  for (;; co_await Engine::NextFrame()) {
    const bool isTimelineOpen = Model().StateIndex == static_cast<int>(TabState::ActionTimeline);
    Model().HasTimelineNotifier.SetValue(_mails.CountGifts() > 0 || (!isTimelineOpen && _mails.HasUnreadMails()));
    Model().HasRatingNotifier.SetValue(_ratingsPanelViewModel.HasNews());
  }
}

void FriendsScreenViewModel::ViewFriends() {
  _commands.Send<Shared::ViewFriendsDataRequest>();
  for (const auto& [id, known] : _user.ReadOnly().UserFriends.Friends) known.Viewed.SetValue(true);
}

}  // namespace Zendrik::Game
