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

}  // namespace Zendrik::Game
