#include "Zendrik.Scripts/Features/Board/Awards/ChestScenarioGenerator.h"

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Rendering/Camera.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Albums/AlbumDescriptions.h"
#include "Orvane.Local.Shared/Albums/CollectionRewards.h"
#include "Orvane.Local.Shared/Albums/CollectionsService.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Pools/PoolManager.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Board/Actors/Chests.h"
#include "Zendrik.Scripts/Features/Board/Actors/RewardsAnimationMono.h"
#include "Zendrik.Scripts/Features/Board/Areas/PathAreaViewDescriptionProvider.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathSceneRoot.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileView.h"
#include "Zendrik.Scripts/Features/Rewards/AlbumViewDescriptions.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"

namespace Zendrik::Game {
namespace {

// Lets the player claim the rewards of completed collections. The same collection may be queued twice, because one roll
// can give several of its cards.
class CompletedCollectionsPopupExecutor final : public SimpleViewModelPopupExecutor {
 public:
  CompletedCollectionsPopupExecutor(Shared::IUser& user, IItemCollectionRewardScreen& screen,
                                    std::vector<CompletedCollection> completed)
      : SimpleViewModelPopupExecutor(
            screen.ViewModel(), [this, &screen] { screen.Setup(_completed); }, /*sortIndex=*/0, PopupTriggerEvent::Any,
            /*overLocked=*/true),
        _user(user),
        _completed(std::move(completed)) {}

  static bool CanBeClaimed(const Shared::CollectionDescription& collection, Shared::IUser& user) {
    return user.Metadata().Actions.Get(collection.ClaimAction).Check(user).IsRight();
  }

 private:
  // Some rewards may have been claimed since the popup was queued.
  Awaiter<> ExecuteInternal(PopupTriggerEvent triggerEvent) override {
    std::erase_if(_completed,
                  [this](const CompletedCollection& completed) { return !CanBeClaimed(*completed.Collection, _user); });
    if (_completed.empty()) return Framework::ToAsync();
    return SimpleViewModelPopupExecutor::ExecuteInternal(triggerEvent);
  }

  Shared::IUser& _user;
  std::vector<CompletedCollection> _completed;
};

// The rules have already given the award to the player. Returns a scenario that only shows this, without a chest.
ScenarioPtr ApplyToCharacter(const Shared::IAwardResult& result, const StepScenarioContext& context) {
  // Share keeps the award in memory until the scenario is played.
  return std::make_shared<ActionScenario>(
      [character = context.Scene.Character, award = context.Share(result)] {
        character->ApplyReward(award, RewardSource::Path);
      },
      /*needWait=*/true);
}

Ref<RewardsAnimationMono> FloatingPrizesOf(const TileView& tile) {
  const LandingZoneObject* const chest = tile.GetRentVFX(TileStateType::Complete);
  return chest ? chest->Owner().FindInChildren<RewardsAnimationMono>(Engine::Search::All) : nullptr;
}

}  // namespace

// `map` will call these functions when a step of the player gives such an award.
void ChestScenarioGenerator::RegisterIn(StepScenarioMap& map) {
  using namespace Shared;
  // Counters, such as energy.
  map.Register<CounterReward::Result::Long, CounterReward::Result::Double, CounterSetReward::Result::Long,
               CounterSetReward::Result::Double>(
      [this](const ICounterAwardResult& result, StepScenarioContext& context) {
        return AwardScenario{ShowCounter(result, context)};
      });

  // A single card. If it completes a collection, a popup with the reward opens, even while another popup is open
  // (isOverPopups).
  map.Register<CollectionItemReward::Result>(
      [this](const CollectionItemReward::Result& result, StepScenarioContext& context) {
        return AwardScenario{ShowCards(result, {&result.Item}, /*isOverPopups=*/true, context)};
      });

  // Several cards at once. If they complete collections, the popup with the rewards waits until no other popup is open.
  map.Register<CollectionItemsReward::Result>(
      [this](const CollectionItemsReward::Result& result, StepScenarioContext& context) {
        Cards cards;
        for (const CollectionItemsReward::Drawn& drawn : result.Items) cards.push_back(drawn.Item);
        return AwardScenario{ShowCards(result, std::move(cards), /*isOverPopups=*/false, context)};
      });
}

// A counter is, for example, the player's energy.
ScenarioPtr ChestScenarioGenerator::ShowCounter(const Shared::ICounterAwardResult& result,
                                                const StepScenarioContext& context) const {
  const std::string& id = result.Counter.Id();
  const bool isShown = id == "energy" || std::ranges::count(_area.AreaViewDescription()->ChestCounters, id) > 0;
  if (!isShown) return nullptr;

  // If the tile takes something away from the player, nothing can come out of a chest.
  const bool isLoss = result.GetDoubleDiff() < 0;
  if (isLoss) return ApplyToCharacter(result, context);

  const bool comesFromEnemy = context.Scene.IsPveInProgress;
  return comesFromEnemy ? CreateEnemyChestScenario(result, context) : CreateChestScenario(result, context);
}

// If the cards complete a collection, a popup lets the player claim its reward, over other popups if `isOverPopups`.
ScenarioPtr ChestScenarioGenerator::ShowCards(const Shared::IAwardResult& result, Cards cards, bool isOverPopups,
                                              const StepScenarioContext& context) const {
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue(CreateChestScenario(result, context));

  // The popup has to wait until the cards no longer float above the chest.
  const Ref<RewardsAnimationMono> floatingCards = FloatingPrizesOf(*context.CurrentTile);
  sequence->Enqueue<AwaitTaskScenario>(
      [this, cards, isOverPopups, floatingCards](Framework::CancellationToken) {
        return QueueCompletedCollections(cards, isOverPopups, floatingCards);
      },
      /*needWait=*/true);
  return sequence;
}

// Queues a popup in which the player claims the rewards.
Framework::Awaiter<> ChestScenarioGenerator::QueueCompletedCollections(Cards cards, bool isOverPopups,
                                                                       Ref<RewardsAnimationMono> floatingCards) const {
  std::vector<CompletedCollection> completed = co_await FindCompletedCollections(std::move(cards));
  if (completed.empty()) co_return;

  // The popup would cover the cards that float above the chest.
  co_await Engine::Until([floatingCards] { return !floatingCards || !floatingCards->IsAnimating(); });
  auto popup = std::make_unique<CompletedCollectionsPopupExecutor>(_user, _rewardScreen, std::move(completed));
  if (isOverPopups) {
    _popups.AddOverPopup(std::move(popup));
  } else {
    _popups.AddRootPopup(std::move(popup));
  }
}

// Only repeatable collections count, which begin again after each claim.
Framework::Awaiter<std::vector<CompletedCollection>> ChestScenarioGenerator::FindCompletedCollections(
    Cards cards) const {
  std::vector<CompletedCollection> completed;
  std::vector<FoundCards> groups = GroupByCollection(cards);
  for (FoundCards& group : groups) {
    const Shared::CollectionDescription& collection = *group.Collection;
    const auto look = co_await ViewDescriptionManager::GetViewDescription<CollectionViewDescription>(collection.Id());
    const bool isRepeatable = look && look->Type == CollectionType::Repeatable;
    ViewDescriptionManager::Release(look);
    const bool isCompleted = isRepeatable && CompletedCollectionsPopupExecutor::CanBeClaimed(collection, _user);
    if (isCompleted) completed.push_back(std::move(group));  // CompletedCollection is another name for FoundCards
  }
  co_return completed;
}

std::vector<FoundCards> ChestScenarioGenerator::GroupByCollection(const Cards& cards) const {
  std::vector<FoundCards> groups;
  for (const Shared::CollectionItemDescription* card : cards) {
    const Shared::CollectionDescription* const collection = &_collections.GetCollectionByItemId(card->Id());
    auto group = std::ranges::find(groups, collection, &FoundCards::Collection);
    const bool isNewGroup = group == groups.end();
    if (isNewGroup) group = groups.insert(groups.end(), FoundCards{.Collection = collection, .Cards = {}});
    group->Cards.push_back(card);
  }
  return groups;
}

ScenarioPtr ChestScenarioGenerator::CreateChestScenario(const Shared::IAwardResult& result,
                                                        const StepScenarioContext& context) const {
  // The chest is the object that the tile shows for `TileStateType::Complete`. It is already there if the tile has
  // given another award before.
  TileView& tile = *context.CurrentTile;
  const bool hasChest =
      tile.GetRentVFX(TileStateType::Complete) || tile.TrySpawnVFX(TileStateType::Complete, _pools, /*activate=*/false);
  if (!hasChest) return ApplyToCharacter(result, context);
  return CreateChestAction(*tile.GetRentVFX(TileStateType::Complete), result, context);
}

// An enemy that dies can leave something behind, which gives its award to the character by itself, like a chest that
// opens.
ScenarioPtr ChestScenarioGenerator::CreateEnemyChestScenario(const Shared::IAwardResult& result,
                                                             const StepScenarioContext& context) const {
  // Each kind of tile says what its enemies leave behind, if anything.
  const TileVFXData* const effect = context.CurrentTile->GetVFXByType(TileStateType::EnemyDead);
  if (!effect || effect->AssetReference.Key.empty()) return nullptr;

  LandingZoneObject& leftBehind = PlaceWhatEnemyLeaves(*effect, context);
  return CreateChestAction(leftBehind, result, context);
}

// Places a thing on the tile that will give the player the prize for a dead enemy. `effect` says which thing this is.
// It stays hidden until the scenario that gives the prize activates it (CreateChestAction).
LandingZoneObject& ChestScenarioGenerator::PlaceWhatEnemyLeaves(const TileVFXData& effect,
                                                                const StepScenarioContext& context) const {
  TileView& tile = *context.CurrentTile;

  // Each enemy leaves a new object, because prizes may still be floating out of the object of an earlier enemy.
  const auto rented = _pools.Rent<LandingZoneObject>(effect.AssetReference, /*activate=*/false);
  tile.AddRentEnemy(rented);  // the tile gives it back to its pool, together with the enemies
  LandingZoneObject& object = *rented.Component;
  object.Init({.TargetTransform = &tile.GetTransform(),
               .AudioManager = &_audio,
               .NavigationSystem = &_navigation,
               .DistanceSpawn = effect.DistanceToSpawn});

  // An AutoRewardLandingObject lets the prizes fly to the character, from where the enemy has died.
  const auto* const flyingPrizes = dynamic_cast<AutoRewardLandingObject*>(&object);
  const auto& deadEnemy = context.Scene.LastPveDiedCharacter;
  if (flyingPrizes && deadEnemy) flyingPrizes->SetEmitterPosition(deadEnemy->GetPosition());
  return object;
}

// Returns a scenario in which the chest opens and gives the award to the character. It ends when the award has come
// out.
ScenarioPtr ChestScenarioGenerator::CreateChestAction(LandingZoneObject& chest, const Shared::IAwardResult& result,
                                                      const StepScenarioContext& context) const {
  // PrepareDeath starts to load the icons that will float out of the chest.
  auto* const chestWithIcons = dynamic_cast<IDeathPreparableLandingZoneObject*>(&chest);
  if (chestWithIcons) chestWithIcons->PrepareDeath(result, _collections);

  // The scenario calls `open`, and then goes on until the chest has finished.
  const auto open = [this, chest = Ref<LandingZoneObject>(chest), character = context.Scene.Character,
                     award = context.Share(result)]() -> IProcessableObject* {
    chest->Owner().SetActive(true);
    chest->Death(character.Get(), award, &_audio, Engine::Camera::Main());  // for a chest, this means that it opens
    return chest.Get();
  };
  // As needWait is false, the character can already make its next step meanwhile. Where the next step has to wait for
  // the chest, StepScenarioGenerator adds another scenario with needWait.
  return std::make_shared<ProcessableObjectScenario>(open, /*needWait=*/false);
}

}  // namespace Zendrik::Game
