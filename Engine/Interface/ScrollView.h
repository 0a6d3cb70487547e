#pragma once

#include "Engine/Input/Pointer.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Log/Log.h"

namespace Engine {

// Shows a part of a larger content, which the player moves by finger or wheel. Views can lie in each other: if a row of
// cards scrolls sideways in a list that scrolls upwards, a finger that moves up on the cards moves the list.
class ScrollView : public InterfaceComponent, public IDragHandler, public IScrollHandler {
 public:
  bool Horizontal = false, Vertical = true;
  bool Inertia = true;  // the content glides on after the finger has left
  Vector2 Velocity;     // in units per second

  // The content moves behind the viewport, which hides all that lies outside it. If no "Viewport" was set, this is the
  // rectangle of the view itself. If no "Content" was set, it is the first child of the viewport.
  Engine::Rectangle& Viewport() const;
  Engine::Rectangle* Content() const;
  void SetContent(Engine::Rectangle* content);

  // Says which part of the content is seen: X is 0 at the left end and 1 at the right end, and Y is 0 at the bottom and
  // 1 at the top. If all of the content can be seen, this is (0, 1).
  Vector2 NormalizedPosition() const;
  void SetNormalizedPosition(Vector2 position);

  // Raised when the view appears, and in each frame in which the content or the viewport has moved or changed its size.
  // Passes the NormalizedPosition.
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
  Rect ContentArea() const;  // as seen from the viewport
  void Glide(float seconds);
  void MoveBy(Vector2 distance);

  Ref<Object> _content, _viewport;
  Ref<IDragHandler>
      _outer;  // gets the present drag instead, if it goes in a direction in which this view doesn't scroll
  bool _isDragged = false, _isTold = false;  // _isTold: Changed was raised since the view appeared
  Vector2 _draggedInFrame;                   // how far the finger has moved the content since the last frame
  Rect _toldContent, _toldViewport;          // as they were when Changed was raised last
};

}  // namespace Engine
