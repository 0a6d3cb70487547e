#pragma once

#include <optional>

#include "Engine/Input/Pointer.h"
#include "Orvane.Framework/Events/Event.h"

// Components that tell code what a finger does on their object: clicks, holds, double clicks, drags and swipes.
//
//   _clicks = handler.PointerClick.Listen(On<&MapMarker::Open>(this));
//
// Times are measured in game time.
namespace DataBinding {

using Engine::PointerEvent;
using PointerSignal = Framework::Event<PointerEvent&>;

// Tells of presses and clicks.
class EventSystemClickHandlerComponent : public Engine::Component,
                                         public Engine::IPressHandler,
                                         public Engine::IPointerClickHandler,
                                         public Engine::IPointerDownHandler,
                                         public Engine::IPointerUpHandler {
 public:
  PointerSignal PointerClick;  // not raised at the end of a drag
  PointerSignal PointerDown, PointerUp;
  // Raised when the finger rests on the object or taps it. Use this event to begin something that repeats during a
  // hold. PointerDown doesn't suit, because it is also raised when a swipe begins.
  PointerSignal Pressed;

  bool IsPressed() const { return _isPressed; }

  void OnPress(PointerEvent& event) override { Pressed.Raise(event); }
  void OnPointerClick(PointerEvent& event) override { PointerClick.Raise(event); }
  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;

 private:
  bool _isPressed = false;
};

// The base of gestures that need a clock, such as a hold or a double click. When the finger comes down, the gesture
// begins to wait. OnWaited is called when the time is over, unless CancelWait was called before.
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
  bool Rests(const PointerEvent& event) const { return _overObject && !event.IsDragging; }
  void CountPress(double window, PointerEvent& press);
  bool CloseAt(int presses);

 private:
  PointerEvent* _press = nullptr;  // the press with which the wait began; null if there is none
  double _due = 0;                 // when the wait ends, in game time
  int _counter = 0;                // the presses in this wait
  bool _overObject = false;
};

// Tells clicks from holds. After 0.6 s, a press becomes a hold, and PointerHoldOn is raised. When the finger is lifted,
// PointerClick is raised after a click, and PointerHoldOff after anything else, such as a hold or a drag.
class EventSystemClickOrHoldHandlerComponent : public TimedGesture {
 public:
  PointerSignal PointerClick, PointerDown, PointerHoldOn, PointerHoldOff;

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;

 private:
  void OnWaited(PointerEvent& press) override;

  bool _mayClick = false;  // false once the finger has been down for too long
};

// Raises PointerHold once a finger has rested on the object for 0.6 s.
class EventSystemHoldHandlerComponent : public TimedGesture {
 public:
  PointerSignal PointerHold;

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent&) override { CancelWait(); }

 private:
  void OnWaited(PointerEvent& press) override;
};

// Raises DoubleClick at the second click within 0.3 s. If there is none, SingleClick is raised when this time is over.
class EventSystemDoubleClickHandlerComponent : public TimedGesture {
 public:
  PointerSignal SingleClick, DoubleClick;

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;

 private:
  void OnWaited(PointerEvent& press) override { SingleClick.Raise(press); }
};

// Raises TripleClick at the third click within 0.5 s.
class EventSystemTripleClickHandlerComponent : public TimedGesture {
 public:
  Framework::Event<> TripleClick;

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent& event) override;
};

class EventSystemDragHandlerComponent : public Engine::Component, public Engine::IDragHandler {
 public:
  bool UseDragThreshold = true;  // false lets a drag begin with the slightest movement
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
  PointerSignal Clicked;  // also raised at the end of a drag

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

// Raises Swipe at the end of a press if the finger has moved quickly.
class EventSystemVelocityBasedSwipeHandlerComponent : public Engine::Component,
                                                      public Engine::IPointerDownHandler,
                                                      public Engine::IPointerUpHandler {
 public:
  float SwipeSpeedThreshold = 0.6f;  // a finger must be faster than this; 1 crosses the screen in a second
  Framework::Event<SwipeDirection> Swipe;

  // The angle is in degrees, clockwise from straight up: 100 gives Right.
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
