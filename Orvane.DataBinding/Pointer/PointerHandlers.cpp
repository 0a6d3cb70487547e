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

void TimedGesture::Update() {
  if (_press && Engine::Time::Now() >= _due) OnWaited(*std::exchange(_press, nullptr));
}

void TimedGesture::StartWait(double seconds, PointerEvent& press) {
  _press = &press;
  _due = Engine::Time::Now() + seconds;
}

void TimedGesture::CountPress(double window, PointerEvent& press) {
  if (!IsWaiting()) {
    _counter = 0;
    StartWait(window, press);
  }
  ++_counter;
}

bool TimedGesture::CloseAt(int presses) {
  if (!IsWaiting() || _counter != presses) return false;
  CancelWait();
  return true;
}

void EventSystemClickOrHoldHandlerComponent::OnPointerDown(PointerEvent& event) {
  _mayClick = true;
  PointerDown.Raise(event);
  if (PointerHoldOn.SubscriberCount() > 0) StartWait(HoldSeconds, event);
}

void EventSystemClickOrHoldHandlerComponent::OnPointerUp(PointerEvent& event) {
  CancelWait();
  (_mayClick && Rests(event) ? PointerClick : PointerHoldOff).Raise(event);
}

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
  if (SingleClick.SubscriberCount() + DoubleClick.SubscriberCount() > 0) CountPress(DoubleClickSeconds, event);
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
  return static_cast<SwipeDirection>(Framework::ToInteger<int>(std::floor((angle + 22.5) / 45)) & 7);
}

void EventSystemVelocityBasedSwipeHandlerComponent::OnPointerDown(PointerEvent& event) {
  _startPoint = ShareOfScreen(event);
  _startTime = Engine::Time::Now();
}

void EventSystemVelocityBasedSwipeHandlerComponent::OnPointerUp(PointerEvent& event) {
  const Engine::Vector2 way = ShareOfScreen(event) - _startPoint;
  if (Engine::Length(way) <= SwipeSpeedThreshold * (Engine::Time::Now() - _startTime)) return;
  Swipe.Raise(GetSwipeDirection(std::atan2(way.X, way.Y) * 180 / std::numbers::pi_v<float>));
}

}  // namespace DataBinding
