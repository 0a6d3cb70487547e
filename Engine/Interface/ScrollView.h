#pragma once

#include "Engine/Input/Pointer.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Log/Log.h"

namespace Engine {

// Shows a part of a larger content, which the player moves by finger or wheel. If the finger moves in a direction in
// which this view doesn't scroll, a scroll view above it gets the movement: a row of cards scrolls sideways, and the
// list around it upwards.
class ScrollView : public InterfaceComponent, public IDragHandler, public IScrollHandler {
 public:
  bool Horizontal = false, Vertical = true;
  bool Inertia = true;  // the content glides on after the finger has left
  // How fast the content moves, in units per second.
  Vector2 Velocity;

  // The content is seen through the viewport. If "Viewport" isn't set, it is this object's own rectangle. If "Content"
  // isn't set, it is the first child of the viewport.
  Engine::Rectangle& Viewport() const;
  Engine::Rectangle* Content() const;
  void SetContent(Engine::Rectangle* content);

  // Where in the content the view is: X is 0 at its left end and 1 at its right end, and Y is 1 at its top and 0 at its
  // bottom. If all of the content fits, it is (0, 1).
  Vector2 NormalizedPosition() const;
  void SetNormalizedPosition(Vector2 position);

  // Raised with NormalizedPosition when the view is first shown, and in each frame in which the content or the viewport
  // has moved or changed its size.
  Signal<Vector2> Changed;

  void OnPotentialDrag(PointerEvent& event) override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  void OnScroll(PointerEvent& event) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void LateUpdate() override;
  static void DeclareFields(Framework::Fields<ScrollView> fields);

 private:
  // Returns the rectangle of the content in the space of the viewport.
  Rect ContentArea() const;
  void Glide(float seconds);
  void MoveBy(Vector2 distance);

  Ref<Object> _content, _viewport;
  Ref<IDragHandler>
      _outer;  // gets the present drag instead, if it goes in a direction in which this view doesn't scroll
  bool _isDragged = false, _isTold = false;  // _isTold becomes true when Changed was raised for the first time
  Vector2 _draggedInFrame;                   // how far the finger has moved the content since the last frame
  Rect _toldContent, _toldViewport;          // as they were when Changed was raised last
};

}  // namespace Engine
