#pragma once

#include "Engine/Geometry/Vectors.h"
#include "Engine/Objects/Object.h"

// A component implements these interfaces to hear what a finger does with it. If the touched object has no active
// component for an event, the event goes to the nearest object above it that has one. If that object has several, all
// of them are called. OnPointerEnter and OnPointerExit are different: the touched object and all objects above it get
// them.
namespace Engine {

class Raycaster;

// Several things may lie at a place of the screen. The fields also say which of them lies above the others.
struct PointerHit {
  Ref<Engine::Object> Object;
  const Engine::Raycaster* Raycaster = nullptr;
  // False for the interface, which always lies above the scene. Things in the scene are ordered by their distance from
  // the camera.
  bool IsInScene = false;
  float Distance = 0;
  int SortingOrder = 0;
  Vector3 WorldPosition;
};

// Each finger has one PointerEvent, which exists as long as the game runs. So a component can keep its address, and
// look later where the finger is now.
struct PointerEvent {
  int Finger = 0;
  Vector2 Position, PressPosition;
  Vector2 Delta;   // how far the finger has moved since the last event
  Vector2 Scroll;  // how far the mouse wheel was turned
  // True when the finger has moved too far for a tap, even if there is nothing to drag.
  bool IsDragging = false;
  // Set this to false in OnPotentialDrag, and the drag begins at the smallest movement.
  bool UseDragThreshold = true;
  PointerHit Hit;       // what is under the finger now
  Ref<Object> Dragged;  // the object that is dragged, or will be when the finger moves
};

struct IPointerEnterHandler {
  virtual void OnPointerEnter(PointerEvent& event) = 0;
};
struct IPointerExitHandler {
  virtual void OnPointerExit(PointerEvent& event) = 0;
};
struct IPointerDownHandler {
  virtual void OnPointerDown(PointerEvent& event) = 0;
};
// The object that the finger has touched gets this event, even if the finger has left the object since.
struct IPointerUpHandler {
  virtual void OnPointerUp(PointerEvent& event) = 0;
};
// For buttons that act before the finger is lifted, such as one that repeats while it is held. OnPress is called when
// the finger has rested here for a moment, or at the latest when a tap ends. It isn't called if the finger swipes.
struct IPressHandler {
  virtual void OnPress(PointerEvent& event) = 0;
};
// The finger was put down and lifted on the same object.
struct IPointerClickHandler {
  virtual void OnPointerClick(PointerEvent& event) = 0;
  // Called instead of OnPointerClick if the finger has moved too far in between for a tap.
  virtual void OnDragClick(PointerEvent& /*event*/) {}
};
struct IDragHandler {
  virtual void OnPotentialDrag(PointerEvent& /*event*/) {}
  virtual void OnBeginDrag(PointerEvent& /*event*/) {}
  virtual void OnDrag(PointerEvent& event) = 0;
  virtual void OnEndDrag(PointerEvent& /*event*/) {}
};
// Something was dragged onto this object and let go.
struct IDropHandler {
  virtual void OnDrop(PointerEvent& event) = 0;
};
struct IScrollHandler {
  virtual void OnScroll(PointerEvent& event) = 0;
};

}  // namespace Engine
