#pragma once

#include <string>

#include "Orvane.Local.Shared/Requirements/Requirement.h"

namespace Zendrik::Shared {

struct StoryLineStepActiveRequirement : Requirement {
  struct CheckLeft : ICheckRequirementLeft {
    explicit CheckLeft(const StoryLineDescription& storyLine) : StoryLine(storyLine) {}

    const StoryLineDescription& StoryLine;
  };

  std::string StoryLine;
  std::string StoryLineStep;  // need not exist

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
  static void DeclareFields(Fields<StoryLineStepActiveRequirement> fields);
};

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

// The counter "tutorial_end_ts" holds a time.
struct TutorialCompleteRequirement : Singleton<TutorialCompleteRequirement, Requirement> {
  struct CheckLeft : SharedResult<CheckLeft, ICheckRequirementLeft> {};

  RequirementResult Check(IUser& user) const override;
  void CollectInfluences(IUser& user, Influences& influences) const override;
};

}  // namespace Zendrik::Shared
