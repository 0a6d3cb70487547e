#pragma once

#include "Zendrik.Scripts/Interface/Progress/AcceleratedProgressBar.h"
#include "Zendrik.Scripts/Interface/Views/View.h"

namespace Zendrik::Game {

// Says how long each step of a progress bar takes, which depends on the number of steps. For example, Count = 3 and
// Duration = 0.5 mean half a second if there are three steps or more.
struct AnimationDurationRange {
  int Count = 0;
  float Duration = 0;

  static constexpr Members<&AnimationDurationRange::Count, &AnimationDurationRange::Duration> DeclareFields{};
};

struct AcceleratedProgressBarUIComponent : ViewComponent {
  Ref<Engine::Image> Image;
  float StartAnimationDuration = 0;            // how long the first step takes, however many there are
  std::vector<AnimationDurationRange> Ranges;  // for the other steps
  float MinVisibility = 0, MaxVisibility = 1;  // how much of the image is shown for an empty bar, and for a full one

  // Returns how many seconds a step takes if there are `stepsCount` steps. The first step is an exception: it always
  // takes StartAnimationDuration seconds.
  float SelectDuration(int stepsCount) const;
  // Returns how much of the bar's image to show. `progress` goes from 0 to 1.
  float ScaleValue(float progress) const { return MinVisibility + (MaxVisibility - MinVisibility) * progress; }

  static void DeclareFields(Framework::Fields<AcceleratedProgressBarUIComponent> fields);
};

// A bar that fills in steps, one for each milestone. For example, if there is a milestone at 100 points, and the
// player's points grow from 90 to 120, the first step leads to 100, and the second one begins with an empty bar.
class ChildAcceleratedProgressBarView
    : public View<AcceleratedProgressBarViewModel, AcceleratedProgressBarUIComponent> {
 public:
  using View::View;

  // Call this before the first step. The more steps there are, the faster the bar fills.
  void Prepare();
  // Fills the bar up to the next milestone, or to where the player's points end. Returns when that is done.
  Awaiter<> PlayCurrent();
  // Returns how much faster the bar fills now than in the first step, such as 2 if it takes half the time.
  float CurrentSpeed() const;

 private:
  void BindViewModel() override;
  float CurrentDuration() const { return ViewModel().GetCurrent().first == 0 ? _startDuration : _duration; }
  void ShowProgress(float progress);

  float _startDuration = 0, _duration = 0;
};

}  // namespace Zendrik::Game
