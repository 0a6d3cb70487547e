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

// Sums up a stage after the fight with its boss, and counts up the reward: first as it is, then by the average bet.
namespace Zendrik::Game {

struct BossFightScreenData {
  bool IsBossKilled = false;
  Shared::StatisticSnapshot StatisticSnapshot;
  std::int64_t SupplyReceived = 0;
  std::string BossName = {};            // a term
  Ref<Engine::Sprite> BossAvatar = {};  // may be absent
};

// The back key continues too. While the dice roll by themselves it also does so at any tap, or after a countdown.
class BossFightScreenViewModel : public BlurViewModel<BossFightScreenData> {
 public:
  BossFightScreenViewModel(BossFightScreenData data, BlurController& blur, const Property<bool>& isAutoDiceRoll);

  TapToContinueViewModel TapToContinue;
  Property<bool> IsAutoRoll;

  // 1 for a stage without a single roll.
  double AverageRate() const;
  std::int64_t BaseRewardAmount() const;
  std::int64_t MultipliedRewardAmount() const { return Model().SupplyReceived; }

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;
  // Only while it is shown: it can still be tapped as it fades.
  void Continue();
  bool IsContinued() const { return _isContinued; }
  void HandleBackButton() override { Continue(); }
  // Once in a frame.
  void Tick() { TapToContinue.Update(); }

 private:
  const Property<bool>& _isAutoDiceRoll;
  bool _isContinued = false;
};

class VibrationFeedbackComponent;

// The clip of the reward calls it.
struct BossRewardAnimationEventEmitter : Engine::Component {
  Engine::Signal<bool> RewardEvent;  // whether it is multiplied
  Engine::Signal<int> SetStatsEvent;

  void SetReward(int multiplied) { RewardEvent.Raise(multiplied > 0); }
  void SetStats(int index) { SetStatsEvent.Raise(index); }
  static void DeclareMethods(Engine::Methods<BossRewardAnimationEventEmitter> methods);
};

struct BossFightScreenUIComponent : UIWindowComponent {
  // With the clips "Show" and "Hide"; "Show"; and "Escaped" and "Defeated".
  Ref<Engine::Animation> AnimationRootWindow, AnimationReward, AnimationBossReward;
  Ref<DataBinding::StateGroup> ResultStateGroup;    // escaped, defeated
  Ref<DataBinding::StateGroup> AutorollStateGroup;  // the button, the countdown
  Ref<Engine::Localize> BossName;
  Ref<Engine::Image> BossAvatar, BossAvatarAdd;
  Ref<DataBinding::FloatCounterAnimation> AverageRate;
  Ref<Engine::Text> AverageRateDuplicate;
  Ref<DataBinding::LongCounterAnimation> DamageDealt, SupplyCollected, RewardCounterAnimation;
  Ref<BossRewardAnimationEventEmitter> RewardAnimationEventEmitter;
  Ref<Engine::Button> ContinueButton;
  Ref<VibrationFeedbackComponent> RewardVibrationFeedback, RewardMultiplyVibrationFeedback;
  Ref<TapToContinueUIComponent> TapToContinue;

  // The window's clip calls these.
  Engine::Signal<> GetRewardsAnimationEvent, BossRewardsAnimationEvent;
  void GetRewards() { GetRewardsAnimationEvent.Raise(); }
  void BossRewards() { BossRewardsAnimationEvent.Raise(); }

  static void DeclareFields(Framework::Fields<BossFightScreenUIComponent> fields);
  static void DeclareMethods(Engine::Methods<BossFightScreenUIComponent> methods);
};

class BossFightScreenView : public BlurView<BossFightScreenViewModel, BossFightScreenUIComponent> {
 public:
  using BlurView::BlurView;

 private:
  void BindViewModel() override;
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
