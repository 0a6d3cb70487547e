#pragma once

#include "Engine/Interface/Rectangle.h"
#include "Orvane.DataBinding/Tweens/ValueTweens.h"

// Tweens that move, turn and size an object: their own, unless content names a "Target".
namespace DataBinding {

template <class Base>
class ObjectTween : public Base {
 public:
  Ref<Engine::Object> Target;
  bool InLocal = true;  // or in the world

  static constexpr Framework::MembersAfter<Base, &ObjectTween::Target, &ObjectTween::InLocal> DeclareFields{};

 protected:
  Engine::Object& Moved() const { return Target ? *Target : this->Owner(); }
  Engine::Rectangle& MovedRectangle() const { return Engine::Rectangle::Of(Moved()); }
  void MoveTo(const Engine::Vector3& to) const { InLocal ? Moved().SetLocalPosition(to) : Moved().SetPosition(to); }
  void TurnTo(const Engine::Rotation& to) const { InLocal ? Moved().SetLocalRotation(to) : Moved().SetRotation(to); }
};
using Vector3TransformTweenBase = ObjectTween<Vector3TweenBase>;

class LineAnimation : public Vector3TransformTweenBase {
  void OnCurrentValue(const Engine::Vector3& value) override { MoveTo(value); }
};
class CustomLineTweenAnimation : public LineAnimation {};

class ScaleAnimation : public Vector3TransformTweenBase {
  void OnCurrentValue(const Engine::Vector3& value) override { Moved().SetLocalScale(value); }
};

// Between degrees about X, Y and Z: from 0 to 360 is a whole turn.
class RotateAnimation : public Vector3TransformTweenBase {
  void OnCurrentValue(const Engine::Vector3& value) override { TurnTo(Engine::Rotation::FromEuler(value)); }
};
class CustomRotationTweenAnimation : public RotateAnimation {};

// The shortest way.
class SlerpRotateAnimation : public RotateAnimation {
  void Show(float factor) override;
};

// On a curve that "Point" pulls towards itself.
class SplineAnimation : public LineAnimation {
 public:
  Engine::Vector3 Point;

  static constexpr Framework::MembersAfter<LineAnimation, &SplineAnimation::Point> DeclareFields{};

 private:
  Engine::Vector3 Evaluate(float factor) const override { return SquareSplineDraw3D(_from, Point, _to, factor); }
};

class CubicSplineAnimation : public SplineAnimation {
 public:
  Engine::Vector3 Point2;

  static constexpr Framework::MembersAfter<SplineAnimation, &CubicSplineAnimation::Point2> DeclareFields{};

 private:
  void OnPlay(bool isInverted) override;
  void OnPinPong() override;
  Engine::Vector3 Evaluate(float factor) const override {
    return CubicSplineDraw3D(_from, _point, _point2, _to, factor);
  }

  Engine::Vector3 _point, _point2;
};

// The value, kept within 0 and 1, is the share of the way between two local positions.
class LocalPositionAnimation : public ObjectTween<FloatTweenBase> {
 public:
  Engine::Vector3 FromPosition, ToPosition;

  LocalPositionAnimation() { To = 1; }
  using Self = LocalPositionAnimation;
  static constexpr Framework::MembersAfter<ObjectTween, &Self::FromPosition, &Self::ToPosition> DeclareFields{};

 private:
  void OnCurrentValue(const float& value) override;
};

// From one object to another, wherever they are at each step.
class TransformAnimation : public ObjectTween<TweenAnimation> {
 public:
  Ref<Engine::Object> From, To;
  bool IsScaleAnimationEnabled = false;

  using Self = TransformAnimation;
  static constexpr Framework::MembersAfter<ObjectTween, &Self::From, &Self::To, &Self::IsScaleAnimationEnabled>
      DeclareFields{};

 private:
  void OnPlay(bool isInverted) override { _isBackwards = isInverted; }
  void OnPinPong() override { _isBackwards = !_isBackwards; }
  void Show(float factor) override;

  bool _isBackwards = false;
};

// Between two places in the world: those given, or those that two objects have when it is played.
class PositionAndRotationAnimation : public ObjectTween<TweenAnimation> {
 public:
  bool GetFromTransform = false;
  Ref<Engine::Object> FromTransform, ToTransform;
  Engine::Vector3 FromPosition, ToPosition;
  Engine::Rotation FromRotation, ToRotation;

  static void DeclareFields(Framework::Fields<PositionAndRotationAnimation> fields);

 private:
  void OnPlay(bool isInverted) override;
  void OnPinPong() override { std::swap(_from, _to); }
  void Show(float factor) override;

  Engine::Placement _from, _to;
};

class TweenGroupScaleAnimation : public Vector3TweenBase {
 public:
  std::vector<Ref<Engine::Object>> TransformGroup;

  static constexpr Framework::MembersAfter<ValueTween, &TweenGroupScaleAnimation::TransformGroup> DeclareFields{};

 private:
  void OnCurrentValue(const Engine::Vector3& value) override;
};

// The position of a rectangle from its anchors; Z counts for nothing.
class RectLineAnimation : public Vector3TransformTweenBase {
  void OnCurrentValue(const Engine::Vector3& value) override { MovedRectangle().SetPosition({value.X, value.Y}); }
};

// The size that results, whatever the anchors.
class RectSizeAnimation : public ObjectTween<Vector2TweenBase> {
  void OnCurrentValue(const Engine::Vector2& value) override;
};

struct RectTransformValues {
  Engine::Anchoring Place;
  Engine::Vector3 LocalRotation, LocalScale{1, 1, 1};

  static RectTransformValues Of(const Engine::Rectangle& rectangle);
  void ApplyTo(Engine::Rectangle& rectangle) const;

  using Self = RectTransformValues;
  static constexpr Framework::Members<&Self::Place, &Self::LocalRotation, &Self::LocalScale> DeclareFields{};
};
RectTransformValues Mix(const RectTransformValues& from, const RectTransformValues& to, float factor);

// { "From": "top 200x80", "To": "bottom 400x80" }
class RectAnimation : public ObjectTween<ValueTween<RectTransformValues>> {
  bool UpdateInLate() const override { return false; }
  void OnCurrentValue(const RectTransformValues& value) override { value.ApplyTo(MovedRectangle()); }
};

// It grows or shrinks around its pivot, and keeps its anchors.
void SetSize(Engine::Rectangle& rectangle, Engine::Vector2 size);
void SetWidth(Engine::Rectangle& rectangle, float width);
void SetHeight(Engine::Rectangle& rectangle, float height);

}  // namespace DataBinding
