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

// Opens the screen on which the player claims the rewards of completed collections. The same collection may be queued
// twice, because one roll can give several of its cards. The second popup then finds the reward already claimed, and
// doesn't open the screen.
class CompletedCollectionsPopupExecutor final : public SimpleViewModelPopupExecutor {
 public:
  CompletedCollectionsPopupExecutor(Shared::IUser& user, IItemCollectionRewardScreen& screen,
                                    std::vector<CompletedCollection> completed)
      : SimpleViewModelPopupExecutor(
            screen.ViewModel(), [this, &screen] { screen.Setup(_completed); }, 0, PopupTriggerEvent::Any, true),
        _user(user),
        _completed(std::move(completed)) {}

  static bool CanBeClaimed(const CompletedCollection& each, Shared::IUser& user) {
    return user.Metadata().Actions.Get(each.Collection->ClaimAction).Check(user).IsRight();
  }

 private:
  Awaiter<> ExecuteInternal(PopupTriggerEvent triggerEvent) override {
    std::erase_if(_completed, [this](const CompletedCollection& each) { return !CanBeClaimed(each, _user); });
    return _completed.empty() ? Framework::ToAsync() : SimpleViewModelPopupExecutor::ExecuteInternal(triggerEvent);
  }

  Shared::IUser& _user;
  std::vector<CompletedCollection> _completed;
};

ScenarioPtr ApplyToCharacter(const Shared::IAwardResult& result, const StepScenarioContext& context) {
  return std::make_shared<ActionScenario>(
      [character = context.Scene.Character, award = context.Share(result)] {
        character->ApplyReward(award, RewardSource::Path);
      },
      true);
}

}  // namespace

void ChestScenarioGenerator::RegisterIn(StepScenarioMap& map) {
  using namespace Shared;
  map.Register<CounterReward::Result::Long, CounterReward::Result::Double, CounterSetReward::Result::Long,
               CounterSetReward::Result::Double>(
      [this](const ICounterAwardResult& result, StepScenarioContext& context) {
        return AwardScenario{ShowCounter(result, context)};
      });
  map.Register<CollectionItemReward::Result>(
      [this](const CollectionItemReward::Result& result, StepScenarioContext& context) {
        return AwardScenario{ShowCards(result, {&result.Item}, true, context)};
      });
  map.Register<CollectionItemsReward::Result>(
      [this](const CollectionItemsReward::Result& result, StepScenarioContext& context) {
        Cards cards;
        for (const CollectionItemsReward::Drawn& drawn : result.Items) cards.push_back(drawn.Item);
        return AwardScenario{ShowCards(result, std::move(cards), false, context)};
      });
}

ScenarioPtr ChestScenarioGenerator::ShowCounter(const Shared::ICounterAwardResult& result,
                                                const StepScenarioContext& context) const {
  const std::string& id = result.Counter.Id();
  if (id != "energy" && std::ranges::count(_area.AreaViewDescription()->ChestCounters, id) == 0) return nullptr;
  // Nothing comes out of a tile that takes something away.
  if (result.GetDoubleDiff() < 0) return ApplyToCharacter(result, context);
  return context.Scene.IsPveInProgress ? CreateEnemyChestScenario(result, context)
                                       : CreateChestScenario(result, context);
}

ScenarioPtr ChestScenarioGenerator::ShowCards(const Shared::IAwardResult& result, Cards cards, bool isOverPopups,
                                              const StepScenarioContext& context) const {
  const auto sequence = std::make_shared<SequenceScenario>();
  sequence->Enqueue(CreateChestScenario(result, context));
  const LandingZoneObject* const chest = context.CurrentTile->GetRentVFX(TileStateType::Complete);
  const Ref<RewardsAnimationMono> prizes =
      chest ? chest->Owner().FindInChildren<RewardsAnimationMono>(Engine::Search::All) : nullptr;
  sequence->Enqueue<AwaitTaskScenario>(
      [this, cards, isOverPopups, prizes](Framework::CancellationToken) {
        return QueueCompletedCollections(cards, isOverPopups, prizes);
      },
      true);
  return sequence;
}

Framework::Awaiter<> ChestScenarioGenerator::QueueCompletedCollections(Cards cards, bool isOverPopups,
                                                                       Ref<RewardsAnimationMono> prizes) const {
  std::vector<CompletedCollection> touched, completed;
  for (const Shared::CollectionItemDescription* card : cards) {
    const Shared::CollectionDescription* const collection = &_collections.GetCollectionByItemId(card->Id());
    const auto known = std::ranges::find(touched, collection, &CompletedCollection::Collection);
    (known == touched.end() ? touched.emplace_back(collection, Cards()) : *known).Cards.push_back(card);
  }
  for (CompletedCollection& each : touched) {
    const auto look =
        co_await ViewDescriptionManager::GetViewDescription<CollectionViewDescription>(each.Collection->Id());
    const bool isRepeatable = look && look->Type == CollectionType::Repeatable;
    ViewDescriptionManager::Release(look);
    if (isRepeatable && CompletedCollectionsPopupExecutor::CanBeClaimed(each, _user)) {
      completed.push_back(std::move(each));
    }
  }
  if (completed.empty()) co_return;

  // They float on after the clip of the chest.
  co_await Engine::Until([prizes] { return !prizes || !prizes->IsAnimating(); });
  auto popup = std::make_unique<CompletedCollectionsPopupExecutor>(_user, _rewardScreen, std::move(completed));
  if (isOverPopups) {
    _popups.AddOverPopup(std::move(popup));
  } else {
    _popups.AddRootPopup(std::move(popup));
  }
}

ScenarioPtr ChestScenarioGenerator::CreateChestScenario(const Shared::IAwardResult& result,
                                                        const StepScenarioContext& context) const {
  TileView& tile = *context.CurrentTile;
  if (tile.GetRentVFX(TileStateType::Complete) || tile.TrySpawnVFX(TileStateType::Complete, _pools, false)) {
    return CreateChestAction(*tile.GetRentVFX(TileStateType::Complete), result, context);
  }
  return ApplyToCharacter(result, context);
}

ScenarioPtr ChestScenarioGenerator::CreateEnemyChestScenario(const Shared::IAwardResult& result,
                                                             const StepScenarioContext& context) const {
  TileView& tile = *context.CurrentTile;
  const TileVFXData* const effect = tile.GetVFXByType(TileStateType::EnemyDead);
  if (!effect || effect->AssetReference.Key.empty()) return nullptr;

  // One for each: what the last has left may still float.
  const auto rented = _pools.Rent<LandingZoneObject>(effect->AssetReference, false);
  tile.AddRentEnemy(rented);
  LandingZoneObject& chest = *rented.Component;
  chest.Init({.TargetTransform = &tile.GetTransform(),
              .AudioManager = &_audio,
              .NavigationSystem = &_navigation,
              .DistanceSpawn = effect->DistanceToSpawn});
  const auto* const drop = dynamic_cast<AutoRewardLandingObject*>(&chest);
  if (drop && context.Scene.LastPveDiedCharacter) {
    drop->SetEmitterPosition(context.Scene.LastPveDiedCharacter->GetPosition());
  }
  return CreateChestAction(chest, result, context);
}

ScenarioPtr ChestScenarioGenerator::CreateChestAction(LandingZoneObject& chest, const Shared::IAwardResult& result,
                                                      const StepScenarioContext& context) const {
  if (auto* preparable = dynamic_cast<IDeathPreparableLandingZoneObject*>(&chest)) {
    preparable->PrepareDeath(result, _collections);
  }
  return std::make_shared<ProcessableObjectScenario>(
      [this, chest = Ref<LandingZoneObject>(chest), character = context.Scene.Character,
       award = context.Share(result)]() -> IProcessableObject* {
        chest->Owner().SetActive(true);
        chest->Death(character.Get(), award, &_audio, Engine::Camera::Main());
        return chest.Get();
      },
      false);
}

}  // namespace Zendrik::Game
