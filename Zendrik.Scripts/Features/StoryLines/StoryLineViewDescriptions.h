#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/Features/StoryLines/StoryCommand.h"
#include "Zendrik.Scripts/Session/States/PreferSceneType.h"

// The steps of the story, the tutorial among them.
namespace Zendrik::Game {

class GameStateMachineModel;

bool IsInScene(const GameStateMachineModel& states, PreferSceneType scene);

// Where a step takes place.
struct SceneSelectionData {
  PreferSceneType PreferScene = PreferSceneType::Default;
  bool LoadOnlyIfFirstStep = false;
  std::vector<Ref<StoryLineCommandScriptable>> BeforeSceneCommands;
  std::vector<Ref<StoryLineCommandScriptable>> AfterSceneCommands;

  using Self = SceneSelectionData;
  static constexpr Members<&Self::PreferScene, &Self::LoadOnlyIfFirstStep, &Self::BeforeSceneCommands,
                           &Self::AfterSceneCommands>
      DeclareFields;
};

// Ids of elements of the interface, for several steps.
struct ExclusionUIDataPreset : DataAsset {
  std::vector<std::string> Exclusions;

  static constexpr Members<&ExclusionUIDataPreset::Exclusions> DeclareFields;
};

struct StoryLineViewDescription : ViewDescription {
  std::string Description;  // for the log
  Game::SceneSelectionData SceneSelectionData;
  std::vector<std::string> Filter;  // the classes of the view models that stay hidden
  std::vector<std::string> ExcludedElements;
  std::vector<Ref<ExclusionUIDataPreset>> ExcludedPresets;
  std::vector<Ref<StoryLineCommandScriptable>> Commands;  // in the order in which they run

  // The elements that stay usable while the step blocks the interface, each once.
  std::vector<std::string> ExcludedFromBlockUiElements() const;
  bool Blocks(const std::type_info& screen) const;

  using Self = StoryLineViewDescription;
  static constexpr Members<&Self::Description, &Self::SceneSelectionData, &Self::Filter, &Self::ExcludedElements,
                           &Self::ExcludedPresets, &Self::Commands>
      DeclareFields;
};

}  // namespace Zendrik::Game
