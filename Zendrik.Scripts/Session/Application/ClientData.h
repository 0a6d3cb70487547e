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

// Where the camera of the global map starts.
enum class GlobalMapFocus { Builder, Character };

// What the client alone knows of a session; the server never hears of it. A service of the lobby.
struct ClientData {
  Tools::Property<bool> IsInCombat{false};
  std::int64_t PvpHealth = -1;  // none
  Game::StoryLinesData StoryLinesData;
  Game::EventsData EventsData;
  ClientAwardData RewardToShowInBuilder;
  Game::ZombiesData ZombiesData;
  CollectionsData CollectionData;
  std::optional<std::string> CachedRaidedUserName;
  GlobalMapFocus InitialGlobalMapFocus = GlobalMapFocus::Character;
  Tools::Property<bool> IsAutoDiceRoll{false};
  ISceneProvider* CharacterCustomizationProvider = nullptr;
  // The looks of the character's copies; null while there is no session.
  CharacterCustomizeBuilderFacade* SelfCustomizationBuilder = nullptr;
  CharacterCustomizeBuilderFacade* EnemyCustomizationBuilder = nullptr;
  CharacterCustomizeBuilderFacade* InventoryCustomizationBuilder = nullptr;
  CharacterCustomizeBuilderFacade* TrophyCustomizationBuilder = nullptr;
};

}  // namespace Zendrik::Game
