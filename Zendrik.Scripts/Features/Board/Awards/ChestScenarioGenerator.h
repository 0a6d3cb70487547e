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
struct TileVFXData;

struct FoundCards {
  const Shared::CollectionDescription* Collection;
  std::vector<const Shared::CollectionItemDescription*> Cards;
};

// A collection whose reward the player can claim now, with the cards that the player has just found for it.
using CompletedCollection = FoundCards;

class IItemCollectionRewardScreen {
 public:
  virtual ~IItemCollectionRewardScreen() = default;
  virtual BindingViewModel& ViewModel() = 0;
  virtual void Setup(std::vector<CompletedCollection> collections) = 0;
};

// Generates the scenarios that show on the board how the player gets amounts of counters, such as 5 energy, and cards.
// These come out of the chest on the tile or, during a fight, out of the zombie that has died last.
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
                                                 Engine::Ref<RewardsAnimationMono> floatingCards) const;
  Framework::Awaiter<std::vector<CompletedCollection>> FindCompletedCollections(Cards cards) const;
  std::vector<FoundCards> GroupByCollection(const Cards& cards) const;

  ScenarioPtr CreateChestScenario(const Shared::IAwardResult& result, const StepScenarioContext& context) const;
  ScenarioPtr CreateEnemyChestScenario(const Shared::IAwardResult& result, const StepScenarioContext& context) const;
  LandingZoneObject& PlaceWhatEnemyLeaves(const TileVFXData& effect, const StepScenarioContext& context) const;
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
