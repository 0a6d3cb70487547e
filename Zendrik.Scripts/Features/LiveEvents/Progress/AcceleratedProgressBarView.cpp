/*
 * Moves a bar through its steps and also shows the view model's raw progress. Prepare has to run
 * once the steps exist, because it picks the durations from their number, and PlayCurrent then
 * animates the current step over several frames. Both paths set the image through ShowProgress.
 */
#include "Zendrik.Scripts/Features/LiveEvents/Progress/AcceleratedProgressBarView.h"

#include <algorithm>
#include <cmath>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Image.h"

namespace Zendrik::Game {
namespace {
const Register<AcceleratedProgressBarUIComponent> classes;
}  // namespace

float AcceleratedProgressBarUIComponent::SelectDuration(int stepsCount) const {
  if (Ranges.empty()) return StartAnimationDuration;

  // Choose the range with the largest Count that isn't above `stepsCount`.
  const AnimationDurationRange* choice = &Ranges.front();  // the one with the smallest Count
  for (const AnimationDurationRange& range : Ranges) {
    // With Counts 1, 3 and 5 and four steps, 3 replaces 1, and 5 is too large. If even the first
    // Count is above `stepsCount`, its duration still applies.
    if (range.Count <= stepsCount && range.Count > choice->Count) choice = &range;
  }
  return choice->Duration;
}

void AcceleratedProgressBarUIComponent::DeclareFields(Framework::Fields<AcceleratedProgressBarUIComponent> fields) {
  using Self = AcceleratedProgressBarUIComponent;
  Members<&Self::Image, &Self::StartAnimationDuration, &Self::Ranges, &Self::MinVisibility, &Self::MaxVisibility>()(
      fields);
}

void ChildAcceleratedProgressBarView::BindViewModel() {
  Follow(ViewModel().RawProgress(), [this](float progress) { ShowProgress(progress); });
}

void ChildAcceleratedProgressBarView::ShowProgress(float progress) {
  Instance().Image->SetFillAmount(Instance().ScaleValue(progress));
}

void ChildAcceleratedProgressBarView::Prepare() {
  _startDuration = Instance().StartAnimationDuration;
  _duration = Instance().SelectDuration(static_cast<int>(ViewModel().Steps().size()));
}

float ChildAcceleratedProgressBarView::CurrentSpeed() const {
  // Durations of 0.6 and 0.3 seconds give 2. The checks avoid a division by zero and a speed of 0.
  return CurrentDuration() > 0 && _startDuration > 0 ? _startDuration / CurrentDuration() : 1;
}

Awaiter<> ChildAcceleratedProgressBarView::PlayCurrent() {
  const AcceleratedProgressBarStep step = ViewModel().GetCurrent().second;
  const float duration = CurrentDuration();
  float elapsed = 0;
  // The view may be disposed while this waits for a frame, so check again before touching the
  // image.
  while (elapsed < duration && !IsDisposed()) {
    elapsed += Engine::Time::Delta();
    // The last frame can overshoot: 0.6 of 0.5 seconds would give 1.2. The cap makes the bar end
    // at `step.Value`.
    const float share = std::min(elapsed / duration, 1.0f);
    ShowProgress(std::lerp(step.FromValue, step.Value, share));
    co_await Engine::NextFrame();
  }
}

}  // namespace Zendrik::Game
