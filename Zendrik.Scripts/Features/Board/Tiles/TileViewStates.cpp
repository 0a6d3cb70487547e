#include "Zendrik.Scripts/Features/Board/Tiles/TileViewStates.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<TileViewStates> classes;

}  // namespace

// Returns the effects that have to end when `endEvent` happens. An effect has no name, so the event with which it
// starts stands for it.
std::vector<TileStateType> TileViewState::GetDisableVFXByType(TileStateType endEvent) const {
  std::vector<TileStateType> startEvents;
  for (const auto& [startEvent, effect] : TileVFXPrefabs) {
    if (effect.DisableAtState == endEvent) startEvents.push_back(startEvent);
  }
  return startEvents;
}

// Called when the looks of the tiles have been loaded from their JSON file. The file also contains presets for the
// tiles' animations, each under a name. The presets don't know their own names yet, so stores each name in its preset.
void TileViewStates::OnLoaded() {
  // Go through a copy of the map, because Set changes the map itself.
  for (auto [name, preset] : OrderedMap(AnimationPresets)) {
    preset.Name = name;
    AnimationPresets.Set(name, std::move(preset));
  }
}

}  // namespace Zendrik::Game
