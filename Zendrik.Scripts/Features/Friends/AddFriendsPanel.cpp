#include "Zendrik.Scripts/Features/Friends/AddFriendsPanel.h"

#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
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
  OnCommand(Model().InviteByFacebook, [this] { _social.FacebookCommandHandler(); });
  Model().FacebookBlocked.SetValue(!_social.IsAvailable());
  StartTask(FollowSocialNetwork());
  ShowTooltips();

  CheckIsEmpty();
  StartTask(ShowRows());
}

Awaiter<> AddFriendsPanelViewModel::ShowRows() {
  const Shared::UserFriendsSharedData& friends = _user.ReadOnly().UserFriends;
  std::vector<AddFriendsListItemViewModel*> invites, suggestions;
  for (const auto& [id, request] : friends.ReceivedInvites)
    invites.push_back(&AddRow(PlayerCard::Of(request.User), false));
  for (const auto& [id, suggestion] : friends.Suggestions)
    suggestions.push_back(&AddRow(PlayerCard::Of(suggestion.User), true));
  // The first have their places before the others come below them.
  co_await _showing.Own(ShowWithIntervals(invites, TOTAL_DURATION_SHOW));
  co_await _showing.Own(ShowWithIntervals(suggestions, TOTAL_DURATION_SHOW));
}

AddFriendsListItemViewModel& AddFriendsPanelViewModel::AddRow(const PlayerCard& card, bool isSuggestion) {
  AddFriendsListItemViewModel& row = _rows.Get();
  AddFriendsListItemModel& model = row.Model();
  model.Nickname.SetValue(card.Name);
  model.AvatarId.SetValue(card.AvatarId);
  model.Note.SetValue(isSuggestion ? "friends_suggestion" : "friends_request");
  model.AcceptText.SetValue(isSuggestion ? "friends_ask" : "friends_accept");
  OnCommand(model.Accept, [=, this, &row, publicId = card.PublicId] {
    StartTask(isSuggestion ? Answer<Shared::InviteUserToFriendsRequest>(row, publicId)
                           : Answer<Shared::AcceptFriendsInviteRequest>(row, publicId));
  });
  OnCommand(model.Decline, [this, &row, publicId = card.PublicId] {
    StartTask(Answer<Shared::DeclineFriendsInviteRequest>(row, publicId));
  });
  return row;
}

void AddFriendsPanelViewModel::ShowTooltips() {
  std::vector<std::unique_ptr<IRewardObserver>> rewards;
  if (auto ofConnection = _social.ObserveConnectionReward()) {
    rewards.push_back(std::move(ofConnection));
    for (const Shared::ActionDescription* step : InvitationSteps(_user))
      rewards.push_back(std::make_unique<ActionRewardObserver>(_user, *step));
  }
  _shareTooltipUpdater.SetRewardObserver(std::make_unique<FristRewardObserver>(std::move(rewards)));
  _facebookTooltipUpdater.SetRewardObserver(_social.ObserveConnectionReward());
}

void AddFriendsPanelViewModel::SetInstanceIsActive(bool isActive) {
  MultipleViewModel::SetInstanceIsActive(isActive);
  // Only the first of a screen's tips comes up: both may name what connecting pays.
  _facebookTooltipUpdater.SetIsActive(isActive);
  _shareTooltipUpdater.SetIsActive(isActive);
}

template <class TRequest>
Awaiter<> AddFriendsPanelViewModel::Answer(AddFriendsListItemViewModel& row, std::int64_t publicId) {
  if (row.Model().IsResultAwaiting) co_return;
  row.Model().IsResultAwaiting.SetValue(true);
  const Shared::UserFriendsSharedData& friends = _user.ReadOnly().UserFriends;
  if (friends.ReceivedInvites.ContainsKey(publicId) || friends.Suggestions.ContainsKey(publicId)) {
    const Framework::Reply reply = co_await _commands.Send<TRequest>(publicId);
    // As where one of the two has too many friends. The player can try again later.
    if (!Replies::HasRun(reply)) co_return row.Model().IsResultAwaiting.SetValue(false);
  }
  row.LeavePlace();
  CheckIsEmpty();
}

void AddFriendsPanelViewModel::CheckIsEmpty() {
  const Shared::UserFriendsSharedData& friends = _user.ReadOnly().UserFriends;
  Model().IsEmpty.SetValue(friends.ReceivedInvites.Count() + friends.Suggestions.Count() == 0);
}

Awaiter<> AddFriendsPanelViewModel::FollowSocialNetwork() {
  for (;; co_await Engine::NextFrame()) {
    Model().FacebookConnectionState.SetValue(!_social.IsBusy() && _social.IsConnected());
    Model().InteractableFacebookSync.SetValue(_social.CanBePressed());
  }
}

}  // namespace Zendrik::Game
