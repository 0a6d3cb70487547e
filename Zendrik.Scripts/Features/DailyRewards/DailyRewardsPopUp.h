#pragma once

#include "Engine/Animation/Animation.h"
#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Orvane.DataBinding/Tweens/TransformTweens.h"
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

// The animation after the player has collected the gift of a day: a point appears on the panel of that day, and flies
// to the bar that shows the progress of the month.
struct GiveWeekPointCustomAnimation : Engine::InterfaceComponent {
  Ref<DataBinding::ScaleAnimation> PointSplashTween;        // lets the point appear
  Ref<DataBinding::RectLineAnimation> PointTranslateTween;  // lets it fly
  // These animations show that the point arrives at the progress bar. All of them start when the point appears, so each
  // must begin with a delay, in which the point appears and flies. The first one in this list must take the longest,
  // because PlayAnimation only waits for that one.
  std::vector<Ref<DataBinding::ScaleAnimation>> FinalSplashTween;

  // The point starts at this position within the component's rectangle.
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

// What the popup shows of a box. There is a box for each of the first three weeks, and one for the whole month.
struct RewardWeekModel : ModelAsset {
  SpriteReactivePropertyAsset Icon;
  TooltipInstancerReactivePropertyAsset Tooltip;
  AnimationReactivePropertyAsset Animation;  // its default clip opens the box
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

// The popup with the daily gifts. It shows the days of this week, and up to four boxes for which the player needs a
// certain number of days in the month. Let the PopupManager show this popup, because the reward screens come up as
// popups over it.
class DailyRewardsPopUpViewModel : public BlockerSingletonViewModel<DailyRewardsPopUpModel> {
 public:
  DailyRewardsPopUpViewModel(IUIFeedbackContext& feedback, UniversalRewardScreenViewModel& rewardScreen,
                             Shared::IUser& user, AnalyticsModel& analytics, AudioManager& audio);

  bool CanClaimDay() const;
  void Show(Completion completion = {}) override;

 private:
  // One of the boxes, which the player gets for a certain number of days in the month.
  struct WeekBox : ExistingViewModel<RewardWeekModel> {
    WeekBox(UIBindingBrain& existing, const Shared::ActionDescription& action, Shared::IUser& user);

    const Shared::ActionDescription& Action;  // gives the player what is in the box
    std::int64_t Threshold = 0;               // how many days of the month the box needs
  };

  // The boxes exist as long as the popup's view.
  const std::vector<std::unique_ptr<WeekBox>>& Boxes() const { return _weekModels; }
  std::int64_t DaysOfLastBox() const { return Boxes().empty() ? 0 : Boxes().back()->Threshold; }

  void HandleInstanceCreation() override;
  void HandleInstanceRelease() override;
  void OnShowedChanged(bool isShowed, BindingViewModel&);
  Awaiter<> Setup();
  std::vector<Awaiter<>> BeginLoadingDays();
  Awaiter<> LoadIconAndTooltip(WeekBox& box);
  void UpdateTooltips() const;
  std::int64_t DaysOfMonth(bool hasJustCollected) const;
  Awaiter<> ShowOpenBoxes(bool animate);
  float MonthProgress() const;
  Awaiter<> Collect();
  Awaiter<> CollectDay();
  Awaiter<> CollectBoxes();
  Awaiter<> ShowCollectedDay(const DayPanelViewModel& day);
  Awaiter<> WhileShown(Awaiter<> animation);
  std::int64_t Counter(std::string_view id) const;

  UniversalRewardScreenViewModel& _universalRewardScreenViewModel;
  Shared::IUser& _user;
  AnalyticsModel& _analyticsModel;
  AudioManager& _audioManager;
  const Shared::ActionDescription& _claimDailyRewardAction;
  std::vector<const Shared::ActionDescription*> _claimBoxActions;

  std::vector<std::unique_ptr<DayPanelViewModel>> _dayPanelViews;
  std::vector<std::unique_ptr<WeekBox>> _weekModels;
  bool _showComplete = false;                    // whether everything in the popup has been loaded
  Awaiter<> _collecting = Framework::ToAsync();  // the last call of Collect, to find out whether it is still running
  Subscription _showed = OnShowedStatusChanged.Listen(On<&DailyRewardsPopUpViewModel::OnShowedChanged>(this));
  Framework::Tasks _whileShown;
};

// Queues the popup with the daily gifts if the player can collect a gift today, unless the popup is already queued or
// open.
class DailyRewardsViewModelController : public ICanShowAtStartSessionUI, public virtual Service {
 public:
  DailyRewardsViewModelController(DailyRewardsPopUpViewModel& popup, PopupManager& popups)
      : _popup(popup), _popupManager(popups) {}

  std::unique_ptr<IPopupExecutor> GetPopupExecutor() override;
  void TryShowDailyRewardPopup();

 private:
  DailyRewardsPopUpViewModel& _popup;
  PopupManager& _popupManager;
  Awaiter<> _currentExecutor = Framework::ToAsync();  // completes when the popup that was queued last is closed
};

}  // namespace Zendrik::Game
