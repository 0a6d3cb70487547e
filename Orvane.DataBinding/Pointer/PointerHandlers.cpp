#include "Orvane.DataBinding/Pointer/PointerHandlers.h"

#include <cmath>
#include <numbers>

#include "Engine/Application/Screen.h"
#include "Engine/Classes/FieldTypes.h"
#include "Engine/Frames/Time.h"
#include "Orvane.Framework/Numbers/Convert.h"

namespace DataBinding {
namespace {

constexpr double HoldSeconds = 0.6, DoubleClickSeconds = 0.3, TripleClickSeconds = 0.5;

const Engine::Register<EventSystemClickHandlerComponent, EventSystemClickOrHoldHandlerComponent,
                       EventSystemHoldHandlerComponent, EventSystemDoubleClickHandlerComponent,
                       EventSystemTripleClickHandlerComponent, EventSystemDragHandlerComponent,
                       EventSystemDragClickHandlerComponent, EventSystemDropHandlerComponent,
                       EventSystemStayHandlerComponent, EventSystemVelocityBasedSwipeHandlerComponent>
    classes;

Engine::Vector2 ShareOfScreen(const PointerEvent& event) {
  return {event.Position.X / Engine::Screen::Extent().X, event.Position.Y / Engine::Screen::Extent().Y};
}

}  // namespace

void EventSystemClickHandlerComponent::OnPointerDown(PointerEvent& event) {
  _isPressed = true;
  PointerDown.Raise(event);
}

void EventSystemClickHandlerComponent::OnPointerUp(PointerEvent& event) {
  _isPressed = false;
  PointerUp.Raise(event);
}

// A gesture such as a hold begins to wait when the finger comes down.
void TimedGesture::Update() {
  const bool isOver = _press && Engine::Time::Now() >= _due;
  if (!isOver) return;

  PointerEvent& press = *_press;
  _press = nullptr;  // before the call, which may begin another wait
  OnWaited(press);
}

void TimedGesture::StartWait(double seconds, PointerEvent& press) {
  _press = &press;
  _due = Engine::Time::Now() + seconds;
}

// All presses of a double or triple click have to come within `window` seconds.
void TimedGesture::CountPress(double window, PointerEvent& press) {
  // If no wait is going on, this is the first press of a new click.
  if (!IsWaiting()) {
    _counter = 0;
    StartWait(window, press);
  }
  ++_counter;
}

// Returns true if a double or triple click is complete: if there were exactly `presses` presses in time.
bool TimedGesture::CloseAt(int presses) {
  if (!IsWaiting() || _counter != presses) return false;
  CancelWait();
  return true;
}

void EventSystemClickOrHoldHandlerComponent::OnPointerDown(PointerEvent& event) {
  _mayClick = true;
  PointerDown.Raise(event);
  // If nobody listens for holds, even a long press counts as a click.
  if (PointerHoldOn.SubscriberCount() > 0) StartWait(HoldSeconds, event);
}

void EventSystemClickOrHoldHandlerComponent::OnPointerUp(PointerEvent& event) {
  CancelWait();  // if it isn't a hold yet, it no longer becomes one
  const bool isClick = _mayClick && Rests(event);
  if (isClick) {
    PointerClick.Raise(event);
  } else {
    PointerHoldOff.Raise(event);  // after a hold, but also after a drag
  }
}

// The finger has been down for too long for a click.
void EventSystemClickOrHoldHandlerComponent::OnWaited(PointerEvent& press) {
  _mayClick = false;
  if (Rests(press)) PointerHoldOn.Raise(press);
}

void EventSystemHoldHandlerComponent::OnPointerDown(PointerEvent& event) {
  if (PointerHold.SubscriberCount() > 0) StartWait(HoldSeconds, event);
}

void EventSystemHoldHandlerComponent::OnWaited(PointerEvent& press) {
  if (Rests(press)) PointerHold.Raise(press);
}

void EventSystemDoubleClickHandlerComponent::OnPointerDown(PointerEvent& event) {
  const bool hasListeners = SingleClick.SubscriberCount() + DoubleClick.SubscriberCount() > 0;
  if (hasListeners) CountPress(DoubleClickSeconds, event);
}

void EventSystemDoubleClickHandlerComponent::OnPointerUp(PointerEvent& event) {
  if (CloseAt(2)) DoubleClick.Raise(event);
}

void EventSystemTripleClickHandlerComponent::OnPointerDown(PointerEvent& event) {
  CountPress(TripleClickSeconds, event);
}

void EventSystemTripleClickHandlerComponent::OnPointerUp(PointerEvent&) {
  if (CloseAt(3)) TripleClick.Raise();
}

SwipeDirection EventSystemVelocityBasedSwipeHandlerComponent::GetSwipeDirection(float angle) {
  // Each of the 8 directions covers 45 degrees. Up has the number 0, and goes from -22.5 to 22.5 degrees. The numbers
  // go round: "& 7" turns -1 into 7, and 8 into 0.
  const int number = Framework::ToInteger<int>(std::floor((angle + 22.5) / 45));
  return static_cast<SwipeDirection>(number & 7);
}

void EventSystemVelocityBasedSwipeHandlerComponent::OnPointerDown(PointerEvent& event) {
  _startPoint = ShareOfScreen(event);
  _startTime = Engine::Time::Now();
}

void EventSystemVelocityBasedSwipeHandlerComponent::OnPointerUp(PointerEvent& event) {
  const Engine::Vector2 way = ShareOfScreen(event) - _startPoint;
  const double seconds = Engine::Time::Now() - _startTime;
  const bool isSlow = Engine::Length(way) <= SwipeSpeedThreshold * seconds;
  if (isSlow) return;

  const float degreesFromUp = std::atan2(way.X, way.Y) * 180 / std::numbers::pi_v<float>;
  Swipe.Raise(GetSwipeDirection(degreesFromUp));
}

}  // namespace DataBinding
