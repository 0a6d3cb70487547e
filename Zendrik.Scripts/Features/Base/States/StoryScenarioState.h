#pragma once

#include <string>

// What the base and the workshop ask before they finish something or move the camera.
namespace Zendrik::Game {

// Of the session: a step of any story line but "main" plays or waits to.
class IStoryScenarioActiveStateProvider {
 public:
  virtual ~IStoryScenarioActiveStateProvider() = default;
  virtual bool StoryScenarioIsActive() const = 0;
  // Not once the step is completed: its rest may wait for an encounter on the board.
  virtual bool HoldsBase() const = 0;
  // For diagnostics: "raid_2 at 3 Bubble", and the same for each other line that plays.
  virtual std::string WhatPlays() const = 0;
};

// Of the base's scope: the same for "main".
class IMainStoryLine {
 public:
  virtual ~IMainStoryLine() = default;
  virtual bool IsPlaying() const = 0;
  virtual std::string WhatPlays() const = 0;
};

// What a command of a step also is if it starts one of the base's cut scenes.
class IBuilderCutSceneCommand {
 public:
  virtual ~IBuilderCutSceneCommand() = default;
  virtual int CutSceneIndex() const = 0;
};

}  // namespace Zendrik::Game
