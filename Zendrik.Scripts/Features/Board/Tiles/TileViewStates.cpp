#include "Zendrik.Scripts/Features/Board/Tiles/TileViewStates.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<TileViewStates> classes;

}  // namespace

// Each effect starts with one event of the tile, and ends with another. Returns the start events of all effects that
// end with `endEvent`. If smoke starts with StartCombat and ends with Complete, GetDisableVFXByType(Complete) returns
// StartCombat.
std::vector<TileStateType> TileViewState::GetDisableVFXByType(TileStateType endEvent) const {
  std::vector<TileStateType> startEvents;
  for (const auto& [startEvent, effect] : TileVFXPrefabs) {
    if (effect.DisableAtState == endEvent) startEvents.push_back(startEvent);
  }
  return startEvents;
}

// Called when the looks of the tiles have been loaded from their JSON file. This file also lists the presets of the
// tiles' animations by their names. Stores its name in each preset, too.
void TileViewStates::OnLoaded() {
  // Go through a copy of the map, because Set changes the map itself.
  for (auto [name, preset] : OrderedMap(AnimationPresets)) {
    preset.Name = name;
    AnimationPresets.Set(name, std::move(preset));
  }
}

}  // namespace Zendrik::Game
