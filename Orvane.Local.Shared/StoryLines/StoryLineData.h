#pragma once

#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineDescription.h"

namespace Zendrik::Shared {

// Whether the player has completed a step of a story line.
struct StoryLineStepData : BoolData {
  explicit StoryLineStepData(const StoryLineStepDescription& description) : Description(description) {}

  const StoryLineStepDescription& Description;
};

// How far the player has come in a story line, such as the tutorial.
struct StoryLineData : CompositeData {
  StoryLineData(IUser& user, const StoryLineDescription& description);

  const StoryLineDescription& Description;
  ReferenceData<StoryLineStepDescription> Step;  // the active step, or null if there is none

  // Raised when a step becomes active, with the previous step (or null) and the new one.
  Framework::Event<const StoryLineStepDescription*, const StoryLineStepDescription&> OnStepSet;
  // Raised after the player has got the reward of the step.
  Framework::Event<const StoryLineStepDescription&> OnStepCompleted;

  const StoryLineStepDescription* TryGetActiveStep() const { return Step.Value(); }
  // Makes this step the active one. If another one is active, it is not completed, and the player doesn't get its
  // reward.
  void SetStep(const StoryLineStepDescription& step);
  // Completes the active step and gives the player its reward. Afterwards, no step is active until SetStep is called.
  // Does nothing if no step is active.
  void CompleteStep();

 private:
  IUser& _user;
};

}  // namespace Zendrik::Shared
