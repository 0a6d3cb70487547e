#pragma once

#include "Orvane.Local.Shared/Combats/NpcCombatReward.h"
#include "Zendrik.Scripts/Features/Board/Fights/CombatScenario.h"
#include "Zendrik.Scripts/Features/Board/Steps/StepScenarioContext.h"

namespace Zendrik::Game {

struct ClientData;
class EnemiesViewService;
class LandingCombatScreenUIPresenter;
struct NpcViewConfiguration;
class PathViewManager;
class PoolManager;
class Revival;
class TileSelector;

// The fight on a tile. Its zombies are chosen and placed at once, and appear when the character has arrived.
class CombatScenarioGenerator {
 public:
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

  AwardScenario Generate(const Shared::NpcCombatReward::Result& result, const StepScenarioContext& context) const;
  // A fight that was cut short ends with its board.
  void Dispose() const;

 private:
  struct ZombieSpawnData {
    const NpcViewConfiguration* Look;
    bool FirstShown;
  };

  ZombieSpawnData ChooseZombie(const Shared::NpcCombatReward::Enemy& enemy, bool isFirst) const;
  CombatSetup::Team PlaceZombies(const Shared::NpcCombatReward::Result& result,
                                 const StepScenarioContext& context) const;
  CombatSetup SetUp(const Shared::NpcCombatReward::Result& result, const StepScenarioContext& context) const;
  ScenarioPtr ShowScreen() const;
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
