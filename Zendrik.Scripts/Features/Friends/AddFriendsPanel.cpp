#include "Zendrik.Scripts/Features/Friends/AddFriendsPanel.h"

#include "Engine/Frames/Waits.h"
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
  OnCommand(Model().InviteByFacebook, [this] { _social.FacebookCommandHandler(); });
  Model().FacebookBlocked.SetValue(!_social.IsAvailable());
  StartTask(FollowSocialNetwork());
  ShowTooltips();

  const Shared::UserFriendsSharedData& friends = _user.ReadOnly().UserFriends;
  for (const auto& [id, request] : friends.ReceivedInvites) AddRow(PlayerCard::Of(request.User), false);
  for (const auto& [id, suggestion] : friends.Suggestions) AddRow(PlayerCard::Of(suggestion.User), true);
  Model().IsEmpty.SetValue(_rows.UnreleasedViewModels().empty());
  // A few rows need not take the whole second.
  const double seconds = std::min(0.1 * static_cast<double>(_rows.UnreleasedViewModels().size()), 1.0);
  StartTask(ShowWithIntervals(_rows.UnreleasedViewModels(), seconds));
}

void AddFriendsPanelViewModel::AddRow(const PlayerCard& card, bool isSuggestion) {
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
}

void AddFriendsPanelViewModel::ShowTooltips() {
  const std::vector<const Shared::ActionDescription*> steps = InvitationSteps(_user);
  const auto taken = static_cast<std::size_t>(StepsTakenOf(_user).Amount());
  auto nextStep = std::make_unique<IRewardObserver>();
  nextStep->Reward.SetValue(taken < steps.size() ? steps[taken]->Reward.get() : nullptr);
  _shareTooltipUpdater.HidesObject = _facebookTooltipUpdater.HidesObject = true;
  _shareTooltipUpdater.SetRewardObserver(std::move(nextStep));
  _facebookTooltipUpdater.SetRewardObserver(_social.ObserveConnectionReward());
  _shareTooltipUpdater.SetIsActive(true);
  _facebookTooltipUpdater.SetIsActive(true);
}

template <class TRequest>
Awaiter<> AddFriendsPanelViewModel::Answer(AddFriendsListItemViewModel& row, std::int64_t publicId) {
  if (row.Model().IsResultAwaiting) co_return;
  row.Model().IsResultAwaiting.SetValue(true);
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

Awaiter<> AddFriendsPanelViewModel::FollowSocialNetwork() {
  for (;; co_await Engine::NextFrame()) {
    Model().FacebookConnectionState.SetValue(!_social.IsBusy() && _social.IsConnected());
    Model().InteractableFacebookSync.SetValue(_social.CanFindFriends());
  }
}

}  // namespace Zendrik::Game
