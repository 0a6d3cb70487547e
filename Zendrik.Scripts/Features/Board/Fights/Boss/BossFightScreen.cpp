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

// It shows the start until it is played.
template <class TCounter, class T>
void SetRange(TCounter& counter, T from, T to) {
  counter.From = from;
  counter.To = to;
  counter.Play();
  counter.StopAndReset();
}

}  // namespace

BossFightScreenViewModel::BossFightScreenViewModel(BossFightScreenData data, BlurController& blur,
                                                   const Property<bool>& isAutoDiceRoll)
    : BlurViewModel(std::move(data), blur), _isAutoDiceRoll(isAutoDiceRoll) {
  Listen(TapToContinue.CloseTrigger, [this] { Continue(); });
}

double BossFightScreenViewModel::AverageRate() const {
  return Model().StatisticSnapshot.AvgRate > 0 ? Model().StatisticSnapshot.AvgRate : 1;
}

std::int64_t BossFightScreenViewModel::BaseRewardAmount() const {
  return Framework::ToInteger<std::int64_t>(static_cast<double>(MultipliedRewardAmount()) / AverageRate());
}

Awaiter<> BossFightScreenViewModel::Activate() {
  IsAutoRoll.SetValue(_isAutoDiceRoll.Value());
  co_await BlurViewModel::Activate();
  if (!IsShown().Value() || !IsAutoRoll.Value()) co_return;
  co_await TapToContinue.Activate();
  TapToContinue.Start();
}

Awaiter<> BossFightScreenViewModel::Deactivate() {
  TapToContinue.Close();
  return BlurViewModel::Deactivate();
}

void BossFightScreenViewModel::Continue() {
  if (IsShown().Value() && !std::exchange(_isContinued, true)) Close();
}

void BossRewardAnimationEventEmitter::DeclareMethods(Engine::Methods<BossRewardAnimationEventEmitter> methods) {
  methods("SetReward", &BossRewardAnimationEventEmitter::SetReward);
  methods("SetStats", &BossRewardAnimationEventEmitter::SetStats);
}

void BossFightScreenUIComponent::DeclareFields(Framework::Fields<BossFightScreenUIComponent> fields) {
  using Self = BossFightScreenUIComponent;
  MembersAfter<UIWindowComponent, &Self::AnimationRootWindow, &Self::AnimationReward, &Self::AnimationBossReward,
               &Self::ResultStateGroup, &Self::AutorollStateGroup, &Self::BossName, &Self::BossAvatar,
               &Self::BossAvatarAdd, &Self::AverageRate, &Self::AverageRateDuplicate, &Self::DamageDealt,
               &Self::SupplyCollected, &Self::RewardCounterAnimation, &Self::RewardAnimationEventEmitter,
               &Self::ContinueButton, &Self::RewardVibrationFeedback, &Self::RewardMultiplyVibrationFeedback,
               &Self::TapToContinue>()(fields);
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
  screen.ResultStateGroup->SetState(data.IsBossKilled ? 1 : 0);
  screen.AverageRateDuplicate->SetText(DataBinding::FormatText("{0:F2}", ViewModel().AverageRate()));

  AddView<TapToContinueView>(ViewModel().TapToContinue, *screen.TapToContinue);
  Follow(ViewModel().IsAutoRoll, [&screen](bool isAuto) { screen.AutorollStateGroup->SetState(isAuto ? 1 : 0); });
  OnClick(screen.ContinueButton, [this] { ViewModel().Continue(); });
  Listen(screen.GetRewardsAnimationEvent, [&screen] { Clips::PlayFromStart(*screen.AnimationReward, "Show"); });
  Listen(screen.BossRewardsAnimationEvent,
         [this] { Clips::PlayFromStart(*Instance().AnimationBossReward, ResultClip()); });
  Listen(screen.RewardAnimationEventEmitter->SetStatsEvent, [this](int index) { PlayStatistic(index); });
  Listen(screen.RewardAnimationEventEmitter->RewardEvent, [this](bool isMultiplied) { ApplyReward(isMultiplied); });
}

void BossFightScreenView::Activate() {
  BossFightScreenUIComponent& screen = Instance();
  const Shared::StatisticSnapshot& stage = ViewModel().Model().StatisticSnapshot;
  _hiding.Stop();
  BlurView::Activate();
  SetRange(*screen.DamageDealt, std::int64_t{0}, stage.DamageDealt);
  SetRange(*screen.SupplyCollected, std::int64_t{0}, stage.SupplyCollected);
  SetRange(*screen.AverageRate, 0.0f, static_cast<float>(ViewModel().AverageRate()));
  SetRange(*screen.RewardCounterAnimation, std::int64_t{0}, ViewModel().BaseRewardAmount());
  Clips::Reset(*screen.AnimationReward, "Show");
  Clips::Reset(*screen.AnimationBossReward, ResultClip());
  Clips::PlayFromStart(*screen.AnimationRootWindow, "Show");
}

void BossFightScreenView::Deactivate() {
  if (!Root() || !Root()->IsActiveInScene()) return BlurView::Deactivate();
  _hiding.Start(Hide());
}

Awaiter<> BossFightScreenView::Hide() {
  co_await Clips::PlayFromStartAsync(Instance().AnimationRootWindow, "Hide");
  BlurView::Deactivate();
}

void BossFightScreenView::PlayStatistic(int index) const {
  if (index == 0) return Instance().DamageDealt->Play();
  if (index == 1) return Instance().SupplyCollected->Play();
  if (index == 2) return Instance().AverageRate->Play();
  throw Framework::NotSupportedError(fmt::format("Stat index '{0}' not supported", index));
}

void BossFightScreenView::ApplyReward(bool isMultiplied) const {
  DataBinding::LongCounterAnimation& counter = *Instance().RewardCounterAnimation;
  counter.From = isMultiplied ? ViewModel().BaseRewardAmount() : 0;
  counter.To = isMultiplied ? ViewModel().MultipliedRewardAmount() : ViewModel().BaseRewardAmount();
  (isMultiplied ? Instance().RewardMultiplyVibrationFeedback : Instance().RewardVibrationFeedback)->Execute();
  counter.Play();
}

}  // namespace Zendrik::Game
