#include "Zendrik.Scripts/Features/LiveEvents/Pve/PveEventPopUp.h"

#include <fmt/format.h>

#include <ranges>

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/Board/Rolls/RollBets.h"
#include "Zendrik.Scripts/Features/LiveEvents/EventLooks.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/EventModels.h"
#include "Zendrik.Scripts/Features/LiveEvents/Progress/Milestones.h"
#include "Zendrik.Scripts/Features/Rewards/Views/RewardContainer.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipInstancer.h"
#include "Zendrik.Scripts/Interface/ValueViews/CounterIcons.h"
#include "Zendrik.Scripts/Interface/Values/TimerView.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"

namespace Zendrik::Game {
namespace {
const Register<PveEventTileUIView, PveEventPopUpWindowUIView> classes;
const Services<PveEventTileUIPresenter, PveEventPopUpWindowUIPresenter> services;
}  // namespace

void PveEventTileUIView::DeclareFields(Framework::Fields<PveEventTileUIView> fields) {
  using Self = PveEventTileUIView;
  MembersAfter<UIView, &Self::Label, &Self::EventItemCountLabel, &Self::RateLabel, &Self::Icon, &Self::Rarity,
               &Self::EventItem>()(fields);
}

// The player's bet ("rate") multiplies the items that the tile gives.
Awaiter<> PveEventTileUIPresenter::Init(const PveEventTileView& tile, std::optional<std::string> itemCounterId) {
  View()->Label->SetText(Translate(tile.Term));
  View()->RateLabel->SetText(
      fmt::format("{0}{1}", RollBetInfoConfiguration::GetRateSymbol(), _user.GetCounter("rate").Amount()));
  View()->Rarity->SetState(tile.Rarity);
  if (itemCounterId) {
    View()->EventItem->SetCounterId(*itemCounterId);
    View()->EventItemCountLabel->SetText(fmt::format("+{0}", tile.ItemAmount));
  }
  Engine::Sprite* const icon = co_await _spriteLoader.LoadAssetAsync(tile.Icon);
  if (View()) View()->Icon->SetSprite(icon);  // the window may have been destroyed meanwhile
}

void PveEventPopUpWindowUIView::DeclareFields(Framework::Fields<PveEventPopUpWindowUIView> fields) {
  using Self = PveEventPopUpWindowUIView;
  MembersAfter<UIView, &Self::Name, &Self::ProgressLabel, &Self::BannerImage, &Self::Progress, &Self::TileViewsRoot,
               &Self::TileViewTemplate, &Self::Timer, &Self::PaletteStateGroup, &Self::CloseButtons, &Self::ItemTooltip,
               &Self::RewardTooltip, &Self::EventCounterItem, &Self::Reward>()(fields);
}

PveEventPopUpWindowUIPresenter::PveEventPopUpWindowUIPresenter(BlurController& blur, Shared::IUser& user,
                                                               AnalyticsModel& analytics, Engine::Scope& scope)
    : BlurSingletonUIPresenter(blur),
      _user(user),
      _analytics(analytics),
      _scope(scope),
      _rewardPresenter(BindChild(scope.Make<RewardContainerUIPresenter>())) {
  IsJustCapture = true;  // the game stands still behind the window, but isn't blurred
}

void PveEventPopUpWindowUIPresenter::OnSetView() {
  View()->Owner().SetActive(false);
  _rewardPresenter.SetView(View()->Reward);
  _tiles.emplace(_scope, *View()->TileViewTemplate, *View()->TileViewsRoot);
}

// The event is a hunt, in which the player finds items on the board, and gets prizes for them.
Awaiter<> PveEventPopUpWindowUIPresenter::ShowEvent(PveEventModel& event) {
  const PveEventView* const look = co_await LoadEventView<PveEventView>(event.Id());
  Engine::Sprite* const banner = co_await _spriteLoader.LoadAssetAsync(look->Banner);
  const bool isLoaded = co_await CreateInstanceIfRequiredAsync();
  if (!isLoaded) co_return;

  _event = &event;
  _hint = look->DescriptionLocale;  // a text that UpdateProgress puts into the tooltips
  View()->Name->SetText(Translate(look->Name));
  View()->BannerImage->SetSprite(banner);
  View()->PaletteStateGroup->SetState(look->Palette);
  View()->Timer->Set(event.GetRemainingTime());
  UpdateProgress();
  ShowTiles(*look);
  ShowView();
  _analytics.SendScreenSwitch(event.Id());
}

// `look` lists the tiles from the last to the first.
void PveEventPopUpWindowUIPresenter::ShowTiles(const PveEventView& look) {
  // Find the counter of the event's items, because it has their icon. The next milestone names this counter: the player
  // reaches the milestone by finding enough items.
  const MilestoneSegment segment = GetMilestoneSegment(_user, _event->Event.Milestones);
  const std::optional<std::string> itemCounterId = PveEventModel::TryGetCounterId(segment.Milestone);
  View()->EventCounterItem->SetCounterId(itemCounterId.value_or(""));

  // The entries that the window had the last time are used again.
  _tiles->ReleaseAll();
  std::size_t place = 0;
  for (const PveEventTileView& tile : look.TileViews | std::views::reverse) {
    PveEventTileUIPresenter& presenter = _tiles->GetOrCreate();
    presenter.View()->Owner().SetSiblingIndex(place);
    ++place;
    Forget(presenter.Init(tile, itemCounterId));
  }
}

// Called when the window opens.
void PveEventPopUpWindowUIPresenter::Subscribe() {
  for (const auto& button : View()->CloseButtons) OnClick(button, [this] { HideView(/*useAnimation=*/false); });
  IntroduceIfNew();
}

// The tooltip shows the event's last prize, so that the player knows what they can win.
void PveEventPopUpWindowUIPresenter::IntroduceIfNew() {
  const bool isNew = _event && !_event->Event.Seen.Value();
  if (!isNew) return;
  _event->MarkSeen();
  View()->ItemTooltip->TryCreateTooltip();
}

void PveEventPopUpWindowUIPresenter::StateTick() {
  if (!ViewIsShowed().Value() || !_event) return;
  if (!_event->IsActive()) {
    HideView(/*useAnimation=*/false);
    return;
  }
  View()->Timer->Set(_event->GetRemainingTime());
  const std::int64_t items = _user.GetCounter(_event->Event.Description.Counter).Amount();
  if (items != _shownItems) UpdateProgress();
}

// Shows how many of the items for the next prize the player has found, such as "3 / 10", and what the prizes are.
void PveEventPopUpWindowUIPresenter::UpdateProgress() {
  _shownItems = _user.GetCounter(_event->Event.Description.Counter).Amount();
  MilestoneSegment segment = GetMilestoneSegment(_user, _event->Event.Milestones);
  const bool hasAllPrizes = segment.IsDone;
  if (hasAllPrizes) {
    // The player can still find items. So the bar stays full, and both numbers grow: after "12 / 12" comes "13 / 13".
    segment.Current = _shownItems - segment.Begin;
    segment.Max = segment.Current;
  }
  View()->Progress->SetFillAmount(segment.Share());
  View()->ProgressLabel->SetText(segment.Text());
  ShowPrizes(segment);
}

// One tooltip tells about the next prize, and another one about the last prize.
void PveEventPopUpWindowUIPresenter::ShowPrizes(const MilestoneSegment& segment) {
  if (segment.Milestone) _rewardPresenter.Set(*segment.Milestone->CompleteReward);
  const bool hasNextPrize = segment.Milestone && !segment.IsDone;
  if (hasNextPrize) SetUpMilestoneTooltip(*View()->RewardTooltip, _user, *segment.Milestone, _hint);
  SetUpBigRewardTooltip(*View()->ItemTooltip, _user, _event->Event.Milestones, _hint);
}

}  // namespace Zendrik::Game
