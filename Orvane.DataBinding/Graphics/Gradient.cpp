#include "Orvane.DataBinding/Graphics/Gradient.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Orvane.DataBinding/Tweens/ValueTweens.h"

namespace DataBinding {
namespace {

const Engine::Register<GradientComponent> classes;

}  // namespace

ImageGradient Mix(const ImageGradient& from, const ImageGradient& to, float factor) {
  return {Mix(from.FirstColor, to.FirstColor, factor), Mix(from.SecondColor, to.SecondColor, factor),
          Mix(from.Angle, to.Angle, factor), Mix(from.Offset, to.Offset, factor)};
}

void GradientComponent::Set(const ImageGradient& gradient) {
  _gradient = gradient;
  SetDirty();
}

void GradientComponent::Set(const Engine::Color& first, const Engine::Color& second) {
  Set({first, second, _gradient.Angle, _gradient.Offset});
}

// The image or text consists of rectangles with a colour at each corner. Each of these colours is multiplied by the
// gradient's colour at the same place.
void GradientComponent::ModifyMesh(Engine::Quads& quads) {
  const Engine::Rect& area = Engine::Rectangle::Of(Owner()).Area();
  if (area.Width() <= 0 || area.Height() <= 0) return;

  // `firstShare` says how much of FirstColor a corner gets, and the rest is SecondColor. If Angle and Offset are 0,
  // `firstShare` is 0 at the lower edge and 1 at the upper one.
  const float radians = _gradient.Angle * std::numbers::pi_v<float> / 180;
  const Engine::Vector2 slope{std::sin(radians) / area.Width(), std::cos(radians) / area.Height()};
  for (Engine::InterfaceVertex& vertex : quads.Vertices) {
    const float firstShare = Dot(slope, vertex.Position - area.Center()) + 0.5f - _gradient.Offset;
    const Engine::Color tint = Mix(_gradient.SecondColor, _gradient.FirstColor, std::clamp(firstShare, 0.f, 1.f));
    const Engine::Color own = vertex.Color.ToColor();
    vertex.Color = Engine::Color32::Of({own.R * tint.R, own.G * tint.G, own.B * tint.B, own.A * tint.A});
  }
}

void GradientComponent::DeclareFields(Framework::Fields<GradientComponent> fields) {
  fields("Gradient", &GradientComponent::_gradient);
}

}  // namespace DataBinding
