/*
 * Shows a value from 0 to 1 as a bar and, if there is a text, as a percentage. Both ways of
 * drawing end in Record, which stores the value now shown. The smooth bar also has a target:
 * MoveTo sets it, Update brings the shown value closer to it step by step, and JumpTo closes the
 * gap at once.
 */
#include "Zendrik.Scripts/Interface/Progress/ProgressViews.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Orvane.Framework/Numbers/Convert.h"

namespace Zendrik::Game {
namespace {

const Register<ProgressUIView, SmoothProgressUIView> classes;

}  // namespace

// With speed 1 and a frame of 0.1 seconds, 0.2 moves to 0.3 on its way to 0.5. The last step is
// cut off at `to`, so the value lands on it exactly, and the == in Update becomes true.
float StepTowards(float from, float to, float speed) {
  const float step = speed * Engine::Time::Delta();
  const bool isRising = from < to;
  return isRising ? std::min(from + step, to) : std::max(from - step, to);
}

void ProgressUIView::DeclareFields(Framework::Fields<ProgressUIView> fields) {
  using Self = ProgressUIView;
  UIView::DeclareFields(fields);
  Members<&Self::_progressBar, &Self::_valueText, &Self::_postfix, &Self::_fillProgressType>()(fields);
}

void ProgressUIView::SetProgress(float value) {
  _progressBar->SetFillAmount(value);
  Record(value);
}

void ProgressUIView::SetProgressByParentLimit(float value) {
  const int axis = _fillProgressType == FillProgressType::Vertical ? 1 : 0;
  SetProgressAlong(axis, value);
  Record(value);
}

// `axis` is 0 for the width of the bar, and 1 for its height.
void ProgressUIView::Resize(Engine::Image& bar, int axis, float shareOfParent) {
  Engine::Rectangle& rectangle = bar.Rectangle();
  Engine::Vector2 size = rectangle.Size();
  // In a parent 200 wide, a share of 0.25 gives a width of 50. The size along the other axis
  // stays.
  Along(size, axis) = Along(rectangle.Parent()->Area().Size(), axis) * shareOfParent;
  rectangle.SetSize(size);
}

void ProgressUIView::Record(float value) {
  _progress = value;
  const int percent = Framework::ToInteger<int>(value * 100);
  // The text is optional. A value of 0.5 with the postfix "%" gives "50%".
  if (_valueText) _valueText->SetText(fmt::format("{0}{1}", percent, _postfix));
}

void SmoothProgressUIView::DeclareFields(Framework::Fields<SmoothProgressUIView> fields) {
  ProgressUIView::DeclareFields(fields);
  Members<&SmoothProgressUIView::_smoothAnimationType, &SmoothProgressUIView::_fillSpeed>()(fields);
}

void SmoothProgressUIView::ChangeVisualProgress(float value) {
  if (_smoothAnimationType == SmoothAnimationType::ByParentLimit) {
    SetProgressByParentLimit(value);  // by the size of the bar's image within its parent
  } else {
    SetProgress(value);  // by how much of the image is filled
  }
}

void SmoothProgressUIView::MoveTo(float target) {
  _targetProgress = target;
  if (!IsActiveInScene()) JumpTo(target);
}

void SmoothProgressUIView::JumpTo(float target) {
  // The target has to change too, or the next Update would move the bar back towards the old one.
  _targetProgress = target;
  ChangeVisualProgress(target);
}

void SmoothProgressUIView::Update() {
  if (Progress() == _targetProgress) return;
  ChangeVisualProgress(StepTowards(Progress(), _targetProgress, _fillSpeed));
}

void SmoothProgressUIView::OnDisabled() {
  // The bar doesn't move while it can't be seen, so finish the movement now.
  if (Progress() != _targetProgress && !IsDestroyed()) JumpTo(_targetProgress);
}

}  // namespace Zendrik::Game
