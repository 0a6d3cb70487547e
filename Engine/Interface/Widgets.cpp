#include "Engine/Classes/FieldTypes.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/InputField.h"

namespace Engine {
namespace {

const Register<Rectangle, Image, Button, InputField> classes;

}  // namespace

void Image::DeclareFields(Framework::Fields<Image> fields) {
  fields("Sprite", &Image::_sprite);
}

void Image::SetSprite(Ref<Engine::Sprite> sprite) {
  if (sprite == _sprite) return;
  _sprite = sprite;
  SetAllDirty();
}

}  // namespace Engine
