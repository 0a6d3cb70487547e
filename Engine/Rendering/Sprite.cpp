#include "Engine/Rendering/Sprite.h"

namespace Engine {
namespace {

const Register<Texture, Sprite> classes;

}  // namespace
}  // namespace Engine
