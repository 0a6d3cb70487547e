#pragma once

#include "Engine/Input/Pointer.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Log/Log.h"

namespace Engine {

// Moves its content inside the viewport, by finger and wheel. A drag along an axis that it doesn't scroll goes to
// whoever takes drags above it.
//
//   "ScrollView": {}, "Mask": {},
//   "children": { "Content": { "Rectangle": "top *x0", "VerticalLayout": 16, "SizeFitter": "Height" } }
class ScrollView : public InterfaceComponent, public IDragHandler, public IScrollHandler {
 public:
  bool Horizontal = false, Vertical = true;
  bool Inertia = true;
  // Of the content, in units a second.
  Vector2 Velocity;

  // Unless they are named, the viewport is its own rectangle and the content the viewport's first child.
  Engine::Rectangle& Viewport() const;
  Engine::Rectangle* Content() const;
  void SetContent(Engine::Rectangle* content);

  // X is 0 at the left end, Y is 1 at the top; so they are, too, where everything fits.
  Vector2 NormalizedPosition() const;
  void SetNormalizedPosition(Vector2 position);

  // With the normalized position: once it is shown, and in each frame in which content or viewport moved or grew.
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
  Rect ContentArea() const;
  void MoveBy(Vector2 distance);

  Ref<Object> _content, _viewport;
  Ref<IDragHandler> _outer;  // that has the present drag
  bool _isDragged = false, _isTold = false;
  Vector2 _draggedInFrame;
  Rect _toldContent, _toldViewport;
};

}  // namespace Engine
