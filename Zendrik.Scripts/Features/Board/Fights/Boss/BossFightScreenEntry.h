#pragma once

#include <memory>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Rendering/Sprite.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

namespace Zendrik::Shared {
struct ActionDescription;
struct BossData;
struct BossDescription;
class IUser;
}  // namespace Zendrik::Shared

namespace Zendrik::Game {

class BlurController;
struct BossFightScreenViewFactory;
class BossFightScreenViewModel;
class BottomPanelUIPresenter;
struct ClientData;
class DungeonScreenUIPresenter;
class EnemiesViewService;
class LandingCombatScreenUIPresenter;
struct NewLocationModel;
struct NpcViewConfiguration;
class PathEnvironmentController;
struct PathSceneProvider;
class Revival;
class ScenariosService;
class UIManager;

// The way from a fight with a boss to its screen and back to the board, where its reward is taken. A boss whose reward
// was left untaken brings the screen up again when the board is entered.
class BossFightScreenEntryService : public IStateActivatable<PathState>,
                                    public IStateTickable<PathState>,
                                    public IDisposable {
 public:
  BossFightScreenEntryService(Shared::IUser& user, ClientData& clientData, BlurController& blur,
                              PathSceneProvider& scene, ScenariosService& scenarios, EnemiesViewService& enemies,
                              Revival& revival, PathEnvironmentController& environment, UIManager& uiManager,
                              BottomPanelUIPresenter& bottomPanel, DungeonScreenUIPresenter& dungeonScreen,
                              LandingCombatScreenUIPresenter& combatScreen, NewLocationModel& newLocation,
                              BossFightScreenViewFactory& factory, Engine::Scope& board);
  ~BossFightScreenEntryService() override;

  // Right after the fight.
  ScenarioPtr CreateEnterScenario(const Shared::BossDescription& boss);
  // Without a fight before it. One at a time.
  void Enter(const Shared::BossDescription& boss);
  Awaiter<> StateActivateAsync(CancellationToken) override;
  void StateDeactivate() override;
  void StateTick() override;
  void Dispose() override;

 private:
  using Task = Awaiter<> (BossFightScreenEntryService::*)(const Shared::BossData&, CancellationToken);
  ScenarioPtr Play(Task task, const Shared::BossDescription& description);
  Awaiter<> EnterAfterFight(const Shared::BossData& boss, CancellationToken token);
  Awaiter<> EnterAgain(const Shared::BossData& boss, CancellationToken token);

  // Over when the player has closed it, however often the board is left meanwhile.
  Awaiter<> ShowScreen(const Shared::BossData& boss, CancellationToken token);
  void Finish(const Shared::BossData& boss);
  const Shared::ActionDescription& GrabAction(const Shared::BossData& boss) const;

  // The one that the player has fought, if this device remembers it.
  const NpcViewConfiguration* LookOf(const Shared::BossDescription& boss) const;

  Shared::IUser& _user;
  ClientData& _clientData;
  BlurController& _blur;
  PathSceneProvider& _scene;
  ScenariosService& _scenarios;
  EnemiesViewService& _enemies;
  Revival& _revival;
  PathEnvironmentController& _environment;
  UIManager& _uiManager;
  BottomPanelUIPresenter& _bottomPanel;
  DungeonScreenUIPresenter& _dungeonScreen;
  LandingCombatScreenUIPresenter& _combatScreen;
  NewLocationModel& _newLocation;
  BossFightScreenViewFactory& _factory;
  Engine::Scope& _board;  // the dice need this service themselves
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  std::unique_ptr<BossFightScreenViewModel> _screen;
  bool _isScenarioEnqueued = false;
};

}  // namespace Zendrik::Game
