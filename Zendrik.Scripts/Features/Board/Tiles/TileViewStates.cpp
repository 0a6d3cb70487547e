#include "Zendrik.Scripts/Features/Board/Tiles/TileViewStates.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<TileViewStates> classes;

}  // namespace

// Returns the events whose effects end when the given event happens.
std::vector<TileStateType> TileViewState::GetDisableVFXByType(TileStateType state) const {
  std::vector<TileStateType> states;
  for (const auto& [spawnedAt, effect] : TileVFXPrefabs) {
    if (effect.DisableAtState == state) states.push_back(spawnedAt);
  }
  return states;
}

// Stores each preset's key as its name.
void TileViewStates::OnLoaded() {
  // Go through a copy, because Set changes the map.
  for (auto [name, preset] : OrderedMap(AnimationPresets)) {
    preset.Name = name;
    AnimationPresets.Set(name, std::move(preset));
  }
}

}  // namespace Zendrik::Game
