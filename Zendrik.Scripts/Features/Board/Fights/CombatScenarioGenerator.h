/*
 * Turns the finished result of a fight against NPCs into a scenario that the board can play.
 * Generate is the way in, and the private methods divide the work into choosing looks, finding
 * positions, placing the zombies, building the combat setup and returning to the board. The
 * generator holds nothing but references, so whatever lasts from one fight to the next lies in the
 * objects behind them.
 */
#pragma once

#include "Orvane.Local.Shared/Combats/NpcCombatReward.h"
#include "Zendrik.Scripts/Features/Board/Fights/CombatScenario.h"
#include "Zendrik.Scripts/Features/Board/Steps/StepScenarioContext.h"

namespace Zendrik::Game {

// The header uses these types only through references and pointers, so their full definitions are
// needed only where members are accessed.
struct ClientData;
class EnemiesViewService;
class EnemyCommonMono;
class LandingCombatScreenUIPresenter;
struct NpcViewConfiguration;
class PathViewManager;
class PoolManager;
class Revival;
class TileSelector;

// The zombies are chosen and placed immediately, but appear only when the player's character has arrived.
class CombatScenarioGenerator {
 public:
  // Stores references and copies nothing, so all the arguments must outlive the generator.
  CombatScenarioGenerator(Shared::IUser& user, ClientData& clientData, ScenarioFactory& factory, PoolManager& pools,
                          PathViewManager& views, TileSelector& selector, EnemiesViewService& looks, Revival& revival,
                          LandingCombatScreenUIPresenter& screen, ZombiePowerWidgetController& powerWidget)
      : _user(user),
        _clientData(clientData),
        _factory(factory),
        _pools(pools),
        _views(views),
        _selector(selector),
        _looks(looks),
        _revival(revival),
        _screen(screen),
        _powerWidget(powerWidget) {}

  // Although const, this can change the board, because const doesn't extend to the objects behind
  // the references.
  AwardScenario Generate(const Shared::NpcCombatReward::Result& result, const StepScenarioContext& context) const;
  void Dispose() const;

 private:
  struct ZombieSpawnData {
    // Doesn't own the configuration, which must stay alive as long as this entry is used.
    const NpcViewConfiguration* Look;
    bool FirstShown;  // whether the camera introduces it: a boss, or a look that is new to the player
  };

  ZombieSpawnData ChooseZombie(const Shared::NpcCombatReward::Enemy& enemy, bool isFirst) const;
  ZombieSpawnData ChooseBoss(const Shared::NpcCombatReward::Enemy& enemy) const;
  // Takes all zombies together, because the room that one gets on the arc can depend on the sizes
  // of the others.
  static std::vector<Vector3> StandPositions(const std::vector<ZombieSpawnData>& zombies,
                                             const StepScenarioContext& context);
  CombatSetup::Team PlaceZombies(const Shared::NpcCombatReward::Result& result,
                                 const StepScenarioContext& context) const;
  // Returns a reference, so the caller doesn't own the zombie and must not delete it.
  EnemyCommonMono& RentZombie(const NpcViewConfiguration& look, const std::string& npcId, TileView& tile) const;
  static float SpawnDistance(const Shared::NpcCombatReward::Result& result, std::size_t index,
                             const StepScenarioContext& context);
  EnemyCommonMono& PlaceZombie(const ZombieSpawnData& zombie, const Shared::NpcCombatReward::Result& result,
                               std::size_t index, const StepScenarioContext& context) const;
  CombatSetup SetUp(const Shared::NpcCombatReward::Result& result, const StepScenarioContext& context) const;
  void EnqueueReturnToBoard(SequenceScenario& sequence, bool isLost) const;
  ScenarioPtr BeginLoadingScreen() const;
  void Begin(PathSceneRoot& scene, TileView& tile) const;
  void End(PathSceneRoot& scene) const;

  Shared::IUser& _user;
  ClientData& _clientData;
  const ScenarioFactory& _factory;
  PoolManager& _pools;
  PathViewManager& _views;
  TileSelector& _selector;
  const EnemiesViewService& _looks;
  Revival& _revival;
  LandingCombatScreenUIPresenter& _screen;
  ZombiePowerWidgetController& _powerWidget;
};

}  // namespace Zendrik::Game
