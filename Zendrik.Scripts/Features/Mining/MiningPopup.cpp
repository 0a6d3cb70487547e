#include "Zendrik.Scripts/Features/Mining/MiningPopup.h"

#include <fmt/format.h>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Prices/AFKSkipPrice.h"
#include "Orvane.Local.Shared/Stashes/StashData.h"
#include "Zendrik.Scripts/Features/Mining/MiningRewards.h"
#include "Zendrik.Scripts/Features/Mining/PaySkip.h"
#include "Zendrik.Scripts/Features/Rewards/Views/CounterItemViews.h"
#include "Zendrik.Scripts/Interface/Progress/Counting.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"

namespace Zendrik::Game {
namespace {

namespace Clips = DataBinding::AnimationExtension;

const Register<CharacterSendSupplyUIComponent, AutoRewardPopUpUIComponent> classes;
const Services<AutoRewardPopUpNViewModel, AutoRewardPopUpFactory> services;

constexpr const char *PanelShowClip = "AutorewardNpcPanel_show", *PanelDownClip = "Autoreward_npcPanel_down";

std::string WithMetric(std::int64_t count, const char* term) {
  return std::to_string(count) + Engine::Localization::Translate(term);
}

std::string SkipText(std::int64_t period) {
  const std::int64_t hours = IAfkMiningData::WholeHours(period);
  const std::string time =
      hours < 1 ? WithMetric(period / 60'000, "metric_minutes") : WithMetric(hours, "metric_hours");
  return Engine::Localization::Translate("skip_time_button", {{"TIME", time}});
}

std::string CooldownText(std::int64_t period) {
  const std::int64_t hours = IAfkMiningData::WholeHours(period), minutes = period / 60'000 % 60;
  if (hours < 1) return WithMetric(minutes + 1, "metric_minutes");
  return WithMetric(hours, "metric_hours") + " " + WithMetric(minutes, "metric_minutes");
}

}  // namespace

AutoRewardPopUpNViewModel::AutoRewardPopUpNViewModel(IUIFeedbackContext& feedback, Shared::IUser& user,
                                                     IAfkMiningData& mining, AFKPaymentService& offers,
                                                     PaySkipTimeAFKViewModel& paySkip,
                                                     AutoRewardSkipTimeRewardController& rewards,
                                                     AnalyticsModel& analytics)
    : BackButtonViewModel(feedback),
      _user(user),
      _mining(mining),
      _offers(offers),
      _paySkip(paySkip),
      _rewards(rewards),
      _analytics(analytics) {
  Listen(paySkip.OnSuccessfulBuy, [this] { SkipTime(); });
}

void AutoRewardPopUpNViewModel::Refresh() {
  const Shared::AFKSkipPrice price;
  const auto supplyIn = [this](const char* stash) { return _user.GetStash(stash).GetCounter("supply").Amount(); };
  SupplyRewardField.SetValue(supplyIn("afk_stash") + supplyIn("supply_stash"));
  BuilderLevelField.SetValue(_user.GetCounter("afk_rewards_level").Amount());
  MiningPerMinute.SetValue(_mining.CalcMiningPerMinute());
  TotalPeriodField.SetValue(_mining.TotalPeriod());
  ElapsedPeriodField.SetValue(_mining.NormalizedPeriod());
  SkipPeriodField.SetValue(_mining.SkipPeriod());
  CooldownPeriodField.SetValue(_mining.SkipCooldown());
  CanClaimField.SetValue(_user.GetCounter("last_processed_mining_amount").Amount() > 0);
  CanSkipField.SetValue(price.Check(_user).IsRight() || _offers.HasAvailableOffer());
  EnableCooldownLabelField.SetValue(TotalPeriodField.Value() > 0 && price.FreePrice.Check(_user).IsLeft());
}

Awaiter<> AutoRewardPopUpNViewModel::Activate() {
  Refresh();
  _analytics.SendScreenSwitch("auto_reward_popup");
  return BackButtonViewModel::Activate();
}

void AutoRewardPopUpNViewModel::OnActivateState(CancellationToken) {
  if (!ShowAtStateActivate.Value()) return;
  Open();
  ShowAtStateActivate.SetValue(false);
}

void AutoRewardPopUpNViewModel::HandleBackButtonInternal() {
  if (IsActiveCloseBtnField.Value()) Close();
}

void AutoRewardPopUpNViewModel::ClaimReward() {
  _rewards.ExecuteAfkMiningAction<AutominingRewardStash>("claim_afk_reward");
  ClearRewards.Call();
  Close();
}

void AutoRewardPopUpNViewModel::TrySkipTime() {
  if (Shared::AFKSkipPrice().Check(_user).IsRight()) {
    SkipTime();
  } else if (_offers.HasAvailableOffer()) {
    _paySkip.Show();
  } else {
    return;
  }
  Close();
}

void AutoRewardPopUpNViewModel::SkipTime() {
  _rewards.ExecuteAfkMiningAction<AutominingSkipTimeRewardStash>("afk_skip_time");
}

void CharacterSendSupplyUIComponent::DeclareFields(Framework::Fields<CharacterSendSupplyUIComponent> fields) {
  using Self = CharacterSendSupplyUIComponent;
  Members<&Self::Animation, &Self::NPCIcon, &Self::AmountText, &Self::NPCNameText>()(fields);
}

void CharacterSendSupplyUIComponent::DeclareMethods(Engine::Methods<CharacterSendSupplyUIComponent> methods) {
  methods("CompleteDownAnimation", &CharacterSendSupplyUIComponent::CompleteDownAnimation);
}

void AutoRewardPopUpUIComponent::DeclareFields(Framework::Fields<AutoRewardPopUpUIComponent> fields) {
  using Self = AutoRewardPopUpUIComponent;
  Members<&Self::RewardBlank, &Self::RewardParent, &Self::ElapsedTime, &Self::SupplyPerMinute, &Self::SkipTimer,
          &Self::Price, &Self::SupplyComponent, &Self::MaxTime, &Self::LvlLocalizeParams, &Self::ItemsPanel,
          &Self::TimerState, &Self::Claim, &Self::SkipTime, &Self::ButtonClose, &Self::Progress, &Self::ShowAnimation,
          &Self::ShowAtStartDelay>()(fields);
}

void AutorewardPopUpView::BindViewModel() {
  AutoRewardPopUpUIComponent& view = Instance();
  AutoRewardPopUpNViewModel& mine = ViewModel();
  Follow(mine.BuilderLevelField,
         [&view](std::int64_t level) { view.LvlLocalizeParams->SetParameterValue("LEVEL", std::to_string(level)); });
  Follow(mine.MiningPerMinute, [&view](std::int64_t rate) {
    view.SupplyPerMinute->SetText(
        fmt::format("+{}/{}", NumberFormatter::AsReward(rate), Engine::Localization::Translate("metric_minutes")));
  });
  Follow(mine.TotalPeriodField, [&view](std::int64_t total) {
    view.MaxTime->SetParameterValue("TIME", WithMetric(IAfkMiningData::WholeHours(total), "metric_hours"));
  });
  Follow(mine.ElapsedPeriodField, [&view, &mine](std::int64_t elapsed) {
    view.ElapsedTime->SetText(IAfkMiningData::ClockText(elapsed));
    view.Progress->SetFillAmount(float(elapsed) / float(std::max<std::int64_t>(mine.TotalPeriodField.Value(), 1)));
  });
  Follow(mine.SkipPeriodField, [&view](std::int64_t period) { view.Price->SetText(SkipText(period)); });
  Follow(mine.CooldownPeriodField, [&view](std::int64_t period) { view.SkipTimer->SetText(CooldownText(period)); });
  Follow(mine.EnableCooldownLabelField, [&view](bool isUsedUp) { view.TimerState->SetState(isUsedUp); });
  Follow(mine.CanSkipField, [&view](bool can) { view.SkipTime->SetInteractable(can); });
  Follow(mine.CanClaimField, [&view](bool can) { view.Claim->SetInteractable(can); });
  Follow(mine.IsActiveCloseBtnField, Ref<Engine::Object>(view.ButtonClose->Owner()));
  Follow(mine.SupplyRewardField, [this](std::int64_t) { OnSupplyChanged(); });
  // On from wherever the last count has come to.
  Listen(view.SupplyComponent->OnCanStartCounterAnimationEvent, [this] {
    _count.Stop();
    _count.Start(AnimateValue(_shownSupply, ViewModel().SupplyRewardField.Value(), 0.4f,
                              [this](std::int64_t supply) { ShowSupply(supply); }));
  });
  Listen(mine.CharacterSendSupplyTrigger, [this](const SentSupply& sent) { OnSupplySent(sent); });
  Listen(mine.ClearRewards, [this] { RemovePanels(); });

  OnClick(view.ButtonClose, [&mine] { mine.Close(); });
  OnClick(view.SkipTime, [&mine] { mine.TrySkipTime(); });
  OnClick(view.Claim, [&mine] { mine.ClaimReward(); });
  if (mine.IsShown().Value()) Activate();
}

void AutorewardPopUpView::Activate() {
  ActivationView::Activate();
  _whileShown.Stop();
  _whileShown.Start(PlayShow(ViewModel().ShowAtStateActivate.Value() ? Instance().ShowAtStartDelay : 0));
}

Awaiter<> AutorewardPopUpView::PlayShow(float delay) {
  Clips::Reset(*Instance().ShowAnimation);
  if (delay > 0) co_await Engine::Seconds(delay);
  if (Root()) Clips::PlayFromStart(*Instance().ShowAnimation);
}

void AutorewardPopUpView::Deactivate() {
  _whileShown.Stop();
  _count.Stop();
  if (!Root()) return;
  for (const auto& panel : _panels) Clips::SetLastFrame(*panel->Animation, PanelShowClip);
  Clips::SetLastFrame(*Instance().SupplyComponent->Animation);
  ActivationView::Deactivate();
  _isSliding = false;
  for (const SentSupply& sent : std::exchange(_waiting, {})) PlacePanel(sent);
  OnSupplyChanged();
}

void AutorewardPopUpView::OnSupplyChanged() {
  const std::int64_t supply = ViewModel().SupplyRewardField.Value();
  Instance().ItemsPanel->SetState(supply < 1);
  if (!Instance().SupplyComponent->IsActiveInScene()) return ShowSupply(supply);
  Clips::PlayFromStart(*Instance().SupplyComponent->Animation);
}

void AutorewardPopUpView::ShowSupply(std::int64_t supply) {
  _shownSupply = supply;
  if (Root()) Instance().SupplyComponent->Value->SetText(NumberFormatter::AsReward(supply));
}

void AutorewardPopUpView::OnSupplySent(const SentSupply& sent) {
  if (!Instance().RewardParent->IsActiveInScene()) return void(PlacePanel(sent));
  _waiting.push_back(sent);
  if (!_isSliding) SlideInNext();
}

void AutorewardPopUpView::SlideInNext() {
  _isSliding = !_waiting.empty();
  if (!_isSliding) return;
  const CharacterSendSupplyUIComponent& newest = PlacePanel(_waiting.front());
  _waiting.pop_front();
  for (const auto& panel : _panels) {
    Clips::PlayFromStart(*panel->Animation, panel.Get() == &newest ? PanelShowClip : PanelDownClip);
  }
}

CharacterSendSupplyUIComponent& AutorewardPopUpView::PlacePanel(const SentSupply& sent) {
  Ref<CharacterSendSupplyUIComponent> panel;
  if (_panels.size() < MaxItemsInCache) {
    panel = Instance()
                .RewardParent->AddChild(Instance().RewardBlank->Owner().Clone())
                .Find<CharacterSendSupplyUIComponent>();
    // All of them move at once, and the newest speaks for them.
    Listen(panel->CompleteShowAnimationEvent, [this, panel] {
      if (!_panels.empty() && panel == _panels.back()) SlideInNext();
    });
  } else {
    panel = _panels.front();
    _panels.pop_front();
  }
  _panels.push_back(panel);
  panel->NPCIcon->SetSprite(sent.Icon);
  panel->NPCNameText->SetText(sent.Name);
  panel->AmountText->SetText(std::to_string(sent.Amount));
  panel->Owner().SetSiblingIndex(0);
  panel->Owner().SetActive(true);
  return *panel;
}

void AutorewardPopUpView::RemovePanels() {
  for (const auto& panel : std::exchange(_panels, {})) Engine::Destroy(panel->Owner());
  _waiting.clear();
  _isSliding = false;
}

}  // namespace Zendrik::Game
