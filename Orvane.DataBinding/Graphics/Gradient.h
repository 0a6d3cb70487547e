#pragma once

#include "Engine/Interface/Graphic.h"

namespace DataBinding {

// Two colours that blend into each other. At an Angle of 0 degrees, FirstColor is at the top, and at 90 degrees, it is
// on the right. Offset moves the middle of the blend towards FirstColor: 0 leaves it in the centre, and 0.5 moves it to
// the edge.
struct ImageGradient {
  Engine::Color FirstColor, SecondColor;
  float Angle = 0, Offset = 0;

  using Self = ImageGradient;
  static constexpr Framework::Members<&Self::FirstColor, &Self::SecondColor, &Self::Angle, &Self::Offset>
      DeclareFields{};
};
// A factor of 0 gives `from`, and 1 gives `to`.
ImageGradient Mix(const ImageGradient& from, const ImageGradient& to, float factor);

// Multiplies the colours of the image or text on its object by a gradient, here from gold on the right to red:
//
//   "Image": "box", "GradientComponent": ["Gold", "Red", 90]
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
