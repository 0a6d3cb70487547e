#include "Orvane.Local.Shared/StoryLines/StoryLineDescription.h"

namespace Zendrik::Shared {

void StoryLineDescription::DeclareFields(Fields<StoryLineDescription> fields) {
  fields("complete_step_action", &StoryLineDescription::CompleteStepAction);
}

void StoryLineStepDescription::DeclareFields(Fields<StoryLineStepDescription> fields) {
  using Self = StoryLineStepDescription;
  // The client begins the step by making one of these two actions. The second one first completes the step before, and
  // gives the player that step's reward.
  fields("start_action", &Self::StartAction, "empty");
  fields("complete_current_and_start_action", &Self::CompleteCurrentAndStartAction, "empty");
  fields("reward", &Self::Reward, Reward::Empty());  // for completing this step
  fields("story_line", &Self::StoryLine, "main");
}

void StoryLineStepDescription::DeclareVariants(Variants<DescriptionEntry<StoryLineStepDescription>> variants) {
  variants.Add<BuilderStoryLineStepDescription>("builder_story_line");
  variants.Add<TutorialStoryLineStepDescription>("tutorial_story_line");
  variants.Add<StoryLineStepDescription>("story_line_step");
}

void BuilderStoryLineStepDescription::DeclareFields(Fields<BuilderStoryLineStepDescription> fields) {
  StoryLineStepDescription::DeclareFields(fields);
  fields("builder_id", &BuilderStoryLineStepDescription::BuilderId);
}

void TutorialStoryLineStepDescription::DeclareFields(Fields<TutorialStoryLineStepDescription> fields) {
  StoryLineStepDescription::DeclareFields(fields);
  fields("block_save", &TutorialStoryLineStepDescription::BlockSave, false);
}

}  // namespace Zendrik::Shared
