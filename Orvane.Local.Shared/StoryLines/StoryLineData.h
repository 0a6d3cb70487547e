#pragma once

#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineDescription.h"

namespace Zendrik::Shared {

// Whether the step has been completed.
struct StoryLineStepData : BoolData {
  explicit StoryLineStepData(const StoryLineStepDescription& description) : Description(description) {}

  const StoryLineStepDescription& Description;
};

struct StoryLineData : CompositeData {
  StoryLineData(IUser& user, const StoryLineDescription& description);

  const StoryLineDescription& Description;
  ReferenceData<StoryLineStepDescription> Step;  // the active one, if any

  Framework::Event<const StoryLineStepDescription*, const StoryLineStepDescription&> OnStepSet;  // previous, new
  Framework::Event<const StoryLineStepDescription&> OnStepCompleted;

  const StoryLineStepDescription* TryGetActiveStep() const { return Step.Value(); }
  // A step that was active is not completed by this.
  void SetStep(const StoryLineStepDescription& step);
  // Awards the active step's reward and leaves none active.
  void CompleteStep();

 private:
  IUser& _user;
};

}  // namespace Zendrik::Shared
