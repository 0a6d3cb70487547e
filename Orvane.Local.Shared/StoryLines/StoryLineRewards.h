#pragma once

#include <string>

#include "Orvane.Local.Shared/Rewards/Reward.h"

namespace Zendrik::Shared {

// For example, {"complete_current_story_line_step": ["tutorial"]}. The player gets the reward of the step.
struct CompleteCurrentStoryLineStepReward : Reward {
  struct Result : IAwardResult {
    explicit Result(const StoryLineDescription& storyLine) : StoryLine(storyLine) {}

    const StoryLineDescription& StoryLine;
  };

  std::string StoryLine;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<CompleteCurrentStoryLineStepReward> fields);
};

// Makes this step the active one of the story line: {"set_story_line_step": ["tutorial", "tutor_step_1"]}.
struct SetStoryLineStepReward : Reward {
  struct Result : IAwardResult {
    Result(const StoryLineDescription& storyLine, const StoryLineStepDescription& storyLineStep)
        : StoryLine(storyLine), StoryLineStep(storyLineStep) {}

    const StoryLineDescription& StoryLine;
    const StoryLineStepDescription& StoryLineStep;
  };

  std::string StoryLine;
  std::string StoryLineStep;

  AwardResult Award(IUser& user) const override;
  static void DeclareFields(Fields<SetStoryLineStepReward> fields);
};

}  // namespace Zendrik::Shared
