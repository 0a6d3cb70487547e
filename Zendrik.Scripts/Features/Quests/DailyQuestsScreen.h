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
class QuestsSaveData;
class UniversalRewardScreenViewModel;
struct DailyQuestsViewDescription;
struct QuestView;

struct DailyQuestModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  SpriteReactivePropertyAsset Icon;
  StringReactivePropertyAsset Description, Counter;
  Int32ReactivePropertyAsset State;
  TooltipInstancerReactivePropertyAsset TooltipInstancer;
  VoidCommandAsset Claim;

  using Self = DailyQuestModel;
  static constexpr Members<&Self::IsActive, &Self::Icon, &Self::Description, &Self::Counter, &Self::State,
                           &Self::TooltipInstancer, &Self::Claim>
      DeclareFields{};
};

// A quest on the screen, with a button that claims its reward.
class DailyQuestViewModel : public MultipleViewModel<DailyQuestModel> {
 public:
  // The values of DailyQuestModel::State.
  static constexpr int ACTIVE_STATE = 0, CLAIMED_STATE = 1, LOCKED_STATE = 2, COMPLETED_STATE = 3;

  // If `look` is null, the screen shows the icon and the text that its template has.
  DailyQuestViewModel(const ViewParent& parent, Shared::IUser& user, Shared::QuestData& quest, QuestsSaveData& saved,
                      const QuestView* look);

  void Show(Completion completion = {}) override;

 private:
  void HandleInstanceCreation() override;
  void HandleInstanceRelease() override { _observer.reset(); }
  Awaiter<> SetupIcon();
  void KeepInBadge();
  void OnQuestChanged();
  int ShownState() const;

  Shared::IUser& _user;
  Shared::QuestData& _quest;
  QuestsSaveData& _saveData;
  const QuestView* _look;
  std::optional<Shared::SharedDataObserver> _observer;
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

// A milestone on the screen: a prize for a certain number of points, which the player earns by claiming quests. The
// rules treat a milestone as a quest, too.
class DailyQuestMilestoneViewModel : public ExistingViewModel<DailyQuestMilestoneModel> {
 public:
  DailyQuestMilestoneViewModel(UIBindingBrain& existing, Shared::IUser& user)
      : ExistingViewModel(existing), _user(user) {}

  // If `quest` is null, this place on the screen stays empty.
  void Setup(const Shared::QuestData* quest);
  // Updates the numbers of this milestone: how many points it takes, and how many of these the player has.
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

// The screen with today's quests. For each quest that the player claims, they get a reward and some points. With enough
// points they reach a milestone, which has a reward of its own.
class DailyQuestsScreenViewModel : public BlurSingletonViewModel<DailyQuestsScreenModel>,
                                   public IAvailableForPopupView,
                                   public IClosesAtPvpAlarm {
 public:
  DailyQuestsScreenViewModel(BlurController& blur, Shared::IUser& user, QuestsSaveData& saved,
                             UniversalRewardScreenViewModel& rewardScreen, AnalyticsModel& analytics);

 private:
  void HandleInstanceCreation() override;
  void HandleInstanceRelease() override;
  void OnShowedChanged(bool isShowed, BindingViewModel&);
  Awaiter<> RunWhileShown();
  Awaiter<> Redraw();
  void DrawMilestones(const DailyQuestsViewDescription& look);
  void DrawQuests(const DailyQuestsViewDescription& look);
  void CalculateMilestoneLinesPositions() const;
  void OnQuestClaimed(const Shared::SharedAwardResult& award);
  std::int64_t PointsForAllMilestones() const;
  void UpdateProgress(float duration);
  void SetupTimers() const;
  Awaiter<> ShowRewardScreens();

  Shared::IUser& _user;
  QuestsSaveData& _saveData;
  UniversalRewardScreenViewModel& _rewardScreen;
  AnalyticsModel& _analytics;
  Shared::DailyQuestsData& _dailyQuests;

  std::vector<std::unique_ptr<DailyQuestMilestoneViewModel>> _milestones;
  std::vector<std::unique_ptr<DailyQuestViewModel>> _quests;
  // What the player has got for quests and milestones, but hasn't been shown yet.
  std::deque<Shared::SharedAwardResult> _questResults, _milestoneResults;
  bool _needsRedraw = false;
  bool _isPresenting = false;  // ShowRewardScreens is running
  Subscription _showed = OnShowedStatusChanged.Listen(On<&DailyQuestsScreenViewModel::OnShowedChanged>(this));
  Bindings _drawn;  // what the screen listens to about the quests and milestones that it shows now
  Framework::Tasks _whileShown, _progress;
};

}  // namespace Zendrik::Game
