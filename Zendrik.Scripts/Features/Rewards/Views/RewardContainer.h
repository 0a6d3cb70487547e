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

// An icon with an amount.
struct CounterRewardUIView : UIView {
  Ref<Engine::Image> Icon;
  Ref<Engine::Text> Amount;

  static void DeclareFields(Framework::Fields<CounterRewardUIView> fields);
};

// An icon for a mini event or a pack of cards.
struct SimpleRewardUIView : CounterRewardUIView {};

// The view of the row of rewards. Each reward in it is shown by a copy of one of the two templates below: CounterReward
// for counters, and SimpleReward for mini events and packs of cards. If there is no SimpleReward, only counters are
// shown.
struct RewardContainerUIView : UIView {
  Ref<CounterRewardUIView> CounterReward;
  Ref<SimpleRewardUIView> SimpleReward;

  static void DeclareFields(Framework::Fields<RewardContainerUIView> fields);
};

// An item in the row of rewards: a counter with its amount, such as 50 energy.
class CounterRewardUIPresenter : public UIViewPresenter<CounterRewardUIView>, public IAvailableForPopupView {
 public:
  explicit CounterRewardUIPresenter(Shared::IUser& user) : _user(user) {}

  void Init(const Shared::CounterReward& counterReward);

 private:
  Awaiter<> LoadIcon(std::string counterId);

  Shared::IUser& _user;
};

// An item in the row of rewards: the icon of a mini event or of a pack of cards.
class SimpleRewardUIPresenter : public UIViewPresenter<SimpleRewardUIView>, public IAvailableForPopupView {
 public:
  void Init(const ISimpleRewardViewData& rewardViewData);

 private:
  Awaiter<> LoadIcon(Awaiter<SpriteReference> reference);

  AssetManagement::AssetLoader<Engine::Sprite> _assetLoader;
};

// Fills the row with the parts of a reward.
class RewardContainerUIPresenter : public UIViewPresenter<RewardContainerUIView> {
 public:
  RewardContainerUIPresenter(Shared::IUser& user, SimpleRewardViewDataFactory& simpleRewards, Engine::Scope& scope)
      : _user(user), _simpleRewards(simpleRewards), _scope(scope) {}

  // Shows this reward instead of the previous one. If the reward depends on a requirement, the row shows what the
  // player would get now.
  void Set(const Shared::Reward& reward);
  // Returns whether the player should see this counter. There is one that they shouldn't see: it only tells the game
  // that duplicates can be traded, because an album has been completed.
  static bool FilterCounter(const Shared::CounterReward& reward);

 private:
  void OnSetView() override;
  // Adds the items for a reward, or for all of its parts.
  void Fill(const Shared::Reward& reward);

  Shared::IUser& _user;
  SimpleRewardViewDataFactory& _simpleRewards;
  Engine::Scope& _scope;
  std::optional<UIViewFactory<CounterRewardUIPresenter>> _countersPool;
  std::optional<UIViewFactory<SimpleRewardUIPresenter>> _simplePool;
};

}  // namespace Zendrik::Game
