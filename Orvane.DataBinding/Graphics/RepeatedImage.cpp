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
  const Engine::Canvas* canvas = Engine::Canvas::Nearest(Owner());
  if (_sprite) SetSpriteSize(_sprite->Size * (canvas ? canvas->ReferencePixelsPerUnit : 100) / _sprite->PixelsPerUnit);
}

void RepeatedImage::DeclareFields(Framework::Fields<RepeatedImage> fields) {
  Framework::Members<&RepeatedImage::_sprite, &RepeatedImage::_spriteSize, &RepeatedImage::_repeats>()(fields);
  Graphic::DeclareFields(fields);
}

void RepeatedImage::PopulateMesh(Engine::Quads& quads) {
  if (!_sprite) return Graphic::PopulateMesh(quads);
  const Engine::TextureRegion region = _sprite->Region(quads.Magnification);
  const auto share = [](int number, int count) { return static_cast<float>(number) / static_cast<float>(count + 1); };
  for (int i = 1; i <= _repeats.X; ++i) {
    for (int j = 1; j <= _repeats.Y; ++j) {
      const Engine::Vector2 centre = Rectangle().Area().At({share(i, _repeats.X), share(j, _repeats.Y)});
      quads.Add({centre - _spriteSize / 2, centre + _spriteSize / 2}, region, Engine::Color32::Of(Color()));
    }
  }
}

}  // namespace DataBinding
