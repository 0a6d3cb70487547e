#pragma once

#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescription.h"
#include "Zendrik.Scripts/Features/StoryLines/StoryCommand.h"
#include "Zendrik.Scripts/Session/States/PreferSceneType.h"

// What each step of a story line, such as the tutorial, shows. Content/StoryLines/ describes the steps in JSON files.
namespace Zendrik::Game {

class GameStateMachineModel;

bool IsInScene(const GameStateMachineModel& states, PreferSceneType scene);

// If the player is in another scene, the game goes to this one before the step begins.
struct SceneSelectionData {
  PreferSceneType PreferScene = PreferSceneType::Default;  // Default: any scene
  bool LoadOnlyIfFirstStep = false;  // go there only in the story line's first step since the game was loaded
  std::vector<Ref<StoryLineCommandScriptable>> BeforeSceneCommands;  // run before the scene is changed
  std::vector<Ref<StoryLineCommandScriptable>> AfterSceneCommands;   // run after the scene was changed

  using Self = SceneSelectionData;
  static constexpr Members<&Self::PreferScene, &Self::LoadOnlyIfFirstStep, &Self::BeforeSceneCommands,
                           &Self::AfterSceneCommands>
      DeclareFields;
};

// Several steps can share this list of elements that the player can press while the screen is locked.
struct ExclusionUIDataPreset : DataAsset {
  std::vector<std::string> Exclusions;

  static constexpr Members<&ExclusionUIDataPreset::Exclusions> DeclareFields;
};

// A step of a story line.
struct StoryLineViewDescription : ViewDescription {
  std::string Description;  // shown in the log
  Game::SceneSelectionData SceneSelectionData;
  std::vector<std::string> Filter;  // classes of the view models that stay hidden during the step
  std::vector<std::string> ExcludedElements;
  std::vector<Ref<ExclusionUIDataPreset>> ExcludedPresets;
  std::vector<Ref<StoryLineCommandScriptable>> Commands;  // in the order in which they run

  // Returns the ids of the elements that the player can press while the step locks the screen.
  std::vector<std::string> ExcludedFromBlockUiElements() const;
  // Returns true if this screen has to stay hidden during the step.
  bool Blocks(const std::type_info& screen) const;

  using Self = StoryLineViewDescription;
  static constexpr Members<&Self::Description, &Self::SceneSelectionData, &Self::Filter, &Self::ExcludedElements,
                           &Self::ExcludedPresets, &Self::Commands>
      DeclareFields;
};

}  // namespace Zendrik::Game
