#include "Engine/Rendering/Sprite.h"

#include "Engine/Classes/FieldTypes.h"

namespace Engine {
namespace {

const Register<Texture, Sprite> classes;

}  // namespace
}  // namespace Engine
