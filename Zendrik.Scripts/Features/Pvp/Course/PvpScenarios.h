#pragma once

#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Orvane.Local.Shared/Pvp/PvpRewards.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

// PvpBeginScenarioGenerator and PvpEndScenarioGenerator create the scenarios that take the player from the board to the
// arena, and back again. Both classes belong to the board and not to the arena, because they are still needed after the
// arena has closed.
namespace Zendrik::Game {

class AirdropRewardsRollerController;
class BaseWidgetExecutor;
class CameraObject;
struct PathSceneProvider;
class PvpCombatScreenUIPresenter;
class PvpConnectionController;
struct PvpSceneProvider;
class PvpSceneRoot;
class PvpScreenViewModel;
struct ScenarioFactory;
class ScreenFaderUIPresenter;
class WidgetsManager;
class ZendrikStateMachine;

class PvpBeginScenarioGenerator : public Service {
 public:
  PvpBeginScenarioGenerator(PvpSceneProvider& arena, PathSceneProvider& board, AirdropRewardsRollerController& roller,
                            PvpScreenViewModel& screen, AudioManager& audio, WidgetsManager& widgets,
                            CameraObject& camera, ScreenFaderUIPresenter& fader)
      : _arena(arena),
        _board(board),
        _roller(roller),
        _screen(screen),
        _audio(audio),
        _widgets(widgets),
        _camera(camera),
        _fader(fader) {}

  // `sceneSwitchAction` is called while the screen is dark, and has to open the arena.
  ScenarioPtr Generate(std::function<Awaiter<>(CancellationToken)> sceneSwitchAction, BaseWidgetExecutor& notifyWidget);

 private:
  Awaiter<> ShowArena(CancellationToken token);

  PvpSceneProvider& _arena;
  PathSceneProvider& _board;
  AirdropRewardsRollerController& _roller;
  PvpScreenViewModel& _screen;
  AudioManager& _audio;
  WidgetsManager& _widgets;
  CameraObject& _camera;
  ScreenFaderUIPresenter& _fader;
  Shared::ConstFlag _lockFlag{true};
};

class PvpEndScenarioGenerator : public IDisposable {
 public:
  using Result = Shared::ApplyPvpCombatReward::Result;

  PvpEndScenarioGenerator(Shared::IUser& user, ZendrikStateMachine& states, PvpSceneProvider& arena,
                          PathSceneProvider& board, PvpConnectionController& connection, AudioManager& audio,
                          PvpRewardScreenViewModel& rewardScreen, ClientData& clientData, ScreenFaderUIPresenter& fader,
                          PvpCombatScreenUIPresenter& combatScreen, ScenarioFactory& factory,
                          ScenariosService& scenarios)
      : _user(user),
        _states(states),
        _arena(arena),
        _board(board),
        _connection(connection),
        _audio(audio),
        _rewardScreen(rewardScreen),
        _clientData(clientData),
        _fader(fader),
        _combatScreen(combatScreen),
        _factory(factory),
        _scenarios(scenarios) {}

  // `combat` is empty if both players have greeted each other.
  static EndPvpType GetPvpEndType(const std::optional<Shared::CombatResult>& combat);

  // Shows the handshake or the duel, then the prize, and then the way back to the board.
  void Play(std::shared_ptr<const Result> result);
  // For an encounter without a result. Returns false while the player is still on the way to the arena.
  bool TryLeave();
  void Dispose() override { _scenarios.ForceDestroy(); }

 private:
  void ShowEnemyHealth(const PvpSceneRoot& arena, const Result& result) const;
  void AddWayBack(SequenceScenario& sequence, std::shared_ptr<const Result> result);
  ScenarioPtr GenerateCombat(const Result& result) const;
  Awaiter<> Greet(CancellationToken token);
  Awaiter<> ShowReward(std::shared_ptr<const Result> result, CancellationToken token);
  Awaiter<> ReturnToBoard(std::shared_ptr<const Result> result, CancellationToken token);

  Shared::IUser& _user;
  ZendrikStateMachine& _states;
  PvpSceneProvider& _arena;
  PathSceneProvider& _board;
  PvpConnectionController& _connection;
  AudioManager& _audio;
  PvpRewardScreenViewModel& _rewardScreen;
  ClientData& _clientData;
  ScreenFaderUIPresenter& _fader;
  PvpCombatScreenUIPresenter& _combatScreen;
  ScenarioFactory& _factory;
  OwnScenarios _scenarios;
};

}  // namespace Zendrik::Game
