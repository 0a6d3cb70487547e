#pragma once

#include "Engine/Interface/Graphic.h"

namespace DataBinding {

// At an angle of 0 the first colour is at the top, at 90 on the right. The offset gives more to the second.
struct ImageGradient {
  Engine::Color FirstColor, SecondColor;
  float Angle = 0, Offset = 0;

  using Self = ImageGradient;
  static constexpr Framework::Members<&Self::FirstColor, &Self::SecondColor, &Self::Angle, &Self::Offset>
      DeclareFields{};
};
ImageGradient Mix(const ImageGradient& from, const ImageGradient& to, float factor);

// Multiplies the graphic on its object by a gradient: "GradientComponent": ["Gold", "Red", 90].
class GradientComponent : public Engine::MeshEffect {
 public:
  const ImageGradient& Get() const { return _gradient; }
  void Set(const ImageGradient& gradient);
  void Set(const Engine::Color& first, const Engine::Color& second);

  void ModifyMesh(Engine::Quads& quads) override;
  static void DeclareFields(Framework::Fields<GradientComponent> fields);

 private:
  ImageGradient _gradient;
};

}  // namespace DataBinding
