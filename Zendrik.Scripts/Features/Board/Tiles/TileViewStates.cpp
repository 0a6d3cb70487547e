#include "Zendrik.Scripts/Features/Board/Tiles/TileViewStates.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<TileViewStates> classes;

}  // namespace

std::vector<TileStateType> TileViewState::GetDisableVFXByType(TileStateType state) const {
  std::vector<TileStateType> states;
  for (const auto& [spawnedAt, effect] : TileVFXPrefabs) {
    if (effect.DisableAtState == state) states.push_back(spawnedAt);
  }
  return states;
}

void TileViewStates::OnLoaded() {
  for (auto [name, preset] : OrderedMap(AnimationPresets)) {
    preset.Name = name;
    AnimationPresets.Set(name, std::move(preset));
  }
}

}  // namespace Zendrik::Game
