#include "Zendrik.Scripts/Features/Rewards/Views/RewardViews.h"

#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Zendrik.Scripts/Features/Rewards/Items/RewardItemsSlotMono.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {

namespace {

const Register<CounterRewardUIComponent, AnimatedCounterRewardUIComponent, RewardsComponentProvider> classes;
const Services<RewardViewModelFactory, RewardComponentFactory, RewardViewFactory> services;

}  // namespace

Awaiter<> ICounterRewardViewModel::LoadIcon(std::string counterId, IconSizeType size) {
  Icon.SetValue(co_await LoadCounterIcon(counterId, size));
}

Awaiter<> CounterRewardViewModel::Activate() {
  Amount.SetValue(_reward.Amount->GetLong(_user));
  StartTask(LoadIcon(_reward.Counter, IconSizeType::Medium));
  return ICounterRewardViewModel::Activate();
}

CounterAwardViewModel::CounterAwardViewModel(const Shared::ICounterAwardResult& result)
    : _counterId(result.Counter.Id()), _difference(result.GetLongDiff()) {}

Awaiter<> CounterAwardViewModel::Activate() {
  Amount.SetValue(_difference);
  StartTask(LoadIcon(_counterId, IconSizeType::Large));
  return ICounterRewardViewModel::Activate();
}

void CounterRewardUIComponent::DeclareFields(Framework::Fields<CounterRewardUIComponent> fields) {
  Members<&CounterRewardUIComponent::Icon, &CounterRewardUIComponent::Amount>()(fields);
}

void AnimatedCounterRewardUIComponent::DeclareFields(Framework::Fields<AnimatedCounterRewardUIComponent> fields) {
  using Self = AnimatedCounterRewardUIComponent;
  CounterRewardUIComponent::DeclareFields(fields);
  Members<&Self::RewardAnimator, &Self::CountAnimationDuration>()(fields);
}

void CounterRewardView::BindViewModel() {
  Follow(ViewModel().Amount, [this](std::int64_t value) { UpdateAmount(value); });
  Follow(ViewModel().Icon, [this](const Ref<Engine::Sprite>& sprite) { UpdateIcon(sprite); });
}

void CounterRewardView::UpdateAmount(std::int64_t value) {
  Instance().Amount->SetText(NumberFormatter::AsLargeReward(value));
}

void CounterRewardView::UpdateIcon(Ref<Engine::Sprite> sprite) {
  if (sprite) Instance().Icon->SetSprite(sprite);
}

AnimatedCounterRewardUIView::AnimatedCounterRewardUIView(ICounterRewardViewModel& viewModel,
                                                         AnimatedCounterRewardUIComponent& instance)
    : CounterRewardView(viewModel, instance),
      _slot(instance.RewardAnimator),
      _longCounterAnimated(instance.CountAnimationDuration, [this](std::int64_t value) {
        if (Root()) CounterRewardView::UpdateAmount(value);
      }) {}

void AnimatedCounterRewardUIView::UpdateIcon(Ref<Engine::Sprite> sprite) {
  _slot->SetSlot(sprite, -1);
  Root()->SetActive(true);
}

Awaiter<> AnimatedCounterRewardUIView::Show() {
  if (!_slot) return Framework::ToAsync();
  const auto shown = std::make_shared<Framework::Deferred<>>();
  _slot->InvokeAfterShowCompletion([this, shown, lifeTime = LifeTimeToken()] {
    if (!lifeTime.IsCancelled()) _longCounterAnimated.Play(ViewModel().Amount.Value());
    shown->Complete();
  });
  _slot->PlayShowAnimation();
  return shown->GetAwaiter();
}

void RewardViewModelFactory::Create(const Shared::Reward& reward, RewardViewModels& output) const {
  for (const auto* counter : Shared::GetOfType<Shared::CounterReward>(reward)) {
    output.push_back(std::make_unique<CounterRewardViewModel>(*counter, _user));
  }
}

void RewardViewModelFactory::Create(const Shared::IAwardResult& awardResult, RewardViewModels& output) const {
  for (const auto* counter : Shared::GetOfType<Shared::CounterReward::Result>(awardResult)) {
    output.push_back(std::make_unique<CounterAwardViewModel>(*counter));
  }
}

Awaiter<RewardUIComponent*> RewardComponentFactory::Create(const IRewardViewModel& rewardViewModel,
                                                           Ref<Engine::Object> root,
                                                           const RewardsComponentProvider& provider) {
  if (!dynamic_cast<const ICounterRewardViewModel*>(&rewardViewModel))
    throw Framework::ArgumentRangeError("rewardViewModel");
  Engine::Object* const source = co_await _assetLoader.LoadAssetAsync(provider.CounterRewardComponent);
  co_return source&& root ? root->AddChild(source->Clone()).Find<RewardUIComponent>() : nullptr;
}

ICounterRewardViewModel& IRewardViewFactory::GetCounterReward(IRewardViewModel& reward) {
  if (auto* const counter = dynamic_cast<ICounterRewardViewModel*>(&reward)) return *counter;
  throw Framework::ArgumentRangeError("reward");
}

std::unique_ptr<IRewardView> RewardViewFactory::Create(IRewardViewModel& reward, RewardUIComponent& component) const {
  ICounterRewardViewModel& counter = GetCounterReward(reward);
  return std::make_unique<CounterRewardView>(counter, GetCounterRewardComponent<CounterRewardUIComponent>(component));
}

}  // namespace Zendrik::Game
