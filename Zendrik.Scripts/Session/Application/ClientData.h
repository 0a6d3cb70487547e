#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Session/Application/ClientAwardData.h"
#include "Zendrik.Scripts/Session/Application/CollectionsData.h"
#include "Zendrik.Scripts/Session/Application/EventsData.h"
#include "Zendrik.Scripts/Session/Application/StoryLinesData.h"
#include "Zendrik.Scripts/Session/Application/ZombiesData.h"

namespace Zendrik::Game {

class CharacterCustomizeBuilderFacade;
class ISceneProvider;

// Where the camera of the map looks first: at the base or at the player's character.
enum class GlobalMapFocus { Builder, Character };

// What the client remembers during a session, and never sends to the server.
struct ClientData {
  // Only true for fights on the board.
  Tools::Property<bool> IsInCombat{false};
  std::int64_t PvpHealth = -1;  // what a duel has left, until the board shows how it recovers; -1 at all other times
  Game::StoryLinesData StoryLinesData;
  Game::EventsData EventsData;
  // The reward for a finished stage of the base, until the base shows it.
  ClientAwardData RewardToShowInBuilder;
  Game::ZombiesData ZombiesData;
  CollectionsData CollectionData;
  // Story dialogs mention the player who was raided last.
  std::optional<std::string> CachedRaidedUserName;
  GlobalMapFocus InitialGlobalMapFocus = GlobalMapFocus::Character;
  Tools::Property<bool> IsAutoDiceRoll{false};
  ISceneProvider* CharacterCustomizationProvider = nullptr;  // loads the scene where players make their character
  // Each of these gives one copy of a character its clothes and face. They are null while there is no session.
  CharacterCustomizeBuilderFacade* SelfCustomizationBuilder = nullptr;
  CharacterCustomizeBuilderFacade* EnemyCustomizationBuilder = nullptr;
  CharacterCustomizeBuilderFacade* InventoryCustomizationBuilder = nullptr;
  CharacterCustomizeBuilderFacade* TrophyCustomizationBuilder = nullptr;
};

}  // namespace Zendrik::Game
