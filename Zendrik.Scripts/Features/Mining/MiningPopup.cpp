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

// Returns a number with its unit, such as "5h". `term` is the key of the unit's text.
std::string WithMetric(std::int64_t count, const char* term) {
  return std::to_string(count) + Engine::Localization::Translate(term);
}

std::int64_t WholeMinutes(std::int64_t period) {
  return period / 60'000;
}

// Returns the text of the button for a skip, which gives the player several hours' supplies at once.
std::string SkipText(std::int64_t period) {
  const std::int64_t hours = IAfkMiningData::WholeHours(period);
  const std::string time =
      hours < 1 ? WithMetric(WholeMinutes(period), "metric_minutes") : WithMetric(hours, "metric_hours");
  return Engine::Localization::Translate("skip_time_button", {{"TIME", time}});
}

// Returns how long it takes until the next free skip, such as "5h 30m".
std::string CooldownText(std::int64_t period) {
  const std::int64_t hours = IAfkMiningData::WholeHours(period);
  const std::int64_t minutes = WholeMinutes(period) % 60;
  if (hours < 1) return WithMetric(minutes + 1, "metric_minutes");  // rounded up, so that it never says 0 minutes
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
  Listen(paySkip.OnSuccessfulBuy, [this] { SkipTime(); });  // a skip that the player has just bought is used at once
}

void AutoRewardPopUpNViewModel::Refresh() {
  // The supplies of the mine first lie in `afk_stash`. Every few seconds, a portion of them moves on to `supply_stash`.
  // The player can claim both.
  const auto supplyIn = [this](const char* stash) { return _user.GetStash(stash).GetCounter("supply").Amount(); };
  SupplyRewardField.SetValue(supplyIn("afk_stash") + supplyIn("supply_stash"));

  BuilderLevelField.SetValue(_user.GetCounter("afk_rewards_level").Amount());  // the level of the mine, not of a base
  MiningPerMinute.SetValue(_mining.CalcMiningPerMinute());
  TotalPeriodField.SetValue(_mining.TotalPeriod());         // how long the mine takes until it is full
  ElapsedPeriodField.SetValue(_mining.NormalizedPeriod());  // how long it has worked since it was empty
  SkipPeriodField.SetValue(_mining.SkipPeriod());           // how many hours' supplies a skip brings at once
  CooldownPeriodField.SetValue(_mining.SkipCooldown());     // how long it takes until the next free skip
  RefreshButtons();
}

// With a skip, the player gets at once what the mine produces in several hours.
void AutoRewardPopUpNViewModel::RefreshButtons() {
  const Shared::AFKSkipPrice price;
  const bool hasSkip = price.Check(_user).IsRight();                // a free skip, or one that the player has bought
  const bool hasFreeSkip = price.FreePrice.Check(_user).IsRight();  // the player gets one every day

  // This counter says how much the mine has produced since the last claim.
  const bool hasSuppliesToClaim = _user.GetCounter("last_processed_mining_amount").Amount() > 0;
  CanClaimField.SetValue(hasSuppliesToClaim);
  CanSkipField.SetValue(hasSkip || _offers.HasAvailableOffer());  // without a skip, the button offers to buy one

  // A player who has used today's free skip sees when the next one comes.
  const bool hasMine = TotalPeriodField.Value() > 0;
  EnableCooldownLabelField.SetValue(hasMine && !hasFreeSkip);
}

Awaiter<> AutoRewardPopUpNViewModel::Activate() {
  Refresh();
  _analytics.SendScreenSwitch("auto_reward_popup");
  return BackButtonViewModel::Activate();
}

// ShowAtStateActivate is true if the player has come by a tap on the mine's panel on the board.
void AutoRewardPopUpNViewModel::OnActivateState(CancellationToken) {
  if (!ShowAtStateActivate.Value()) return;
  Open();
  ShowAtStateActivate.SetValue(false);  // only now, because the view reads it when it opens
}

// The back key does the same as the close button. A story can hide this button, and then the back key does nothing.
void AutoRewardPopUpNViewModel::HandleBackButtonInternal() {
  if (IsActiveCloseBtnField.Value()) Close();
}

void AutoRewardPopUpNViewModel::ClaimReward() {
  _rewards.ExecuteAfkMiningAction<AutominingRewardStash>("claim_afk_reward");
  ClearRewards.Call();  // empties the list of the people who have sent these supplies
  Close();
}

// A skip gives the player at once what the mine produces in several hours.
void AutoRewardPopUpNViewModel::TrySkipTime() {
  const bool hasSkip = Shared::AFKSkipPrice().Check(_user).IsRight();
  const bool canBuySkip = !hasSkip && _offers.HasAvailableOffer();
  if (!hasSkip && !canBuySkip) return;

  if (hasSkip) SkipTime();
  if (canBuySkip) _paySkip.Show();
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
  AutoRewardPopUpNViewModel& model = ViewModel();
  FollowLabels();        // the mine's level, and how full the mine is
  FollowButtonStates();  // which buttons can be pressed

  // Show how many supplies the player can claim, and who has sent them. OnSupplyChanged plays a clip, and an event in
  // this clip calls CountSupply.
  Follow(model.SupplyRewardField, [this](std::int64_t) { OnSupplyChanged(); });
  Listen(view.SupplyComponent->OnCanStartCounterAnimationEvent, [this] { CountSupply(); });
  Listen(model.CharacterSendSupplyTrigger, [this](const SentSupply& sent) { OnSupplySent(sent); });
  Listen(model.ClearRewards, [this] { RemoveSenderRows(); });

  OnClick(view.ButtonClose, [&model] { model.Close(); });
  OnClick(view.SkipTime, [&model] { model.TrySkipTime(); });
  OnClick(view.Claim, [&model] { model.ClaimReward(); });
  if (model.IsShown().Value()) Activate();  // the popup was opened before its view was there
}

void AutorewardPopUpView::FollowLabels() {
  AutoRewardPopUpUIComponent& view = Instance();
  AutoRewardPopUpNViewModel& model = ViewModel();
  Follow(model.BuilderLevelField,
         [&view](std::int64_t level) { view.LvlLocalizeParams->SetParameterValue("LEVEL", std::to_string(level)); });
  Follow(model.MiningPerMinute, [&view](std::int64_t rate) {
    view.SupplyPerMinute->SetText(
        fmt::format("+{}/{}", NumberFormatter::AsReward(rate), Engine::Localization::Translate("metric_minutes")));
  });

  Follow(model.TotalPeriodField, [&view](std::int64_t total) {
    view.MaxTime->SetParameterValue("TIME", WithMetric(IAfkMiningData::WholeHours(total), "metric_hours"));
  });
  Follow(model.ElapsedPeriodField, [&view, &model](std::int64_t elapsed) {
    const std::int64_t total = std::max<std::int64_t>(model.TotalPeriodField.Value(), 1);  // it is 0 without a mine
    view.ElapsedTime->SetText(IAfkMiningData::ClockText(elapsed));
    view.Progress->SetFillAmount(float(elapsed) / float(total));
  });
}

// With a skip, the player doesn't have to wait for the mine, but gets several hours' supplies at once. Its button also
// tells how many hours, such as "Get 5h now" (Price), and when the next free skip comes.
void AutorewardPopUpView::FollowButtonStates() {
  AutoRewardPopUpUIComponent& view = Instance();
  AutoRewardPopUpNViewModel& model = ViewModel();
  Follow(model.SkipPeriodField, [&view](std::int64_t period) { view.Price->SetText(SkipText(period)); });
  Follow(model.CooldownPeriodField, [&view](std::int64_t period) { view.SkipTimer->SetText(CooldownText(period)); });
  Follow(model.EnableCooldownLabelField, [&view](bool isShown) { view.TimerState->SetState(isShown); });
  Follow(model.CanSkipField, [&view](bool can) { view.SkipTime->SetInteractable(can); });
  Follow(model.CanClaimField, [&view](bool can) { view.Claim->SetInteractable(can); });
  Follow(model.IsActiveCloseBtnField, Ref<Engine::Object>(view.ButtonClose->Owner()));  // shows or hides this button
}

void AutorewardPopUpView::Activate() {
  ActivationView::Activate();
  const bool opensWithMap = ViewModel().ShowAtStateActivate.Value();
  _whileShown.Stop();
  _whileShown.Start(PlayShow(opensWithMap ? Instance().ShowAtStartDelay : 0));
}

Awaiter<> AutorewardPopUpView::PlayShow(float delay) {
  Clips::Reset(*Instance().ShowAnimation);
  if (delay > 0) co_await Engine::Seconds(delay);
  if (Root()) Clips::PlayFromStart(*Instance().ShowAnimation);
}

// All that was still moving is brought to its end, so that the popup is up to date when it opens again.
void AutorewardPopUpView::Deactivate() {
  _whileShown.Stop();
  _count.Stop();
  if (!Root()) return;
  for (const auto& row : _senderRows) Clips::SetLastFrame(*row->Animation, PanelShowClip);
  Clips::SetLastFrame(*Instance().SupplyComponent->Animation);
  ActivationView::Deactivate();

  // The popup lists who has sent supplies. While it is open, one new row after the other slides in. Those who were
  // still waiting for their row get it now, without any movement.
  _isSliding = false;
  for (const SentSupply& sent : std::exchange(_waiting, {})) AddSenderRow(sent);
  OnSupplyChanged();  // the number of supplies may have been counting up; now it shows the real amount
}

void AutorewardPopUpView::OnSupplyChanged() {
  const std::int64_t supply = ViewModel().SupplyRewardField.Value();
  const bool hasNothingToClaim = supply < 1;
  Instance().ItemsPanel->SetState(hasNothingToClaim);  // shows the supplies, or a text that says that there are none

  const bool isOpen = Instance().SupplyComponent->IsActiveInScene();
  if (!isOpen) return ShowSupply(supply);
  Clips::PlayFromStart(*Instance().SupplyComponent->Animation);  // this animation calls CountSupply at the right moment
}

// If the number is still counting up, it goes on from where it is.
void AutorewardPopUpView::CountSupply() {
  constexpr float seconds = 0.4f;
  _count.Stop();
  _count.Start(AnimateValue(_shownSupply, ViewModel().SupplyRewardField.Value(), seconds,
                            [this](std::int64_t supply) { ShowSupply(supply); }));
}

void AutorewardPopUpView::ShowSupply(std::int64_t supply) {
  _shownSupply = supply;
  if (Root()) Instance().SupplyComponent->Value->SetText(NumberFormatter::AsReward(supply));
}

// While the popup is open, new rows slide in one after the other.
void AutorewardPopUpView::OnSupplySent(const SentSupply& sent) {
  const bool isOpen = Instance().RewardParent->IsActiveInScene();
  if (!isOpen) {
    AddSenderRow(sent);
    return;
  }
  _waiting.push_back(sent);
  if (!_isSliding) SlideInNext();
}

// Called again whenever a row has arrived. The next one slides in at the top, while the others move down.
void AutorewardPopUpView::SlideInNext() {
  _isSliding = !_waiting.empty();
  if (!_isSliding) return;
  const CharacterSendSupplyUIComponent& newest = AddSenderRow(_waiting.front());
  _waiting.pop_front();
  for (const auto& row : _senderRows) {
    const bool isNewest = row.Get() == &newest;
    Clips::PlayFromStart(*row->Animation, isNewest ? PanelShowClip : PanelDownClip);
  }
}

Ref<CharacterSendSupplyUIComponent> AutorewardPopUpView::MakeSenderRow() {
  Engine::Object& list = *Instance().RewardParent;
  const Ref<CharacterSendSupplyUIComponent> row =
      list.AddChild(Instance().RewardBlank->Owner().Clone()).Find<CharacterSendSupplyUIComponent>();

  // All rows move at the same time, and each raises this event when it has arrived. The next row may slide in when the
  // newest row has arrived, so the events of the other rows are ignored.
  Listen(row->CompleteShowAnimationEvent, [this, row] {
    const bool isNewest = !_senderRows.empty() && row == _senderRows.back();
    if (isNewest) SlideInNext();
  });
  return row;
}

CharacterSendSupplyUIComponent& AutorewardPopUpView::AddSenderRow(const SentSupply& sent) {
  const bool isFull = _senderRows.size() >= MaxItemsInCache;
  Ref<CharacterSendSupplyUIComponent> row;
  if (isFull) {
    row = _senderRows.front();  // the oldest row is used again
    _senderRows.pop_front();
  } else {
    row = MakeSenderRow();
  }

  _senderRows.push_back(row);
  row->NPCIcon->SetSprite(sent.Icon);
  row->NPCNameText->SetText(sent.Name);
  row->AmountText->SetText(std::to_string(sent.Amount));
  row->Owner().SetSiblingIndex(0);
  row->Owner().SetActive(true);
  return *row;
}

void AutorewardPopUpView::RemoveSenderRows() {
  for (const auto& row : std::exchange(_senderRows, {})) Engine::Destroy(row->Owner());
  _waiting.clear();
  _isSliding = false;
}

}  // namespace Zendrik::Game
