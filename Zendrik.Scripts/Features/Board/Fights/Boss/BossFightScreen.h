#pragma once

#include <cstdint>
#include <string>

#include "Orvane.Local.Shared/Paths/StageStatisticsData.h"
#include "Zendrik.Scripts/Interface/Dialogs/TapToContinue.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"

namespace Engine {
class Animation;
class Localize;
}  // namespace Engine
namespace DataBinding {
class FloatCounterAnimation;
class LongCounterAnimation;
class StateGroup;
}  // namespace DataBinding

// The screen after a fight against a boss. It shows what the player has achieved since the previous boss, and counts up
// the reward: first as it would be for a bet of 1, then multiplied by the player's average bet.
namespace Zendrik::Game {

struct BossFightScreenData {
  bool IsBossKilled = false;
  Shared::StatisticSnapshot StatisticSnapshot;
  std::int64_t SupplyReceived = 0;
  std::string BossName = {};            // the key of the translated name
  Ref<Engine::Sprite> BossAvatar = {};  // null if the boss has none
};

// The player closes the screen with its button or with the back key. During auto roll, a tap anywhere also closes it,
// and it closes by itself after a countdown.
class BossFightScreenViewModel : public BlurViewModel<BossFightScreenData> {
 public:
  BossFightScreenViewModel(BossFightScreenData data, BlurController& blur, const Property<bool>& isAutoDiceRoll);

  TapToContinueViewModel TapToContinue;
  Property<bool> IsAutoRoll;

  // Returns the player's average bet since the previous boss.
  double AverageRate() const;
  // Returns the reward as it would be for a bet of 1.
  std::int64_t BaseRewardAmount() const;
  std::int64_t MultipliedRewardAmount() const { return Model().SupplyReceived; }

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;
  // Only the first call closes the screen, because its button can still be tapped while the screen fades out.
  void Continue();
  bool IsContinued() const { return _isContinued; }
  void HandleBackButton() override { Continue(); }
  // Call this in every frame, for the countdown of auto roll.
  void Tick() { TapToContinue.Update(); }

 private:
  const Property<bool>& _isAutoDiceRoll;
  bool _isContinued = false;
};

class VibrationFeedbackComponent;

// The animation clip of the reward calls SetReward and SetStats at the moments when a number should begin to count up.
struct BossRewardAnimationEventEmitter : Engine::Component {
  Engine::Signal<bool> RewardEvent;   // whether the reward is now multiplied by the average bet
  Engine::Signal<int> SetStatsEvent;  // the index of a statistic: damage, supply, average bet

  void SetReward(int multiplied) { RewardEvent.Raise(multiplied > 0); }
  void SetStats(int index) { SetStatsEvent.Raise(index); }
  static void DeclareMethods(Engine::Methods<BossRewardAnimationEventEmitter> methods);
};

struct BossFightScreenUIComponent : UIWindowComponent {
  Ref<Engine::Animation> AnimationRootWindow;       // has the clips "Show" and "Hide"
  Ref<Engine::Animation> AnimationReward;           // has the clip "Show"
  Ref<Engine::Animation> AnimationBossReward;       // has the clips "Escaped" and "Defeated"
  Ref<DataBinding::StateGroup> ResultStateGroup;    // state 0: the boss has escaped, 1: it is defeated
  Ref<DataBinding::StateGroup> AutorollStateGroup;  // state 0 shows the button, 1 the countdown of auto roll
  Ref<Engine::Localize> BossName;
  Ref<Engine::Image> BossAvatar, BossAvatarAdd;
  Ref<DataBinding::FloatCounterAnimation> AverageRate;
  Ref<Engine::Text> AverageRateDuplicate;
  Ref<DataBinding::LongCounterAnimation> DamageDealt, SupplyCollected, RewardCounterAnimation;
  Ref<BossRewardAnimationEventEmitter> RewardAnimationEventEmitter;
  Ref<Engine::Button> ContinueButton;
  Ref<VibrationFeedbackComponent> RewardVibrationFeedback, RewardMultiplyVibrationFeedback;
  Ref<TapToContinueUIComponent> TapToContinue;

  // The animation clip "Show" of the window calls GetRewards and BossRewards, to start the other two animations.
  Engine::Signal<> GetRewardsAnimationEvent, BossRewardsAnimationEvent;
  void GetRewards() { GetRewardsAnimationEvent.Raise(); }
  void BossRewards() { BossRewardsAnimationEvent.Raise(); }

  using Self = BossFightScreenUIComponent;
  static constexpr MembersAfter<
      UIWindowComponent, &Self::AnimationRootWindow, &Self::AnimationReward, &Self::AnimationBossReward,
      &Self::ResultStateGroup, &Self::AutorollStateGroup, &Self::BossName, &Self::BossAvatar, &Self::BossAvatarAdd,
      &Self::AverageRate, &Self::AverageRateDuplicate, &Self::DamageDealt, &Self::SupplyCollected,
      &Self::RewardCounterAnimation, &Self::RewardAnimationEventEmitter, &Self::ContinueButton,
      &Self::RewardVibrationFeedback, &Self::RewardMultiplyVibrationFeedback, &Self::TapToContinue>
      DeclareFields{};
  static void DeclareMethods(Engine::Methods<BossFightScreenUIComponent> methods);
};

class BossFightScreenView : public BlurView<BossFightScreenViewModel, BossFightScreenUIComponent> {
 public:
  using BlurView::BlurView;

 private:
  void BindViewModel() override;
  void ConnectAnimations();
  void Activate() override;
  void Deactivate() override;
  Awaiter<> Hide();
  std::string_view ResultClip() const { return ViewModel().Model().IsBossKilled ? "Defeated" : "Escaped"; }
  void PlayStatistic(int index) const;
  void ApplyReward(bool isMultiplied) const;

  Framework::Tasks _hiding;
};

struct BossFightScreenViewFactory
    : ViewFactory<BossFightScreenUIComponent, BossFightScreenViewModel, BossFightScreenView> {};

}  // namespace Zendrik::Game
