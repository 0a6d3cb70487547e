#include "Zendrik.Scripts/Features/Friends/Timeline/TimelinePanel.h"

#include "Engine/Text/Localization.h"
#include "Orvane.Local.Shared/Mailbox/Mails.h"
#include "Zendrik.Scripts/Features/Friends/Timeline/TimelineMails.h"

namespace Zendrik::Game {
namespace {

const Register<TimelinePanelViewModel> classes;

constexpr std::size_t ActionsAtOnce = 10;

}  // namespace

void TimelinePanelViewModel::HandleInstanceCreation() {
  for (const Shared::MailData* mail : _mails.GetMails()) {
    if (const auto* const gift = dynamic_cast<const Shared::RewardMailData*>(mail)) {
      auto& item = *_gifts.emplace_back(std::make_unique<RewardItemViewModel>(Model().RewardContent, *gift, _user));
      OnCommand(item.Model().Claim, [this, &item] { StartTask(ClaimAsync(item)); });
      item.Show();
    } else if (const auto* const action = dynamic_cast<const Shared::MailWithUserData*>(mail)) {
      _actions.push_back(std::make_unique<ActionItemViewModel>(Model().TimlineContent, *action, _user));
    }
    _mails.MarkAsRead(mail->ID.Value());
  }
  ShowActions();
  _list = Model().TimlineContent.Value()->Owner().FindInParents<Engine::ScrollView>();
  Keep(_list->Changed.Listen(On<&TimelinePanelViewModel::OnScrolled>(this)));
  OnCommand(Model().ClaimAll, [this] {
    for (const auto& gift : _gifts) StartTask(ClaimAsync(*gift));
  });
  UpdateClaimAllButton();
}

void TimelinePanelViewModel::HandleInstanceRelease() {
  _actions.clear();
  _gifts.clear();
  _shownActions = 0;
}

void TimelinePanelViewModel::ShowActions() {
  const std::size_t end = std::min(_shownActions + ActionsAtOnce, _actions.size());
  while (_shownActions < end) _actions[_shownActions++]->Show();
}

// There may be hundreds, and few are ever scrolled to: a row is made when it is less than a page away.
void TimelinePanelViewModel::OnScrolled(Engine::Vector2 position) {
  const float page = _list->Viewport().Area().Size().Y;
  if ((_list->Content()->Area().Size().Y - page) * position.Y < page) ShowActions();
}

Awaiter<> TimelinePanelViewModel::ClaimAsync(RewardItemViewModel& gift) {
  const std::optional<Awaiter<>> answer = _mails.TryClaim(gift.ID);
  if (!answer) co_return;
  gift.Model().CanClaim.SetValue(false);
  co_await *answer;
  // The list of gifts goes with the last one.
  gift.Hide([this] { UpdateClaimAllButton(); });
}

void TimelinePanelViewModel::UpdateClaimAllButton() {
  const auto count = std::ranges::count_if(_gifts, [](const auto& gift) { return gift->IsShowed(); });
  Model().CollectAllText.SetValue(
      Engine::Localization::Translate("timeline_claim_all", {{"COUNT", std::to_string(count)}}));
  Model().HasRewardItems.SetValue(count > 0);
  Model().StateIndex.SetValue(count == 0 && _actions.empty());
}

}  // namespace Zendrik::Game
