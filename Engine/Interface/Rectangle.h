#pragma once

#include <optional>
#include <string_view>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Geometry/Rect.h"
#include "Engine/Objects/Object.h"

// The place of an object in the interface. Y points up. Content says it in a few words, each of them optional:
//
//   "Rectangle": "400x120"                      in the middle of the parent
//   "Rectangle": "top *x120 inset 32"           as wide as the parent, 32 away from its edges
//   "Rectangle": "bottom-right 96x96 at -8,40"  moved from that corner
//   "Rectangle": "inset 32,160,32,32"           fills the parent: one number, sideways and upright, or left, top, right
//                                               and bottom
//
// or by the fields AnchorMin, AnchorMax, Pivot, Size and Position. Whatever needs a rectangle and has none gets one
// that fills its parent. The object's own position follows the rectangle's pivot, and may be set as well.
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

// A share of the parent's area, given by two corners, and a size beyond it.
struct Anchoring {
  Vector2 AnchorMin{0.5f, 0.5f}, AnchorMax{0.5f, 0.5f};
  Vector2 Pivot{0.5f, 0.5f};
  Vector2 Size{100, 100};
  Vector2 Position;  // of the pivot, from the same share of the anchors' area

  // Of the words above; nothing when they make no sense.
  static std::optional<Anchoring> Parse(std::string_view words);
  static Anchoring Fill() { return {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {0, 0}}; }

  friend bool operator==(const Anchoring&, const Anchoring&) = default;
};

// What the objects above hand down to one that is drawn.
struct DrawState {
  Vector2 X{1, 0}, Y{0, 1}, Origin;
  float Alpha = 1, Brightness = 1, Greyness = 0;
  Rect Clip;

  friend bool operator==(const DrawState&, const DrawState&) = default;
};

class Rectangle final : public Component {
 public:
  // The object's, which is added when it has none.
  static Rectangle& Of(Object& object);
  // Null when the object's parent has none.
  Rectangle* Parent() const { return Owner().Parent() ? Owner().Parent()->Rectangle() : nullptr; }

  Anchoring Place() const;
  void SetPlace(const Anchoring& place);
  // Throws FormatError for words that make no sense.
  void SetPlace(std::string_view words);

  Vector2 AnchorMin() const { return _place.AnchorMin; }
  Vector2 AnchorMax() const { return _place.AnchorMax; }
  Vector2 Pivot() const { return _place.Pivot; }
  // Beyond the anchors' area; Area() has the size that results.
  Vector2 Size() const { return _place.Size; }
  Vector2 Position() const;
  // Of the corners from their anchors.
  Vector2 OffsetMin() const { return Position() - Size() * Pivot(); }
  Vector2 OffsetMax() const { return OffsetMin() + Size(); }
  void SetAnchorMin(Vector2 anchor) { Set(&Anchoring::AnchorMin, anchor); }
  void SetAnchorMax(Vector2 anchor) { Set(&Anchoring::AnchorMax, anchor); }
  void SetSize(Vector2 size) { Set(&Anchoring::Size, size); }
  void SetPosition(Vector2 position) { Set(&Anchoring::Position, position); }
  void SetOffsetMin(Vector2 offset) { SetOffsets(offset, OffsetMax()); }
  void SetOffsetMax(Vector2 offset) { SetOffsets(OffsetMin(), offset); }
  void SetOffsets(Vector2 min, Vector2 max);

  // Around the pivot, in the object's own space. It follows every change at once, save those of layouts.
  const Rect& Area() const { return _area; }

  // On a canvas of the screen, world space is the screen's pixels. One that stands in the scene is seen through its
  // camera.
  Vector2 LocalToScreen(Vector2 local) const;
  Vector2 ScreenToLocal(Vector2 screenPosition) const;
  // The upright box around it.
  Rect ScreenArea() const;

  // It is not drawn as it was; setters say so by themselves.
  void MarkChanged();

  // The active components beside it, which enter themselves: the passes over the interface search for nothing.
  struct Neighbours {
    Engine::Graphic* Graphic = nullptr;
    Engine::Canvas* Canvas = nullptr;  // also while it is switched off
    CanvasGroup* Group = nullptr;
    Engine::Mask* Mask = nullptr;
    Engine::Selectable* Selectable = nullptr;
    Engine::ScrollView* ScrollView = nullptr;
    Engine::Raycaster* Raycaster = nullptr;  // also while it is switched off
    LayoutGroup* Layout = nullptr;
    LayoutElement* Element = nullptr;
    SizeFitter* Fitter = nullptr;
  } Beside;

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
  void Apply();
  Rect ParentArea() const;
  Vector2 AnchorPoint() const;

  // How it stands in the batches with all below it, where that is one run of one texture.
  struct Drawn {
    std::uint64_t Build = 0;
    std::uint32_t First = 0, Count = 0;
    Ref<Engine::Texture> Texture;
    DrawState State;
    bool IsChanged = true;
  } _drawn;
  Anchoring _place;
  Vector2 _placedAt;  // the object's position as last written here: what it differs by, somebody has moved it
  Rect _area;
  std::optional<float> _givenSize[2];  // by a layout or the screen
  Ref<Rectangle> _parent;
  bool _coversScreen = false;
  bool _needsLayout = false;
};

// A component that has a rectangle. Derived classes call the hooks that they override.
class InterfaceComponent : public Component {
 public:
  Engine::Rectangle& Rectangle() const {
    Engine::Rectangle* const known = Owner().Rectangle();
    return known ? *known : Engine::Rectangle::Of(Owner());
  }

  void OnCreated() override { Rectangle(); }

 protected:
  // Enters itself among the rectangle's neighbours, or leaves them.
  template <class T>
  void Enter(T* Engine::Rectangle::Neighbours::* slot) {
    Rectangle().Beside.*slot = static_cast<T*>(this);
    Rectangle().MarkChanged();
  }
  template <class T>
  void Leave(T* Engine::Rectangle::Neighbours::* slot) {
    Engine::Rectangle* const rectangle = Owner().Rectangle();
    if (!rectangle || rectangle->Beside.*slot != this) return;
    rectangle->Beside.*slot = nullptr;
    rectangle->MarkChanged();
  }
};

// Where something lies in an area that is larger than itself.
enum class Alignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
// (0, 0) for the lower left corner, (1, 1) for the upper right one.
Vector2 ShareOf(Alignment alignment);

// X for axis 0, Y for axis 1.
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
