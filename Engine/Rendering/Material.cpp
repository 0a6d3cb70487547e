#include "Engine/Rendering/Material.h"

#include <map>

#include "Engine/Classes/FieldTypes.h"

namespace Engine {
namespace {

const Register<Shader, ShaderVariantCollection, Material> classes;

}  // namespace

void Material::DeclareFields(Framework::Fields<Material> fields) {
  fields("Shader", &Material::Shader);
}

int ShaderPropertyId(std::string_view name) {
  static std::map<std::string, int, std::less<>> ids;
  const auto known = ids.find(name);
  return known != ids.end() ? known->second : ids.emplace(name, static_cast<int>(ids.size())).first->second;
}

}  // namespace Engine
