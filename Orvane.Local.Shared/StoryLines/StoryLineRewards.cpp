/*
 * Moves a player along a story line: each reward finds the player's line by the configured id,
 * changes its step, and returns a result that refers to the descriptions involved.
 */
#include "Orvane.Local.Shared/StoryLines/StoryLineRewards.h"

#include <memory>

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineData.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

AwardResult CompleteCurrentStoryLineStepReward::Award(IUser& user) const {
  StoryLineData& line = user.GetStoryLine(StoryLine);
  line.CompleteStep();
  return std::make_unique<Result>(line.Description);
}

void CompleteCurrentStoryLineStepReward::DeclareFields(Fields<CompleteCurrentStoryLineStepReward> fields) {
  fields("story_line", &CompleteCurrentStoryLineStepReward::StoryLine);
}

AwardResult SetStoryLineStepReward::Award(IUser& user) const {
  StoryLineData& line = user.GetStoryLine(StoryLine);
  // The step is looked up among the steps of the whole metadata, not those of this line, and
  // before SetStep, so an error here leaves the line's step unchanged.
  const StoryLineStepDescription& step = user.Metadata().StoryLineSteps.Get(StoryLineStep);
  line.SetStep(step);
  return std::make_unique<Result>(line.Description, step);
}

void SetStoryLineStepReward::DeclareFields(Fields<SetStoryLineStepReward> fields) {
  fields("story_line", &SetStoryLineStepReward::StoryLine);
  fields("story_line_step", &SetStoryLineStepReward::StoryLineStep);
}

}  // namespace Zendrik::Shared
