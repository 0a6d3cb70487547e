#include "Zendrik.Scripts/Features/Board/Tiles/TileViewStates.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<TileViewStates> classes;

}  // namespace

// Returns which effects end with this event. Effects have no names, so each is named by the event that starts it.
std::vector<TileStateType> TileViewState::GetDisableVFXByType(TileStateType endEvent) const {
  std::vector<TileStateType> startEvents;
  for (const auto& [startEvent, effect] : TileVFXPrefabs) {
    if (effect.DisableAtState == endEvent) startEvents.push_back(startEvent);
  }
  return startEvents;
}

// The presets don't know yet by which names the JSON file contains them.
void TileViewStates::OnLoaded() {
  // Go through a copy of the map, because Set changes the map itself.
  for (auto [name, preset] : OrderedMap(AnimationPresets)) {
    preset.Name = name;
    AnimationPresets.Set(name, std::move(preset));
  }
}

}  // namespace Zendrik::Game
