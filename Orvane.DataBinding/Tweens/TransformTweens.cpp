#include "Orvane.DataBinding/Tweens/TransformTweens.h"

#include <algorithm>

namespace DataBinding {
namespace {

using Engine::Rotation;

const Engine::Register<LineAnimation, CustomLineTweenAnimation, ScaleAnimation, RotateAnimation,
                       CustomRotationTweenAnimation, SlerpRotateAnimation, SplineAnimation, CubicSplineAnimation,
                       LocalPositionAnimation, TransformAnimation, PositionAndRotationAnimation,
                       TweenGroupScaleAnimation, RectLineAnimation, RectSizeAnimation, RectAnimation>
    classes;

// Only the scale is relative to the object's parent.
Engine::Placement InWorld(const Engine::Object& object) {
  return {object.Position(), object.Rotation(), object.Local().Scale};
}

// A `share` of 0 gives `from`, and 1 gives `to`.
void PlaceBetween(Engine::Object& object, const Engine::Placement& from, const Engine::Placement& to, float share) {
  object.SetPosition(Mix(from.Position, to.Position, share));
  object.SetRotation(Rotation::Slerp(from.Rotation, to.Rotation, share));
}

}  // namespace

// `factor` is 0 at the start of the tween and 1 at its end. Slerp finds the shortest way between two rotations.
void SlerpRotateAnimation::Show(float factor) {
  const Rotation from = Rotation::FromEuler(_from), to = Rotation::FromEuler(_to);
  TurnTo(Rotation::Slerp(from, to, std::clamp(factor, 0.f, 1.f)));
}

// If the curve is played backwards, it bends towards the two points in the other order.
void CubicSplineAnimation::OnPlay(bool isInverted) {
  ValueTween::OnPlay(isInverted);
  _point = isInverted ? Point2 : Point;
  _point2 = isInverted ? Point : Point2;
}

void CubicSplineAnimation::OnPinPong() {
  ValueTween::OnPinPong();
  std::swap(_point, _point2);
}

void LocalPositionAnimation::OnCurrentValue(const float& value) {
  Moved().SetLocalPosition(Mix(FromPosition, ToPosition, std::clamp(value, 0.f, 1.f)));
}

// The two other objects may move, so their present places are used.
void TransformAnimation::Show(float factor) {
  const Engine::Placement from = InWorld(_isBackwards ? *To : *From), to = InWorld(_isBackwards ? *From : *To);
  const float share = std::clamp(factor, 0.f, 1.f);
  PlaceBetween(Moved(), from, to, share);
  if (IsScaleAnimationEnabled) Moved().SetLocalScale(Mix(from.Scale, to.Scale, share));
}

void PositionAndRotationAnimation::DeclareFields(Framework::Fields<PositionAndRotationAnimation> fields) {
  using Self = PositionAndRotationAnimation;
  Framework::MembersAfter<ObjectTween, &Self::GetFromTransform, &Self::FromTransform, &Self::ToTransform,
                          &Self::FromPosition, &Self::FromRotation, &Self::ToPosition, &Self::ToRotation>()(fields);
}

void PositionAndRotationAnimation::OnPlay(bool isInverted) {
  _from = GetFromTransform ? InWorld(*FromTransform) : Engine::Placement{FromPosition, FromRotation};
  _to = GetFromTransform ? InWorld(*ToTransform) : Engine::Placement{ToPosition, ToRotation};
  if (isInverted) OnPinPong();  // swaps the two
}

void PositionAndRotationAnimation::Show(float factor) {
  PlaceBetween(Moved(), _from, _to, std::clamp(factor, 0.f, 1.f));
}

void TweenGroupScaleAnimation::OnCurrentValue(const Engine::Vector3& value) {
  for (const Ref<Engine::Object>& object : TransformGroup) object->SetLocalScale(value);
}

void RectSizeAnimation::OnCurrentValue(const Engine::Vector2& value) {
  SetSize(MovedRectangle(), value);
}

RectTransformValues RectTransformValues::Of(const Engine::Rectangle& rectangle) {
  const Engine::Placement& local = rectangle.Owner().Local();
  const auto positive = [](float degrees) { return degrees < 0 ? degrees + 360 : degrees; };  // -90 becomes 270
  const Engine::Vector3 turn = local.Rotation.ToEuler();
  return {rectangle.Place(), {positive(turn.X), positive(turn.Y), positive(turn.Z)}, local.Scale};
}

void RectTransformValues::ApplyTo(Engine::Rectangle& rectangle) const {
  rectangle.Owner().SetLocalRotation(Rotation::FromEuler(LocalRotation));
  rectangle.Owner().SetLocalScale(LocalScale);
  rectangle.SetPlace(Place);
}

// A factor of 0 gives `from`, and 1 gives `to`.
RectTransformValues Mix(const RectTransformValues& from, const RectTransformValues& to, float factor) {
  RectTransformValues mixed{.Place = {},
                            .LocalRotation = Mix(from.LocalRotation, to.LocalRotation, factor),
                            .LocalScale = Mix(from.LocalScale, to.LocalScale, factor)};
  using Engine::Anchoring;
  for (const auto part :
       {&Anchoring::AnchorMin, &Anchoring::AnchorMax, &Anchoring::Pivot, &Anchoring::Size, &Anchoring::Position}) {
    mixed.Place.*part = Mix(from.Place.*part, to.Place.*part, factor);
  }
  return mixed;
}

void SetSize(Engine::Rectangle& rectangle, Engine::Vector2 size) {
  // Size() only says by how much the rectangle is larger than the area between its anchors. So add to Size() what is
  // missing between the real size and the wanted one.
  rectangle.SetSize(rectangle.Size() + size - rectangle.Area().Size());
}

void SetWidth(Engine::Rectangle& rectangle, float width) {
  SetSize(rectangle, {width, rectangle.Area().Height()});
}

void SetHeight(Engine::Rectangle& rectangle, float height) {
  SetSize(rectangle, {rectangle.Area().Width(), height});
}

}  // namespace DataBinding
