#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Combats/CombatResult.h"
#include "Zendrik.Scripts/Features/Board/Steps/PathAnimationParameters.h"
#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

// Shows a fight that the rules have already simulated, so it is known who wins. The result lists for each fighter what
// it does (its events), and at which tick of the fight. The scenario has a clock, and lets each fighter begin its next
// event as soon as the clock has reached this tick.
namespace Zendrik::Game {

class CombatScreenUIPresenter;
class IDebugLogger;
struct IUIFeedbackContext;
struct NpcHpBarOffsetConfiguration;
class PathSceneRoot;
class UIManager;
class ZombiePowerWidgetController;

enum class CharacterType { Default, Player, Boss };

// One fighter, with what the simulated fight says about it.
struct ScenariosCharacterData {
  std::string Id = {};  // which kind of enemy it is; empty for players
  Ref<ICharacterObject> Character;
  Shared::CharacterResult Result;
  Shared::SharedAwardResult DeathAwardResult = {};
  Game::CharacterType CharacterType = Game::CharacterType::Default;
  bool IsFirstShowing = false;  // whether the camera introduces it: a boss, or an enemy that looks new to the player
  std::string Name = {};        // the key of its translated name
  Vector3 PositionShift = {};   // where it stands, seen from the centre of the fight
  std::int64_t Power = 0;

  std::size_t NextEventIndex = 0;
  bool IsDied = false;

  bool IsPlayer() const { return CharacterType == Game::CharacterType::Player; }
  bool IsBoss() const { return CharacterType == Game::CharacterType::Boss; }
  const Shared::CombatEvent* NextEvent() const {
    return NextEventIndex < Result.Events.size() ? &Result.Events[NextEventIndex] : nullptr;
  }
};

struct CombatSetup {
  // The fighters have the same order as in the simulated fight, because events refer to their targets by index.
  using Team = std::vector<ScenariosCharacterData>;

  Vector3 Center;
  IAnimationParameters Parameters;
  Team FirstTeam, SecondTeam;  // the player is in FirstTeam
  CombatScreenUIPresenter& Screen;

  // The board, if the player fights enemies there. Null if two players fight each other.
  Ref<PathSceneRoot> Board = {};
  ZombiePowerWidgetController* PowerWidget = nullptr;
  // Returns a scenario that shows what the player gets for a dead enemy, or null if there is nothing to show.
  std::function<ScenarioPtr(const Shared::IAwardResult&)> ShowDeathAward = {};
};

// For the scenarios of fights.
struct ScenarioFactory {
  ScenarioFactory(AudioManager& audio, NavigationSystem& navigation, UIManager& uiManager, IUIFeedbackContext& feedback,
                  IDebugLogger& logger, NpcHpBarOffsetConfiguration& hpBarOffsets)
      : Audio(audio),
        Navigation(navigation),
        Hud(uiManager),
        Feedback(feedback),
        Logger(logger),
        HpBarOffsets(hpBarOffsets) {}

  ScenarioPtr CreateCombatScenario(CombatSetup setup) const;

  AudioManager& Audio;
  NavigationSystem& Navigation;
  UIManager& Hud;
  IUIFeedbackContext& Feedback;
  IDebugLogger& Logger;
  const NpcHpBarOffsetConfiguration& HpBarOffsets;
};

}  // namespace Zendrik::Game
