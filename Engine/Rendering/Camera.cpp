#include "Engine/Rendering/Camera.h"

#include "Engine/Classes/Class.h"

namespace Engine {
namespace {

const Register<Camera> classes;

}  // namespace
}  // namespace Engine
