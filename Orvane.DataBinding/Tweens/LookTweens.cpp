#include "Orvane.DataBinding/Tweens/LookTweens.h"

#include <algorithm>

#include "Orvane.DataBinding/Tweens/TransformTweens.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace DataBinding {
namespace {

using Engine::Renderer;

const Engine::Register<AlphaAnimation, ColorAnimation, SpriteColorTweenAnimation, LightIntensityAnimation,
                       ScrollPositionAnimation, RawImageUvAnimation, SpriteFillAnimation, RectFillAnimation,
                       FillAmountAnimation, MaterialAnimation, MaterialColorAnimation, ShaderMaterialAnimation,
                       ImageMaterialTweenAnimation, MaterialTweenAnimation, RendererFloatParamAnimation,
                       RendererColorParamAnimation>
    classes;

}  // namespace

void AlphaAnimation::OnCurrentValue(const float& value) {
  if (!Targets.empty()) return ForTargets([&](Engine::Graphic& graphic) { graphic.SetAlpha(value); });

  // A canvas group fades an object with everything below it.
  if (!CanvasGroup) CanvasGroup = Owner().Find<Engine::CanvasGroup>();
  if (!CanvasGroup) CanvasGroup = Owner().Add<Engine::CanvasGroup>();
  CanvasGroup->Alpha = value;
}

void ColorAnimation::OnCurrentValue(const Engine::Color& value) {
  ForTargets([&](Engine::Graphic& graphic) { graphic.SetColor(value); });
}

void SpriteColorTweenAnimation::OnCurrentValue(const Engine::Color& value) {
  ForTargets([&](Renderer& renderer) { renderer.Color = value; });
}

void LightIntensityAnimation::OnCurrentValue(const float& value) {
  ForTargets([&](Engine::Light& light) { light.Intensity = value; });
}

void ScrollPositionAnimation::OnCurrentValue(const Engine::Vector2& value) {
  ForTargets([&](Engine::ScrollView& view) { view.SetNormalizedPosition(value); });
}

// `value` says how far the pattern is moved: 1 is the width or height of one copy of the texture.
void RawImageUvAnimation::OnCurrentValue(const Engine::Vector2& value) {
  ForTargets([&](Engine::RawImage& image) {
    if (!image.Texture()) return;

    // The image shows as many copies of the texture as there is room for.
    const Engine::IntVector2 pixels = image.Texture()->Size;
    const Engine::Vector2 size = image.Rectangle().Area().Size() / SpriteScale;
    const Engine::Vector2 repeats{size.X / static_cast<float>(pixels.X), size.Y / static_cast<float>(pixels.Y)};
    image.SetUvRect({value, value + repeats});
  });
}

void IFillAnimation::OnPlay(bool isInverted) {
  ValueTween::OnPlay(isInverted);
  _from = std::clamp(_from, 0.f, 1.f);
  _to = std::clamp(_to, 0.f, 1.f);
}

void SpriteFillAnimation::OnCurrentValue(const float& value) {
  ForTargets([&](Engine::Image& image) { image.SetFillAmount(value); });
}

// Fills a bar by making its rectangle larger: with 0.5, it is half as wide or half as high as its frame.
void RectFillAnimation::OnCurrentValue(const float& value) {
  ForTargets([&](Engine::Rectangle& target) {
    const Engine::Rectangle* const frame = Frame ? Frame.Get() : target.Parent();
    const Engine::Vector2 frameSize = frame ? frame->Area().Size() : Engine::Vector2();
    const Engine::Vector2 size = (frameSize + Offset) * value;
    if (IsVertical) {
      SetHeight(target, size.Y);
    } else {
      SetWidth(target, size.X);
    }
  });
}

// `value` lies between From and To, but is then used as a share of the way between them. If From is 0 and To is 1, this
// makes no difference. But from 0.5 to 1, the image begins 75 % full, which is halfway between 50 % and 100 %.
void FillAmountAnimation::OnCurrentValue(const float& value) {
  const float amount = Mix(From, To, std::clamp(value, 0.f, 1.f));
  ForTargets([&](Engine::Image& image) { image.SetFillAmount(amount); });
}

const IFillAnimation& FillAnimationComponent::First() const {
  if (_animations.empty()) throw Framework::IndexError();
  return *_animations.front();
}

void FillAnimationComponent::SetFrom(float from) const {
  for (const auto& each : _animations) each->From = from;
}

void FillAnimationComponent::SetTo(float to) const {
  for (const auto& each : _animations) each->To = to;
}

void FillAnimationComponent::Play(bool immediately) const {
  for (const auto& each : _animations) each->Play(immediately);
}

void FillAnimationComponent::PlayInvert(bool immediately) const {
  for (const auto& each : _animations) each->PlayInvert(immediately);
}

void FillAnimationComponent::SetCurrentTime(float time) const {
  for (const auto& each : _animations) each->SetCurrentTime(time);
}

void FillAnimationComponent::Stop() const {
  for (const auto& each : _animations) each->Stop();
}

void FillAnimationComponent::StopAndReset() const {
  for (const auto& each : _animations) each->StopAndReset();
}

void MaterialAnimation::OnCurrentValue(const float& value) {
  ForTargets([&](Renderer& renderer) { renderer.OwnMaterial().SetFloat(ShaderPropertyName, value); });
}

void MaterialColorAnimation::OnCurrentValue(const Engine::Color& value) {
  ForTargets([&](Renderer& renderer) { renderer.OwnMaterial().SetColor(ShaderPropertyName, value); });
}

void ShaderMaterialAnimation::OnCurrentValue(const float& value) {
  ForTargets([&](Renderer& renderer) {
    if (renderer.SharedMaterial) renderer.SharedMaterial->SetFloat(ShaderPropertyName, value);
  });
}

void ImageMaterialTweenAnimation::OnCurrentValue(const float& value) {
  ForTargets([&](Engine::Graphic& image) {
    if (Engine::Material* const material = image.Material()) material->SetFloat(ShaderPropertyName, value);
  });
}

void MaterialTweenAnimation::OnCurrentValue(const Engine::Vector3& value) {
  ForTargets(
      [&](Engine::Material& material) { material.SetVector(ShaderPropertyName, {value.X, value.Y, value.Z, 0}); });
}

void RendererFloatParamAnimation::OnCurrentValue(const float& value) {
  ForTargets([&](Renderer& renderer) { renderer.PropertyBlock.SetFloat(ShaderPropertyName, value); });
}

void RendererColorParamAnimation::OnCurrentValue(const Engine::Color& value) {
  ForTargets([&](Renderer& renderer) { renderer.PropertyBlock.SetColor(ShaderPropertyName, value); });
}

}  // namespace DataBinding
