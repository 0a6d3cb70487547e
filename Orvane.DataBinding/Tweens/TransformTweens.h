#pragma once

#include "Engine/Interface/Rectangle.h"
#include "Orvane.DataBinding/Tweens/ValueTweens.h"

// Tweens (Tween.h) that move, turn or resize an object. This is the object on which the tween is, unless the JSON file
// names another one as "Target".
namespace DataBinding {

template <class Base>
class ObjectTween : public Base {
 public:
  Ref<Engine::Object> Target;
  bool InLocal = true;  // positions and rotations are relative to the object's parent; otherwise, to the world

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

// Turns the object by degrees around X, Y and Z. From 0 to 360, it makes a whole turn.
class RotateAnimation : public Vector3TransformTweenBase {
  void OnCurrentValue(const Engine::Vector3& value) override { TurnTo(Engine::Rotation::FromEuler(value)); }
};
class CustomRotationTweenAnimation : public RotateAnimation {};

// Turns the object the shortest way: from 0 to 350 degrees, it goes back by 10.
class SlerpRotateAnimation : public RotateAnimation {
  void Show(float factor) override;
};

// Moves the object along a curve. The curve bends towards "Point", but doesn't touch it.
class SplineAnimation : public LineAnimation {
 public:
  Engine::Vector3 Point;

  static constexpr Framework::MembersAfter<LineAnimation, &SplineAnimation::Point> DeclareFields{};

 private:
  Engine::Vector3 Evaluate(float factor) const override { return SquareSplineDraw3D(_from, Point, _to, factor); }
};

// Moves the object along a curve that bends first towards "Point" and then towards "Point2".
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

  Engine::Vector3 _point, _point2;  // Point and Point2, or the other way round if the curve is played backwards
};

// Moves the object from FromPosition to ToPosition, which are relative to its parent. From and To are shares of this
// way: from 0 to 0.5, the object stops halfway.
class LocalPositionAnimation : public ObjectTween<FloatTweenBase> {
 public:
  Engine::Vector3 FromPosition, ToPosition;

  LocalPositionAnimation() { To = 1; }
  using Self = LocalPositionAnimation;
  static constexpr Framework::MembersAfter<ObjectTween, &Self::FromPosition, &Self::ToPosition> DeclareFields{};

 private:
  void OnCurrentValue(const float& value) override;
};

// Moves and turns the object from the place of one object to that of another. Both may move meanwhile.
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

// Moves and turns the object between two places in the world. If GetFromTransform is set, these are the places that
// FromTransform and ToTransform have when the tween begins. Otherwise, the JSON file gives both places.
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

// Moves a rectangle of the interface, relative to its anchors. Z has no effect.
class RectLineAnimation : public Vector3TransformTweenBase {
  void OnCurrentValue(const Engine::Vector3& value) override { MovedRectangle().SetPosition({value.X, value.Y}); }
};

// Changes the size of a rectangle. The values are its real width and height, however its anchors stretch it.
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

// Changes the place, size, rotation and scale of a rectangle at once:
//
//   "RectAnimation": { "From": "top 200x80", "To": "bottom 400x80", "Duration": 0.3 }
class RectAnimation : public ObjectTween<ValueTween<RectTransformValues>> {
  bool UpdateInLate() const override { return false; }
  void OnCurrentValue(const RectTransformValues& value) override { value.ApplyTo(MovedRectangle()); }
};

// The real width and height, whatever the rectangle's anchors are. Its pivot stays where it is.
void SetSize(Engine::Rectangle& rectangle, Engine::Vector2 size);
void SetWidth(Engine::Rectangle& rectangle, float width);
void SetHeight(Engine::Rectangle& rectangle, float height);

}  // namespace DataBinding
