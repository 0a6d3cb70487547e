#include "Orvane.Local.Shared/StoryLines/StoryLineDescription.h"

namespace Zendrik::Shared {

void StoryLineDescription::DeclareFields(Fields<StoryLineDescription> fields) {
  fields("complete_step_action", &StoryLineDescription::CompleteStepAction);
}

void StoryLineStepDescription::DeclareFields(Fields<StoryLineStepDescription> fields) {
  using Self = StoryLineStepDescription;
  // Both actions begin this step. But the second one first completes the step before it, which gives its reward.
  fields("start_action", &Self::StartAction, "empty");
  fields("complete_current_and_start_action", &Self::CompleteCurrentAndStartAction, "empty");
  fields("reward", &Self::Reward, Reward::Empty());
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
