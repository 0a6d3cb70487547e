#pragma once

#include <string>

#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/ScrollView.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Rendering/Renderer.h"
#include "Orvane.DataBinding/Tweens/ValueTweens.h"

// Tweens (Tween.h) that change colours, lights, the fill of bars and materials. Each changes its "Targets". If there
// are none, it changes what is on its own object:
//
//   "Image": "box", "ColorAnimation": { "From": "White", "To": "Red", "Duration": 0.3 }
namespace DataBinding {

template <class Base, class T>
class TargetsTween : public Base {
 public:
  std::vector<Ref<T>> Targets;

  static constexpr Framework::MembersAfter<Base, &TargetsTween::Targets> DeclareFields{};

 protected:
  template <class Call>
  void ForTargets(const Call& call) {
    if (Targets.empty()) {
      for (T* own : this->Owner().template FindAll<T>()) Targets.emplace_back(own);
    }
    for (const Ref<T>& target : Targets) {
      if (target) call(*target);
    }
  }
};

// Without targets, it fades the object of CanvasGroup and all objects below it. If CanvasGroup is null, this is the
// tween's own object.
class AlphaAnimation : public TargetsTween<FloatTweenBase, Engine::Graphic> {
 public:
  Ref<Engine::CanvasGroup> CanvasGroup;

  static constexpr Framework::MembersAfter<TargetsTween, &AlphaAnimation::CanvasGroup> DeclareFields{};

 private:
  void OnCurrentValue(const float& value) override;
};

class ColorAnimation : public TargetsTween<ColorTweenBase, Engine::Graphic> {
  void OnCurrentValue(const Engine::Color& value) override;
};

// Changes the colour of anything that a renderer draws, not only of sprites.
class SpriteColorTweenAnimation : public TargetsTween<ColorTweenBase, Engine::Renderer> {
  void OnCurrentValue(const Engine::Color& value) override;
};

class LightIntensityAnimation : public TargetsTween<FloatTweenBase, Engine::Light> {
  void OnCurrentValue(const float& value) override;
};

class ScrollPositionAnimation : public TargetsTween<Vector2TweenBase, Engine::ScrollView> {
  void OnCurrentValue(const Engine::Vector2& value) override;
};

// Moves a pattern over an image. The texture is repeated, and each copy is as large as the texture in pixels, times
// SpriteScale.
class RawImageUvAnimation : public TargetsTween<ValueTween<Engine::Vector2>, Engine::RawImage> {
 public:
  float SpriteScale = 1;

  static constexpr Framework::MembersAfter<TargetsTween, &RawImageUvAnimation::SpriteScale> DeclareFields{};

 private:
  void OnCurrentValue(const Engine::Vector2& value) override;
};

// Fills

// The base of tweens that fill a bar. From and To are shares of the full bar; below 0 counts as 0, and above 1 as 1.
class IFillAnimation : public FloatTweenBase {
 protected:
  void OnPlay(bool isInverted) override;
};

// Fills a bar by showing more and more of its image.
class SpriteFillAnimation : public TargetsTween<IFillAnimation, Engine::Image> {
  void OnCurrentValue(const float& value) override;
};

// Fills a bar by making its rectangle larger: with 0.5, it is half as wide as its frame, or half as high if IsVertical
// is set. The frame is the rectangle's parent, unless the JSON file names another one. If the full bar has to be larger
// or smaller than the frame, Offset is the difference.
class RectFillAnimation : public TargetsTween<IFillAnimation, Engine::Rectangle> {
 public:
  Ref<Engine::Rectangle> Frame;
  Engine::Vector2 Offset;
  bool IsVertical = false;

  using Self = RectFillAnimation;
  static constexpr Framework::MembersAfter<TargetsTween, &Self::Frame, &Self::Offset, &Self::IsVertical>
      DeclareFields{};

 private:
  void OnCurrentValue(const float& value) override;
};

// Fills an image like a bar: with From = 0 and To = 1, from empty to full. Don't use other values, because the image
// isn't filled as they say: from 0.5 to 1, it begins 75 % full.
class FillAmountAnimation : public TargetsTween<FloatTweenBase, Engine::Image> {
  void OnCurrentValue(const float& value) override;
};

// Lets code use several fill tweens as if they were one. The values are those of the first tween.
class FillAnimationComponent {
 public:
  explicit FillAnimationComponent(std::vector<Ref<IFillAnimation>> animations) : _animations(std::move(animations)) {}

  float CurrentValue() const { return First().CurrentValue(); }
  float From() const { return First().From; }
  float To() const { return First().To; }
  void SetFrom(float from) const;
  void SetTo(float to) const;
  void Play(bool immediately) const;
  void PlayInvert(bool immediately) const;
  void SetCurrentTime(float time) const;
  void Stop() const;
  void StopAndReset() const;

 private:
  const IFillAnimation& First() const;

  std::vector<Ref<IFillAnimation>> _animations;
};

// Properties of shaders

template <class V, class T = Engine::Renderer>
class PropertyTween : public TargetsTween<ValueTween<V>, T> {
 public:
  std::string ShaderPropertyName;

  static constexpr Framework::MembersAfter<TargetsTween<ValueTween<V>, T>, &PropertyTween::ShaderPropertyName>
      DeclareFields{};
};

// The following tweens change only their targets, even if other objects have the same material. For this, each target
// gets a copy of the material for itself.
class MaterialAnimation : public PropertyTween<float> {
  void OnCurrentValue(const float& value) override;
};
class MaterialColorAnimation : public PropertyTween<Engine::Color> {
  void OnCurrentValue(const Engine::Color& value) override;
};

// The following tweens change the material itself, and so the look of all objects that have this material.
class ShaderMaterialAnimation : public PropertyTween<float> {
  void OnCurrentValue(const float& value) override;
};
class ImageMaterialTweenAnimation : public PropertyTween<float, Engine::Graphic> {
  void OnCurrentValue(const float& value) override;
};
class MaterialTweenAnimation : public PropertyTween<Engine::Vector3, Engine::Material> {
  void OnCurrentValue(const Engine::Vector3& value) override;
};

// The following tweens change only their targets. They don't copy the material, because the target's renderer stores
// the value. Several of these tweens can change different properties of the same target.
class RendererFloatParamAnimation : public PropertyTween<float> {
  void OnCurrentValue(const float& value) override;
};
class RendererColorParamAnimation : public PropertyTween<Engine::Color> {
  void OnCurrentValue(const Engine::Color& value) override;
};

}  // namespace DataBinding
