#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/DataAsset.h"

// The look of a surface. Most things need no material: without one they are lit, and have their renderer's colour.
//
//   { "Material": { "Color": "#FFC83D", "Shader": "ShaderGlow", "Colors": { "_Skin": "Red" } } }
//
// Any property can be stored and read back. Those that show are the colours "_Color", "_BaseColor" and "_TintColor",
// which multiply, the picture "_BaseMap", also known as "_MainTex", "_MainTexture" and "_DiffuseMap", and in the
// interface "_GrayscaleValue" with "_SrcBlend" and "_DstBlend".
namespace Engine {

class Texture;

// The number that stands for a property of that name in every shader; the same for the whole run.
int ShaderPropertyId(std::string_view name);

// A property, by its name or its number.
struct ShaderProperty {
  ShaderProperty(int id) : Id(id) {}
  ShaderProperty(const char* name) : Id(ShaderPropertyId(name)) {}
  ShaderProperty(const std::string& name) : Id(ShaderPropertyId(name)) {}

  int Id;
};

// Values by property: of a material, of one renderer over its material's, or of all shaders. A colour is a vector too.
// What was never set reads as zero, as white, or as no picture at a scale of one.
class MaterialProperties {
 public:
  static MaterialProperties& Global();

  bool IsEmpty() const { return _values.empty(); }
  bool Has(ShaderProperty property) const { return Find(property) != nullptr; }
  void Clear() { *this = {}; }

  float GetFloat(ShaderProperty property) const { return GetVector(property).X; }
  void SetFloat(ShaderProperty property, float value) { SetVector(property, {value, 0, 0, 0}); }
  Vector4 GetVector(ShaderProperty property) const;
  void SetVector(ShaderProperty property, const Vector4& value) { At(property).Numbers = value; }
  Color GetColor(ShaderProperty property) const;
  void SetColor(ShaderProperty property, const Color& value) {
    SetVector(property, {value.R, value.G, value.B, value.A});
  }

  Texture* GetTexture(ShaderProperty property) const;
  void SetTexture(ShaderProperty property, Texture* texture);
  Vector2 GetTextureScale(ShaderProperty property) const;
  void SetTextureScale(ShaderProperty property, Vector2 scale) { At(property).Scale = scale; }
  Vector2 GetTextureOffset(ShaderProperty property) const;
  void SetTextureOffset(ShaderProperty property, Vector2 offset) { At(property).Offset = offset; }

 private:
  struct Value {
    int Id = 0;
    Vector4 Numbers{};
    Ref<Texture> Picture{};
    Vector2 Scale{1, 1}, Offset{};
  };
  const Value* Find(ShaderProperty property) const;
  Value& At(ShaderProperty property);

  std::vector<Value> _values;
};

// What the colours of a picture, and of what lies behind it, are multiplied by before they are added. Where a picture
// is transparent, it leaves what is behind it alone in any case.
enum class BlendMode { Zero = 0, One = 1, DestinationColor = 2, SourceAlpha = 5, OneMinusSourceAlpha = 10 };

// How a surface is drawn. One that is less than opaque is blended whatever its shader says.
struct Shading {
  bool IsLit = true;
  bool HasFog = true;
  bool IsTransparent = false;  // by its picture or its corners' colours
  bool IsAdditive = false;     // light that adds to what is behind it
  bool IsTwoSided = false;
  bool IsOnTop = false;   // of what is nearer
  bool IsMirror = false;  // shows some of the global picture "_ReflectionTex", as that lies over the screen
  // Left out above a rectangle on the ground, which global values give: its middle "_PositionXZ", its axes "_VectorX"
  // and "_VectorZ", and in "_DistanceX" and "_DistanceZ" 0.5 less half of its sides. Where a solid is cut, its inside
  // shows flat and darker.
  bool IsSliced = false;

  auto operator<=>(const Shading&) const = default;
};

struct Shader : DataAsset, Shading {
  static void DeclareFields(Framework::Fields<Shader> fields);
};

// Shaders with the variants that are needed of them.
struct ShaderVariantCollection : DataAsset {};

class Material : public DataAsset, public MaterialProperties {
 public:
  Ref<Engine::Shader> Shader;

  // With the values that it has now.
  std::unique_ptr<Material> Copy() const;

  void OnLoaded() override;
  static void DeclareFields(Framework::Fields<Material> fields);

 private:
  // As authored.
  Color _color;
  Framework::OrderedMap<std::string, Color> _colors;
};

}  // namespace Engine
