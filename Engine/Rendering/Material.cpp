/*
 * Keeps the values of shader properties in a plain list and searches it by number. Names become
 * numbers through one table that the whole program shares, so the same name finds the same entry
 * in a material, in a renderer's overrides and in the global properties. Reading never adds an
 * entry, while setting does. Loading a material turns the colours from its content into such
 * entries, so they can be read only after OnLoaded.
 */
#include "Engine/Rendering/Material.h"

#include <algorithm>
#include <map>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Rendering/Sprite.h"

namespace Engine {
namespace {

const Register<Shader, ShaderVariantCollection, Material> classes;

}  // namespace

// Numbers are found faster than names, so a property such as "_Color" gets a number when it is first named.
int ShaderPropertyId(std::string_view name) {
  static std::map<std::string, int, std::less<>> ids;
  const auto known = ids.find(name);
  if (known != ids.end()) return known->second;
  // The size is read before the name is added, so the first name gets 0 and the second 1. The
  // numbers depend on the order of first use, and may differ the next time the program runs.
  const int next = static_cast<int>(ids.size());
  ids.emplace(name, next);
  return next;
}

MaterialProperties& MaterialProperties::Global() {
  static MaterialProperties global;
  return global;
}

const MaterialProperties::Value* MaterialProperties::Find(ShaderProperty property) const {
  const auto found = std::ranges::find(_values, property.Id, &Value::Id);
  return found == _values.end() ? nullptr : &*found;
}

// A new entry can move the whole list, so the returned reference only holds until the next
// property is added.
MaterialProperties::Value& MaterialProperties::At(ShaderProperty property) {
  const auto found = std::ranges::find(_values, property.Id, &Value::Id);
  return found == _values.end() ? _values.emplace_back(Value{.Id = property.Id}) : *found;
}

Vector4 MaterialProperties::GetVector(ShaderProperty property) const {
  const Value* value = Find(property);
  return value ? value->Numbers : Vector4{};
}

Color MaterialProperties::GetColor(ShaderProperty property) const {
  const Value* value = Find(property);
  return value ? Color{value->Numbers.X, value->Numbers.Y, value->Numbers.Z, value->Numbers.W} : Color{};
}

Texture* MaterialProperties::GetTexture(ShaderProperty property) const {
  const Value* value = Find(property);
  return value ? value->Picture.Get() : nullptr;
}

void MaterialProperties::SetTexture(ShaderProperty property, Texture* texture) {
  At(property).Picture = texture;
}

Vector2 MaterialProperties::GetTextureScale(ShaderProperty property) const {
  const Value* value = Find(property);
  return value ? value->Scale : Vector2{1, 1};
}

Vector2 MaterialProperties::GetTextureOffset(ShaderProperty property) const {
  const Value* value = Find(property);
  return value ? value->Offset : Vector2{};
}

void Shader::DeclareFields(Framework::Fields<Shader> fields) {
  Framework::Members<&Shading::IsLit, &Shading::HasFog, &Shading::IsTransparent, &Shading::IsAdditive,
                     &Shading::IsTwoSided, &Shading::IsOnTop, &Shading::IsMirror, &Shading::IsSliced>()(fields);
}

void Material::DeclareFields(Framework::Fields<Material> fields) {
  Framework::Members<&Material::_color, &Material::Shader, &Material::_colors>()(fields);
}

void Material::OnLoaded() {
  SetColor("_Color", _color);
  // These come second, so a "_Color" in the list replaces the one set above.
  for (const auto& [name, value] : _colors) SetColor(name, value);
}

std::unique_ptr<Material> Material::Copy() const {
  auto copy = std::make_unique<Material>();
  copy->SetName(Name());
  copy->Shader = Shader;
  // The properties already include the loaded colours, so the copy works without OnLoaded.
  static_cast<MaterialProperties&>(*copy) = *this;  // such as colours and pictures; entities can't be copied as a whole
  return copy;
}

}  // namespace Engine
