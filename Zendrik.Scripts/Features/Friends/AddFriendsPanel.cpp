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

  _rowsLeft = 0;
  StartTask(ShowRows());
  CheckIsEmpty();  // if there is nobody to list, the tab says so
}

Awaiter<> AddFriendsPanelViewModel::ShowRows() {
  const Shared::UserFriendsSharedData& friends = _user.ReadOnly().UserFriends;
  std::vector<AddFriendsListItemViewModel*> invites, suggestions;
  for (const auto& [id, request] : friends.ReceivedInvites) {
    invites.push_back(&AddRow(PlayerCard::Of(request.User), /*isSuggestion=*/false));
  }
  for (const auto& [id, suggestion] : friends.Suggestions) {
    suggestions.push_back(&AddRow(PlayerCard::Of(suggestion.User), /*isSuggestion=*/true));
  }

  co_await _showing.Own(ShowWithIntervals(invites, TOTAL_DURATION_SHOW));
  co_await _showing.Own(ShowWithIntervals(suggestions, TOTAL_DURATION_SHOW));
}

// Adds a row for a player who wants to become a friend, with a button to accept and one to decline. If the server has
// only suggested this player, the first button asks them to become friends, and the second removes the suggestion.
AddFriendsListItemViewModel& AddFriendsPanelViewModel::AddRow(const PlayerCard& card, bool isSuggestion) {
  AddFriendsListItemViewModel& row = _rows.Get();
  ++_rowsLeft;
  AddFriendsListItemModel& model = row.Model();
  model.Nickname.SetValue(card.Name);
  model.AvatarId.SetValue(card.AvatarId);
  model.Note.SetValue(isSuggestion ? "friends_suggestion" : "friends_request");
  model.AcceptText.SetValue(isSuggestion ? "friends_ask" : "friends_accept");
  OnCommand(model.Accept, [=, this, &row, publicId = card.PublicId] {
    if (isSuggestion) {
      StartTask(Answer<Shared::InviteUserToFriendsRequest>(row, publicId));
    } else {
      StartTask(Answer<Shared::AcceptFriendsInviteRequest>(row, publicId));
    }
  });
  OnCommand(model.Decline, [this, &row, publicId = card.PublicId] {
    StartTask(Answer<Shared::DeclineFriendsInviteRequest>(row, publicId));
  });
  return row;
}

void AddFriendsPanelViewModel::ShowTooltips() {
  _shareTooltipUpdater.SetRewardObserver(std::make_unique<FristRewardObserver>(RewardsForFriends()));
  _facebookTooltipUpdater.SetRewardObserver(_social.ObserveConnectionReward());
}

// The tooltip of the button for invitations shows the first of these rewards that the player can still get. They get
// one for connecting the game with the social network, and others for friends whom they have invited.
std::vector<std::unique_ptr<IRewardObserver>> AddFriendsPanelViewModel::RewardsForFriends() const {
  std::vector<std::unique_ptr<IRewardObserver>> rewards;
  std::unique_ptr<IRewardObserver> connectionReward = _social.ObserveConnectionReward();
  if (!connectionReward) return rewards;  // without a reward for connecting, the tooltip isn't used at all
  rewards.push_back(std::move(connectionReward));
  for (const Shared::ActionDescription* step : InvitationSteps(_user)) {
    rewards.push_back(std::make_unique<ActionRewardObserver>(_user, *step));
  }
  return rewards;
}

void AddFriendsPanelViewModel::SetInstanceIsActive(bool isActive) {
  MultipleViewModel::SetInstanceIsActive(isActive);
  // Only the first of the two tooltips that has a reward opens by itself.
  _facebookTooltipUpdater.SetIsActive(isActive);
  _shareTooltipUpdater.SetIsActive(isActive);
}

// `TRequest` accepts or declines the other player's request, or asks a suggested player to become friends.
template <class TRequest>
Awaiter<> AddFriendsPanelViewModel::Answer(AddFriendsListItemViewModel& row, std::int64_t publicId) {
  if (row.Model().IsResultAwaiting) co_return;  // the player has already pressed a button in this row
  row.Model().IsResultAwaiting.SetValue(true);

  // The list isn't updated while it is open, so the other player's request may not exist anymore.
  const Shared::UserFriendsSharedData& friends = _user.ReadOnly().UserFriends;
  const bool canAnswer = friends.ReceivedInvites.ContainsKey(publicId) || friends.Suggestions.ContainsKey(publicId);
  if (canAnswer) {
    const Framework::Reply reply = co_await _commands.Send<TRequest>(publicId);
    if (!Replies::HasRun(reply)) {
      // The server refuses, for example, if one of the two has too many friends. The player can try it again later.
      row.Model().IsResultAwaiting.SetValue(false);
      co_return;
    }
  }
  row.LeavePlace();  // hides the row, but no other row moves up, where the player might press it by mistake
  --_rowsLeft;
  CheckIsEmpty();
}

Awaiter<> AddFriendsPanelViewModel::FollowSocialNetwork() {
  while (true) {  // StartTask, which has started this function, ends it when the tab closes
    Model().FacebookConnectionState.SetValue(!_social.IsBusy() && _social.IsConnected());
    Model().InteractableFacebookSync.SetValue(_social.CanBePressed());
    co_await Engine::NextFrame();
  }
}

}  // namespace Zendrik::Game
