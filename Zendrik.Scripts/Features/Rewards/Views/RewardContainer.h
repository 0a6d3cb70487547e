#pragma once

#include <optional>

#include "AssetManagement/AssetLoader.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/Interface/Presenters/MultipleUIPresenter.h"

namespace Zendrik::Shared {
struct CounterReward;
}

// A row of what a reward would give, as a part of a presenter's view. Its template is "RewardContainer".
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

struct SimpleRewardUIView : CounterRewardUIView {};

struct RewardContainerUIView : UIView {
  // What the items are copies of, switched off. Without the second only counters are shown.
  Ref<CounterRewardUIView> CounterReward;
  Ref<SimpleRewardUIView> SimpleReward;

  static void DeclareFields(Framework::Fields<RewardContainerUIView> fields);
};

class CounterRewardUIPresenter : public UIViewPresenter<CounterRewardUIView>, public IAvailableForPopupView {
 public:
  explicit CounterRewardUIPresenter(Shared::IUser& user) : _user(user) {}

  void Init(const Shared::CounterReward& counterReward);

 private:
  Awaiter<> LoadIcon(std::string counterId);

  Shared::IUser& _user;
};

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

  // In place of what it showed. Of a reward with a requirement, the side that holds now.
  void Set(const Shared::Reward& reward);
  // False for the counter that only arms the trade after a completed album.
  static bool FilterCounter(const Shared::CounterReward& reward);

 private:
  void OnSetView() override;
  void Fill(const Shared::Reward& reward);

  Shared::IUser& _user;
  SimpleRewardViewDataFactory& _simpleRewards;
  Engine::Scope& _scope;
  std::optional<UIViewFactory<CounterRewardUIPresenter>> _countersPool;
  std::optional<UIViewFactory<SimpleRewardUIPresenter>> _simplePool;
};

}  // namespace Zendrik::Game
