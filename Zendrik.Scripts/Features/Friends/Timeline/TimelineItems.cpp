/*
 * Turns mails into the two kinds of timeline rows: what another player has done, and gifts that
 * can be collected. Both constructors copy the texts and ids from the mail into the model, so the
 * mail isn't needed afterwards. What depends on a view waits for HandleInstanceCreation: an action
 * row then loads its description and icon, and a gift row shows its counters.
 */
#include "Zendrik.Scripts/Features/Friends/Timeline/TimelineItems.h"

#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Mailbox/Mails.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Zendrik.Scripts/Common/Texts/TimeLocalization.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Friends/ProfileViewDescriptions.h"

namespace Zendrik::Game {
namespace {

// This class exists only so that the counters of a gift can have a template of their own.
struct TimelineCounterItemViewModel : CounterItemViewModel {
  using CounterItemViewModel::CounterItemViewModel;
};

const Register<ActionItemViewModel, RewardItemViewModel, TimelineCounterItemViewModel> classes;

// The text is worked out once, when the row is built, so it doesn't advance while the row is
// shown. Both times are in milliseconds: 1000 and 61000 are one minute apart.
std::string TimeAgoOf(const Shared::MailData& mail, const Shared::IUser& user) {
  return ConvertToTimeAgoShortTextFromMilliseconds(mail.Ts.Value(), user.Time().Now());
}

}  // namespace

// The mail says what another player has done, such as a raid.
ActionItemViewModel::ActionItemViewModel(const ViewParent& parent, const Shared::MailWithUserData& mail,
                                         Shared::IUser& user)
    : MultipleViewModel(parent), _iconId(mail.IconID()) {
  Model().Name.SetValue(mail.Name.Value().value_or(""));
  Model().TimeAgo.SetValue(TimeAgoOf(mail, user));

  // A friend is shown with the picture that they have now, and not with that from the time of the mail.
  const Shared::FriendSharedData* const known = user.ReadOnly().UserFriends.Friends.TryGetValue(mail.PlayerId.Value());
  // The mail's picture is used only for players who aren't in the friend list. A friend without a
  // picture gets an empty id, not the older picture.
  Model().AvatarId.SetValue((known ? known->User.Avatar : mail.Avatar).Value().value_or(""));

  // Only the first kind of loot has a place in the row.
  const auto* const heist = dynamic_cast<const Shared::HeistMailData*>(&mail);
  // Rows without loot end here with the resource fields untouched, so anything that all rows need
  // must be set above.
  if (!heist || heist->HeistedCounters.Count() == 0) return;
  const Shared::HeistedCounterData& loot = heist->HeistedCounters[0];
  Model().IsActiveResourceIcon.SetValue(true);
  Model().ResourceId.SetValue(loot.CounterId.Value().value_or(""));
  Model().ResourcesValue.SetValue(loot.Amount.Value());
}

ActionItemViewModel::~ActionItemViewModel() {
  // LoadLook sets _look, so a row that was never shown has nothing to release.
  if (_look) ViewDescriptionManager::Release(_look);
}

void ActionItemViewModel::HandleInstanceCreation() {
  Model().TooltipInstancer.Value()->GetActiveData<BigTextTooltipData>()->SetBigTextByType(_iconId);
  StartTask(LoadLook());
}

Awaiter<> ActionItemViewModel::LoadLook() {
  // Kept in a member, because the destructor must release it. The description appears before the
  // icon has loaded.
  _look = co_await ViewDescriptionManager::GetViewDescription<TimelineItemViewDescription>(_iconId);
  Model().Description.SetValue(_look->LocalizationKeyDescription);
  Model().ActivityIcon.SetValue(co_await _sprites.LoadAssetAsync(_look->Icon));
}

RewardItemViewModel::RewardItemViewModel(const ViewParent& parent, const Shared::RewardMailData& mail,
                                         Shared::IUser& user)
    : MultipleViewModel(parent), ID(mail.ID.Value()) {
  Model().Name.SetValue(mail.FriendName.Value().value_or(""));
  Model().AvatarId.SetValue(mail.FriendAvatar.Value().value_or(""));
  Model().TimeAgo.SetValue(TimeAgoOf(mail, user));
  // ClaimAsync sets this to false once TryClaim accepts the gift.
  Model().CanClaim.SetValue(true);

  const auto* const composite = dynamic_cast<const Shared::CompositeReward*>(mail.Reward().get());
  // A single reward becomes a list of one, so both cases share the loop. The reward must not be
  // null, since it is dereferenced below; GetMails leaves out gifts without one.
  for (const Shared::RewardPointer& reward : composite ? composite->Rewards : std::vector{mail.Reward()}) {
    _counters.emplace_back(std::make_unique<TimelineCounterItemViewModel>(Model().AwardContent, user))->Setup(*reward);
  }
}

void RewardItemViewModel::HandleInstanceCreation() {
  for (const auto& counter : _counters) counter->Show();
}

}  // namespace Zendrik::Game
