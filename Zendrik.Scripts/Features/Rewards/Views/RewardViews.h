#pragma once

#include <memory>
#include <vector>

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/Interface/Progress/Counting.h"
#include "Zendrik.Scripts/Interface/Views/View.h"

namespace Zendrik::Shared {
struct ICounterAwardResult;
}

// Shows the counters that the player has got, such as 50 energy, inside a screen. Each counter has a view model, and an
// object that shows it:
//
//   _models.Create(*result, rewards);   // creates the view models; then call Activate for each of them
//   RewardUIComponent* component = co_await _components.Create(*reward, root, *Instance().Provider);
//
// The template is "AnimatedCounterRewardView".
namespace Zendrik::Game {

class RewardItemsSlotMono;

struct IRewardViewModel : ViewModelBase {};
using RewardViewModels = std::vector<std::unique_ptr<IRewardViewModel>>;

// A counter that the player has got, such as 50 energy.
struct ICounterRewardViewModel : IRewardViewModel {
  Property<Ref<Engine::Sprite>> Icon;
  Property<std::int64_t> Amount;
};

// `result` may be destroyed after the constructor has returned.
class CounterAwardViewModel : public ICounterRewardViewModel {
 public:
  explicit CounterAwardViewModel(const Shared::ICounterAwardResult& result);

  Awaiter<> Activate() override;

 private:
  Awaiter<> LoadIcon();

  std::string _counterId;
  std::int64_t _difference;
};

struct RewardUIComponent : ViewComponent {};

struct AnimatedCounterRewardUIComponent : RewardUIComponent {
  Ref<Engine::Text> Amount;
  Ref<RewardItemsSlotMono> RewardAnimator;
  float CountAnimationDuration = 0.5f;  // how many seconds the amount counts up

  using Self = AnimatedCounterRewardUIComponent;
  static constexpr Members<&Self::Amount, &Self::RewardAnimator, &Self::CountAnimationDuration> DeclareFields{};
};

// Tells a screen from which template to make the objects that show its rewards.
struct RewardsComponentProvider : Engine::Component {
  std::string CounterRewardComponent = "AnimatedCounterRewardView";

  static constexpr Members<&RewardsComponentProvider::CounterRewardComponent> DeclareFields{};
};

// Lets a counter appear, and then its amount count up.
class AnimatedCounterRewardUIView : public ActivationView<ICounterRewardViewModel, AnimatedCounterRewardUIComponent> {
 public:
  AnimatedCounterRewardUIView(ICounterRewardViewModel& viewModel, AnimatedCounterRewardUIComponent& instance);

  // Completes when the counter can be seen.
  Awaiter<> Show();

 private:
  void BindViewModel() override;

  Ref<RewardItemsSlotMono> _slot;
  LongCounterAnimated _longCounterAnimated;
};

struct RewardViewModelFactory {
  // Adds a view model to `output` for each counter in the award. Other rewards are left out.
  void Create(const Shared::IAwardResult& awardResult, RewardViewModels& output) const;
};

class RewardComponentFactory : public Service {
 public:
  // Returns null if the template can't be loaded, or if `root` has been destroyed meanwhile.
  Awaiter<RewardUIComponent*> Create(const IRewardViewModel& rewardViewModel, Ref<Engine::Object> root,
                                     const RewardsComponentProvider& provider);

 private:
  AssetManagement::AssetLoader<Engine::Object> _assetLoader;
};

}  // namespace Zendrik::Game
