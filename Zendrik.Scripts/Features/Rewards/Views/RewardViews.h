#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/Icons.h"
#include "Zendrik.Scripts/Interface/Progress/Counting.h"
#include "Zendrik.Scripts/Interface/Views/View.h"

namespace Zendrik::Shared {
struct CounterReward;
struct ICounterAwardResult;
}  // namespace Zendrik::Shared

// The counters of a reward or an award, as parts of a reactive screen:
//
//   _models.Create(*result, rewards);   // then activate each
//   RewardUIComponent* component = co_await _components.Create(*reward, root, *Instance().Provider);
//   _views.push_back(_viewFactory.Create(*reward, *component))->Bind();
//
// The templates are "CounterRewardView" and "AnimatedCounterRewardView".
namespace Zendrik::Game {

class RewardItemsSlotMono;

struct IRewardViewModel : ViewModelBase {};
using RewardViewModels = std::vector<std::unique_ptr<IRewardViewModel>>;

struct ICounterRewardViewModel : IRewardViewModel {
  Property<Ref<Engine::Sprite>> Icon;
  Property<std::int64_t> Amount;

 protected:
  Awaiter<> LoadIcon(std::string counterId, IconSizeType size);
};

// What would be given, as it is at the activation.
class CounterRewardViewModel : public ICounterRewardViewModel {
 public:
  CounterRewardViewModel(const Shared::CounterReward& reward, Shared::IUser& user) : _reward(reward), _user(user) {}

  Awaiter<> Activate() override;

 private:
  const Shared::CounterReward& _reward;
  Shared::IUser& _user;
};

// What was given. The result need not outlive it.
class CounterAwardViewModel : public ICounterRewardViewModel {
 public:
  explicit CounterAwardViewModel(const Shared::ICounterAwardResult& result);

  Awaiter<> Activate() override;

 private:
  std::string _counterId;
  std::int64_t _difference;
};

struct RewardUIComponent : ViewComponent {};

struct CounterRewardUIComponent : RewardUIComponent {
  Ref<Engine::Image> Icon;
  Ref<Engine::Text> Amount;

  static void DeclareFields(Framework::Fields<CounterRewardUIComponent> fields);
};

struct AnimatedCounterRewardUIComponent : CounterRewardUIComponent {
  Ref<RewardItemsSlotMono> RewardAnimator;
  float CountAnimationDuration = 0.5f;

  static void DeclareFields(Framework::Fields<AnimatedCounterRewardUIComponent> fields);
};

// On the screen that hosts the views: "RewardsComponentProvider": "AnimatedCounterRewardView"
struct RewardsComponentProvider : Engine::Component {
  std::string CounterRewardComponent = "CounterRewardView";

  static constexpr Members<&RewardsComponentProvider::CounterRewardComponent> DeclareFields{};
};

using IRewardView = ViewBase;

class IAnimatedRewardView {
 public:
  // Over when it has appeared.
  virtual Awaiter<> Show() = 0;

 protected:
  ~IAnimatedRewardView() = default;
};

class CounterRewardView : public ActivationView<ICounterRewardViewModel, CounterRewardUIComponent> {
 public:
  using ActivationView::ActivationView;

 protected:
  void BindViewModel() override;
  virtual void UpdateAmount(std::int64_t value);
  virtual void UpdateIcon(Ref<Engine::Sprite> sprite);
};

// Counts up once it has appeared.
class AnimatedCounterRewardUIView : public CounterRewardView, public IAnimatedRewardView {
 public:
  AnimatedCounterRewardUIView(ICounterRewardViewModel& viewModel, AnimatedCounterRewardUIComponent& instance);

  Awaiter<> Show() override;

 private:
  void UpdateAmount(std::int64_t) override {}
  void UpdateIcon(Ref<Engine::Sprite> sprite) override;

  Ref<RewardItemsSlotMono> _slot;
  LongCounterAnimated _longCounterAnimated;
};

// Both add one for each counter, depth first, and pass over what has no view.
class RewardViewModelFactory {
 public:
  explicit RewardViewModelFactory(Shared::IUser& user) : _user(user) {}

  void Create(const Shared::Reward& reward, RewardViewModels& output) const;
  void Create(const Shared::IAwardResult& awardResult, RewardViewModels& output) const;

 private:
  Shared::IUser& _user;
};
using IRewardViewModelFactory = RewardViewModelFactory;

class RewardComponentFactory : public Service {
 public:
  // Null when the template can't be loaded or the root has gone.
  Awaiter<RewardUIComponent*> Create(const IRewardViewModel& rewardViewModel, Ref<Engine::Object> root,
                                     const RewardsComponentProvider& provider);

 private:
  AssetManagement::AssetLoader<Engine::Object> _assetLoader;
};
using IRewardComponentFactory = RewardComponentFactory;

class IRewardViewFactory {
 public:
  virtual ~IRewardViewFactory() = default;

  // Not yet bound.
  virtual std::unique_ptr<IRewardView> Create(IRewardViewModel& reward, RewardUIComponent& component) const = 0;

 protected:
  static ICounterRewardViewModel& GetCounterReward(IRewardViewModel& reward);
  template <class T>
  static T& GetCounterRewardComponent(RewardUIComponent& component) {
    if (auto* const typed = dynamic_cast<T*>(&component)) return *typed;
    throw Framework::Error("Component has another type");
  }
};

struct RewardViewFactory : IRewardViewFactory {
  std::unique_ptr<IRewardView> Create(IRewardViewModel& reward, RewardUIComponent& component) const override;
};

}  // namespace Zendrik::Game
