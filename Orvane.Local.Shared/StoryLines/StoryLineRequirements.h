#pragma once

#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

// For example, {"story_line_active": ["tutorial", "tutor_step_3"]}.
struct StoryLineStepActiveRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(const StoryLineDescription& storyLine) : StoryLine(storyLine) {}

    const StoryLineDescription& StoryLine;
  };

  std::string StoryLine;
  std::string StoryLineStep;  // if there is no step with this id, the requirement is never met

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<StoryLineStepActiveRequirement> fields);
};

// For example, {"story_line_completed": ["events_1"]}.
struct StoryLineStepCompletedRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(const StoryLineStepDescription& storyLineStep) : StoryLineStep(storyLineStep) {}

    const StoryLineStepDescription& StoryLineStep;
  };

  std::string StoryLineStep;

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<StoryLineStepCompletedRequirement> fields);
};

// The counter "tutorial_end_ts" says when the player has finished the tutorial.
struct TutorialCompleteRequirement : Singleton<TutorialCompleteRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

}  // namespace Zendrik::Shared
