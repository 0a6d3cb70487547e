#include "Engine/Classes/Class.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/InputField.h"

namespace Engine {
namespace {

const Register<Button, InputField> classes;

}  // namespace
}  // namespace Engine
