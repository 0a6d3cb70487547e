#pragma once

#include <string_view>

#include "Engine/Content/DataAsset.h"

namespace Engine {

// A program of the graphics device.
struct Shader : DataAsset {};

// Shaders with the variants that are needed of them.
struct ShaderVariantCollection : DataAsset {};

// The look of a surface: a shader and the values of its properties.
struct Material : DataAsset {
  Ref<Engine::Shader> Shader;

  static void DeclareFields(Framework::Fields<Material> fields);
};

// The number that stands for a property of that name in every shader; the same for the whole run.
int ShaderPropertyId(std::string_view name);

}  // namespace Engine
