#include "Zendrik.Scripts/Features/DailyRewards/DailyRewardsPopUp.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterAmounts.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Requirements/AmountRequirements.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/RewardViewDescriptions.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Progress/Counting.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

// Queues the popup with the daily gifts each time that the player comes to the board, if they can collect a gift.
class DailyRewardsViewModelControllerPathStateWrapper : public IStateActivatable<PathState> {
 public:
  explicit DailyRewardsViewModelControllerPathStateWrapper(DailyRewardsViewModelController& controller)
      : _controller(controller) {}

  Awaiter<> StateActivateAsync(CancellationToken) override { co_return _controller.TryShowDailyRewardPopup(); }
  void StateDeactivate() override {}

 private:
  DailyRewardsViewModelController& _controller;
};

namespace {

using DailyPopup = DailyRewardsPopUpViewModel;

constexpr const char* BLINK_CLIP_NAME = "DailyRewardsPopUpWindow_blink";
constexpr float LERP_PROGRESS_DURATION = 0.3f;

const Register<GiveWeekPointCustomAnimation> classes;
const Services<DailyPopup, DailyRewardsViewModelController, DailyRewardsViewModelControllerPathStateWrapper> services;

// `action` gives the player a box, for which they must have collected a certain number of days of the month.
std::int64_t DaysNeededFor(const Shared::ActionDescription& action, Shared::IUser& user) {
  // In spite of its name, the counter "weekly_reward" counts the days of a month. One of the action's requirements says
  // how high this counter has to be.
  std::int64_t days = 0;
  Shared::ForEach<Shared::AmountRequirement>(*action.Requirement, [&](const Shared::AmountRequirement& part) {
    const auto* const counter = dynamic_cast<const Shared::CounterAmount*>(part.First.get());
    const bool isAboutDays = counter && counter->Counter == "weekly_reward";
    if (isAboutDays) days = part.Second->GetLong(user);
  });
  return days;
}

// Returns the gift of a day, or null if the week has fewer days. `claim` is the action that gives it. The week is that
// of the month, and both are counted from 0.
Shared::RewardPointer GiftOfDay(const Shared::ActionDescription& claim, std::int64_t week, std::int64_t day) {
  // The action's reward begins with a list of weeks, and each week is a list of gifts. These lists are SelectorRewards:
  // the player gets only one entry of them, the gift of the present day. If all weeks bring the same, there is only the
  // list of gifts, and if all days do, only a gift.
  const auto listIn = [](const Shared::RewardPointer& reward) {
    return dynamic_cast<const Shared::SelectorReward*>(reward.get());
  };
  const Shared::RewardPointer& first = Shared::Cast<const Shared::CompositeReward>(*claim.Reward).Rewards.at(0);
  const Shared::SelectorReward* days = listIn(first);
  if (!days) return first;
  const bool hasWeeks = !days->Rewards.empty() && listIn(days->Rewards.front());
  if (hasWeeks) days = listIn(days->Rewards.at(static_cast<std::size_t>(week)));
  return days && day < std::ssize(days->Rewards) ? days->Rewards[static_cast<std::size_t>(day)] : nullptr;
}

}  // namespace

// A point begins to fly as soon as it has appeared, which is when PointSplashTween ends.
void GiveWeekPointCustomAnimation::OnEnabled() {
  _splashes = PointSplashTween->Complete.Listen(On<&GiveWeekPointCustomAnimation::PlayPointTranslate>(this));
}

// The popup may close in the middle of the animation.
void GiveWeekPointCustomAnimation::OnDisabled() {
  _splashes = {};
  PointTranslateTween->Stop();
  for (const auto& tween : FinalSplashTween) tween->StopAndReset();
  PointSplashTween->StopAndReset();
}

Awaiter<> GiveWeekPointCustomAnimation::PlayAnimation(Vector2 pointStartPosition) {
  Engine::Rectangle::Of(PointSplashTween->Owner()).SetPosition(pointStartPosition);
  PointTranslateTween->From = {pointStartPosition.X, pointStartPosition.Y};

  // When this animation ends, PlayPointTranslate lets the point fly.
  PointSplashTween->Play();

  // These animations show that the point arrives. Each begins with a delay, in which the point appears and flies.
  for (const auto& tween : FinalSplashTween) tween->Play();

  // The animation at the front of the list takes the longest, so wait only for this one.
  while (!FinalSplashTween.front()->IsComplete()) co_await Engine::NextFrame();
}

DailyPopup::WeekBox::WeekBox(UIBindingBrain& existing, const Shared::ActionDescription& action, Shared::IUser& user)
    : ExistingViewModel(existing), Action(action), Threshold(DaysNeededFor(action, user)) {}

DailyPopup::DailyRewardsPopUpViewModel(IUIFeedbackContext& feedback, UniversalRewardScreenViewModel& rewardScreen,
                                       Shared::IUser& user, AnalyticsModel& analytics, AudioManager& audio)
    : BlockerSingletonViewModel(feedback),
      _universalRewardScreenViewModel(rewardScreen),
      _user(user),
      _analyticsModel(analytics),
      _audioManager(audio),
      _claimDailyRewardAction(user.Metadata().Actions.Get("claim_daily_reward")) {
  constexpr int mostBoxes = 4;
  for (int number = 1; number <= mostBoxes; ++number) {
    const auto* const claim = user.Metadata().Actions.TryGet(fmt::format("claim_weekly_reward{}", number));
    if (claim) _claimBoxActions.push_back(claim);
  }
}

bool DailyPopup::CanClaimDay() const {
  return _claimDailyRewardAction.Check(_user).IsRight();
}

// The popup shows the days of a week, and the boxes that the player can claim in a month.
void DailyPopup::HandleInstanceCreation() {
  for (const Ref<UIBindingBrain>& day : Model().DayPanels.Value())
    _dayPanelViews.push_back(std::make_unique<DayPanelViewModel>(*day, _user));
  for (std::size_t i = 0; i < Model().WeekBoxes.Value().size(); ++i) {
    UIBindingBrain& place = *Model().WeekBoxes.Value()[i];
    const bool hasBox = i < _claimBoxActions.size();
    place.Owner().SetActive(hasBox);
    if (hasBox) _weekModels.push_back(std::make_unique<WeekBox>(place, *_claimBoxActions[i], _user));
  }
  OnCommand(Model().Close, [this] { Hide(); });
  OnCommand(Model().Collect, [this] {
    const bool isCollecting = !_collecting.IsCompleted();
    if (isCollecting) return;  // the player has pressed the button twice
    _collecting = Collect();
    Forget(_collecting);
  });
}

void DailyPopup::HandleInstanceRelease() {
  _whileShown.Stop();
  _dayPanelViews.clear();
  _weekModels.clear();
}

void DailyPopup::Show(Completion completion) {
  const bool wasShown = IsShowed();
  BlockerSingletonViewModel::Show(std::move(completion));
  if (wasShown) return;
  _showComplete = false;             // until Setup has loaded everything
  Model().CanClose.SetValue(false);  // until the player collects the gift
  _analyticsModel.SendScreenSwitch("daily_rewards_popup");
  _whileShown.Start(Setup());
}

void DailyPopup::OnShowedChanged(bool isShowed, BindingViewModel&) {
  if (isShowed) return;
  _whileShown.Stop();
  for (const auto& box : Boxes()) {
    if (const Ref<TooltipInstancer> tooltip = box->Model().Tooltip) tooltip->SetTooltipActiveStatus(false);
  }
}

// Fills the popup when it opens. It shows the gifts for the days of this week, and the boxes that the player gets for
// every week of a month. If the popup closes earlier, _whileShown ends this function.
Awaiter<> DailyPopup::Setup() {
  co_await CreateInstanceIfRequiredAsync();
  if (!HasTemplateInstance()) co_return;

  Model().MonthProgressBar.SetValue(MonthProgress());
  co_await _whileShown.Own(ShowOpenBoxes(/*animate=*/false));

  const std::vector<Awaiter<>> days = BeginLoadingDays();  // they load at the same time as the boxes
  for (const auto& box : Boxes()) co_await _whileShown.Own(LoadIconAndTooltip(*box));
  UpdateTooltips();
  for (const Awaiter<>& day : days) co_await day;
  _showComplete = true;  // now the player can collect the gift: Collect waits for this
}

std::vector<Awaiter<>> DailyPopup::BeginLoadingDays() {
  const std::int64_t week = Counter("daily_reward_week_index");
  const int today = static_cast<int>(Counter("daily_reward"));
  int day = today - today % static_cast<int>(_dayPanelViews.size());  // a "week" may have more days than the popup
  std::vector<Awaiter<>> days;
  for (const auto& panel : _dayPanelViews) {
    const Shared::RewardPointer gift = GiftOfDay(_claimDailyRewardAction, week, day);
    panel->TemplateInstance()->SetActive(gift != nullptr);
    if (gift) days.push_back(_whileShown.Own(panel->Setup(day, today, gift)));
    ++day;
  }
  return days;
}

// The player gets a box for every seven days that they have collected in a month.
Awaiter<> DailyPopup::LoadIconAndTooltip(WeekBox& box) {
  const auto look = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<WeekViewDescription>(box.Action.Id());
  box.Model().Icon.SetValue(co_await look->Icons.GetIconByType(Model().WeekIconSize));
  TooltipInstancer& tooltip = *box.Model().Tooltip.Value();
  tooltip.GetActiveData<RewardDailyTooltipData>()->Rewards =
      DailyRewardFilter::GetFilteredReward(*box.Action.Reward, _user);
  tooltip.SetTooltipActiveStatus(true);  // from now on, a tap on the box opens the tooltip
}

void DailyPopup::UpdateTooltips() const {
  for (const auto& box : Boxes()) {
    box->Model().Tooltip.Value()->GetActiveData<RewardDailyTooltipData>()->Update(
        std::clamp<std::int64_t>(Counter("weekly_reward"), 0, box->Threshold), box->Threshold);
  }
}

// Returns how many days of this month the player has collected.
std::int64_t DailyPopup::DaysOfMonth(bool hasJustCollected) const {
  // In spite of its name, the counter "weekly_reward" counts the days of a month. The configuration may set it back to
  // 0 as soon as the player collects the last day. So 0 right after a collected day means that the player has enough
  // days for all boxes, even for the last one.
  const std::int64_t days = Counter("weekly_reward");
  const bool isMonthComplete = days == 0 && hasJustCollected;
  return isMonthComplete ? DaysOfLastBox() : days;
}

// If the player has just collected a day (`animate`), an animation opens the boxes that they have earned by it.
Awaiter<> DailyPopup::ShowOpenBoxes(bool animate) {
  if (!animate) {
    // The boxes may still be marked as open since the popup was shown for the last time.
    for (const auto& box : Boxes()) box->Model().IsComplete.SetValue(false);
  }

  const std::int64_t days = DaysOfMonth(/*hasJustCollected=*/animate);
  for (const auto& box : Boxes()) {
    if (box->Model().IsComplete) continue;  // it is already open

    const bool isReached = days >= box->Threshold;
    if (!isReached) {
      AnimationExtension::Reset(*box->Model().Animation.Value());  // shows the box closed
    } else if (animate) {
      co_await AnimationExtension::PlayFromStartAsync(box->Model().Animation);
    } else {
      AnimationExtension::SetLastFrame(*box->Model().Animation.Value());  // shows the box open
    }
    box->Model().IsComplete.SetValue(isReached);
  }
}

float DailyPopup::MonthProgress() const {
  const std::int64_t target = std::max<std::int64_t>(DaysOfLastBox(), 1);
  const float share = std::clamp(static_cast<float>(Counter("weekly_reward")) / static_cast<float>(target), 0.0f, 1.0f);
  // The bar ends at the place for the fourth box.
  return share * static_cast<float>(Boxes().size()) / static_cast<float>(Model().WeekBoxes.Value().size());
}

// The player may press "Collect" while the popup is still loading.
Awaiter<> DailyPopup::Collect() {
  while (IsShowed() && !_showComplete) co_await Engine::NextFrame();
  if (!IsShowed()) co_return;
  Model().CanClose.SetValue(true);  // until now, the player couldn't close the popup without collecting the gift
  co_await CollectDay();
}

// Gives the player the gift of today and the boxes that they have earned. A player who closes the popup earlier gets
// everything all the same.
Awaiter<> DailyPopup::CollectDay() {
  // The numbers at the top of the screen, such as the energy, don't change until this flag is removed, or destroyed at
  // the end of this function. They have to wait until the reward screen has shown the gift.
  Shared::ConstFlag holdsCounters{true};
  Feedback().GlobalCurrencyFlag.AddFlag(holdsCounters);

  // The gift moves the counter "daily_reward" on to the next day, so read today's number before.
  const std::size_t panel = static_cast<std::size_t>(Counter("daily_reward")) % _dayPanelViews.size();
  const Shared::IMakeResult made = _claimDailyRewardAction.Make(_user);

  // If there is no gift to collect, the player may still get boxes that they have missed, and the popup stays open.
  const bool hasGift = made.IsRight();
  if (!hasGift) co_return co_await CollectBoxes();

  co_await WhileShown(_dayPanelViews[panel]->PlayCollect());
  co_await _universalRewardScreenViewModel.ShowAward(*made.AsRight().AwardResult);
  Feedback().GlobalCurrencyFlag.RemoveFlag(holdsCounters);  // now the numbers can change

  if (IsShowed()) co_await WhileShown(ShowCollectedDay(*_dayPanelViews[panel]));
  // The popup closes now. It doesn't have to wait until the player has seen the boxes on the reward screen.
  Forget(CollectBoxes());
  if (IsShowed()) Hide();
}

Awaiter<> DailyPopup::CollectBoxes() {
  // The numbers at the top of the screen, such as the energy, don't change while this flag exists.
  Shared::ConstFlag holdsCounters{true};
  Feedback().GlobalCurrencyFlag.AddFlag(holdsCounters);

  Shared::ListAwardResult boxes;
  for (const Shared::ActionDescription* action : _claimBoxActions) {
    // The action fails if the player has too few days for the box, or has already got it.
    Shared::IMakeResult box = action->Make(_user);
    if (box.IsRight()) boxes.Results.push_back(std::move(box.AsRight().AwardResult));
  }
  co_await _universalRewardScreenViewModel.ShowAward(boxes);  // shows nothing if the player has got no box
}

Awaiter<> DailyPopup::WhileShown(Awaiter<> animation) {
  _whileShown.Start(animation);
  while (IsShowed() && !animation.IsCompleted()) co_await Engine::NextFrame();
}

Awaiter<> DailyPopup::ShowCollectedDay(const DayPanelViewModel& day) {
  UpdateTooltips();  // the tooltip of each box says how many days the player has
  _audioManager.Play(AudioGroupType::UniversalReward,
                     _audioManager.References.UniversalRewardAudioDescription.DailyRewardPopUpCheckMarkFlySound);

  // The point flies to the progress bar.
  GiveWeekPointCustomAnimation& flight = *Model().CustomAnimation.Value();
  const Vector2 middleOfDay = day.GetAnchoredPositionForMatch(flight.Rectangle());
  co_await _whileShown.Own(flight.PlayAnimation(middleOfDay));

  Model().ProgressVibration.Value()->Execute();
  co_await AnimationExtension::PlayFromStartAsync(Model().Animation, BLINK_CLIP_NAME);
  co_await _whileShown.Own(LerpProgress(Model().MonthProgressBar, MonthProgress(), LERP_PROGRESS_DURATION));
  co_await _whileShown.Own(ShowOpenBoxes(/*animate=*/true));
}

std::int64_t DailyPopup::Counter(std::string_view id) const {
  return _user.GetCounter(id).Amount();
}

std::unique_ptr<IPopupExecutor> DailyRewardsViewModelController::GetPopupExecutor() {
  const bool isQueued = !_currentExecutor.IsCompleted();
  if (isQueued || !_popup.CanClaimDay()) return nullptr;  // no popup has to be added to the queue

  auto executor = std::make_unique<SimpleViewModelPopupExecutor>(_popup, /*onShown=*/nullptr, /*sortIndex=*/300,
                                                                 PopupTriggerEvent::PathIdle, /*overLocked=*/false);
  _currentExecutor = executor->WaitCompletion();
  return executor;
}

void DailyRewardsViewModelController::TryShowDailyRewardPopup() {
  if (auto executor = GetPopupExecutor()) _popupManager.AddRootPopup(std::move(executor));
}

}  // namespace Zendrik::Game
