#pragma once

#include "Zendrik.Scripts/Interface/Progress/AcceleratedProgressBar.h"
#include "Zendrik.Scripts/Interface/Views/View.h"

namespace Zendrik::Game {

struct AnimationDurationRange {
  int Count = 0;       // from so many steps on ...
  float Duration = 0;  // ... each takes these seconds

  static constexpr Members<&AnimationDurationRange::Count, &AnimationDurationRange::Duration> DeclareFields{};
};

struct AcceleratedProgressBarUIComponent : ViewComponent {
  Ref<Engine::Image> Image;
  float StartAnimationDuration = 0;  // of the first step
  std::vector<AnimationDurationRange> Ranges;
  float MinVisibility = 0, MaxVisibility = 1;  // the fill of an empty and of a full bar

  // The first range holds where none does.
  float SelectDuration(int stepsCount) const;
  float ScaleValue(float progress) const { return MinVisibility + (MaxVisibility - MinVisibility) * progress; }

  static void DeclareFields(Framework::Fields<AcceleratedProgressBarUIComponent> fields);
};

class ChildAcceleratedProgressBarView
    : public View<AcceleratedProgressBarViewModel, AcceleratedProgressBarUIComponent> {
 public:
  using View::View;

  // Before the steps are played.
  void Prepare();
  // For the caller's own tasks.
  Awaiter<> PlayCurrent();
  // How much faster than the first step the current one plays.
  float CurrentSpeed() const;

 private:
  void BindViewModel() override;
  float CurrentDuration() const { return ViewModel().GetCurrent().first == 0 ? _startDuration : _duration; }
  void ShowProgress(float progress);

  float _startDuration = 0, _duration = 0;
};

}  // namespace Zendrik::Game
