/*
 * Checks how far the player has come in story lines and the tutorial. An empty result means that
 * the requirement is met, and a CheckLeft that it isn't. CollectInfluences names the data that
 * Check reads, so observers can tell when the answer may change.
 */
#include "Orvane.Local.Shared/StoryLines/StoryLineRequirements.h"

#include <memory>

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineData.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

RequirementResult StoryLineStepActiveRequirement::Check(IUser& user) const {
  const StoryLineData& line = user.GetStoryLine(StoryLine);
  const StoryLineStepDescription* const activeStep = line.TryGetActiveStep();
  // If no step is active, the pointer is null and the requirement isn't met, even if the step was
  // completed earlier.
  if (activeStep && activeStep->Id() == StoryLineStep) return {};
  return std::make_unique<CheckLeft>(line.Description);
}

void StoryLineStepActiveRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  // Check depends only on which step is active, so just this field is watched.
  influences.push_back(&user.GetStoryLine(StoryLine).Step);
}

void StoryLineStepActiveRequirement::DeclareFields(Fields<StoryLineStepActiveRequirement> fields) {
  fields("story_line", &StoryLineStepActiveRequirement::StoryLine);
  fields("story_line_step", &StoryLineStepActiveRequirement::StoryLineStep);
}

RequirementResult StoryLineStepCompletedRequirement::Check(IUser& user) const {
  // CompleteStep sets this flag, which doesn't depend on the step that is active now.
  const StoryLineStepData& step = user.GetStoryLineStep(StoryLineStep);
  if (step.Value()) return {};
  return std::make_unique<CheckLeft>(step.Description);
}

void StoryLineStepCompletedRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetStoryLineStep(StoryLineStep));
}

void StoryLineStepCompletedRequirement::DeclareFields(Fields<StoryLineStepCompletedRequirement> fields) {
  fields("story_line_step", &StoryLineStepCompletedRequirement::StoryLineStep);
}

RequirementResult TutorialCompleteRequirement::Check(IUser& user) const {
  // An amount of 1 is already enough, while 0 means that the tutorial isn't complete.
  if (user.GetCounter("tutorial_end_ts").Amount() > 0) return {};
  return CheckLeft::Instance();
}

void TutorialCompleteRequirement::CollectInfluences(IUser& user, Influences& influences) const {
  influences.push_back(&user.GetCounter("tutorial_end_ts"));
}

}  // namespace Zendrik::Shared
