#pragma once

#include <vector>

#include "Engine/Scopes/Service.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Features/Board/Steps/StepScenarioContext.h"

namespace Zendrik::Shared {
class CollectionsService;
struct ICounterAwardResult;
}  // namespace Zendrik::Shared

namespace Zendrik::Game {

class AudioManager;
class BindingViewModel;
class LandingZoneObject;
class NavigationSystem;
class PathAreaViewDescriptionProvider;
class PoolManager;
class PopupManager;
class RewardsAnimationMono;

// A repeatable collection whose reward can be claimed, and the cards that have just come for it.
struct CompletedCollection {
  const Shared::CollectionDescription* Collection;
  std::vector<const Shared::CollectionItemDescription*> Cards;
};

class IItemCollectionRewardScreen {
 public:
  virtual ~IItemCollectionRewardScreen() = default;
  virtual BindingViewModel& ViewModel() = 0;
  virtual void Setup(std::vector<CompletedCollection> collections) = 0;
};

// Counters and collectible cards come out of the tile's chest, or in a fight out of the zombie that fell last. On a
// tile without a chest the character just gets them.
class ChestScenarioGenerator : public Engine::Service {
 public:
  ChestScenarioGenerator(Shared::IUser& user, PathAreaViewDescriptionProvider& area, PoolManager& pools,
                         AudioManager& audio, NavigationSystem& navigation, Shared::CollectionsService& collections,
                         PopupManager& popups, IItemCollectionRewardScreen& rewardScreen)
      : _user(user),
        _area(area),
        _pools(pools),
        _audio(audio),
        _navigation(navigation),
        _collections(collections),
        _popups(popups),
        _rewardScreen(rewardScreen) {}

  void RegisterIn(StepScenarioMap& map);

 private:
  using Cards = std::vector<const Shared::CollectionItemDescription*>;

  ScenarioPtr ShowCounter(const Shared::ICounterAwardResult& result, const StepScenarioContext& context) const;
  ScenarioPtr ShowCards(const Shared::IAwardResult& result, Cards cards, bool isOverPopups,
                        const StepScenarioContext& context) const;
  Framework::Awaiter<> QueueCompletedCollections(Cards cards, bool isOverPopups,
                                                 Engine::Ref<RewardsAnimationMono> prizes) const;

  ScenarioPtr CreateChestScenario(const Shared::IAwardResult& result, const StepScenarioContext& context) const;
  ScenarioPtr CreateEnemyChestScenario(const Shared::IAwardResult& result, const StepScenarioContext& context) const;
  ScenarioPtr CreateChestAction(LandingZoneObject& chest, const Shared::IAwardResult& result,
                                const StepScenarioContext& context) const;

  Shared::IUser& _user;
  PathAreaViewDescriptionProvider& _area;
  PoolManager& _pools;
  AudioManager& _audio;
  NavigationSystem& _navigation;
  const Shared::CollectionsService& _collections;
  PopupManager& _popups;
  IItemCollectionRewardScreen& _rewardScreen;
};

}  // namespace Zendrik::Game
