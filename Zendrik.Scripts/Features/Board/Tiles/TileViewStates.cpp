#include "Zendrik.Scripts/Features/Board/Tiles/TileViewStates.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<TileViewStates> classes;

}  // namespace

// Effects have no names, so this returns the events with which they start.
std::vector<TileStateType> TileViewState::GetDisableVFXByType(TileStateType endEvent) const {
  std::vector<TileStateType> startEvents;
  for (const auto& [startEvent, effect] : TileVFXPrefabs) {
    if (effect.DisableAtState == endEvent) startEvents.push_back(startEvent);
  }
  return startEvents;
}

// The JSON file contains presets for the tiles' animations by their names. The presets don't know these names yet.
void TileViewStates::OnLoaded() {
  // Go through a copy of the map, because Set changes the map itself.
  for (auto [name, preset] : OrderedMap(AnimationPresets)) {
    preset.Name = name;
    AnimationPresets.Set(name, std::move(preset));
  }
}

}  // namespace Zendrik::Game
