/*
 * Moves a story line from step to step and tells listeners about it: SetStep makes a step active,
 * and CompleteStep awards its reward, records it as completed and clears it.
 */
#include "Orvane.Local.Shared/StoryLines/StoryLineData.h"

#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Descriptions/Nesting.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

StoryLineData::StoryLineData(IUser& user, const StoryLineDescription& description)
    : Description(description), Step(*this, "step", user.Metadata().StoryLineSteps.Enum()), _user(user) {}

void StoryLineData::SetStep(const StoryLineStepDescription& step) {
  const StoryLineStepDescription* previous = Step.Value();
  Step.SetValue(&step);
  OnStepSet.Raise(previous, step);
}

void StoryLineData::CompleteStep() {
  // The pointer is kept here, because the event still needs the step after Step is cleared.
  const StoryLineStepDescription* const step = Step.Value();
  if (!step) return;

  const Nesting nesting(*step);  // throws an error if rewards complete steps in a circle
  // If this throws, the step stays active and isn't recorded as completed.
  step->Reward->Award(_user);
  _user.StoryLineSteps()[*step].SetValue(true);
  Step.SetValue(nullptr);
  OnStepCompleted.Raise(*step);
}

}  // namespace Zendrik::Shared
