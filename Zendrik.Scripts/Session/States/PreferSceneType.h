#pragma once

namespace Zendrik::Game {

// The names by which JSON files, such as those of lessons, say to which game state the player is taken.
enum class PreferSceneType {
  Default,  // no state
  Builder,
  Path,
  GlobalMap,
  Equip,
  CharacterCustomization,
  Pvp,
  Heist,
  Raid,
  CompletedBuilder,
  Inventory
};

// Returns the key of the state's class (see Engine::KeyOf), or null for Default.
const char* GetSceneType(PreferSceneType scene);

}  // namespace Zendrik::Game
