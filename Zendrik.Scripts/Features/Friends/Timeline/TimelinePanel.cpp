#include "Zendrik.Scripts/Features/Friends/Timeline/TimelinePanel.h"

#include "Engine/Text/Localization.h"
#include "Orvane.Local.Shared/Mailbox/Mails.h"
#include "Zendrik.Scripts/Features/Friends/Timeline/TimelineMails.h"

namespace Zendrik::Game {
namespace {

const Register<TimelinePanelViewModel> classes;

constexpr std::size_t ActionsAtOnce = 10;  // how many more rows appear when the player scrolls

}  // namespace

// Called when the tab is opened. Creates a row for each mail, and connects the buttons.
void TimelinePanelViewModel::HandleInstanceCreation() {
  for (const Shared::MailData* mail : _mails.GetMails()) {
    AddRow(*mail);
    _mails.MarkAsRead(mail->ID.Value());
  }

  // Create the views of the first rows. Further rows get theirs when the player scrolls to them: see OnScrolled.
  ShowActions();
  _list = Model().TimlineContent.Value()->Owner().FindInParents<Engine::ScrollView>();
  Keep(_list->Changed.Listen(On<&TimelinePanelViewModel::OnScrolled>(this)));

  OnCommand(Model().ClaimAll, [this] {
    for (const auto& gift : _gifts) StartTask(ClaimAsync(*gift));
  });
  UpdateClaimAllButton();
}

// Creates a row for this mail. Each mail is either a gift, or tells what another player has done. Gifts are in the
// upper list, and the others are in the lower one.
void TimelinePanelViewModel::AddRow(const Shared::MailData& mail) {
  const auto* const gift = dynamic_cast<const Shared::RewardMailData*>(&mail);
  if (gift) {
    auto& row = *_gifts.emplace_back(std::make_unique<RewardItemViewModel>(Model().RewardContent, *gift, _user));
    OnCommand(row.Model().Claim, [this, &row] { StartTask(ClaimAsync(row)); });
    row.Show();
    return;
  }

  const auto* const action = dynamic_cast<const Shared::MailWithUserData*>(&mail);
  if (action) _actions.push_back(std::make_unique<ActionItemViewModel>(Model().TimlineContent, *action, _user));
}

void TimelinePanelViewModel::HandleInstanceRelease() {
  _actions.clear();
  _gifts.clear();
  _shownActions = 0;
}

// Each row of the list tells what another player has done. Shows the next few rows. Called when the tab is opened, and
// whenever the player comes near the end of the list.
void TimelinePanelViewModel::ShowActions() {
  const std::size_t end = std::min(_shownActions + ActionsAtOnce, _actions.size());
  while (_shownActions < end) {
    ActionItemViewModel& next = *_actions[_shownActions];
    ++_shownActions;
    next.Show();
  }
}

// Called when the player scrolls the list. There may be hundreds of rows, and most are never looked at. So further rows
// get their views only when less than one page is left below. `position.Y` is 1 at the top of the list, and 0 at its
// end.
void TimelinePanelViewModel::OnScrolled(Engine::Vector2 position) {
  const float pageHeight = _list->Viewport().Area().Size().Y;
  const float heightBelow = (_list->Content()->Area().Size().Y - pageHeight) * position.Y;
  if (heightBelow < pageHeight) ShowActions();
}

// Called when the player presses the button of a gift. Gives the player the gift, and hides its row when the server has
// answered.
Awaiter<> TimelinePanelViewModel::ClaimAsync(RewardItemViewModel& gift) {
  const std::optional<Awaiter<>> answer = _mails.TryClaim(gift.ID);
  if (!answer) co_return;  // the player has already collected this gift
  gift.Model().CanClaim.SetValue(false);
  co_await *answer;
  gift.Hide([this] { UpdateClaimAllButton(); });
}

// Shows on the button how many gifts are left. After the last one, the whole list of gifts is hidden.
void TimelinePanelViewModel::UpdateClaimAllButton() {
  const auto giftsLeft = std::ranges::count_if(_gifts, [](const auto& gift) { return gift->IsShowed(); });
  Model().CollectAllText.SetValue(
      Engine::Localization::Translate("timeline_claim_all", {{"COUNT", std::to_string(giftsLeft)}}));
  Model().HasRewardItems.SetValue(giftsLeft > 0);

  // If there are no other mails either, the tab says that it is empty.
  constexpr int filledTab = 0, emptyTab = 1;
  const bool isEmpty = giftsLeft == 0 && _actions.empty();
  Model().StateIndex.SetValue(isEmpty ? emptyTab : filledTab);
}

}  // namespace Zendrik::Game
