#include "Zendrik.Scripts/Features/Friends/AddFriendsPanel.h"

#include "Engine/Frames/Time.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Interface/ScrollView.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Messages/FriendsMessages.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Features/Friends/Invitations/InvitationRewards.h"
#include "Zendrik.Scripts/Features/Friends/Invitations/ReferralPopup.h"
#include "Zendrik.Scripts/Features/Social/SocialFacade.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"

namespace Zendrik::Game {
namespace {

const Register<AddFriendsPanelViewModel, AddFriendsListItemViewModel> classes;

}  // namespace

void AddFriendsPanelViewModel::HandleInstanceCreation() {
  OnCommand(Model().InviteByDeepLink, [this] { _referral.Open(); });
  OnCommand(Model().InviteByFacebook,
            [this] { _social.IsConnected() ? StartTask(FindFriends()) : _social.FacebookCommandHandler(); });
  Model().FacebookBlocked.SetValue(!_social.IsAvailable());
  ShowTooltips();

  _friends.clear();
  for (const auto& [id, known] : _user.ReadOnly().UserFriends.Friends) _friends.insert(id);
  const std::vector<AddFriendsListItemViewModel*> rows = TakeIn();
  // A few rows need not take the whole second.
  StartTask(ShowWithIntervals(rows, std::min(0.1 * static_cast<double>(rows.size()), 1.0)));
  StartTask(FollowSocialNetwork());
}

std::vector<AddFriendsListItemViewModel*> AddFriendsPanelViewModel::TakeIn() {
  const Shared::UserFriendsSharedData& friends = _user.ReadOnly().UserFriends;
  std::vector<AddFriendsListItemViewModel*> added;
  const auto take = [&](std::int64_t id, const Shared::UserInfoData& user) -> AddFriendsListItemViewModel& {
    AddFriendsListItemViewModel* row = RowOf(id);
    if (!row) added.push_back(row = &AddRow(id, PlayerCard::Of(user)));
    return *(_found = row);
  };
  const auto ask = [&](const auto& listed, const char* note, const char* accept) {
    for (const auto& [id, request] : listed) {
      if (const auto* const row = RowOf(id); row && !row->Model().IsAnswered) continue;
      AddFriendsListItemModel& model = take(id, request.User).Model();
      model.Note.SetValue(note);
      model.AcceptText.SetValue(accept);
      model.IsAnswered.SetValue(false);
    }
  };
  ask(friends.ReceivedInvites, "friends_request", "friends_accept");
  ask(friends.Suggestions, "friends_suggestion", "friends_ask");
  if (friends.Friends.Count() > std::ssize(_friends)) {
    for (const auto& [id, known] : friends.Friends) {
      if (!_friends.insert(id).second || RowOf(id)) continue;
      AddFriendsListItemModel& model = take(id, known.User).Model();
      model.Note.SetValue("timeline_new_friend");
      model.IsAnswered.SetValue(true);
    }
  }
  Model().IsEmpty.SetValue(_rows.UnreleasedViewModels().empty());
  return added;
}

AddFriendsListItemViewModel* AddFriendsPanelViewModel::RowOf(std::int64_t publicId) const {
  const std::vector<AddFriendsListItemViewModel*> rows = _rows.UnreleasedViewModels();
  const auto found = std::ranges::find(rows, publicId, &AddFriendsListItemViewModel::PublicId);
  return found == rows.end() ? nullptr : *found;
}

AddFriendsListItemViewModel& AddFriendsPanelViewModel::AddRow(std::int64_t publicId, const PlayerCard& card) {
  AddFriendsListItemViewModel& row = _rows.Get();
  row.PublicId = publicId;
  AddFriendsListItemModel& model = row.Model();
  model.Nickname.SetValue(card.Name);
  model.AvatarId.SetValue(card.AvatarId);
  OnCommand(model.Accept, [this, &row] {
    const bool hasAsked = _user.ReadOnly().UserFriends.ReceivedInvites.ContainsKey(row.PublicId);
    StartTask(hasAsked ? Answer<Shared::AcceptFriendsInviteRequest>(row)
                       : Answer<Shared::InviteUserToFriendsRequest>(row));
  });
  OnCommand(model.Decline, [this, &row] { StartTask(Answer<Shared::DeclineFriendsInviteRequest>(row)); });
  return row;
}

void AddFriendsPanelViewModel::ShowTooltips() {
  const std::vector<const Shared::ActionDescription*> steps = InvitationSteps(_user);
  const auto taken = static_cast<std::size_t>(StepsTakenOf(_user).Amount());
  auto nextStep = std::make_unique<IRewardObserver>();
  nextStep->Reward.SetValue(taken < steps.size() ? steps[taken]->Reward.get() : nullptr);
  _shareTooltipUpdater.SetRewardObserver(std::move(nextStep));
  _facebookTooltipUpdater.SetRewardObserver(_social.ObserveConnectionReward());
  _shareTooltipUpdater.SetIsActive(true);
  _facebookTooltipUpdater.SetIsActive(true);
}

template <class TRequest>
Awaiter<> AddFriendsPanelViewModel::Answer(AddFriendsListItemViewModel& row) {
  if (row.Model().IsResultAwaiting) co_return;
  row.Model().IsResultAwaiting.SetValue(true);
  const std::int64_t publicId = row.PublicId;
  const Shared::UserFriendsSharedData& friends = _user.ReadOnly().UserFriends;
  const auto isListed = [&] {
    return friends.ReceivedInvites.ContainsKey(publicId) || friends.Suggestions.ContainsKey(publicId);
  };
  if (isListed()) co_await _commands.Send<TRequest>(publicId);
  // Where the server has refused, as one of the two has too many friends or requests, the player can try again later.
  const bool isAnswered = !isListed();
  row.Model().Note.SetValue(friends.Friends.ContainsKey(publicId)       ? "timeline_new_friend"
                            : friends.SentInvites.ContainsKey(publicId) ? "friends_asked"
                            : isAnswered                                ? "friends_off_list"
                                                                        : "friends_refused");
  row.Model().IsAnswered.SetValue(isAnswered);
  row.Model().IsResultAwaiting.SetValue(false);
}

Awaiter<> AddFriendsPanelViewModel::FindFriends() {
  _found = nullptr;
  co_await _social.FindFriends();
  ShowNew();
  _hasFoundNobody = !_found;
  // It grows for a moment, and may have come below the others.
  for (const double end = Engine::Time::UnscaledNow() + 0.4; _found && Engine::Time::UnscaledNow() < end;
       co_await Engine::NextFrame()) {
    const Engine::Object* const view = _found->TemplateInstance();
    if (view) view->FindInParents<Engine::ScrollView>()->ScrollTo(*view->Rectangle());
  }
}

Awaiter<> AddFriendsPanelViewModel::FollowSocialNetwork() {
  for (;; co_await Engine::NextFrame()) {
    const bool canFind = _social.CanFindFriends();
    _hasFoundNobody &= !canFind;
    Model().FindText.SetValue(_hasFoundNobody               ? "friends_nobody_found"
                              : canFind || _social.IsBusy() ? "social_find_friends"
                                                            : "friends_find_again");
    Model().FacebookConnectionState.SetValue(!_social.IsBusy() && _social.IsConnected());
    Model().InteractableFacebookSync.SetValue(canFind);
    ShowNew();
  }
}

void AddFriendsPanelViewModel::ShowNew() {
  if (const auto rows = TakeIn(); !rows.empty()) StartTask(ShowWithIntervals(rows, 0));
}

}  // namespace Zendrik::Game
