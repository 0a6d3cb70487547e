#pragma once

#include <array>

#include "Engine/Animation/Animation.h"
#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Orvane.DataBinding/Tweens/TransformTweens.h"
#include "Orvane.Local.Shared/Rewards/StructuralRewards.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"
#include "Zendrik.Scripts/Features/DailyRewards/DayPanel.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutor.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipRewardUpdater.h"

namespace Zendrik::Game {

class AnalyticsModel;
class AudioManager;
class PopupManager;
class UniversalRewardScreenViewModel;

// A point springs up on the day that was collected, and flies to the progress of the month.
struct GiveWeekPointCustomAnimation : Engine::InterfaceComponent {
  Ref<DataBinding::ScaleAnimation> PointSplashTween;  // on the point
  Ref<DataBinding::RectLineAnimation> PointTranslateTween;
  // What is to be seen on its arrival. They begin with the flight, so each has a delay; the first ends last.
  std::vector<Ref<DataBinding::ScaleAnimation>> FinalSplashTween;

  // In its own space.
  Awaiter<> PlayAnimation(Vector2 pointStartPosition);

  void OnEnabled() override;
  void OnDisabled() override;
  using Self = GiveWeekPointCustomAnimation;
  static constexpr Members<&Self::PointSplashTween, &Self::PointTranslateTween, &Self::FinalSplashTween>
      DeclareFields{};

 private:
  void PlayPointTranslate() { PointTranslateTween->Play(); }

  Subscription _splashes;
};

// The box of a week, or the last, of the month.
struct RewardWeekModel : ModelAsset {
  SpriteReactivePropertyAsset Icon;
  TooltipInstancerReactivePropertyAsset Tooltip;
  AnimationReactivePropertyAsset Animation;  // its default clip opens it
  BooleanReactivePropertyAsset IsComplete;

  using Self = RewardWeekModel;
  static constexpr Members<&Self::Icon, &Self::Tooltip, &Self::Animation, &Self::IsComplete> DeclareFields{};
};

struct DailyRewardsPopUpModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, CanClose;
  SingleReactivePropertyAsset MonthProgressBar;
  UIBindingBrainArrayReactivePropertyAsset DayPanels, WeekBoxes;
  AnimationReactivePropertyAsset Animation;
  ReferenceProperty<GiveWeekPointCustomAnimation> CustomAnimation;
  VibrationFeedbackPropertyAsset ProgressVibration;
  VoidCommandAsset Collect, Close;
  IconSizeType WeekIconSize = IconSizeType::Medium;

  using Self = DailyRewardsPopUpModel;
  static constexpr Members<&Self::IsActive, &Self::CanClose, &Self::MonthProgressBar, &Self::DayPanels,
                           &Self::WeekBoxes, &Self::Animation, &Self::CustomAnimation, &Self::ProgressVibration,
                           &Self::Collect, &Self::Close, &Self::WeekIconSize>
      DeclareFields{};
};

// The seven days of this week, and the four boxes that the days of a month fill. Collecting claims the day and then
// every box that is due, also one that was left unclaimed. It is shown as a popup, for its rewards are queued over it.
class DailyRewardsPopUpViewModel : public BlockerSingletonViewModel<DailyRewardsPopUpModel> {
 public:
  DailyRewardsPopUpViewModel(IUIFeedbackContext& feedback, UniversalRewardScreenViewModel& rewardScreen,
                             Shared::IUser& user, AnalyticsModel& analytics, AudioManager& audio);

  bool CanClaimDay() const;
  void Show(Completion completion = {}) override;

 private:
  struct WeekBox : ExistingViewModel<RewardWeekModel> {
    WeekBox(UIBindingBrain& existing, const Shared::ActionDescription& action);

    const Shared::ActionDescription& Action;
    std::int64_t Threshold = 0;
    Shared::CompositeReward Shown;  // its tooltip points into it
  };

  void HandleInstanceCreation() override;
  void HandleInstanceRelease() override;
  void OnShowedChanged(bool isShowed, BindingViewModel&);
  Awaiter<> Setup();
  void UpdateTooltips() const;
  Awaiter<> UpdateBoxes(bool animate);
  float MonthProgress() const;
  Awaiter<> Collect();
  Awaiter<> CollectBoxes();
  Awaiter<> PlayWeekPoint(const DayPanelViewModel& day);
  Awaiter<> WhileShown(Awaiter<> animation);
  std::int64_t Counter(std::string_view id) const;

  UniversalRewardScreenViewModel& _universalRewardScreenViewModel;
  Shared::IUser& _user;
  AnalyticsModel& _analyticsModel;
  AudioManager& _audioManager;
  const Shared::ActionDescription& _claimDailyRewardAction;
  std::array<const Shared::ActionDescription*, 4> _boxActions{};

  std::vector<std::unique_ptr<DayPanelViewModel>> _dayPanelViews;
  std::vector<std::unique_ptr<WeekBox>> _weekModels;
  bool _showComplete = false;
  Awaiter<> _collecting = Framework::ToAsync();
  Subscription _showed = OnShowedStatusChanged.Listen(On<&DailyRewardsPopUpViewModel::OnShowedChanged>(this));
  Framework::Tasks _whileShown;
};

// Queues the popup when the day can be claimed, and never twice at a time.
class DailyRewardsViewModelController : public ICanShowAtStartSessionUI, public virtual Service {
 public:
  DailyRewardsViewModelController(DailyRewardsPopUpViewModel& popup, PopupManager& popups)
      : _popup(popup), _popupManager(popups) {}

  std::unique_ptr<IPopupExecutor> GetPopupExecutor() override;
  void TryShowDailyRewardPopup();

 private:
  DailyRewardsPopUpViewModel& _popup;
  PopupManager& _popupManager;
  Awaiter<> _currentExecutor = Framework::ToAsync();
};

}  // namespace Zendrik::Game
