/*
 * Registers the widget classes, so that they can be found by name, and ties field names to the
 * members of Text, Rectangle and Image.
 */
#include "Engine/Classes/FieldTypes.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/InputField.h"
#include "Engine/Interface/Text.h"
#include "Engine/Interface/ValueWidget.h"

namespace Engine {
namespace {

const Register<Rectangle, Image, Text, Button, InputField, Slider, Toggle, Dropdown> classes;

}  // namespace

void Text::DeclareFields(Framework::Fields<Text> fields) {
  fields("Text", &Text::_text);
}

void Rectangle::DeclareFields(Framework::Fields<Rectangle> fields) {
  fields("AnchorMin", &Rectangle::AnchorMin);
  fields("AnchorMax", &Rectangle::AnchorMax);
  fields("Size", &Rectangle::Size);
}

void Image::DeclareFields(Framework::Fields<Image> fields) {
  fields("Sprite", &Image::_sprite);
}

void Image::SetSprite(Ref<Engine::Sprite> sprite) {
  // Setting the same sprite again must not mark the image as dirty, or it would be built anew for
  // nothing.
  if (sprite == _sprite) return;
  _sprite = sprite;
  SetAllDirty();
}

}  // namespace Engine
