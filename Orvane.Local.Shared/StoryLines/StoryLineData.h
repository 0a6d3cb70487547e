#pragma once

#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineDescription.h"

namespace Zendrik::Shared {

// Whether the player has completed a step of a story line.
struct StoryLineStepData : BoolData {
  explicit StoryLineStepData(const StoryLineStepDescription& description) : Description(description) {}

  const StoryLineStepDescription& Description;
};

struct StoryLineData : CompositeData {
  StoryLineData(IUser& user, const StoryLineDescription& description);

  const StoryLineDescription& Description;
  ReferenceData<StoryLineStepDescription> Step;  // the active step, or null if there is none

  // The arguments are the previous step, or null, and the new one.
  Framework::Event<const StoryLineStepDescription*, const StoryLineStepDescription&> OnStepSet;
  // Raised after the player has got the reward of the step.
  Framework::Event<const StoryLineStepDescription&> OnStepCompleted;

  const StoryLineStepDescription* TryGetActiveStep() const { return Step.Value(); }
  // If another step is active, it isn't completed, and the player doesn't get its reward.
  void SetStep(const StoryLineStepDescription& step);
  // Gives the player the reward of the active step. Afterwards, no step is active until SetStep is called.
  void CompleteStep();

 private:
  IUser& _user;
};

}  // namespace Zendrik::Shared
