#include "Engine/Interface/Rectangle.h"

#include <fmt/format.h>

#include <bit>
#include <charconv>
#include <limits>
#include <nlohmann/json.hpp>

#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Graphic.h"
#include "Engine/Interface/Layout.h"
#include "Engine/Rendering/Camera.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace Engine {
namespace {

const Register<Rectangle> classes;

// "8,16" gives "8", and "16" is left in `text`. Without a separator, the whole text is returned.
std::string_view TakeUpTo(std::string_view& text, char separator) {
  const std::size_t end = std::min(text.find(separator), text.size());
  const std::string_view taken = text.substr(0, end);
  text.remove_prefix(std::min(end + 1, text.size()));
  return taken;
}

// Returns false if the text is anything else than a number, such as "12abc".
bool ReadDistance(std::string_view text, float& number) {
  const char* const end = text.data() + text.size();
  const auto [next, error] = std::from_chars(text.data(), end, number);
  return error == std::errc() && next == end && std::isfinite(number);
}

// Reads numbers such as "8,16".
std::vector<float> ReadDistances(std::string_view text) {
  std::vector<float> numbers;
  while (!text.empty()) {
    float& number = numbers.emplace_back();
    if (!ReadDistance(TakeUpTo(text, ','), number)) return {};
  }
  return numbers;
}

// Reads a word such as "top-left" as a point of the parent, from (0, 0) to (1, 1).
std::optional<Vector2> ReadCorner(std::string_view word) {
  // The names are in the same order as the members of Alignment.
  constexpr std::string_view names[] = {"top-left", "top",         "top-right", "left",        "center",
                                        "right",    "bottom-left", "bottom",    "bottom-right"};
  const auto found = std::ranges::find(names, word);
  if (found == std::end(names)) return std::nullopt;
  return AlignmentPoint(static_cast<Alignment>(found - names));
}

bool HasRectangleAbove(const Object& object) {
  for (const Object* above = object.Parent(); above; above = above->Parent()) {
    if (above->Rectangle()) return true;
  }
  return false;
}

// Returns null if the canvas of this rectangle is on the screen.
Camera* CameraOf(const Rectangle& rectangle) {
  for (const Rectangle* each = &rectangle; each; each = each->Parent()) {
    if (each->Components.Canvas) return each->Components.Canvas->EventCamera();
  }
  return nullptr;
}

}  // namespace

Vector2 AlignmentPoint(Alignment alignment) {
  // Alignment lists nine points row after row, beginning at the top left.
  const int number = static_cast<int>(alignment);
  const int row = number / 3, column = number % 3;
  return {static_cast<float>(column) / 2, 1 - static_cast<float>(row) / 2};
}

// The words are, for example, "top *x120 inset 32".
std::optional<Anchoring> Anchoring::Parse(std::string_view words) {
  Vector2 corner{0.5f, 0.5f}, size, shift;
  bool isStretched[2] = {true, true};  // as wide as the parent, and as high
  Sides inset;
  while (!words.empty()) {
    std::string_view word = TakeUpTo(words, ' ');
    if (word.empty() || word == "fill") continue;  // a rectangle fills its parent if no size is given

    if (const auto named = ReadCorner(word)) {
      corner = *named;
    } else if (word == "at") {
      const std::vector<float> numbers = ReadDistances(TakeUpTo(words, ' '));
      if (numbers.size() != 2) return std::nullopt;
      shift = {numbers[0], numbers[1]};
    } else if (word == "inset") {
      // One number is for all four sides. If there are two, the first is for left and right, and the second for top and
      // bottom.
      const std::vector<float> numbers = ReadDistances(TakeUpTo(words, ' '));
      const std::size_t count = numbers.size();
      if (count != 1 && count != 2 && count != 4) return std::nullopt;
      inset = {numbers[0], numbers[1 % count], numbers[2 % count], numbers[3 % count]};
    } else {
      // Any other word is a size such as "400x120" or "*x120".
      const std::string_view widthAndHeight[] = {TakeUpTo(word, 'x'), word};
      for (int axis : {0, 1}) {
        const std::string_view length = widthAndHeight[axis];
        isStretched[axis] = length == "*";
        if (!isStretched[axis] && !ReadDistance(length, Along(size, axis))) return std::nullopt;
      }
    }
  }

  // The inset moves the rectangle away from the edges of its parent. In the upper left corner, it moves by inset.Left
  // to the right, and by inset.Top down. In the middle, equal insets on opposite sides move nothing.
  const Vector2 lowerLeft{inset.Left, inset.Bottom}, upperRight{inset.Right, inset.Top};
  const Vector2 position = shift + lowerLeft - (lowerLeft + upperRight) * corner;
  Anchoring place{.AnchorMin = corner, .AnchorMax = corner, .Pivot = corner, .Size = size, .Position = position};

  // A stretched rectangle is as wide or as high as its parent, minus the inset on both sides.
  for (int axis : {0, 1}) {
    if (!isStretched[axis]) continue;
    Along(place.AnchorMin, axis) = 0;
    Along(place.AnchorMax, axis) = 1;
    Along(place.Size, axis) = -Along(lowerLeft + upperRight, axis);
  }
  return place;
}

void Rectangle::DeclareFields(Framework::Fields<Rectangle> fields) {
  // Content can also set a single part of `_place`, such as "Size". C++ has no pointer to a member of a member, so this
  // function calculates one: it adds the place of the part in `_place` to that of `_place` in the rectangle.
  const auto partOfPlace = [](Vector2 Anchoring::* member) {
    return std::bit_cast<Vector2 Rectangle::*>(std::bit_cast<std::size_t>(&Rectangle::_place) +
                                               std::bit_cast<std::size_t>(member));
  };
  fields("Place", &Rectangle::_place);
  fields("AnchorMin", partOfPlace(&Anchoring::AnchorMin));
  fields("AnchorMax", partOfPlace(&Anchoring::AnchorMax));
  fields("Pivot", partOfPlace(&Anchoring::Pivot));
  fields("Size", partOfPlace(&Anchoring::Size));
  fields("Position", partOfPlace(&Anchoring::Position));

  // PlacedAt is where the rectangle has put its object. It is listed here so that a copy of the object gets it too.
  // Otherwise, it would seem that other code had moved the copy.
  fields("PlacedAt", &Rectangle::_placedAt);
}

Rectangle& Rectangle::Of(Object& object) {
  if (object._rectangle) return *object._rectangle;

  Rectangle* rectangle = object.Find<Rectangle>();
  if (!rectangle) {
    rectangle = &object.Add<Rectangle>();
    Anchoring fill = Anchoring::Fill();
    fill.Position = rectangle->Position();  // an object that was moved stays moved
    rectangle->SetPlace(fill);
  }

  // Attach sets object._rectangle. Usually, OnCreated has already called it. But another component of the object may be
  // created first, and need the rectangle earlier. An object without a scene belongs to a template, and is left as it
  // is.
  if (object.Scene()) rectangle->Attach();
  return *rectangle;
}

// Enters this rectangle in its object, so that Object::Rectangle returns it.
void Rectangle::Attach() {
  if (Owner()._rectangle == this) return;
  Owner()._rectangle = this;
  OnRearranged();
}

void Rectangle::OnCreated() {
  Attach();
}

void Rectangle::OnEnabled() {
  Layout::MarkDirty(*this);
}

void Rectangle::OnDisabled() {
  Layout::MarkDirty(*this);
}

void Rectangle::OnDestroyed() {
  if (!Owner().IsDestroyed() && Owner()._rectangle == this) Owner()._rectangle = nullptr;
}

// Called when the rectangle is new, or when its object has got another parent or another place among its siblings.
void Rectangle::OnRearranged() {
  // The place of a rectangle depends on that of its parent. So the parent gets a rectangle too, even if it shows
  // nothing itself. Only a root canvas doesn't need this, because nothing above it belongs to the interface.
  Object* const parent = Owner().Parent();
  if (parent && !parent->_rectangle) {
    const bool isRootCanvas = Owner().Find<Canvas>() && !HasRectangleAbove(*parent);
    if (!isRootCanvas) Of(*parent);
  }

  const bool hasNewParent = _knownParent.Get() != Parent();
  if (hasNewParent) {
    if (_knownParent) {
      Layout::MarkDirty(*_knownParent);
      _knownParent->MarkChanged();
    }
    _knownParent = Parent();
    // From now on, the layout of the old parent no longer decides the size of this rectangle. But a canvas that covers
    // the screen always has the size of the screen.
    if (!_coversScreen) _givenSize[0] = _givenSize[1] = std::nullopt;
  }
  UpdateArea();
  Layout::MarkDirty(*this);
  MarkChanged();
}

void Rectangle::MarkChanged() {
  // An object that isn't marked is drawn as in the last frame, together with all objects below it.
  for (Rectangle* each = this; each; each = each->Parent()) each->_drawn.IsChanged = true;
}

void Rectangle::OnAnimated() {
  UpdateArea();
  if (_knownParent && _knownParent->Components.Layout) Layout::MarkDirty(*this);
}

Vector2 Rectangle::Position() const {
  // Other code may have moved the object itself. The position of the rectangle then changes by the same distance.
  const Vector3& objectPosition = Owner().Local().Position;
  const Vector2 moved = Vector2{objectPosition.X, objectPosition.Y} - _placedAt;
  return _place.Position + moved;
}

Anchoring Rectangle::Place() const {
  Anchoring place = _place;
  place.Position = Position();
  return place;
}

void Rectangle::SetPlace(const Anchoring& place) {
  // `_placedAt` is where the rectangle has put its object. If the object is elsewhere, other code has moved it, and
  // Position() adds the difference. But `place` replaces such a move, so there must be no difference now.
  const Vector3& objectPosition = Owner().Local().Position;
  _placedAt = {objectPosition.X, objectPosition.Y};

  // A new width replaces the one that a layout has decided, and so does a new height. Only a canvas that covers the
  // screen keeps its size.
  bool isResized = false;
  for (int axis : {0, 1}) {
    const auto differs = [&](Vector2 Anchoring::* member) {
      return Along(place.*member, axis) != Along(_place.*member, axis);
    };
    const bool hasOtherLength =
        differs(&Anchoring::Size) || differs(&Anchoring::AnchorMin) || differs(&Anchoring::AnchorMax);
    if (!hasOtherLength) continue;
    isResized = true;
    if (!_coversScreen) _givenSize[axis].reset();
  }
  if (place.Pivot != _place.Pivot) isResized = true;

  _place = place;
  UpdateArea();
  if (isResized) Layout::MarkDirty(*this);
}

void Rectangle::SetPlace(std::string_view words) {
  const auto place = Anchoring::Parse(words);
  if (!place) throw Framework::FormatError(fmt::format("\"{}\" is not a rectangle's place.", words));
  SetPlace(*place);
}

void Rectangle::Set(Vector2 Anchoring::* member, Vector2 value) {
  Anchoring place = Place();
  place.*member = value;
  SetPlace(place);
}

void Rectangle::SetOffsets(Vector2 min, Vector2 max) {
  Anchoring place = _place;
  place.Size = max - min;
  place.Position = min + place.Size * place.Pivot;
  SetPlace(place);
}

Rect Rectangle::ParentArea() const {
  const Rectangle* const parent = Parent();
  return parent ? parent->_area : Rect{};
}

// Returns the point of the parent from which Position() is measured. If both anchors are the same point, it is this
// point. For a rectangle that is as wide as its parent and has its pivot in the middle, it is the middle of the parent.
Vector2 Rectangle::AnchorPoint() const {
  const Vector2 share = _place.AnchorMin + (_place.AnchorMax - _place.AnchorMin) * _place.Pivot;
  return ParentArea().At(share);
}

// Works out how large the rectangle is now, and moves its object to the right place.
void Rectangle::UpdateArea() {
  // The size depends on the parent, unless a layout or the screen has decided it.
  const Vector2 ownSize = ParentArea().Size() * (_place.AnchorMax - _place.AnchorMin) + _place.Size;
  const Vector2 size{_givenSize[0].value_or(ownSize.X), _givenSize[1].value_or(ownSize.Y)};

  const Placement& local = Owner().Local();
  // `_placedAt` is where this function has put the object the last time. If the object is elsewhere now, other code has
  // moved it, and Position() adds this move to _place.Position.
  _place.Position = Position();
  // A canvas that covers the screen has its lower left corner at (0, 0), whatever its anchors say. The object of a
  // rectangle lies at its pivot.
  _placedAt = _coversScreen ? size * _place.Pivot * local.Scale.X : AnchorPoint() + _place.Position;
  Owner().SetLocalPosition({_placedAt.X, _placedAt.Y, local.Position.Z});

  const Rect area{-size * _place.Pivot, size - size * _place.Pivot};
  const bool isSameArea = area == _area;
  _area = area;
  if (isSameArea) return;

  if (Components.Graphic) Components.Graphic->SetVerticesDirty();
  if (Components.Layout || Components.Fitter) Layout::MarkDirty(*this);
  for (const auto& child : Owner().Children()) {
    if (child->_rectangle) child->_rectangle->UpdateArea();
  }
}

Vector2 Rectangle::LocalToScreen(Vector2 local) const {
  Vector3 point = Owner().ToWorld().Point({local.X, local.Y, 0});
  if (const Camera* camera = CameraOf(*this)) point = camera->WorldToScreenPoint(point);
  return {point.X, point.Y};
}

Vector2 Rectangle::ScreenToLocal(Vector2 screenPosition) const {
  constexpr float nowhere = std::numeric_limits<float>::max();

  const Camera* const camera = CameraOf(*this);
  const Ray straightAhead{{screenPosition.X, screenPosition.Y, 0}, {0, 0, 1}};
  const Ray ray = camera ? camera->ScreenPointToRay(screenPosition) : straightAhead;

  // Finds out whether the ray can meet the plane in which the rectangle lies.
  const Matrix toWorld = Owner().ToWorld();
  const Vector3 from = ray.Origin - toWorld.Origin, normal = Cross(toWorld.X, toWorld.Y);
  const float facing = Dot(ray.Direction, normal);
  if (facing == 0) return {nowhere, nowhere};  // the rectangle is seen exactly from its side
  // The ray would have to go backwards to meet the plane.
  const bool isBehindCamera = camera && Dot(from, normal) / facing > 0;
  if (isBehindCamera) return {nowhere, nowhere};

  // The ray meets the plane at this point. X and Y are counted in the object's own units, by Cramer's rule.
  const float x = Dot(ray.Direction, Cross(from, toWorld.Y)) / facing;
  const float y = Dot(ray.Direction, Cross(toWorld.X, from)) / facing;
  return {x, y};
}

Rect Rectangle::ScreenArea() const {
  const Vector2 first = LocalToScreen(_area.Min);
  Rect box{first, first};
  for (const Vector2 share : {Vector2{0, 1}, {1, 1}, {1, 0}}) {
    const Vector2 corner = LocalToScreen(_area.At(share));
    box = {{std::min(box.Min.X, corner.X), std::min(box.Min.Y, corner.Y)},
           {std::max(box.Max.X, corner.X), std::max(box.Max.Y, corner.Y)}};
  }
  return box;
}

}  // namespace Engine

namespace Framework {

const Engine::WrittenType FieldTypeOf<Engine::Anchoring>::Type{
    {PlainFieldType<Engine::Anchoring>(FieldKind::Custom), false},
    [](const nlohmann::ordered_json& json, void* value) {
      const auto place = json.is_string() ? Engine::Anchoring::Parse(json.get_ref<const std::string&>()) : std::nullopt;
      if (place) *static_cast<Engine::Anchoring*>(value) = *place;
      return place.has_value();
    },
    "a place such as \"top *x120 inset 32 at 0,-8\""};

}  // namespace Framework
