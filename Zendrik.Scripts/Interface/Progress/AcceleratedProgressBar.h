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

struct AcceleratedProgressBarStep {
  float FromValue = 0, Value = 0, MaxValue = 0;
  std::function<bool()> Condition;

  bool IsComplete() const { return Condition && Condition(); }
};

// A bar that plays a gain across several milestones, one after the other.
class AcceleratedProgressBarViewModel : public ViewModel<> {
 public:
  // The gain inside the milestone's stretch, as shares of that stretch.
  using StepFactory =
      std::function<AcceleratedProgressBarStep(int index, const Shared::Milestone&, float from, float to)>;

  explicit AcceleratedProgressBarViewModel(Shared::IUser& user) : _user(user) {}

  const Property<float>& RawProgress() const { return _rawProgress; }
  void SetRaw(float value) { _rawProgress.SetValueWithCallChanged(value); }

  const std::vector<AcceleratedProgressBarStep>& Steps() const { return _steps; }
  void CreateStepsFromQuests(const std::vector<Shared::Milestone>& milestones, std::int64_t from, std::int64_t to,
                             const StepFactory& makeStep);
  void EnqueueStep(AcceleratedProgressBarStep step) { _steps.push_back(std::move(step)); }
  // With its index; throws without steps.
  std::pair<int, const AcceleratedProgressBarStep&> GetCurrent() const { return {_stepIndex, _steps.at(_stepIndex)}; }
  bool TryMoveNext();
  void CompleteSteps();

 private:
  Shared::IUser& _user;
  Property<float> _rawProgress;
  std::vector<AcceleratedProgressBarStep> _steps;
  int _stepIndex = 0;
};

}  // namespace Zendrik::Game
