#pragma once

#include <optional>

#include "Engine/Input/Pointer.h"
#include "Orvane.Framework/Events/Event.h"

// Components that make gestures out of pointer events. Their waits run in game time, and end when they are disabled.
namespace DataBinding {

using Engine::PointerEvent;
using PointerSignal = Framework::Event<PointerEvent&>;

class EventSystemClickHandlerComponent : public Engine::Component,
                                         public Engine::IPressHandler,
                                         public Engine::IPointerClickHandler,
                                         public Engine::IPointerDownHandler,
                                         public Engine::IPointerUpHandler {
 public:
  PointerSignal PointerClick;  // not at the end of a drag
  PointerSignal PointerDown, PointerUp;
  PointerSignal Pressed;  // what begins a hold listens to this one: a swipe doesn't raise it

  bool IsPressed() const { return _isPressed; }

  void OnPress(PointerEvent& event) override { Pressed.Raise(event); }
  void OnPointerClick(PointerEvent& event) override { PointerClick.Raise(event); }
  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;

 private:
  bool _isPressed = false;
};

// A gesture that waits from a press on.
class TimedGesture : public Engine::Component,
                     public Engine::IPointerDownHandler,
                     public Engine::IPointerUpHandler,
                     public Engine::IPointerEnterHandler,
                     public Engine::IPointerExitHandler {
 public:
  void OnPointerEnter(PointerEvent&) override { _overObject = true; }
  void OnPointerExit(PointerEvent&) override { _overObject = false; }
  void Update() override;
  void OnDisabled() override { CancelWait(); }

 protected:
  void StartWait(double seconds, PointerEvent& press);
  void CancelWait() { _press = nullptr; }
  bool IsWaiting() const { return _press != nullptr; }
  virtual void OnWaited(PointerEvent& /*press*/) {}
  // The finger is over the object, and drags nothing.
  bool Rests(const PointerEvent& event) const { return _overObject && !event.IsDragging; }
  // Begins the window unless one is open, and counts the press.
  void CountPress(double window, PointerEvent& press);
  // Closes the window when it has had so many presses.
  bool CloseAt(int presses);

 private:
  PointerEvent* _press = nullptr;
  double _due = 0;
  int _counter = 0;
  bool _overObject = false;
};

// A release is a click, or else the end of a hold. Holds are timed only while somebody listens for them.
class EventSystemClickOrHoldHandlerComponent : public TimedGesture {
 public:
  PointerSignal PointerClick, PointerDown, PointerHoldOn, PointerHoldOff;

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;

 private:
  void OnWaited(PointerEvent& press) override;

  bool _mayClick = false;
};

class EventSystemHoldHandlerComponent : public TimedGesture {
 public:
  PointerSignal PointerHold;

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent&) override { CancelWait(); }

 private:
  void OnWaited(PointerEvent& press) override;
};

class EventSystemDoubleClickHandlerComponent : public TimedGesture {
 public:
  PointerSignal SingleClick, DoubleClick;

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;

 private:
  void OnWaited(PointerEvent& press) override { SingleClick.Raise(press); }
};

class EventSystemTripleClickHandlerComponent : public TimedGesture {
 public:
  Framework::Event<> TripleClick;

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
};

class EventSystemDragHandlerComponent : public Engine::Component, public Engine::IDragHandler {
 public:
  bool UseDragThreshold = true;
  PointerSignal BeginDrag, Drag, EndDrag;

  void OnPotentialDrag(PointerEvent& event) override { event.UseDragThreshold = UseDragThreshold; }
  void OnBeginDrag(PointerEvent& event) override { BeginDrag.Raise(event); }
  void OnDrag(PointerEvent& event) override { Drag.Raise(event); }
  void OnEndDrag(PointerEvent& event) override { EndDrag.Raise(event); }

  static constexpr Framework::Members<&EventSystemDragHandlerComponent::UseDragThreshold> DeclareFields{};
};

class EventSystemDragClickHandlerComponent : public EventSystemDragHandlerComponent,
                                             public Engine::IPointerClickHandler {
 public:
  PointerSignal Clicked;  // also at the end of a drag

  void OnPointerClick(PointerEvent& event) override { Clicked.Raise(event); }
  void OnDragClick(PointerEvent& event) override { Clicked.Raise(event); }
};

class EventSystemDropHandlerComponent : public Engine::Component, public Engine::IDropHandler {
 public:
  PointerSignal Drop;

  void OnDrop(PointerEvent& event) override { Drop.Raise(event); }
};

class EventSystemStayHandlerComponent : public Engine::Component,
                                        public Engine::IPointerEnterHandler,
                                        public Engine::IPointerExitHandler {
 public:
  PointerSignal PointerEnter, PointerExit;

  void OnPointerEnter(PointerEvent& event) override { PointerEnter.Raise(event); }
  void OnPointerExit(PointerEvent& event) override { PointerExit.Raise(event); }
};

enum class SwipeDirection { Up, UpRight, Right, DownRight, Down, DownLeft, Left, UpLeft };

class EventSystemVelocityBasedSwipeHandlerComponent : public Engine::Component,
                                                      public Engine::IPointerDownHandler,
                                                      public Engine::IPointerUpHandler {
 public:
  float SwipeSpeedThreshold = 0.6f;  // screens a second
  Framework::Event<SwipeDirection> Swipe;

  // Of degrees clockwise from straight up.
  static SwipeDirection GetSwipeDirection(float angle);

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;

  using Self = EventSystemVelocityBasedSwipeHandlerComponent;
  static constexpr Framework::Members<&Self::SwipeSpeedThreshold> DeclareFields{};

 private:
  Engine::Vector2 _startPoint;
  double _startTime = 0;
};

}  // namespace DataBinding
