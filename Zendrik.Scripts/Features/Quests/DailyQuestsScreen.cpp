#include "Zendrik.Scripts/Features/Quests/DailyQuestsScreen.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Quests/DailyQuestsData.h"
#include "Orvane.Local.Shared/Triggers/Triggers.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Quests/QuestViewDescriptions.h"
#include "Zendrik.Scripts/Features/Quests/QuestsSaveData.h"
#include "Zendrik.Scripts/Features/Rewards/Previews/RewardUIData.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Interface/Progress/Counting.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"

namespace Zendrik::Game {
namespace {

using QuestsScreen = DailyQuestsScreenViewModel;

constexpr float LERP_PROGRESS_DURATION = 0.3f;

const Services<QuestsScreen, DailyQuestViewModel> services;

// How far the player is with a quest: if they have opened 3 of 5 chests, Reached is 3 and Target is 5. Both are 0 if
// the quest isn't about a number of things.
struct QuestCount {
  std::int64_t Reached = 0, Target = 0;

  QuestCount(const Shared::QuestData& quest, Shared::IUser& user) {
    const auto* const trigger = dynamic_cast<const Shared::IncreaseAmountTriggerData*>(quest.CompleteTrigger.get());
    if (!trigger) return;
    Target = trigger->Trigger.AmountToMatch->GetLong(user);

    // A locked quest may still hold the number of an earlier day, so its progress counts as 0.
    const bool isLocked = quest.Is(Shared::QuestStateDescription::Enum().Inactive);
    if (isLocked) return;

    // The player may have done more than the quest asks for, but "5/5" is the most that is shown.
    const std::int64_t mostShown = std::max<std::int64_t>(Target, 0);
    Reached = std::clamp<std::int64_t>(trigger->GetLongAmount(), 0, mostShown);
  }
};

void ShowQuestInTooltip(const Ref<TooltipInstancer>& tooltip, const Shared::QuestData& quest, Shared::IUser& user) {
  if (!tooltip) return;
  const QuestCount count(quest, user);
  tooltip->GetActiveData<RewardBigTooltipData>()->Initialize(*quest.Description.CompleteReward, count.Reached,
                                                             count.Target);
  tooltip->SetTooltipActiveStatus(true);
}

// Today counts too: with one and a half days left, the text says 2.
std::string DaysLeftText(std::chrono::milliseconds timeLeft) {
  const auto wholeDays = std::chrono::duration_cast<std::chrono::days>(timeLeft).count();
  const bool isLastDay = wholeDays == 0;
  std::string text = Translate(isLastDay ? "day_last_label" : "days_left_label");

  constexpr std::string_view placeholder = "{[0]}";
  const std::size_t position = text.find(placeholder);
  if (position != text.npos) text.replace(position, placeholder.size(), std::to_string(wholeDays + 1));
  return text;
}

}  // namespace

DailyQuestViewModel::DailyQuestViewModel(const ViewParent& parent, Shared::IUser& user, Shared::QuestData& quest,
                                         QuestsSaveData& saved, const QuestView* look)
    : MultipleViewModel(parent), _user(user), _quest(quest), _saveData(saved), _look(look) {}

void DailyQuestViewModel::Show(Completion completion) {
  _saveData.SetSeen(_quest.Description.Id(), /*isSeen=*/true);
  MultipleViewModel::Show(std::move(completion));
}

void DailyQuestViewModel::HandleInstanceCreation() {
  OnCommand(Model().Claim, [this] { _user.Metadata().Actions.Get(_quest.Description.ClaimAction).Make(_user); });
  if (_look) {
    Model().Description.SetValue(Translate(_look->Description));
    StartTask(SetupIcon());
  }
  _observer.emplace(_quest, [this] { OnQuestChanged(); });
  OnQuestChanged();
}

Awaiter<> DailyQuestViewModel::SetupIcon() {
  Model().Icon.SetValue(co_await _sprites.LoadAssetAsync(_look->Icon));
}

int DailyQuestViewModel::ShownState() const {
  const Shared::QuestStates& states = Shared::QuestStateDescription::Enum();
  if (_quest.Is(states.Active)) return ACTIVE_STATE;
  if (_quest.Is(states.Complete)) return COMPLETED_STATE;
  if (_quest.Is(states.Claimed)) return CLAIMED_STATE;
  return LOCKED_STATE;
}

// The badge on the board counts the unseen quests, and the player still has to do this one.
void DailyQuestViewModel::KeepInBadge() {
  _saveData.SetSeen(_quest.Description.Id(), /*isSeen=*/false);
}

void DailyQuestViewModel::OnQuestChanged() {
  const int state = ShownState();
  // Show has marked the quest as seen, and the badge on the board counts only unseen ones. But it should go on counting
  // this quest until it is done.
  if (state == ACTIVE_STATE) KeepInBadge();
  Model().State.SetValue(state);

  // Target is 0 if the quest isn't about a number of things.
  const QuestCount count(_quest, _user);
  Model().Counter.SetValue(count.Target > 0 ? fmt::format("{0}/{1}", count.Reached, count.Target) : "");
  ShowQuestInTooltip(Model().TooltipInstancer, _quest, _user);
}

void DailyQuestMilestoneViewModel::Setup(const Shared::QuestData* quest) {
  _quest = quest;
  _loading.Stop();
  HideInstantly();
  if (quest) _loading.Start(LoadIcon());
}

Awaiter<> DailyQuestMilestoneViewModel::LoadIcon() {
  const RewardUIDataList rewards = co_await RewardUIDataFactory::Create(*_quest->Description.CompleteReward, _user);
  Model().Icon.SetValue(rewards.empty() ? nullptr : rewards.front()->Icon);
  Show();
  InitializeTooltips();
}

void DailyQuestMilestoneViewModel::InitializeTooltips() {
  if (!_quest) return;
  Model().Target.SetValue(std::to_string(QuestCount(*_quest, _user).Target));
  Model().IsReached.SetValue(_quest->Is(Shared::QuestStateDescription::Enum().Complete));
  ShowQuestInTooltip(Model().InfoTooltip, *_quest, _user);
}

QuestsScreen::DailyQuestsScreenViewModel(BlurController& blur, Shared::IUser& user, QuestsSaveData& saved,
                                         UniversalRewardScreenViewModel& rewardScreen, AnalyticsModel& analytics)
    : BlurSingletonViewModel(blur),
      _user(user),
      _saveData(saved),
      _rewardScreen(rewardScreen),
      _analytics(analytics),
      _dailyQuests(user.GetDailyQuests(DailyQuestsId)) {}

void QuestsScreen::HandleInstanceCreation() {
  for (const Ref<UIBindingBrain>& slot : Model().Milestones.Value())
    _milestones.push_back(std::make_unique<DailyQuestMilestoneViewModel>(*slot, _user));
  OnCommand(Model().Close, [this] { Hide(); });

  // When the player gets new quests, let RunWhileShown draw the screen again in the next frame. Now would be too early:
  // at the end of a week, the player also gets new milestones, but only a moment after the quests.
  Listen(_dailyQuests.OnNewQuestsSelected, [this] { _needsRedraw = true; });
}

// The view may be removed while the screen is still open.
void QuestsScreen::HandleInstanceRelease() {
  OnShowedChanged(false, *this);
  _drawn.ClearBindings();
  _quests.clear();
  _milestones.clear();
}

void QuestsScreen::OnShowedChanged(bool isShowed, BindingViewModel&) {
  _whileShown.Stop();
  _progress.Stop();       // the progress bar no longer grows
  if (!isShowed) return;  // the quests stay, because the player can still claim them while the screen disappears
  _analytics.SendScreenSwitch("daily_quests_screen");
  _whileShown.Start(RunWhileShown());
}

// When the screen closes, OnShowedChanged stops `_whileShown`, and with it this function.
Awaiter<> QuestsScreen::RunWhileShown() {
  while (!HasTemplateInstance()) co_await Engine::NextFrame();  // the view is still loading
  _needsRedraw = true;
  while (true) {
    SetupTimers();  // shows how much time is left for the quests
    if (_needsRedraw) {
      _needsRedraw = false;
      co_await _whileShown.Own(Redraw());
    }
    co_await Engine::NextFrame();
  }
}

Awaiter<> QuestsScreen::Redraw() {
  _drawn.ClearBindings();  // stops listening to the earlier quests and milestones
  _quests.clear();

  const auto look = co_await ViewDescriptionManager::GetViewDescription<DailyQuestsViewDescription>(DailyQuestsId);
  DrawMilestones(*look);
  CalculateMilestoneLinesPositions();
  UpdateProgress(/*duration=*/0);
  DrawQuests(*look);
}

// `look` says in which place on the screen each milestone is shown. The other places stay empty.
void QuestsScreen::DrawMilestones(const DailyQuestsViewDescription& look) {
  for (const auto& slot : _milestones) slot->Setup(nullptr);
  for (const std::string& id : _dailyQuests.GetActiveGroup().Milestones) {
    // The player reaches a milestone by claiming a quest. The quest's reward is shown first, so the milestone's reward
    // is only stored here, and ShowRewardScreens shows it later.
    Shared::QuestData& milestone = _user.GetQuest(id);
    _drawn.Listen(milestone.OnComplete,
                  [this](Shared::QuestData&, const auto& award) { _milestoneResults.push_back(award); });
    const MilestoneView* const view = look.MilestoneViews.TryGetView(id);
    const bool hasPlace = view && std::cmp_less(view->Index, _milestones.size());
    if (hasPlace) _milestones.at(static_cast<std::size_t>(view->Index))->Setup(&milestone);
  }
}

void QuestsScreen::DrawQuests(const DailyQuestsViewDescription& look) {
  for (const auto& listed : _dailyQuests.Quests) {
    if (!listed.Value()) continue;  // there may be fewer quests than places for them
    Shared::QuestData& quest = _user.Quests()[*listed.Value()];
    _drawn.Listen(quest.OnComplete, [this](Shared::QuestData&, const auto& award) { OnQuestClaimed(award); });
    _quests.push_back(std::make_unique<DailyQuestViewModel>(Model().QuestsRoot, _user, quest, _saveData,
                                                            look.QuestViews.TryGetView(quest.Description.Id())));
    _quests.back()->Show();
  }
}

void QuestsScreen::OnQuestClaimed(const Shared::SharedAwardResult& award) {
  _questResults.push_back(award);
  if (_isPresenting) return;  // ShowRewardScreens is already running, and will find this award
  _isPresenting = true;
  Forget(ShowRewardScreens());
}

// Puts a line on the progress bar where each milestone is reached: if the last one needs 100 points and another one 25,
// the other's line is at a quarter of the bar. The last milestone needs no line.
void QuestsScreen::CalculateMilestoneLinesPositions() const {
  const std::vector<std::string>& ids = _dailyQuests.GetActiveGroup().Milestones;
  const auto pointsOf = [this](const std::string& id) {
    return static_cast<float>(QuestCount(_user.GetQuest(id), _user).Target);
  };
  const float pointsOfLast = ids.empty() ? 0 : pointsOf(ids.back());
  const float widthOfBar = Model().MilestonesRootRect.Value()->Area().Size().X;

  const std::vector<Ref<Engine::Rectangle>>& lines = Model().MilestoneLines;
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const bool isUsed = i + 1 < ids.size() && pointsOfLast > 0;
    lines[i]->Owner().SetActive(isUsed);
    if (isUsed) lines[i]->SetPosition({widthOfBar / pointsOfLast * pointsOf(ids[i]), 0});
  }
}

// The last milestone needs the most points, because the points for the others count for it too.
std::int64_t QuestsScreen::PointsForAllMilestones() const {
  std::int64_t mostPoints = 0;
  for (const std::string& id : _dailyQuests.GetActiveGroup().Milestones) {
    mostPoints = std::max(mostPoints, QuestCount(_user.GetQuest(id), _user).Target);
  }
  return mostPoints;
}

// The progress bar grows within `duration` seconds.
void QuestsScreen::UpdateProgress(float duration) {
  const std::int64_t neededPoints = PointsForAllMilestones();
  const std::int64_t points = _user.GetCounter("daily_quests_points").Amount();
  Model().Points.SetValue(std::to_string(points));
  for (const auto& milestone : _milestones) milestone->InitializeTooltips();

  const float progress = neededPoints > 0 ? static_cast<float>(points) / static_cast<float>(neededPoints) : 0;
  _progress.Stop();
  _progress.Start(LerpProgress(Model().Progress, progress, duration));
}

void QuestsScreen::SetupTimers() const {
  Model().QuestsTimer.SetValue(std::chrono::milliseconds(_dailyQuests.QuestsSchedule.GetRemainingTime()));
  const bool areMilestonesActive = _dailyQuests.MilestonesSchedule.IsDuration();
  if (!areMilestonesActive) return;

  // This function is called in each frame, so only set the text when it has changed.
  const std::chrono::milliseconds timeLeft(_dailyQuests.MilestonesSchedule.GetRemainingTime());
  std::string text = DaysLeftText(timeLeft);
  if (text != Model().MilestoneTimer.Value()) Model().MilestoneTimer.SetValue(std::move(text));
}

// The rewards are shown even if the player closes the screen with the quests.
Awaiter<> QuestsScreen::ShowRewardScreens() {
  // This function is called while the claim is still being made. In the next frame, the claim is over, and the
  // milestones that the player has reached by it are known too.
  co_await Engine::NextFrame();
  while (!_questResults.empty() || !_milestoneResults.empty()) {
    // Show all rewards for quests before those for milestones. The player may have claimed another quest while the last
    // reward was shown, so check this each time.
    auto& results = _questResults.empty() ? _milestoneResults : _questResults;
    const Shared::SharedAwardResult award = std::move(results.front());
    results.pop_front();
    try {
      co_await _rewardScreen.ShowAward(*award);
    } catch (...) {
      Engine::Log::Exception(std::current_exception());  // one screen that fails must not hold back the others
    }

    // The reward for a quest also contains points for the milestones. Let the progress bar grow by these points.
    if (IsShowed()) UpdateProgress(LERP_PROGRESS_DURATION);
  }
  _isPresenting = false;
}

}  // namespace Zendrik::Game
