#pragma once

#include "Engine/Geometry/Vectors.h"
#include "Engine/Objects/Object.h"

// What a component implements to hear of fingers. An event goes to the object that was hit or, where that has no active
// handler of its kind, to the nearest ancestor that has one; there, every handler gets it. Enter and exit go to the
// whole line of ancestors.
namespace Engine {

class Raycaster;

struct PointerHit {
  Ref<Engine::Object> Object;
  const Engine::Raycaster* Raycaster = nullptr;
  // What lies in the scene is below every canvas of the screen, and ranked by its distance from the camera.
  bool IsInScene = false;
  float Distance = 0;
  int SortingOrder = 0;
  Vector3 WorldPosition;
};

// There is one for each finger, for the whole run: a handler that keeps its address sees how the press goes on.
struct PointerEvent {
  int Finger = 0;
  Vector2 Position, PressPosition;
  Vector2 Delta;   // since the event before
  Vector2 Scroll;  // notches of the wheel
  // The finger has moved too far for a tap, whether or not somebody takes the drag.
  bool IsDragging = false;
  // Cleared by a handler of the potential drag, the drag begins at the first movement.
  bool UseDragThreshold = true;
  PointerHit Hit;       // what is under the finger now
  Ref<Object> Dragged;  // the object that gets this press's drag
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
// For whoever was under the finger when it went down.
struct IPointerUpHandler {
  virtual void OnPointerUp(PointerEvent& event) = 0;
};
// For what acts while the finger is still down, such as a hold that repeats: the finger has come to rest here, or taps.
// A swipe that begins here presses nothing.
struct IPressHandler {
  virtual void OnPress(PointerEvent& event) = 0;
};
// Down and up on the same handler.
struct IPointerClickHandler {
  virtual void OnPointerClick(PointerEvent& event) = 0;
  // The same at the end of a drag, which is no tap.
  virtual void OnDragClick(PointerEvent& /*event*/) {}
};
struct IDragHandler {
  virtual void OnPotentialDrag(PointerEvent& /*event*/) {}
  virtual void OnBeginDrag(PointerEvent& /*event*/) {}
  virtual void OnDrag(PointerEvent& event) = 0;
  virtual void OnEndDrag(PointerEvent& /*event*/) {}
};
// For whoever is under the finger when a drag ends.
struct IDropHandler {
  virtual void OnDrop(PointerEvent& event) = 0;
};
struct IScrollHandler {
  virtual void OnScroll(PointerEvent& event) = 0;
};

}  // namespace Engine
