#include "Zendrik.Scripts/Features/Board/Fights/Boss/BossFightScreen.h"

#include <fmt/format.h>

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Behaviours/NumberFormat.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.DataBinding/Tweens/CounterTweens.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"

namespace Zendrik::Game {
namespace {

namespace Clips = DataBinding::AnimationExtension;

const Register<BossFightScreenUIComponent, BossRewardAnimationEventEmitter> classes;
const Services<BossFightScreenViewFactory> services;

// The number shows `from`, until the next call of Play lets it count up to `to`.
template <class TCounter, class T>
void PrepareCounter(TCounter& counter, T from, T to) {
  counter.From = from;
  counter.To = to;
  // The counter reads From and To only in Play.
  counter.Play();
  counter.StopAndReset();
}

}  // namespace

BossFightScreenViewModel::BossFightScreenViewModel(BossFightScreenData data, BlurController& blur,
                                                   const Property<bool>& isAutoDiceRoll)
    : BlurViewModel(std::move(data), blur), _isAutoDiceRoll(isAutoDiceRoll) {
  Listen(TapToContinue.CloseTrigger, [this] { Continue(); });
}

// The player may not have rolled since the previous boss.
double BossFightScreenViewModel::AverageRate() const {
  return Model().StatisticSnapshot.AvgRate > 0 ? Model().StatisticSnapshot.AvgRate : 1;
}

std::int64_t BossFightScreenViewModel::BaseRewardAmount() const {
  return Framework::ToInteger<std::int64_t>(static_cast<double>(MultipliedRewardAmount()) / AverageRate());
}

Awaiter<> BossFightScreenViewModel::Activate() {
  IsAutoRoll.SetValue(_isAutoDiceRoll.Value());
  co_await BlurViewModel::Activate();

  // The screen may have been closed again while it was being opened.
  const bool needsCountdown = IsShown().Value() && IsAutoRoll.Value();
  if (!needsCountdown) co_return;
  co_await TapToContinue.Activate();
  TapToContinue.Start();  // closes the screen after a countdown
}

Awaiter<> BossFightScreenViewModel::Deactivate() {
  TapToContinue.Close();
  return BlurViewModel::Deactivate();
}

// Called by the button, by the back key, and when the countdown of auto roll ends.
void BossFightScreenViewModel::Continue() {
  if (!IsShown().Value() || _isContinued) return;
  _isContinued = true;
  Close();
}

void BossRewardAnimationEventEmitter::DeclareMethods(Engine::Methods<BossRewardAnimationEventEmitter> methods) {
  methods("SetReward", &BossRewardAnimationEventEmitter::SetReward);
  methods("SetStats", &BossRewardAnimationEventEmitter::SetStats);
}

void BossFightScreenUIComponent::DeclareMethods(Engine::Methods<BossFightScreenUIComponent> methods) {
  methods("GetRewards", &BossFightScreenUIComponent::GetRewards);
  methods("BossRewards", &BossFightScreenUIComponent::BossRewards);
}

void BossFightScreenView::BindViewModel() {
  BossFightScreenUIComponent& screen = Instance();
  const BossFightScreenData& data = ViewModel().Model();
  screen.BossName->SetTerm(data.BossName);
  for (const Ref<Engine::Image>& image : {screen.BossAvatar, screen.BossAvatarAdd}) {
    if (data.BossAvatar) image->SetSprite(data.BossAvatar);
  }
  screen.ResultStateGroup->SetState(data.IsBossKilled ? 1 : 0);  // 0: the boss has escaped
  // The player's average bet also stands beside the reward, which is multiplied by it. (Activate prepares the other
  // numbers, which count up.)
  screen.AverageRateDuplicate->SetText(DataBinding::FormatText("{0:F2}", ViewModel().AverageRate()));

  // During auto roll, the screen shows a countdown instead of the button.
  AddView<TapToContinueView>(ViewModel().TapToContinue, *screen.TapToContinue);
  Follow(ViewModel().IsAutoRoll, [&screen](bool isAuto) { screen.AutorollStateGroup->SetState(isAuto ? 1 : 0); });
  OnClick(screen.ContinueButton, [this] { ViewModel().Continue(); });
  ConnectAnimations();
}

// The screen appears piece by piece. Each animation says by an event when the next piece is due.
void BossFightScreenView::ConnectAnimations() {
  // The animation of the window starts two others: a stamp with the result ("Defeated" or "Escaped"), and the list of
  // numbers.
  BossFightScreenUIComponent& screen = Instance();
  Listen(screen.BossRewardsAnimationEvent,
         [this] { Clips::PlayFromStart(*Instance().AnimationBossReward, ResultClip()); });
  Listen(screen.GetRewardsAnimationEvent, [&screen] { Clips::PlayFromStart(*screen.AnimationReward, "Show"); });

  // The animation of the list lets the numbers count up: the statistics of the fight, the reward for a bet of 1, and
  // then (isMultiplied) the real reward.
  BossRewardAnimationEventEmitter& list = *screen.RewardAnimationEventEmitter;
  Listen(list.SetStatsEvent, [this](int index) { PlayStatistic(index); });
  Listen(list.RewardEvent, [this](bool isMultiplied) { ApplyReward(isMultiplied); });
}

// All numbers begin at 0, and count up later (ConnectAnimations).
void BossFightScreenView::Activate() {
  BossFightScreenUIComponent& screen = Instance();
  const Shared::StatisticSnapshot& statistics = ViewModel().Model().StatisticSnapshot;
  _hiding.Stop();  // the screen may still be fading out, if the player has left the board and come back
  BlurView::Activate();

  PrepareCounter(*screen.DamageDealt, std::int64_t{0}, statistics.DamageDealt);
  PrepareCounter(*screen.SupplyCollected, std::int64_t{0}, statistics.SupplyCollected);
  PrepareCounter(*screen.AverageRate, 0.0f, static_cast<float>(ViewModel().AverageRate()));
  PrepareCounter(*screen.RewardCounterAnimation, std::int64_t{0}, ViewModel().BaseRewardAmount());

  // The animation of the window starts the other two later, so these only go back to their first frame.
  Clips::Reset(*screen.AnimationReward, "Show");
  Clips::Reset(*screen.AnimationBossReward, ResultClip());
  Clips::PlayFromStart(*screen.AnimationRootWindow, "Show");
}

void BossFightScreenView::Deactivate() {
  const bool isVisible = Root() && Root()->IsActiveInScene();
  if (isVisible) {
    _hiding.Start(Hide());  // plays the clip "Hide" first
  } else {
    BlurView::Deactivate();
  }
}

Awaiter<> BossFightScreenView::Hide() {
  co_await Clips::PlayFromStartAsync(Instance().AnimationRootWindow, "Hide");
  BlurView::Deactivate();
}

// The animation of the screen calls this once for each number.
void BossFightScreenView::PlayStatistic(int index) const {
  switch (index) {
    case 0:
      Instance().DamageDealt->Play();
      break;
    case 1:
      Instance().SupplyCollected->Play();
      break;
    case 2:
      Instance().AverageRate->Play();
      break;
    default:
      throw Framework::NotSupportedError(fmt::format("Stat index '{0}' not supported", index));
  }
}

// Lets the reward count up. The animation of the screen calls this twice: first the number goes from 0 to what the
// reward would be for a bet of 1, and then, with `isMultiplied`, from there to what the player really gets.
void BossFightScreenView::ApplyReward(bool isMultiplied) const {
  const BossFightScreenUIComponent& screen = Instance();
  DataBinding::LongCounterAnimation& counter = *screen.RewardCounterAnimation;
  if (isMultiplied) {
    counter.From = ViewModel().BaseRewardAmount();
    counter.To = ViewModel().MultipliedRewardAmount();
    screen.RewardMultiplyVibrationFeedback->Execute();
  } else {
    counter.From = 0;
    counter.To = ViewModel().BaseRewardAmount();
    screen.RewardVibrationFeedback->Execute();
  }
  counter.Play();
}

}  // namespace Zendrik::Game
