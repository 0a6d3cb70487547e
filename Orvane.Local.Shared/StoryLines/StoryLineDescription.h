#pragma once

#include <string>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// A chain of steps, of which at most one is active: "tutorial", and "main" for the building of the base.
struct StoryLineDescription : Description {
  using Description::Description;

  std::string CompleteStepAction;

  static void DeclareFields(Fields<StoryLineDescription> fields);
};

struct StoryLineStepDescription : Description {
  using Description::Description;

  std::string StartAction;
  std::string CompleteCurrentAndStartAction;
  RewardPointer Reward;  // for completing it
  std::string StoryLine;

  static void DeclareFields(Fields<StoryLineStepDescription> fields);
  static void DeclareVariants(Variants<DescriptionEntry<StoryLineStepDescription>> variants);
};

struct BuilderStoryLineStepDescription : StoryLineStepDescription {
  using StoryLineStepDescription::StoryLineStepDescription;

  std::string BuilderId;

  static void DeclareFields(Fields<BuilderStoryLineStepDescription> fields);
};

struct TutorialStoryLineStepDescription : StoryLineStepDescription {
  using StoryLineStepDescription::StoryLineStepDescription;

  bool BlockSave = false;

  static void DeclareFields(Fields<TutorialStoryLineStepDescription> fields);
};

}  // namespace Zendrik::Shared
