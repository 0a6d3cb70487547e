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
struct BossFightScreenData;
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

// Shows the boss fight screen after a fight against a boss, and gives the player the reward when the screen is closed.
// If the player has quit the game before that, the screen opens again as soon as the player is back on the board.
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

  // Returns a scenario that opens the boss fight screen right after the fight, and ends when the player is back on the
  // board.
  ScenarioPtr CreateEnterScenario(const Shared::BossDescription& boss);
  // Opens the boss fight screen again if an earlier run of the game ended before the player got the reward.
  void Enter(const Shared::BossDescription& boss);
  Awaiter<> StateActivateAsync(CancellationToken) override;
  void StateDeactivate() override;
  void StateTick() override;
  void Dispose() override;

 private:
  using Task = Awaiter<> (BossFightScreenEntryService::*)(const Shared::BossData&, CancellationToken);
  ScenarioPtr CreateScenario(Task task, const Shared::BossDescription& description);
  Awaiter<> EnterAfterFight(const Shared::BossData& boss, CancellationToken token);
  Awaiter<> EnterAgain(const Shared::BossData& boss, CancellationToken token);

  Awaiter<> ShowScreen(const Shared::BossData& boss, CancellationToken token);
  Awaiter<BossFightScreenData> LoadData(const Shared::BossData& boss);
  Awaiter<> ShowUntilClosed(CancellationToken token);
  void ResetBoardBehindScreen() const;
  void GrabReward(const Shared::BossData& boss);
  const Shared::ActionDescription& GrabAction(const Shared::BossData& boss) const;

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
  Engine::Scope& _board;  // where the dice and the menu are found
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  std::unique_ptr<BossFightScreenViewModel> _screen;
  bool _isScenarioEnqueued = false;  // whether EnterAgain is waiting for its turn
};

}  // namespace Zendrik::Game
