#pragma once

#include <optional>
#include <string_view>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Geometry/Rect.h"
#include "Engine/Objects/Object.h"

// A Rectangle gives an object its place in the interface. Y points up. Content describes the place in a few words, each
// of them optional:
//
//   "Rectangle": "400x120"                      400 wide and 120 high, in the middle of the parent
//   "Rectangle": "top *x120 inset 32"           as wide as the parent ("*"), but 32 away from its edges
//   "Rectangle": "bottom-right 96x96 at -8,40"  in that corner, but moved 8 to the left and 40 up
//   "Rectangle": "inset 32,160,32,32"           fills the parent except for a margin: left, top, right and bottom
//   "Rectangle": "inset 32,160"                 32 on the left and on the right, 160 above and below
//   "Rectangle": "inset 32"                     32 on all sides
//
// Content can also set the fields AnchorMin, AnchorMax, Pivot, Size and Position (see Anchoring). A component of the
// interface whose object has no rectangle adds one that fills the parent. If a rectangle moves, its object moves with
// it, and the other way round.
namespace Engine {

class Canvas;
class CanvasGroup;
class Graphic;
class LayoutElement;
class LayoutGroup;
class Mask;
class Raycaster;
class ScrollView;
class Selectable;
class SizeFitter;
class Texture;

// Says where a rectangle lies in its parent, and how large it is. The anchors mark a part of the parent: AnchorMin is
// the lower left corner of this part, and AnchorMax the upper right one. (0, 0) and (1, 0.5) mark the lower half of the
// parent. The rectangle is as large as the marked part plus `Size`: a `Size` of (-20, 0) makes it 20 narrower. Often
// both anchors are the same point, and `Size` is simply the size of the rectangle.
//
// `Pivot` is the point of the rectangle where the object's position is: (0, 0) is the lower left corner, and (0.5, 0.5)
// the middle. The object turns and grows around this point.
struct Anchoring {
  Vector2 AnchorMin{0.5f, 0.5f}, AnchorMax{0.5f, 0.5f};
  Vector2 Pivot{0.5f, 0.5f};
  Vector2 Size{100, 100};
  // Where the pivot is, relative to the anchors. If these are two different points, it is relative to a point between
  // them: for a pivot in the middle of the rectangle, this is the middle between the anchors.
  Vector2 Position;

  // Reads words such as "top *x120 inset 32", which are explained at the top of this file.
  static std::optional<Anchoring> Parse(std::string_view words);
  static Anchoring Fill() { return {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {0, 0}}; }

  friend bool operator==(const Anchoring&, const Anchoring&) = default;
};

// What an object inherits from all objects above it when it is drawn.
struct DrawState {
  Vector2 X{1, 0}, Y{0, 1}, Origin;               // where the object's axes and its origin lie on the screen
  float Alpha = 1, Brightness = 1, Greyness = 0;  // how visible, bright and grey its colours are
  Rect Clip;                                      // it is drawn only inside this

  friend bool operator==(const DrawState&, const DrawState&) = default;
};

class Rectangle final : public Component {
 public:
  // If the object has no rectangle, adds one that fills the parent.
  static Rectangle& Of(Object& object);
  Rectangle* Parent() const { return Owner().Parent() ? Owner().Parent()->Rectangle() : nullptr; }

  Anchoring Place() const;
  void SetPlace(const Anchoring& place);
  // The words are, for example, "top *x120 inset 32". Throws a FormatError if they make no sense.
  void SetPlace(std::string_view words);

  Vector2 AnchorMin() const { return _place.AnchorMin; }
  Vector2 AnchorMax() const { return _place.AnchorMax; }
  Vector2 Pivot() const { return _place.Pivot; }
  // How much larger the rectangle is than the part of the parent between its anchors. Use Area() for its real size.
  Vector2 Size() const { return _place.Size; }
  Vector2 Position() const;
  // How far the lower left corner lies from AnchorMin, and the upper right one from AnchorMax.
  Vector2 OffsetMin() const { return Position() - Size() * Pivot(); }
  Vector2 OffsetMax() const { return OffsetMin() + Size(); }
  void SetAnchorMin(Vector2 anchor) { Set(&Anchoring::AnchorMin, anchor); }
  void SetAnchorMax(Vector2 anchor) { Set(&Anchoring::AnchorMax, anchor); }
  void SetSize(Vector2 size) { Set(&Anchoring::Size, size); }
  void SetPosition(Vector2 position) { Set(&Anchoring::Position, position); }
  void SetOffsetMin(Vector2 offset) { SetOffsets(offset, OffsetMax()); }
  void SetOffsetMax(Vector2 offset) { SetOffsets(OffsetMin(), offset); }
  void SetOffsets(Vector2 min, Vector2 max);

  // Returns the rectangle as seen from the pivot, which is at (0, 0): one of 100x50 with the pivot in its middle goes
  // from (-50, -25) to (50, 25). If a layout decides the size, changes show here only after the layout has run, once a
  // frame.
  const Rect& Area() const { return _area; }

  // In local points, the pivot is at (0, 0). On a canvas in the world, the result depends on the camera that sees this
  // canvas.
  Vector2 LocalToScreen(Vector2 local) const;
  Vector2 ScreenToLocal(Vector2 screenPosition) const;
  // Returns the smallest upright box on the screen that contains the rectangle, which may be turned.
  Rect ScreenArea() const;

  // Has the rectangle drawn again. The setters of the interface's components call this themselves.
  void MarkChanged();

  // The other components of the interface on the same object. Each component enters itself here while it is active.
  // Drawing and layout need them in every frame, and searching for them would take too long.
  struct KnownComponents {
    Engine::Graphic* Graphic = nullptr;
    Engine::Canvas* Canvas = nullptr;  // also while it is disabled
    CanvasGroup* Group = nullptr;
    Engine::Mask* Mask = nullptr;
    Engine::Selectable* Selectable = nullptr;
    Engine::ScrollView* ScrollView = nullptr;
    Engine::Raycaster* Raycaster = nullptr;  // also while it is disabled
    LayoutGroup* Layout = nullptr;
    LayoutElement* Element = nullptr;
    SizeFitter* Fitter = nullptr;
  } Components;

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void OnRearranged() override;
  void OnAnimated() override;
  static void DeclareFields(Framework::Fields<Rectangle> fields);

 private:
  friend class Batcher;
  friend class Canvas;
  friend class Layout;

  void Set(Vector2 Anchoring::* member, Vector2 value);
  void Attach();
  void UpdateArea();
  Rect ParentArea() const;
  Vector2 AnchorPoint() const;

  // The Batcher, which draws the interface, notes here where in its list it has put the vertices of this object and all
  // objects below it. If nothing has changed in the next frame, it uses all of them again at once.
  struct Drawn {
    std::uint64_t Build = 0;  // when they were used last; the Batcher counts how often it has drawn the interface
    std::uint32_t First = 0, Count = 0;
    Ref<Engine::Texture> Texture;
    DrawState State;
    bool IsChanged = true;
  } _drawn;
  Anchoring _place;
  Vector2 _placedAt;  // where the rectangle has put its object; if the object is elsewhere, somebody has moved it
  Rect _area;
  std::optional<float> _givenSize[2];  // width and height, if a layout or the screen decides them
  Ref<Rectangle> _knownParent;         // the parent when OnRearranged was last called
  bool _coversScreen = false;          // for a canvas of the screen
  bool _needsLayout = false;
};

// The base of components that need a rectangle. If a derived class overrides OnCreated, it must also call the OnCreated
// of this class.
class InterfaceComponent : public Component {
 public:
  Engine::Rectangle& Rectangle() const {
    Engine::Rectangle* const known = Owner().Rectangle();
    return known ? *known : Engine::Rectangle::Of(Owner());
  }

  void OnCreated() override { Rectangle(); }

 protected:
  // A component calls Enter when it becomes active, and Leave when it becomes inactive. In between, it is listed in
  // Rectangle::Components, where drawing and layout find it quickly. `slot` is its place there, such as
  // &KnownComponents::Graphic.
  template <class T>
  void Enter(T* Engine::Rectangle::KnownComponents::* slot) {
    Rectangle().Components.*slot = static_cast<T*>(this);
    Rectangle().MarkChanged();
  }
  template <class T>
  void Leave(T* Engine::Rectangle::KnownComponents::* slot) {
    Engine::Rectangle* const rectangle = Owner().Rectangle();
    if (!rectangle || rectangle->Components.*slot != this) return;
    rectangle->Components.*slot = nullptr;
    rectangle->MarkChanged();
  }
};

enum class Alignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
// (0, 0) for BottomLeft, and (0.5, 1) for Top.
Vector2 AlignmentPoint(Alignment alignment);

// Layouts treat widths and heights in the same way. They call the horizontal direction axis 0, and the vertical one
// axis 1.
inline float& Along(Vector2& vector, int axis) {
  return axis == 0 ? vector.X : vector.Y;
}
inline float Along(const Vector2& vector, int axis) {
  return axis == 0 ? vector.X : vector.Y;
}

}  // namespace Engine

namespace Framework {

template <>
struct FieldTypeOf<Engine::Anchoring> {
  static const Engine::WrittenType Type;
};

}  // namespace Framework
