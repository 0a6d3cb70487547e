#include "Engine/Interface/ScrollView.h"

#include "Engine/Frames/Time.h"
#include "Engine/Interface/Layout.h"

namespace Engine {
namespace {

const Register<ScrollView> classes;

constexpr float UnitsPerNotch = 120;
constexpr float SpeedLeftAfterASecond = 0.135f;
constexpr float SlowestGlide = 10;

// The upright box around a rectangle in the space of another.
Rect AreaIn(const Rectangle& space, const Rectangle& rectangle) {
  Matrix toSpace;
  const Object* object = &rectangle.Owner();
  for (; object && object != &space.Owner(); object = object->Parent()) toSpace = Matrix(object->Local()) * toSpace;
  if (!object) toSpace = space.Owner().ToWorld().Inverse() * toSpace;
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
  const Rect content = ContentArea(), viewport = Viewport().Area();
  const Vector2 hidden = content.Size() - viewport.Size(), before = viewport.Min - content.Min;
  return {hidden.X > 0.01f ? before.X / hidden.X : 0, hidden.Y > 0.01f ? before.Y / hidden.Y : 1};
}

void ScrollView::SetNormalizedPosition(Vector2 position) {
  Layout::RebuildDirty();
  const Rect content = ContentArea(), viewport = Viewport().Area();
  Velocity = {};
  MoveBy(viewport.Min - (content.Size() - viewport.Size()) * position - content.Min);
}

// As far as the content reaches. Where it is smaller than the viewport, its pivot says where it lies.
void ScrollView::MoveBy(Vector2 distance) {
  Engine::Rectangle* const content = Content();
  if (!content) return;
  const Rect area = ContentArea(), viewport = Viewport().Area();
  for (int axis : {0, 1}) {
    const float most = Along(viewport.Min - area.Min, axis), least = Along(viewport.Max - area.Max, axis);
    const float wanted = Along(distance, axis);
    float allowed = least <= most ? std::clamp(wanted, least, most) : Lerp(most, least, Along(content->Pivot(), axis));
    if (!(axis == 0 ? Horizontal : Vertical)) allowed = 0;
    if (allowed != wanted) Along(Velocity, axis) = 0;
    Along(distance, axis) = std::abs(allowed) > 0.001f ? allowed : 0;
  }
  if (distance != Vector2{}) content->SetPosition(content->Position() + distance);
}

void ScrollView::OnPotentialDrag(PointerEvent&) {
  Velocity = {};
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
  const Vector2 way = event.Position - event.PressPosition;
  const bool isOwn = std::abs(way.X) > std::abs(way.Y) ? Horizontal : Vertical;
  _outer = !isOwn && Owner().Parent() ? Owner().Parent()->FindInParents<IDragHandler>() : nullptr;
  _isDragged = !_outer;
  if (_outer) _outer->OnBeginDrag(event);
}

void ScrollView::OnDrag(PointerEvent& event) {
  if (_outer) return _outer->OnDrag(event);
  const Vector2 distance =
      Viewport().ScreenToLocal(event.Position) - Viewport().ScreenToLocal(event.Position - event.Delta);
  _draggedInFrame += distance;
  MoveBy(distance);
}

void ScrollView::OnEndDrag(PointerEvent& event) {
  _isDragged = false;
  if (IDragHandler* outer = std::exchange(_outer, nullptr).Get()) outer->OnEndDrag(event);
}

void ScrollView::OnScroll(PointerEvent& event) {
  const Vector2 notches = Vertical ? event.Scroll : Vector2{event.Scroll.X - event.Scroll.Y, 0};
  Velocity = {};
  MoveBy(notches * -UnitsPerNotch);
}

void ScrollView::OnEnabled() {
  Enter(&Engine::Rectangle::Neighbours::ScrollView);
  _isTold = false;
}

void ScrollView::OnDisabled() {
  Leave(&Engine::Rectangle::Neighbours::ScrollView);
  _isDragged = false;
  Velocity = {};
}

void ScrollView::LateUpdate() {
  Layout::RebuildDirty();
  const float seconds = Time::UnscaledDelta();
  const Vector2 dragged = std::exchange(_draggedInFrame, {});
  if (_isDragged && seconds > 0) {
    Velocity = Lerp(Velocity, dragged / seconds, std::min(seconds * 20, 1.f));
  } else if (Velocity != Vector2{}) {
    Velocity =
        Inertia && Length(Velocity) > SlowestGlide ? Velocity * std::pow(SpeedLeftAfterASecond, seconds) : Vector2{};
    MoveBy(Velocity * seconds);
  }

  if (_isTold && ContentArea() == _toldContent && Viewport().Area() == _toldViewport) return;
  const Vector2 velocity = Velocity;
  MoveBy({});  // the content may have shrunk
  Velocity = velocity;
  _isTold = true;
  _toldContent = ContentArea();
  _toldViewport = Viewport().Area();
  Changed.Raise(NormalizedPosition());
}

}  // namespace Engine
