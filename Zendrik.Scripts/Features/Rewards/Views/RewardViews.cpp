/*
 * Turns the counters of an award into objects on a screen, where an icon appears and a number then
 * counts up. RewardViewModelFactory makes a view model for each counter result, and
 * RewardComponentFactory clones the template that shows it. Activating the view model sets the
 * amount and starts to load the icon, which the bound view passes on to its slot. The amount must
 * be set by the time the slot's animation ends, because Show reads it only then.
 */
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

const Register<AnimatedCounterRewardUIComponent, RewardsComponentProvider> classes;
const Services<RewardViewModelFactory, RewardComponentFactory> services;

}  // namespace

CounterAwardViewModel::CounterAwardViewModel(const Shared::ICounterAwardResult& result)
    : _counterId(result.Counter.Id()), _difference(result.GetLongDiff()) {}

Awaiter<> CounterAwardViewModel::Activate() {
  Amount.SetValue(_difference);
  // The icon is loaded in a task of its own, so Activate doesn't wait for it, and the amount is
  // there before the icon.
  StartTask(LoadIcon());
  return ICounterRewardViewModel::Activate();
}

Awaiter<> CounterAwardViewModel::LoadIcon() {
  Icon.SetValue(co_await LoadCounterIcon(_counterId, IconSizeType::Large));
}

// When the reward has appeared, Show starts _longCounterAnimated, which lets the number count up to the amount.
AnimatedCounterRewardUIView::AnimatedCounterRewardUIView(ICounterRewardViewModel& viewModel,
                                                         AnimatedCounterRewardUIComponent& instance)
    : ActivationView(viewModel, instance),
      _slot(instance.RewardAnimator),
      _longCounterAnimated(instance.CountAnimationDuration, [this](std::int64_t value) {
        // The count goes on for a while, and the object may be destroyed before it ends, so the
        // text is only set while there is a root.
        if (Root()) Instance().Amount->SetText(NumberFormatter::AsLargeReward(value));
      }) {}

void AnimatedCounterRewardUIView::BindViewModel() {
  constexpr int noGrade = -1;
  Follow(ViewModel().Icon, [this](const Ref<Engine::Sprite>& sprite) {
    _slot->SetSlot(sprite, noGrade);
    Root()->SetActive(true);  // a template may be switched off
  });
}

Awaiter<> AnimatedCounterRewardUIView::Show() {
  if (!_slot) return Framework::ToAsync();  // the object that shows the reward has been destroyed
  // The callback may run after Show has returned, so it shares the ownership of the Deferred.
  const auto shown = std::make_shared<Framework::Deferred<>>();
  _slot->InvokeAfterShowCompletion([this, shown, lifeTime = LifeTimeToken()] {
    const bool isDestroyed = lifeTime.IsCancelled();  // the view may be destroyed before the animation ends
    if (!isDestroyed) _longCounterAnimated.Play(ViewModel().Amount.Value());  // the number begins to count up
    // This also runs for a destroyed view, or whoever awaits Show would wait forever.
    shown->Complete();
  });
  // The animation starts only after the callback has been registered, so that its end can't be
  // missed.
  _slot->PlayShowAnimation();
  return shown->GetAwaiter();
}

void RewardViewModelFactory::Create(const Shared::IAwardResult& awardResult, RewardViewModels& output) const {
  for (const auto* counter : Shared::GetOfType<Shared::CounterReward::Result>(awardResult)) {
    output.push_back(std::make_unique<CounterAwardViewModel>(*counter));
  }
}

Awaiter<RewardUIComponent*> RewardComponentFactory::Create(const IRewardViewModel& rewardViewModel,
                                                           Ref<Engine::Object> root,
                                                           const RewardsComponentProvider& provider) {
  // The kind is checked before anything is loaded, so a wrong view model fails without a wait.
  const bool isCounter = dynamic_cast<const ICounterRewardViewModel*>(&rewardViewModel);
  if (!isCounter) throw Framework::ArgumentRangeError("rewardViewModel");  // there is no template for other rewards

  Engine::Object* const source = co_await _assetLoader.LoadAssetAsync(provider.CounterRewardComponent);
  if (!source || !root) co_return nullptr;
  co_return root->AddChild(source->Clone()).Find<RewardUIComponent>();
}

}  // namespace Zendrik::Game
