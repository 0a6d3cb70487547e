#include "Engine/Interface/ScrollView.h"

#include "Engine/Frames/Time.h"
#include "Engine/Interface/Layout.h"

namespace Engine {
namespace {

const Register<ScrollView> classes;

constexpr float UnitsPerNotch = 120;  // how far one notch of the mouse wheel moves the content
constexpr float SpeedLeftAfterASecond =
    0.135f;                         // after the finger has left, the content gets slower by this factor each second
constexpr float SlowestGlide = 10;  // at fewer units per second, the content stops

// Returns where `rectangle` lies, as seen from the object of `space`.
Rect AreaIn(const Rectangle& space, const Rectangle& rectangle) {
  // Adds up the places of all objects from `rectangle` up to `space`. If `rectangle` doesn't lie below `space`, this
  // goes on to the top, and gives the place in the world.
  Matrix toSpace;
  const Object* object = &rectangle.Owner();
  for (; object && object != &space.Owner(); object = object->Parent()) toSpace = Matrix(object->Local()) * toSpace;
  const bool isBelowSpace = object != nullptr;
  if (!isBelowSpace) toSpace = space.Owner().ToWorld().Inverse() * toSpace;

  const Rect& area = rectangle.Area();
  const Vector3 a = toSpace.Point({area.Min.X, area.Min.Y, 0}), b = toSpace.Point({area.Max.X, area.Max.Y, 0});
  return {{std::min(a.X, b.X), std::min(a.Y, b.Y)}, {std::max(a.X, b.X), std::max(a.Y, b.Y)}};
}

}  // namespace

void ScrollView::DeclareFields(Framework::Fields<ScrollView> fields) {
  fields("Content", &ScrollView::_content);
  fields("Viewport", &ScrollView::_viewport);
  fields("Horizontal", &ScrollView::Horizontal);
  fields("Vertical", &ScrollView::Vertical);
  fields("Inertia", &ScrollView::Inertia);
}

Rectangle& ScrollView::Viewport() const {
  return _viewport ? Engine::Rectangle::Of(*_viewport) : Rectangle();
}

Rectangle* ScrollView::Content() const {
  if (_content) return &Engine::Rectangle::Of(*_content);
  const auto& children = Viewport().Owner().Children();
  return children.empty() ? nullptr : &Engine::Rectangle::Of(*children.front());
}

void ScrollView::SetContent(Engine::Rectangle* content) {
  _content = content ? &content->Owner() : nullptr;
}

Rect ScrollView::ContentArea() const {
  const Engine::Rectangle* const content = Content();
  return content ? AreaIn(Viewport(), *content) : Viewport().Area();
}

Vector2 ScrollView::NormalizedPosition() const {
  constexpr float fits = 0.01f;  // if less than this is hidden, all of the content can be seen
  const Rect content = ContentArea(), viewport = Viewport().Area();
  const Vector2 hidden = content.Size() - viewport.Size();
  const Vector2 hiddenBefore = viewport.Min - content.Min;  // to the left and below
  return {hidden.X > fits ? hiddenBefore.X / hidden.X : 0, hidden.Y > fits ? hiddenBefore.Y / hidden.Y : 1};
}

// (0, 1) shows the upper left corner of the content.
void ScrollView::SetNormalizedPosition(Vector2 position) {
  Layout::RebuildDirty();  // otherwise the content may still have its old size
  const Rect content = ContentArea(), viewport = Viewport().Area();
  const Vector2 hidden = content.Size() - viewport.Size();
  Velocity = {};
  MoveBy(viewport.Min - hidden * position - content.Min);
}

// Moves the content, but not beyond its ends.
void ScrollView::MoveBy(Vector2 distance) {
  Engine::Rectangle* const content = Content();
  if (!content) return;

  const Rect area = ContentArea(), viewport = Viewport().Area();
  for (int axis : {0, 1}) {
    // These distances bring the left edges of the content and the viewport together, and the right ones. For axis 1,
    // these are the lower and the upper edges. If the content is 100 wider than the viewport, and lies at its left
    // edge, they are 0 and -100 (to the left).
    const float toLeftEdge = Along(viewport.Min - area.Min, axis), toRightEdge = Along(viewport.Max - area.Max, axis);
    const float wanted = Along(distance, axis);
    // Content that is larger than the viewport can be moved between the two, so that there is no gap at either side.
    // Smaller content doesn't follow the finger. Its pivot says where it lies instead: at 0, it lies at the left edge
    // of the viewport, and at 1, at the right one.
    const bool isLarger = toRightEdge <= toLeftEdge;
    float allowed = isLarger ? std::clamp(wanted, toRightEdge, toLeftEdge)
                             : Lerp(toLeftEdge, toRightEdge, Along(content->Pivot(), axis));
    const bool scrolls = axis == 0 ? Horizontal : Vertical;
    if (!scrolls) allowed = 0;

    if (allowed != wanted) Along(Velocity, axis) = 0;  // it has reached its end
    const bool isRoundingError = !(std::abs(allowed) > 0.001f);
    Along(distance, axis) = isRoundingError ? 0 : allowed;
  }
  if (distance != Vector2{}) content->SetPosition(content->Position() + distance);
}

void ScrollView::OnPotentialDrag(PointerEvent& event) {
  Velocity = {};
  // Buttons in a list that fits can only be tapped. Without `Dragged`, the finger may slip further in a tap.
  const Vector2 hidden = ContentArea().Size() - Viewport().Area().Size();
  const bool scrolls = (Horizontal && hidden.X > 0) || (Vertical && hidden.Y > 0);
  if (!scrolls) event.Dragged = nullptr;
}

// If this view doesn't scroll in the direction of the finger, the nearest object above it that can be dragged gets the
// whole movement.
void ScrollView::OnBeginDrag(PointerEvent& event) {
  const Vector2 movement = event.Position - event.PressPosition;
  const bool isSideways = std::abs(movement.X) > std::abs(movement.Y);
  const bool scrolls = isSideways ? Horizontal : Vertical;
  _outer = !scrolls && Owner().Parent() ? Owner().Parent()->FindInParents<IDragHandler>() : nullptr;
  _isDragged = !_outer;
  if (_outer) _outer->OnBeginDrag(event);
}

// OnBeginDrag sets `_outer` if this view doesn't scroll in the direction of the finger.
void ScrollView::OnDrag(PointerEvent& event) {
  if (_outer) return _outer->OnDrag(event);

  // Converts the movement from pixels into units of the viewport, so that the content stays under the finger.
  const Vector2 distance =
      Viewport().ScreenToLocal(event.Position) - Viewport().ScreenToLocal(event.Position - event.Delta);
  _draggedInFrame += distance;
  MoveBy(distance);
}

void ScrollView::OnEndDrag(PointerEvent& event) {
  _isDragged = false;
  IDragHandler* const outer = _outer.Get();
  _outer = nullptr;
  if (outer) outer->OnEndDrag(event);
}

// A view that only scrolls sideways is moved sideways by the wheel too.
void ScrollView::OnScroll(PointerEvent& event) {
  const Vector2 notches = Vertical ? event.Scroll : Vector2{event.Scroll.X - event.Scroll.Y, 0};
  Velocity = {};
  MoveBy(notches * -UnitsPerNotch);
}

void ScrollView::OnEnabled() {
  Enter(&Engine::Rectangle::KnownComponents::ScrollView);
  _isTold = false;
}

void ScrollView::OnDisabled() {
  Leave(&Engine::Rectangle::KnownComponents::ScrollView);
  _isDragged = false;
  Velocity = {};
}

void ScrollView::LateUpdate() {
  Layout::RebuildDirty();
  Glide(Time::UnscaledDelta());

  const bool hasMoved = ContentArea() != _toldContent || Viewport().Area() != _toldViewport;
  if (_isTold && !hasMoved) return;

  // If the content has become smaller, the view may now show an empty place behind its end. MoveBy({}) moves the
  // content back. It may also set the velocity to 0, but the content should go on gliding, so the velocity is restored.
  const Vector2 velocity = Velocity;
  MoveBy({});
  Velocity = velocity;

  _isTold = true;
  _toldContent = ContentArea();
  _toldViewport = Viewport().Area();
  Changed.Raise(NormalizedPosition());
}

// Lets the content glide on after the finger has left. While the finger still moves the content, only measures how
// fast.
void ScrollView::Glide(float seconds) {
  const Vector2 dragged = _draggedInFrame;
  _draggedInFrame = {};
  if (_isDragged && seconds > 0) {
    // The speed is averaged over the last few frames.
    Velocity = Lerp(Velocity, dragged / seconds, std::min(seconds * 20, 1.f));
  } else if (Velocity != Vector2{}) {
    const bool glides = Inertia && Length(Velocity) > SlowestGlide;
    Velocity = glides ? Velocity * std::pow(SpeedLeftAfterASecond, seconds) : Vector2{};
    MoveBy(Velocity * seconds);
  }
}

}  // namespace Engine
