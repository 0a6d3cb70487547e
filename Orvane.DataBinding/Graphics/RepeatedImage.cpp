#include "Orvane.DataBinding/Graphics/RepeatedImage.h"

#include "Engine/Interface/Canvas.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace DataBinding {
namespace {

const Engine::Register<RepeatedImage> classes;

}  // namespace

void RepeatedImage::SetRepeats(int axis, int value) {
  if (axis != 0 && axis != 1) throw Framework::IndexError();
  SetRepeats(axis == 0 ? Engine::IntVector2{value, _repeats.Y} : Engine::IntVector2{_repeats.X, value});
}

void RepeatedImage::SetNativeSize() {
  if (!_sprite) return;

  // A sprite with twice as many pixels per unit as the canvas is drawn half as large as its picture.
  const Engine::Canvas* const canvas = Engine::Canvas::Nearest(Owner());
  const float canvasPixelsPerUnit = canvas ? canvas->ReferencePixelsPerUnit : 100;
  SetSpriteSize(_sprite->Size * canvasPixelsPerUnit / _sprite->PixelsPerUnit);
}

void RepeatedImage::DeclareFields(Framework::Fields<RepeatedImage> fields) {
  Framework::Members<&RepeatedImage::_sprite, &RepeatedImage::_spriteSize, &RepeatedImage::_repeats>()(fields);
  Graphic::DeclareFields(fields);
}

void RepeatedImage::PopulateMesh(Engine::Quads& quads) {
  if (!_sprite) return Graphic::PopulateMesh(quads);  // fills the whole area with the colour

  // The centre of the second of three copies lies at 2/4 of the width.
  const auto centreOf = [](int number, int count) {
    return static_cast<float>(number) / static_cast<float>(count + 1);
  };
  const Engine::TextureRegion region = _sprite->Region(quads.Magnification);
  for (int column = 1; column <= _repeats.X; ++column) {
    for (int row = 1; row <= _repeats.Y; ++row) {
      const Engine::Vector2 centre = Rectangle().Area().At({centreOf(column, _repeats.X), centreOf(row, _repeats.Y)});
      quads.Add({centre - _spriteSize / 2, centre + _spriteSize / 2}, region, Engine::Color32::Of(Color()));
    }
  }
}

}  // namespace DataBinding
