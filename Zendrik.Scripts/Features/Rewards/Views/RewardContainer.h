#pragma once

#include <optional>

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/Interface/Presenters/MultipleUIPresenter.h"

namespace Zendrik::Shared {
struct CounterReward;
}

// A row that shows what a reward contains, for use inside the view of a screen. The template is "RewardContainer".
//
//   _reward = &BindChild(_scope.Make<RewardContainerUIPresenter>());
//   _reward->SetView(View()->Reward);
//   _reward->Set(*action.Reward);
namespace Zendrik::Game {

class ISimpleRewardViewData;
class RecalculateLayoutMono;
struct SimpleRewardViewDataFactory;

struct CounterRewardUIView : UIView {
  Ref<Engine::Image> Icon;
  Ref<Engine::Text> Amount;

  static void DeclareFields(Framework::Fields<CounterRewardUIView> fields);
};

// An icon for a mini event or a pack of cards.
struct SimpleRewardUIView : CounterRewardUIView {};

// Each reward is shown by a copy of one of these templates: CounterReward for counters, and SimpleReward for mini
// events and packs of cards. If there is no SimpleReward, only counters are shown.
struct RewardContainerUIView : UIView {
  Ref<CounterRewardUIView> CounterReward;
  Ref<SimpleRewardUIView> SimpleReward;

  static void DeclareFields(Framework::Fields<RewardContainerUIView> fields);
};

// An item in the row, such as 50 energy.
class CounterRewardUIPresenter : public UIViewPresenter<CounterRewardUIView>, public IAvailableForPopupView {
 public:
  explicit CounterRewardUIPresenter(Shared::IUser& user) : _user(user) {}

  void Init(const Shared::CounterReward& counterReward);

 private:
  Awaiter<> LoadIcon(std::string counterId);

  Shared::IUser& _user;
};

// An item in the row: the icon of a mini event or of a pack of cards.
class SimpleRewardUIPresenter : public UIViewPresenter<SimpleRewardUIView>, public IAvailableForPopupView {
 public:
  void Init(const ISimpleRewardViewData& rewardViewData);

 private:
  Awaiter<> LoadIcon(Awaiter<SpriteReference> reference);

  AssetManagement::AssetLoader<Engine::Sprite> _assetLoader;
};

class RewardContainerUIPresenter : public UIViewPresenter<RewardContainerUIView> {
 public:
  RewardContainerUIPresenter(Shared::IUser& user, SimpleRewardViewDataFactory& simpleRewards, Engine::Scope& scope)
      : _user(user), _simpleRewards(simpleRewards), _scope(scope) {}

  // If the reward depends on a requirement, the row shows what the player would get now.
  void Set(const Shared::Reward& reward);
  // Returns false for a counter that only tells the game that duplicates can be traded, because an album is complete.
  static bool FilterCounter(const Shared::CounterReward& reward);

 private:
  void OnSetView() override;
  void Add(const Shared::Reward& part);

  Shared::IUser& _user;
  SimpleRewardViewDataFactory& _simpleRewards;
  Engine::Scope& _scope;
  std::optional<UIViewFactory<CounterRewardUIPresenter>> _countersPool;
  std::optional<UIViewFactory<SimpleRewardUIPresenter>> _simplePool;
};

}  // namespace Zendrik::Game
