#pragma once

#include <string>

// What the base and the workshop have to know about stories, for example before they move the camera. The story lines
// implement these interfaces.
namespace Zendrik::Game {

// Tells whether story lines are playing. This covers all story lines except "main".
class IStoryScenarioActiveStateProvider {
 public:
  virtual ~IStoryScenarioActiveStateProvider() = default;
  // Returns true if a step of a story line is playing, or is waiting to play.
  virtual bool StoryScenarioIsActive() const = 0;
  // Returns true while the base has to wait for a story line, for example before the player is led to the next base.
  virtual bool HoldsBase() const = 0;
  // Names the steps that are playing, for diagnostics: "raid_1 at 3 BubbleStoryLine".
  virtual std::string WhatPlays() const = 0;
};

// Tells whether the story line "main" is playing. It only plays in the base.
class IMainStoryLine {
 public:
  virtual ~IMainStoryLine() = default;
  virtual bool IsPlaying() const = 0;
  virtual std::string WhatPlays() const = 0;
};

// Implemented by commands of a story that start a cut scene in the base.
class IBuilderCutSceneCommand {
 public:
  virtual ~IBuilderCutSceneCommand() = default;
  virtual int CutSceneIndex() const = 0;
};

}  // namespace Zendrik::Game
