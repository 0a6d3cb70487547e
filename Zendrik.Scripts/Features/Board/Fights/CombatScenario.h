#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Orvane.Local.Shared/Combats/CombatResult.h"
#include "Zendrik.Scripts/Features/Board/Steps/PathAnimationParameters.h"
#include "Zendrik.Scripts/World/LandingZone/LandingZoneObject.h"

// Plays back a fight that the rules have already fought: it keeps a clock, and has each fighter begin its events when
// their tick has come, one in a frame.
namespace Zendrik::Game {

class CombatScreenUIPresenter;
class IDebugLogger;
struct IUIFeedbackContext;
struct NpcHpBarOffsetConfiguration;
class PathSceneRoot;
class UIManager;
class ZombiePowerWidgetController;

enum class CharacterType { Default, Player, Boss };

struct ScenariosCharacterData {
  std::string Id = {};
  Ref<ICharacterObject> Character;
  Shared::CharacterResult Result;
  Shared::SharedAwardResult DeathAwardResult = {};
  Game::CharacterType CharacterType = Game::CharacterType::Default;
  bool IsFirstShowing = false;  // it is introduced, while the clock stands still
  std::string Name = {};        // a term
  Vector3 PositionShift = {};   // from the centre
  std::int64_t Power = 0;

  std::size_t NextEventIndex = 0;
  bool IsDied = false;

  bool IsPlayer() const { return CharacterType == Game::CharacterType::Player; }
  bool IsBoss() const { return CharacterType == Game::CharacterType::Boss; }
  // Null once all have begun.
  const Shared::CombatEvent* NextEvent() const {
    return NextEventIndex < Result.Events.size() ? &Result.Events[NextEventIndex] : nullptr;
  }
};

struct CombatSetup {
  // In the order of the simulation.
  using Team = std::vector<ScenariosCharacterData>;

  Vector3 Center;
  IAnimationParameters Parameters;
  Team FirstTeam, SecondTeam;  // the first is the player's
  CombatScreenUIPresenter& Screen;

  // For a fight on the board. Without one it is between players, and the clock waits for whoever is still busy.
  Ref<PathSceneRoot> Board = {};
  ZombiePowerWidgetController* PowerWidget = nullptr;
  // Shows what a dead enemy leaves; may answer null.
  std::function<ScenarioPtr(const Shared::IAwardResult&)> ShowDeathAward = {};
};

// What every fight needs. A service of the session.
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
