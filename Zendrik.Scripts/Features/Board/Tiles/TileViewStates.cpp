#include "Zendrik.Scripts/Features/Board/Tiles/TileViewStates.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<TileViewStates> classes;

}  // namespace

// Returns the events that start the effects which end with `state`. For example, if smoke starts with StartCombat and
// ends with Complete, the result for Complete contains StartCombat.
std::vector<TileStateType> TileViewState::GetDisableVFXByType(TileStateType state) const {
  std::vector<TileStateType> states;
  for (const auto& [spawnedAt, effect] : TileVFXPrefabs) {
    if (effect.DisableAtState == state) states.push_back(spawnedAt);
  }
  return states;
}

// Called when the looks have been loaded from their JSON file. Gives each preset its key as its name.
void TileViewStates::OnLoaded() {
  // Go through a copy of the map, because Set changes the map itself.
  for (auto [name, preset] : OrderedMap(AnimationPresets)) {
    preset.Name = name;
    AnimationPresets.Set(name, std::move(preset));
  }
}

}  // namespace Zendrik::Game
