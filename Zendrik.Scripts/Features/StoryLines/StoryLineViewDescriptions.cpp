/*
 * Answers questions about a step from its description: which elements stay pressable, which
 * screens stay hidden, and whether the player is in the scene already. The methods change nothing.
 */
#include "Zendrik.Scripts/Features/StoryLines/StoryLineViewDescriptions.h"

#include <algorithm>

#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<ExclusionUIDataPreset, StoryLineViewDescription> classes;

}  // namespace

// A lesson can lock the whole screen. These are the ids of the elements that the player can press nevertheless.
std::vector<std::string> StoryLineViewDescription::ExcludedFromBlockUiElements() const {
  std::vector<std::string> elements;
  const auto addMissing = [&](const std::vector<std::string>& ids) {
    for (const std::string& id : ids) {
      const bool isListed = std::ranges::find(elements, id) != elements.end();
      if (!isListed) elements.push_back(id);
    }
  };
  // The step's own ids come first, then those of the presets, without repeats: {a, b} and a preset
  // {b, c} give {a, b, c}. Null presets are skipped.
  addMissing(ExcludedElements);
  for (const auto& preset : ExcludedPresets) {
    if (preset) addMissing(preset->Exclusions);
  }
  return elements;
}

bool StoryLineViewDescription::Blocks(const std::type_info& screen) const {
  return std::ranges::count(Filter, Engine::ServiceName(screen.name())) > 0;
}

bool IsInScene(const GameStateMachineModel& states, PreferSceneType scene) {
  const Engine::ServiceKey type = GetSceneType(scene);
  // False also while there is no state, or if the scene has no type.
  return type && states.State() && states.State()->Is(type);
}

}  // namespace Zendrik::Game
