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

// The counters of an award, as parts of a reactive screen:
//
//   _models.Create(*result, rewards);   // then activate each
//   RewardUIComponent* component = co_await _components.Create(*reward, root, *Instance().Provider);
//
// The template is "AnimatedCounterRewardView".
namespace Zendrik::Game {

class RewardItemsSlotMono;

struct IRewardViewModel : ViewModelBase {};
using RewardViewModels = std::vector<std::unique_ptr<IRewardViewModel>>;

struct ICounterRewardViewModel : IRewardViewModel {
  Property<Ref<Engine::Sprite>> Icon;
  Property<std::int64_t> Amount;
};

// What was given. The result need not outlive it.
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
  float CountAnimationDuration = 0.5f;

  using Self = AnimatedCounterRewardUIComponent;
  static constexpr Members<&Self::Amount, &Self::RewardAnimator, &Self::CountAnimationDuration> DeclareFields{};
};

// On the screen that hosts the views.
struct RewardsComponentProvider : Engine::Component {
  std::string CounterRewardComponent = "AnimatedCounterRewardView";

  static constexpr Members<&RewardsComponentProvider::CounterRewardComponent> DeclareFields{};
};

// Counts up once it has appeared.
class AnimatedCounterRewardUIView : public ActivationView<ICounterRewardViewModel, AnimatedCounterRewardUIComponent> {
 public:
  AnimatedCounterRewardUIView(ICounterRewardViewModel& viewModel, AnimatedCounterRewardUIComponent& instance);

  // Over when it has appeared.
  Awaiter<> Show();

 private:
  void BindViewModel() override;

  Ref<RewardItemsSlotMono> _slot;
  LongCounterAnimated _longCounterAnimated;
};

struct RewardViewModelFactory {
  // Adds one for each counter, depth first, and passes over what has no view.
  void Create(const Shared::IAwardResult& awardResult, RewardViewModels& output) const;
};

class RewardComponentFactory : public Service {
 public:
  // Null when the template can't be loaded or the root has gone.
  Awaiter<RewardUIComponent*> Create(const IRewardViewModel& rewardViewModel, Ref<Engine::Object> root,
                                     const RewardsComponentProvider& provider);

 private:
  AssetManagement::AssetLoader<Engine::Object> _assetLoader;
};

}  // namespace Zendrik::Game
