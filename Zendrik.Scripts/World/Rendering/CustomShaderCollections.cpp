/*
 * Registers the asset class and ties each field name to its member. The names are separate
 * strings, so renaming a member in C++ leaves them as they are.
 */
#include "Zendrik.Scripts/World/Rendering/CustomShaderCollections.h"

#include "Engine/Classes/FieldTypes.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<CustomShaderCollections> classes;

}  // namespace

void CustomShaderCollections::DeclareFields(Framework::Fields<CustomShaderCollections> fields) {
  fields("ShadersCollection", &CustomShaderCollections::ShadersCollection);
  fields("ShadersToWarmUp", &CustomShaderCollections::ShadersToWarmUp);
  fields("PropsMesh", &CustomShaderCollections::PropsMesh);
}

}  // namespace Zendrik::Game
