#pragma once

#include <string>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// A story line leads the player through a part of the game, step by step. "tutorial" is the first one, "main" tells the
// story of the bases, and others explain new features. In each story line, at most one step is active.
struct StoryLineDescription : Description {
  using Description::Description;

  std::string CompleteStepAction;  // the action that completes the active step

  static void DeclareFields(Fields<StoryLineDescription> fields);
};

// What the player sees in the step, such as texts and hints, is in Content/StoryLines/, under the same id.
struct StoryLineStepDescription : Description {
  using Description::Description;

  std::string StartAction;                    // the action that makes this step the active one
  std::string CompleteCurrentAndStartAction;  // does the same, but first completes the step before this one
  RewardPointer Reward;                       // what the player gets for completing the step
  std::string StoryLine;                      // the id of its story line

  static void DeclareFields(Fields<StoryLineStepDescription> fields);
  static void DeclareVariants(Variants<DescriptionEntry<StoryLineStepDescription>> variants);
};

struct BuilderStoryLineStepDescription : StoryLineStepDescription {
  using StoryLineStepDescription::StoryLineStepDescription;

  std::string BuilderId;  // the id of the base

  static void DeclareFields(Fields<BuilderStoryLineStepDescription> fields);
};

// The configuration has no steps of this kind, not even in the tutorial.
struct TutorialStoryLineStepDescription : StoryLineStepDescription {
  using StoryLineStepDescription::StoryLineStepDescription;

  bool BlockSave = false;  // not used

  static void DeclareFields(Fields<TutorialStoryLineStepDescription> fields);
};

}  // namespace Zendrik::Shared
