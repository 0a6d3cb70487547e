#include "Zendrik.Scripts/Features/Quests/DailyQuestsScreen.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Rendering/Sprite.h"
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
#include "Zendrik.Scripts/Features/Rewards/Items/CounterItemViewModel.h"
#include "Zendrik.Scripts/Features/Rewards/Previews/RewardUIData.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Interface/Progress/Counting.h"
#include "Zendrik.Scripts/Session/Analytics/AnalyticsModel.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {

// A reward in the line of a quest.
struct QuestRewardViewModel : CounterItemViewModel {
  using CounterItemViewModel::CounterItemViewModel;
};

namespace {

using QuestsScreen = DailyQuestsScreenViewModel;

constexpr float LERP_PROGRESS_DURATION = 0.3f;

const Services<QuestsScreen, DailyQuestViewModel, QuestRewardViewModel> services;

// How far a quest that counts has come; both are 0 for any other.
struct QuestCount {
  std::int64_t Reached = 0, Target = 0;

  QuestCount(const Shared::QuestData& quest, Shared::IUser& user) {
    const auto* const trigger = dynamic_cast<const Shared::IncreaseAmountTriggerData*>(quest.CompleteTrigger.get());
    if (!trigger) return;
    Target = trigger->Trigger.AmountToMatch->GetLong(user);
    // What a locked quest has counted is of an earlier day.
    if (!quest.Is(Shared::QuestStateDescription::Enum().Inactive))
      Reached = std::clamp<std::int64_t>(trigger->GetLongAmount(), 0, std::max<std::int64_t>(Target, 0));
  }
  float Share() const { return Target > 0 ? static_cast<float>(Reached) / static_cast<float>(Target) : 0; }
};

void ShowQuestInTooltip(const Ref<TooltipInstancer>& tooltip, const Shared::QuestData& quest, Shared::IUser& user) {
  if (!tooltip) return;
  const QuestCount count(quest, user);
  tooltip->GetActiveData<RewardBigTooltipData>()->Initialize(*quest.Description.CompleteReward, count.Reached,
                                                             count.Target);
  tooltip->SetTooltipActiveStatus(true);
}

}  // namespace

DailyQuestViewModel::DailyQuestViewModel(const ViewParent& parent, Shared::IUser& user, Shared::QuestData& quest,
                                         QuestsSaveData& saved, const QuestView* look)
    : MultipleViewModel(parent), _user(user), _quest(quest), _saveData(saved), _look(look) {}

DailyQuestViewModel::~DailyQuestViewModel() = default;

void DailyQuestViewModel::Show(Completion completion) {
  _saveData.SetSeen(_quest.Description.Id(), true);
  MultipleViewModel::Show(std::move(completion));
}

void DailyQuestViewModel::HandleInstanceCreation() {
  OnCommand(Model().Claim, [this] { _user.Metadata().Actions.Get(_quest.Description.ClaimAction).Make(_user); });
  if (_look) {
    Model().Description.SetValue(Translate(_look->Description));
    StartTask(SetupIcon());
  }
  StartTask(SetupRewards());
  _observer.emplace(_quest, [this] { OnQuestChanged(); });
  OnQuestChanged();
}

void DailyQuestViewModel::HandleInstanceRelease() {
  _observer.reset();
  _rewards.clear();
}

Awaiter<> DailyQuestViewModel::SetupIcon() {
  Model().Icon.SetValue(co_await _sprites.LoadAssetAsync(_look->Icon));
}

Awaiter<> DailyQuestViewModel::SetupRewards() {
  const RewardUIDataList rewards = co_await RewardUIDataFactory::Create(*_quest.Description.CompleteReward, _user);
  for (const auto& data : rewards) {
    auto item = std::make_unique<QuestRewardViewModel>(Model().Rewards, _user);
    item->Setup(data->Icon, data->FormattedValue());
    item->Show();
    _rewards.push_back(std::move(item));
  }
}

void DailyQuestViewModel::OnQuestChanged() {
  const Shared::QuestStates& states = Shared::QuestStateDescription::Enum();
  // The badge keeps telling of a quest that is still to be done.
  if (_quest.Is(states.Active)) _saveData.SetSeen(_quest.Description.Id(), false);
  Model().State.SetValue(_quest.Is(states.Active)     ? ACTIVE_STATE
                         : _quest.Is(states.Complete) ? COMPLETED_STATE
                         : _quest.Is(states.Claimed)  ? CLAIMED_STATE
                                                      : LOCKED_STATE);
  // A feature that opens later adds to the prizes of those that are still to be claimed.
  Model().Rewards.Value()->Owner().SetActive(!_quest.Is(states.Claimed));
  const QuestCount count(_quest, _user);
  Model().Counter.SetValue(count.Target > 0 ? fmt::format("{0}/{1}", count.Reached, count.Target) : "");
  Model().Progress.SetValue(count.Share());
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
                                         UniversalRewardScreenViewModel& rewardScreen, AnalyticsModel& analytics,
                                         GameStateMachineModel& states)
    : BlurSingletonViewModel(blur),
      _user(user),
      _saveData(saved),
      _rewardScreen(rewardScreen),
      _analytics(analytics),
      _states(states),
      _dailyQuests(user.GetDailyQuests(DailyQuestsId)) {}

void QuestsScreen::HandleInstanceCreation() {
  for (const Ref<UIBindingBrain>& slot : Model().Milestones.Value())
    _milestones.push_back(std::make_unique<DailyQuestMilestoneViewModel>(*slot, _user));
  OnCommand(Model().Close, [this] { Hide(); });
  Listen(_states.OnGameStateChange, [this](IState*, IState&) {
    if (IsShowed()) Hide();
  });
  // Drawn again in the next frame: at the turn of a week the milestones change after the quests.
  Listen(_dailyQuests.OnNewQuestsSelected, [this] { _needsRedraw = true; });
}

void QuestsScreen::HandleInstanceRelease() {
  OnShowedChanged(false, *this);
  _drawn.ClearBindings();
  _quests.clear();
  _milestones.clear();
}

// A quest can still be claimed while the screen goes.
void QuestsScreen::OnShowedChanged(bool isShowed, BindingViewModel&) {
  _whileShown.Stop();
  _progress.Stop();
  if (!isShowed) return;
  _analytics.SendScreenSwitch("daily_quests_screen");
  _whileShown.Start(RunWhileShown());
}

Awaiter<> QuestsScreen::RunWhileShown() {
  while (!HasTemplateInstance()) co_await Engine::NextFrame();
  for (_needsRedraw = true;; co_await Engine::NextFrame()) {
    SetupTimers();
    if (std::exchange(_needsRedraw, false)) co_await _whileShown.Own(Redraw());
  }
}

Awaiter<> QuestsScreen::Redraw() {
  _drawn.ClearBindings();
  _quests.clear();
  const auto look =
      co_await ViewDescriptionManager::RequireViewDescription<DailyQuestsViewDescription>(std::string(DailyQuestsId));

  for (const auto& slot : _milestones) slot->Setup(nullptr);
  for (const std::string& id : _dailyQuests.GetActiveGroup().Milestones) {
    Shared::QuestData& milestone = _user.GetQuest(id);
    _drawn.Listen(milestone.OnComplete,
                  [this](Shared::QuestData&, const auto& award) { _milestoneResults.push_back(award); });
    if (const MilestoneView* const view = look->MilestoneViews.TryGetView(id))
      _milestones.at(static_cast<std::size_t>(view->Index))->Setup(&milestone);
  }
  CalculateMilestoneLinesPositions();
  UpdateProgress(0);

  for (const auto& listed : _dailyQuests.Quests) {
    if (!listed.Value()) continue;
    Shared::QuestData& quest = _user.Quests()[*listed.Value()];
    _drawn.Listen(quest.OnComplete, [this](Shared::QuestData&, const auto& award) {
      _questResults.push_back(award);
      if (!std::exchange(_isPresenting, true)) Forget(ShowRewardScreens());
    });
    _quests.push_back(std::make_unique<DailyQuestViewModel>(Model().QuestsRoot, _user, quest, _saveData,
                                                            look->QuestViews.TryGetView(quest.Description.Id())));
    _quests.back()->Show();
  }
}

void QuestsScreen::CalculateMilestoneLinesPositions() const {
  const std::vector<std::string>& ids = _dailyQuests.GetActiveGroup().Milestones;
  const auto targetOf = [this](const std::string& id) {
    return static_cast<float>(QuestCount(_user.GetQuest(id), _user).Target);
  };
  const float last = ids.empty() ? 0 : targetOf(ids.back()),
              width = Model().MilestonesRootRect.Value()->Area().Size().X;
  const std::vector<Ref<Engine::Rectangle>>& lines = Model().MilestoneLines;
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const bool isUsed = i + 1 < ids.size() && last > 0;
    lines[i]->Owner().SetActive(isUsed);
    if (isUsed) lines[i]->SetPosition({width / last * targetOf(ids[i]), 0});
  }
}

void QuestsScreen::UpdateProgress(float duration) {
  std::int64_t finalTarget = 0;
  for (const std::string& id : _dailyQuests.GetActiveGroup().Milestones)
    finalTarget = std::max(finalTarget, QuestCount(_user.GetQuest(id), _user).Target);
  const std::int64_t points = _user.GetCounter("daily_quests_points").Amount();
  Model().Points.SetValue(std::to_string(points));
  for (const auto& milestone : _milestones) milestone->InitializeTooltips();
  _progress.Stop();
  _progress.Start(LerpProgress(
      Model().Progress, finalTarget > 0 ? static_cast<float>(points) / static_cast<float>(finalTarget) : 0, duration));
}

void QuestsScreen::SetupTimers() const {
  Model().QuestsTimer.SetValue(std::chrono::milliseconds(_dailyQuests.QuestsSchedule.GetRemainingTime()));
  if (!_dailyQuests.MilestonesSchedule.IsDuration()) return;
  const auto days = std::chrono::duration_cast<std::chrono::days>(
                        std::chrono::milliseconds(_dailyQuests.MilestonesSchedule.GetRemainingTime()))
                        .count();
  constexpr std::string_view Mark = "{[0]}";
  std::string text = Translate(days == 0 ? "day_last_label" : "days_left_label");
  if (const std::size_t place = text.find(Mark); place != text.npos)
    text.replace(place, Mark.size(), std::to_string(days + 1));
  if (text != Model().MilestoneTimer.Value()) Model().MilestoneTimer.SetValue(std::move(text));
}

// It goes on when the screen is closed: what is paid is shown.
Awaiter<> QuestsScreen::ShowRewardScreens() {
  // Out of the claim, which is still being made.
  co_await Engine::NextFrame();
  while (!_questResults.empty() || !_milestoneResults.empty()) {
    auto& results = _questResults.empty() ? _milestoneResults : _questResults;
    const Shared::SharedAwardResult award = std::move(results.front());
    results.pop_front();
    try {
      co_await _rewardScreen.ShowAward(*award);
    } catch (...) {
      Engine::Log::Exception(std::current_exception());
    }
    if (IsShowed()) UpdateProgress(LERP_PROGRESS_DURATION);
  }
  _isPresenting = false;
}

}  // namespace Zendrik::Game
