#pragma once

#include <string>

#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/ScrollView.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Rendering/Renderer.h"
#include "Orvane.DataBinding/Tweens/ValueTweens.h"

// Tweens of colours, fills and materials. Each writes to its "Targets", or without any to what is on its own object.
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

// Without targets it fades its whole object, by a canvas group.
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

// For any renderer.
class SpriteColorTweenAnimation : public TargetsTween<ColorTweenBase, Engine::Renderer> {
  void OnCurrentValue(const Engine::Color& value) override;
};

class LightIntensityAnimation : public TargetsTween<FloatTweenBase, Engine::Light> {
  void OnCurrentValue(const float& value) override;
};

class ScrollPositionAnimation : public TargetsTween<Vector2TweenBase, Engine::ScrollView> {
  void OnCurrentValue(const Engine::Vector2& value) override;
};

// Scrolls a texture that is tiled at its size in pixels times the scale.
class RawImageUvAnimation : public TargetsTween<ValueTween<Engine::Vector2>, Engine::RawImage> {
 public:
  float SpriteScale = 1;

  static constexpr Framework::MembersAfter<TargetsTween, &RawImageUvAnimation::SpriteScale> DeclareFields{};

 private:
  void OnCurrentValue(const Engine::Vector2& value) override;
};

// Fills

// Its ends are kept within 0 and 1.
class IFillAnimation : public FloatTweenBase {
 protected:
  void OnPlay(bool isInverted) override;
};

class SpriteFillAnimation : public TargetsTween<IFillAnimation, Engine::Image> {
  void OnCurrentValue(const float& value) override;
};

// Gives its rectangle that share of the frame's size, plus the offset. The frame is the parent, unless one is named.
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

// The value, kept within 0 and 1, is once more a share of the way between the ends.
class FillAmountAnimation : public TargetsTween<FloatTweenBase, Engine::Image> {
  void OnCurrentValue(const float& value) override;
};

// Several fills as one; values are read from the first.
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

// Of each renderer's own material.
class MaterialAnimation : public PropertyTween<float> {
  void OnCurrentValue(const float& value) override;
};
class MaterialColorAnimation : public PropertyTween<Engine::Color> {
  void OnCurrentValue(const Engine::Color& value) override;
};

// Of the shared material, for all that use it.
class ShaderMaterialAnimation : public PropertyTween<float> {
  void OnCurrentValue(const float& value) override;
};
class ImageMaterialTweenAnimation : public PropertyTween<float, Engine::Graphic> {
  void OnCurrentValue(const float& value) override;
};
class MaterialTweenAnimation : public PropertyTween<Engine::Vector3, Engine::Material> {
  void OnCurrentValue(const Engine::Vector3& value) override;
};

// Of each renderer's block; what other tweens write there stays.
class RendererFloatParamAnimation : public PropertyTween<float> {
  void OnCurrentValue(const float& value) override;
};
class RendererColorParamAnimation : public PropertyTween<Engine::Color> {
  void OnCurrentValue(const Engine::Color& value) override;
};

}  // namespace DataBinding
