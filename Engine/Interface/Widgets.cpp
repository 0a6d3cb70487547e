#include "Engine/Classes/Class.h"
#include "Engine/Classes/FieldTypes.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/InputField.h"
#include "Engine/Interface/Text.h"
#include "Engine/Interface/ValueWidget.h"

namespace Engine {
namespace {

const Register<Button, InputField, Text, Slider, Toggle, Dropdown> classes;

}  // namespace

void Text::DeclareFields(Framework::Fields<Text> fields) {
  fields("Text", &Text::_text);
}

}  // namespace Engine
