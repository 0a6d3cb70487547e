#include "Zendrik.Scripts/Features/Board/Tiles/TileViewStates.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<TileViewStates> classes;

}  // namespace

// Each effect is started by one event on the tile, and may be ended by another: smoke by the start of a fight and by
// its end. Returns the events that start the effects which end with `state`.
std::vector<TileStateType> TileViewState::GetDisableVFXByType(TileStateType state) const {
  std::vector<TileStateType> states;
  for (const auto& [spawnedAt, effect] : TileVFXPrefabs) {
    if (effect.DisableAtState == state) states.push_back(spawnedAt);
  }
  return states;
}

// Called when the content has been loaded. Gives each preset its key as its name.
void TileViewStates::OnLoaded() {
  // Go through a copy, because Set changes the map.
  for (auto [name, preset] : OrderedMap(AnimationPresets)) {
    preset.Name = name;
    AnimationPresets.Set(name, std::move(preset));
  }
}

}  // namespace Zendrik::Game
