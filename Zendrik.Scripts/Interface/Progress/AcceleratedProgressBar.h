#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Interface/Views/ViewModel.h"

namespace Zendrik::Shared {
struct Milestone;
}

namespace Zendrik::Game {

// Moves the bar on the way to one milestone, for example from 20 % to 70 %.
struct AcceleratedProgressBarStep {
  float FromValue = 0, Value = 0, MaxValue = 0;
  std::function<bool()> Condition;

  bool IsComplete() const { return Condition && Condition(); }
};

// A progress bar that leads from one milestone to the next. If the player reaches several milestones at once, the bar
// fills up for each of them, one after the other.
class AcceleratedProgressBarViewModel : public ViewModel<> {
 public:
  // `from` and `to` say how far the bar moves, from 0 for the previous milestone to 1 for this one. If the milestones
  // are at 10 and 20 points, a gain from 12 to 15 points gives 0.2 and 0.5.
  using StepFactory =
      std::function<AcceleratedProgressBarStep(int index, const Shared::Milestone&, float from, float to)>;

  explicit AcceleratedProgressBarViewModel(Shared::IUser& user) : _user(user) {}

  const Property<float>& RawProgress() const { return _rawProgress; }
  void SetRaw(float value) { _rawProgress.SetValueWithCallChanged(value); }

  const std::vector<AcceleratedProgressBarStep>& Steps() const { return _steps; }
  void CreateStepsFromQuests(const std::vector<Shared::Milestone>& milestones, std::int64_t from, std::int64_t to,
                             const StepFactory& makeStep);
  void EnqueueStep(AcceleratedProgressBarStep step) { _steps.push_back(std::move(step)); }
  std::pair<int, const AcceleratedProgressBarStep&> GetCurrent() const { return {_stepIndex, _steps.at(_stepIndex)}; }
  bool TryMoveNext();
  // Removes all steps.
  void CompleteSteps();

 private:
  Shared::IUser& _user;
  Property<float> _rawProgress;
  std::vector<AcceleratedProgressBarStep> _steps;
  int _stepIndex = 0;
};

}  // namespace Zendrik::Game
