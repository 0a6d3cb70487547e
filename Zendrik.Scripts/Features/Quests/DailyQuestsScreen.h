#pragma once

#include <deque>
#include <memory>
#include <optional>

#include "AssetManagement/AssetLoader.h"
#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/Features/Hud/ClosesForPvp.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipRewardUpdater.h"

namespace Zendrik::Game {

class AnalyticsModel;
class GameStateMachineModel;
class QuestsSaveData;
class UniversalRewardScreenViewModel;
struct QuestView;

struct DailyQuestModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  SpriteReactivePropertyAsset Icon;
  StringReactivePropertyAsset Description, Counter;
  SingleReactivePropertyAsset Progress;
  Int32ReactivePropertyAsset State;
  RectTransformReactivePropertyAsset Rewards;
  TooltipInstancerReactivePropertyAsset TooltipInstancer;
  VoidCommandAsset Claim;

  using Self = DailyQuestModel;
  static constexpr Members<&Self::IsActive, &Self::Icon, &Self::Description, &Self::Counter, &Self::Progress,
                           &Self::State, &Self::Rewards, &Self::TooltipInstancer, &Self::Claim>
      DeclareFields{};
};

// Follows its quest for as long as it has a view.
class DailyQuestViewModel : public MultipleViewModel<DailyQuestModel> {
 public:
  static constexpr int ACTIVE_STATE = 0, CLAIMED_STATE = 1, LOCKED_STATE = 2, COMPLETED_STATE = 3;

  // Without a look it keeps the icon and the words of its template.
  DailyQuestViewModel(const ViewParent& parent, Shared::IUser& user, Shared::QuestData& quest, QuestsSaveData& saved,
                      const QuestView* look);
  ~DailyQuestViewModel() override;

  void Show(Completion completion = {}) override;

 private:
  void HandleInstanceCreation() override;
  void HandleInstanceRelease() override;
  Awaiter<> SetupIcon();
  Awaiter<> SetupRewards();
  void OnQuestChanged();

  Shared::IUser& _user;
  Shared::QuestData& _quest;
  QuestsSaveData& _saveData;
  const QuestView* _look;
  std::optional<Shared::SharedDataObserver> _observer;
  std::vector<std::unique_ptr<MultipleViewModelBase>> _rewards;
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
};

struct DailyQuestMilestoneModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, IsReached;
  SpriteReactivePropertyAsset Icon;
  StringReactivePropertyAsset Target;
  TooltipInstancerReactivePropertyAsset InfoTooltip;

  using Self = DailyQuestMilestoneModel;
  static constexpr Members<&Self::IsActive, &Self::IsReached, &Self::Icon, &Self::Target, &Self::InfoTooltip>
      DeclareFields{};
};

class DailyQuestMilestoneViewModel : public ExistingViewModel<DailyQuestMilestoneModel> {
 public:
  DailyQuestMilestoneViewModel(UIBindingBrain& existing, Shared::IUser& user)
      : ExistingViewModel(existing), _user(user) {}

  // It shows itself once it has its icon. Null hides it.
  void Setup(const Shared::QuestData* quest);
  // Shows how far its quest has come.
  void InitializeTooltips();

 private:
  Awaiter<> LoadIcon();

  Shared::IUser& _user;
  const Shared::QuestData* _quest = nullptr;
  Framework::Tasks _loading;
};

struct DailyQuestsScreenModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  TimeSpanReactivePropertyAsset QuestsTimer;
  SingleReactivePropertyAsset Progress;
  StringReactivePropertyAsset MilestoneTimer, Points;
  RectTransformReactivePropertyAsset QuestsRoot, MilestonesRootRect;
  UIBindingBrainArrayReactivePropertyAsset Milestones;
  RectTransformArrayReactivePropertyAsset MilestoneLines;
  VoidCommandAsset Close;

  using Self = DailyQuestsScreenModel;
  static constexpr Members<&Self::IsActive, &Self::QuestsTimer, &Self::Progress, &Self::MilestoneTimer, &Self::Points,
                           &Self::QuestsRoot, &Self::MilestonesRootRect, &Self::Milestones, &Self::MilestoneLines,
                           &Self::Close>
      DeclareFields{};
};

// Today's quests, and the milestones that their points reach. The reward of a claim is shown over it, and then those of
// the milestones that the claim has reached. It closes when the scene changes.
class DailyQuestsScreenViewModel : public BlurSingletonViewModel<DailyQuestsScreenModel>,
                                   public IAvailableForPopupView,
                                   public IClosesAtPvpAlarm {
 public:
  DailyQuestsScreenViewModel(BlurController& blur, Shared::IUser& user, QuestsSaveData& saved,
                             UniversalRewardScreenViewModel& rewardScreen, AnalyticsModel& analytics,
                             GameStateMachineModel& states);

 private:
  void HandleInstanceCreation() override;
  void HandleInstanceRelease() override;
  void OnShowedChanged(bool isShowed, BindingViewModel&);
  Awaiter<> RunWhileShown();
  Awaiter<> Redraw();
  void CalculateMilestoneLinesPositions() const;
  void UpdateProgress(float duration);
  void SetupTimers() const;
  Awaiter<> ShowRewardScreens();

  Shared::IUser& _user;
  QuestsSaveData& _saveData;
  UniversalRewardScreenViewModel& _rewardScreen;
  AnalyticsModel& _analytics;
  GameStateMachineModel& _states;
  Shared::DailyQuestsData& _dailyQuests;

  std::vector<std::unique_ptr<DailyQuestMilestoneViewModel>> _milestones;
  std::vector<std::unique_ptr<DailyQuestViewModel>> _quests;
  std::deque<Shared::SharedAwardResult> _questResults, _milestoneResults;
  bool _needsRedraw = false, _isPresenting = false;
  Subscription _showed = OnShowedStatusChanged.Listen(On<&DailyQuestsScreenViewModel::OnShowedChanged>(this));
  Bindings _drawn;
  Framework::Tasks _whileShown, _progress;
};

}  // namespace Zendrik::Game
