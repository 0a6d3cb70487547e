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

std::string_view TakeUpTo(std::string_view& text, char separator) {
  const std::size_t end = std::min(text.find(separator), text.size());
  const std::string_view taken = text.substr(0, end);
  text.remove_prefix(std::min(end + 1, text.size()));
  return taken;
}

bool ReadDistance(std::string_view text, float& number) {
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size() && std::isfinite(number);
}

// Of "8,16"; none when one of them is no number.
std::vector<float> ReadDistances(std::string_view text) {
  std::vector<float> numbers;
  while (!text.empty()) {
    if (!ReadDistance(TakeUpTo(text, ','), numbers.emplace_back())) return {};
  }
  return numbers;
}

std::optional<Vector2> ReadCorner(std::string_view word) {
  constexpr std::string_view names[] = {"top-left", "top",         "top-right", "left",        "center",
                                        "right",    "bottom-left", "bottom",    "bottom-right"};
  const auto found = std::ranges::find(names, word);
  if (found == std::end(names)) return std::nullopt;
  return ShareOf(static_cast<Alignment>(found - names));
}

bool HasRectangleAbove(const Object& object) {
  for (const Object* above = object.Parent(); above; above = above->Parent()) {
    if (above->Rectangle()) return true;
  }
  return false;
}

// Null on the screen.
Camera* CameraOf(const Rectangle& rectangle) {
  for (const Rectangle* each = &rectangle; each; each = each->Parent()) {
    if (each->Beside.Canvas) return each->Beside.Canvas->EventCamera();
  }
  return nullptr;
}

}  // namespace

Vector2 ShareOf(Alignment alignment) {
  const int number = static_cast<int>(alignment);
  return {static_cast<float>(number % 3) / 2, 1 - static_cast<float>(number / 3) / 2};
}

std::optional<Anchoring> Anchoring::Parse(std::string_view words) {
  Vector2 corner{0.5f, 0.5f}, size, shift;
  bool isStretched[2] = {true, true};
  Sides inset;
  while (!words.empty()) {
    std::string_view word = TakeUpTo(words, ' ');
    if (word.empty() || word == "fill") continue;
    if (const auto named = ReadCorner(word)) {
      corner = *named;
    } else if (word == "at") {
      const std::vector<float> numbers = ReadDistances(TakeUpTo(words, ' '));
      if (numbers.size() != 2) return std::nullopt;
      shift = {numbers[0], numbers[1]};
    } else if (word == "inset") {
      const std::vector<float> numbers = ReadDistances(TakeUpTo(words, ' '));
      const std::size_t count = numbers.size();
      if (count != 1 && count != 2 && count != 4) return std::nullopt;
      inset = {numbers[0], numbers[1 % count], numbers[2 % count], numbers[3 % count]};
    } else {
      const std::string_view lengths[] = {TakeUpTo(word, 'x'), word};
      for (int axis : {0, 1}) {
        isStretched[axis] = lengths[axis] == "*";
        if (!isStretched[axis] && !ReadDistance(lengths[axis], Along(size, axis))) return std::nullopt;
      }
    }
  }

  const Vector2 low{inset.Left, inset.Bottom}, high{inset.Right, inset.Top};
  Anchoring place{corner, corner, corner, size, shift + low - (low + high) * corner};
  for (int axis : {0, 1}) {
    if (!isStretched[axis]) continue;
    Along(place.AnchorMin, axis) = 0;
    Along(place.AnchorMax, axis) = 1;
    Along(place.Size, axis) = -Along(low + high, axis);
  }
  return place;
}

void Rectangle::DeclareFields(Framework::Fields<Rectangle> fields) {
  // Each part of the place is a field of its own as well.
  const auto part = [](Vector2 Anchoring::* member) {
    return std::bit_cast<Vector2 Rectangle::*>(std::bit_cast<std::size_t>(&Rectangle::_place) +
                                               std::bit_cast<std::size_t>(member));
  };
  fields("Place", &Rectangle::_place);
  fields("AnchorMin", part(&Anchoring::AnchorMin));
  fields("AnchorMax", part(&Anchoring::AnchorMax));
  fields("Pivot", part(&Anchoring::Pivot));
  fields("Size", part(&Anchoring::Size));
  fields("Position", part(&Anchoring::Position));
  fields("PlacedAt", &Rectangle::_placedAt);  // for copies, which take the object's position along
}

Rectangle& Rectangle::Of(Object& object) {
  if (object._rectangle) return *object._rectangle;
  Rectangle* rectangle = object.Find<Rectangle>();
  if (!rectangle) {
    rectangle = &object.Add<Rectangle>();
    Anchoring fill = Anchoring::Fill();
    fill.Position = rectangle->Position();
    rectangle->SetPlace(fill);
  }
  if (object.Scene()) rectangle->Attach();  // a component before it is created first
  return *rectangle;
}

void Rectangle::Attach() {
  if (std::exchange(Owner()._rectangle, this) != this) OnRearranged();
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

void Rectangle::OnRearranged() {
  // An object that only holds others is part of the interface too, but what a root canvas hangs from is not.
  Object* const parent = Owner().Parent();
  if (parent && !parent->_rectangle && (HasRectangleAbove(*parent) || !Owner().Find<Canvas>())) Of(*parent);
  if (_parent.Get() != Parent()) {
    if (_parent) Layout::MarkDirty(*_parent);
    if (_parent) _parent->MarkChanged();
    _parent = Parent();
    if (!_coversScreen) _givenSize[0] = _givenSize[1] = std::nullopt;
  }
  Apply();
  Layout::MarkDirty(*this);
  MarkChanged();
}

void Rectangle::MarkChanged() {
  for (Rectangle* each = this; each; each = each->Parent()) each->_drawn.IsChanged = true;
}

void Rectangle::OnAnimated() {
  Apply();
  if (_parent && _parent->Beside.Layout) Layout::MarkDirty(*this);
}

Vector2 Rectangle::Position() const {
  const Vector3& position = Owner().Local().Position;
  return _place.Position + (Vector2{position.X, position.Y} - _placedAt);
}

Anchoring Rectangle::Place() const {
  Anchoring place = _place;
  place.Position = Position();
  return place;
}

void Rectangle::SetPlace(const Anchoring& place) {
  const Vector3& position = Owner().Local().Position;
  _placedAt = {position.X, position.Y};
  bool isResized = false;
  for (int axis : {0, 1}) {
    const auto differs = [&](Vector2 Anchoring::* member) {
      return Along(place.*member, axis) != Along(_place.*member, axis);
    };
    if (!differs(&Anchoring::Size) && !differs(&Anchoring::AnchorMin) && !differs(&Anchoring::AnchorMax)) continue;
    isResized = true;
    if (!_coversScreen) _givenSize[axis].reset();
  }
  isResized |= place.Pivot != _place.Pivot;
  _place = place;
  Apply();
  if (isResized) Layout::MarkDirty(*this);
}

void Rectangle::SetPlace(std::string_view words) {
  const auto place = Anchoring::Parse(words);
  if (!place) throw Framework::FormatError(fmt::format("\"{}\" is no place of a rectangle.", words));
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

Vector2 Rectangle::AnchorPoint() const {
  return ParentArea().At(_place.AnchorMin + (_place.AnchorMax - _place.AnchorMin) * _place.Pivot);
}

void Rectangle::Apply() {
  Vector2 size = ParentArea().Size() * (_place.AnchorMax - _place.AnchorMin) + _place.Size;
  size = {_givenSize[0].value_or(size.X), _givenSize[1].value_or(size.Y)};
  const Placement& local = Owner().Local();
  _place.Position = Position();
  _placedAt = _coversScreen ? size * _place.Pivot * local.Scale.X : AnchorPoint() + _place.Position;
  Owner().SetLocalPosition({_placedAt.X, _placedAt.Y, local.Position.Z});

  const Rect area{-size * _place.Pivot, size - size * _place.Pivot};
  if (std::exchange(_area, area) == area) return;
  if (Beside.Graphic) Beside.Graphic->SetVerticesDirty();
  if (Beside.Layout || Beside.Fitter) Layout::MarkDirty(*this);
  for (const auto& child : Owner().Children()) {
    if (child->_rectangle) child->_rectangle->Apply();
  }
}

Vector2 Rectangle::LocalToScreen(Vector2 local) const {
  Vector3 point = Owner().ToWorld().Point({local.X, local.Y, 0});
  if (const Camera* camera = CameraOf(*this)) point = camera->WorldToScreenPoint(point);
  return {point.X, point.Y};
}

Vector2 Rectangle::ScreenToLocal(Vector2 screenPosition) const {
  const Camera* const camera = CameraOf(*this);
  const Ray ray =
      camera ? camera->ScreenPointToRay(screenPosition) : Ray{{screenPosition.X, screenPosition.Y, 0}, {0, 0, 1}};
  // Where the ray meets the plane of the axes X and Y, in shares of them.
  const Matrix toWorld = Owner().ToWorld();
  const Vector3 from = ray.Origin - toWorld.Origin, normal = Cross(toWorld.X, toWorld.Y);
  const float facing = Dot(ray.Direction, normal);
  if (facing == 0 || (camera && Dot(from, normal) / facing > 0)) {
    constexpr float nowhere = std::numeric_limits<float>::max();  // seen edge-on, or behind the camera
    return {nowhere, nowhere};
  }
  return Vector2{Dot(ray.Direction, Cross(from, toWorld.Y)), Dot(ray.Direction, Cross(toWorld.X, from))} / facing;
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
