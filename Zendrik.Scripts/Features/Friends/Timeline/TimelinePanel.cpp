#include "Zendrik.Scripts/Features/Friends/Timeline/TimelinePanel.h"

#include "Engine/Text/Localization.h"
#include "Orvane.Local.Shared/Mailbox/Mails.h"
#include "Zendrik.Scripts/Features/Friends/Timeline/TimelineMails.h"

namespace Zendrik::Game {
namespace {

const Register<TimelinePanelViewModel> classes;

constexpr std::size_t ActionsAtOnce = 10;  // how many more rows appear when the player scrolls

}  // namespace

// Called when the tab is opened. Its rows are gifts, and "actions", which tell what other players have done.
void TimelinePanelViewModel::HandleInstanceCreation() {
  for (const Shared::MailData* mail : _mails.GetMails()) {
    AddRow(*mail);
    _mails.MarkAsRead(mail->ID.Value());
  }

  ShowActions();  // only the first ones; further rows get their views when the player scrolls to them
  _list = Model().TimlineContent.Value()->Owner().FindInParents<Engine::ScrollView>();
  Keep(_list->Changed.Listen(On<&TimelinePanelViewModel::OnScrolled>(this)));

  OnCommand(Model().ClaimAll, [this] {
    for (const auto& gift : _gifts) StartTask(ClaimAsync(*gift));
  });
  UpdateClaimAllButton();
}

void TimelinePanelViewModel::AddRow(const Shared::MailData& mail) {
  const auto* const gift = dynamic_cast<const Shared::RewardMailData*>(&mail);
  if (gift) {
    auto& row = *_gifts.emplace_back(std::make_unique<RewardItemViewModel>(Model().RewardContent, *gift, _user));
    OnCommand(row.Model().Claim, [this, &row] { StartTask(ClaimAsync(row)); });
    row.Show();
    return;
  }

  // An "action" tells what another player has done, such as a raid. There may be hundreds, so ShowActions shows them
  // later, a few at a time.
  const auto* const action = dynamic_cast<const Shared::MailWithUserData*>(&mail);
  if (action) _actions.push_back(std::make_unique<ActionItemViewModel>(Model().TimlineContent, *action, _user));
}

void TimelinePanelViewModel::HandleInstanceRelease() {
  _actions.clear();
  _gifts.clear();
  _shownActions = 0;
}

// Called when the tab is opened, and whenever the player comes near the end of the list.
void TimelinePanelViewModel::ShowActions() {
  const std::size_t end = std::min(_shownActions + ActionsAtOnce, _actions.size());
  while (_shownActions < end) {
    ActionItemViewModel& next = *_actions[_shownActions];
    ++_shownActions;
    next.Show();
  }
}

// There may be hundreds of rows, and most are never looked at. `position.Y` is 1 at the top of the list, and 0 at its
// end.
void TimelinePanelViewModel::OnScrolled(Engine::Vector2 position) {
  const float pageHeight = _list->Viewport().Area().Size().Y;
  const float heightBelow = (_list->Content()->Area().Size().Y - pageHeight) * position.Y;
  if (heightBelow < pageHeight) ShowActions();
}

Awaiter<> TimelinePanelViewModel::ClaimAsync(RewardItemViewModel& gift) {
  const std::optional<Awaiter<>> answer = _mails.TryClaim(gift.ID);
  if (!answer) co_return;  // the player has already collected this gift
  gift.Model().CanClaim.SetValue(false);
  co_await *answer;
  gift.Hide([this] { UpdateClaimAllButton(); });
}

void TimelinePanelViewModel::UpdateClaimAllButton() {
  const auto giftsLeft = std::ranges::count_if(_gifts, [](const auto& gift) { return gift->IsShowed(); });
  Model().CollectAllText.SetValue(
      Engine::Localization::Translate("timeline_claim_all", {{"COUNT", std::to_string(giftsLeft)}}));
  Model().HasRewardItems.SetValue(giftsLeft > 0);

  // Besides the gifts, the tab lists what other players have done, such as raids (_actions).
  constexpr int filledTab = 0, emptyTab = 1;
  const bool isEmpty = giftsLeft == 0 && _actions.empty();
  Model().StateIndex.SetValue(isEmpty ? emptyTab : filledTab);
}

}  // namespace Zendrik::Game
