#pragma once

namespace Zendrik::Game {

// A game state as content names it.
enum class PreferSceneType {
  Default,  // none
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

// The key of the state's class; null for Default.
const char* GetSceneType(PreferSceneType scene);

}  // namespace Zendrik::Game
