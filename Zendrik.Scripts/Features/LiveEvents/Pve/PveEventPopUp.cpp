#include "Zendrik.Scripts/Features/LiveEvents/Pve/PveEventPopUp.h"

#include <fmt/format.h>

#include <ranges>

#include "Engine/Frames/Waits.h"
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

Awaiter<> PveEventTileUIPresenter::Init(const PveEventTileView& tile, int boost,
                                        std::optional<std::string> itemCounterId) {
  View()->Label->SetText(Translate(tile.Term));
  View()->RateLabel->SetText(
      fmt::format("{0}{1}", RollBetInfoConfiguration::GetRateSymbol(), _user.GetCounter("rate").Amount()));
  View()->Rarity->SetState(tile.Rarity);
  if (itemCounterId) {
    View()->EventItem->SetCounterId(*itemCounterId);
    View()->EventItemCountLabel->SetText(fmt::format("+{0}", tile.ItemAmount * boost));
  }
  Engine::Sprite* const icon = co_await _spriteLoader.LoadAssetAsync(tile.Icon);
  if (View()) View()->Icon->SetSprite(icon);
}

void PveEventPopUpWindowUIView::DeclareFields(Framework::Fields<PveEventPopUpWindowUIView> fields) {
  using Self = PveEventPopUpWindowUIView;
  MembersAfter<UIView, &Self::Name, &Self::ProgressLabel, &Self::PrizeLabel, &Self::BannerImage, &Self::Progress,
               &Self::TileViewsRoot, &Self::TileViewTemplate, &Self::Timer, &Self::PaletteStateGroup, &Self::Stage,
               &Self::CloseButtons, &Self::ItemTooltip, &Self::RewardTooltip, &Self::EventCounterItem, &Self::Reward>()(
      fields);
}

PveEventPopUpWindowUIPresenter::PveEventPopUpWindowUIPresenter(BlurController& blur, Shared::IUser& user,
                                                               AnalyticsModel& analytics, Engine::Scope& scope)
    : BlurSingletonUIPresenter(blur),
      _user(user),
      _analytics(analytics),
      _scope(scope),
      _rewardPresenter(BindChild(scope.Make<RewardContainerUIPresenter>())) {
  IsJustCapture = true;
}

void PveEventPopUpWindowUIPresenter::OnSetView() {
  View()->Owner().SetActive(false);
  _rewardPresenter.SetView(View()->Reward);
  _tiles.emplace(_scope, *View()->TileViewTemplate, *View()->TileViewsRoot);
}

Awaiter<> PveEventPopUpWindowUIPresenter::ShowEvent(PveEventModel& event) {
  const PveEventView* const look = co_await LoadEventView<PveEventView>(event.Id());
  if (!look) co_return;
  Engine::Sprite* const banner = co_await _spriteLoader.LoadAssetAsync(look->Banner);
  if (!co_await CreateInstanceIfRequiredAsync()) co_return;
  _event = &event;
  _look = look;
  View()->Name->SetText(Translate(look->Name));
  View()->BannerImage->SetSprite(banner);
  View()->PaletteStateGroup->SetState(look->Palette);
  View()->Timer->Set(event.GetRemainingTime());
  ShowProgress();
  ShowView();
  _analytics.SendScreenSwitch(event.Id());
}

void PveEventPopUpWindowUIPresenter::Subscribe() {
  for (const auto& button : View()->CloseButtons) OnClick(button, [this] { HideView(false); });
  if (!_event || _event->Event.Seen.Value()) return;
  _event->MarkSeen();
  StartTask(ShowBigReward());
}

Awaiter<> PveEventPopUpWindowUIPresenter::ShowBigReward() {
  co_await Engine::Seconds(0.3);  // for the window to come to rest
  View()->ItemTooltip->TryCreateTooltip();
}

void PveEventPopUpWindowUIPresenter::StateTick() {
  if (!ViewIsShowed().Value() || !_event) return;
  if (!_event->IsActive()) return HideView(false);
  View()->Timer->Set(_event->GetRemainingTime());
  if (_shown != GetProgress()) ShowProgress();
}

PveEventPopUpWindowUIPresenter::Progress PveEventPopUpWindowUIPresenter::GetProgress() const {
  const bool isBoosted = !_look->Booster.empty() && _user.GetEvent(_look->Booster).IsActive();
  return {_user.GetCounter(_event->Event.Description.Counter).Amount(), isBoosted ? _look->BoosterFactor : 1};
}

void PveEventPopUpWindowUIPresenter::ShowProgress() {
  _shown = GetProgress();
  MilestoneSegment segment = GetMilestoneSegment(_user, _event->Event.Milestones);
  const std::string hint = segment.IsDone ? "event_all_milestones" : _look->DescriptionLocale;
  SetUpMilestoneTooltip(*View()->RewardTooltip, segment, hint);
  SetUpBigRewardTooltip(*View()->ItemTooltip, _user, _event->Event.Milestones, hint);
  // What is found after the last prize counts on.
  if (segment.IsDone) segment.Current = segment.Max = _shown.Points - segment.Begin;
  View()->Stage->SetState(segment.IsDone);
  View()->Progress->SetFillAmount(segment.Share());
  View()->ProgressLabel->SetText(segment.Text());
  View()->PrizeLabel->SetText(Translate(_shown.Points == 0 ? "event_first_prize" : segment.PrizeTerm()));
  if (segment.Milestone) _rewardPresenter.Set(*segment.Milestone->CompleteReward);

  const auto item = PveEventModel::TryGetCounterId(segment.Milestone);
  View()->EventCounterItem->SetCounterId(item.value_or(""));
  _tiles->ReleaseAll();
  for (std::size_t place = 0; const PveEventTileView& tile : _look->TileViews | std::views::reverse) {
    PveEventTileUIPresenter& presenter = _tiles->GetOrCreate();
    presenter.View()->Owner().SetSiblingIndex(place++);
    Forget(presenter.Init(tile, _shown.Boost, item));
  }
}

}  // namespace Zendrik::Game
