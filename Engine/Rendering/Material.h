#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/DataAsset.h"

// A material says how the surface of a thing looks. Most things need none: they are then lit, and have the colour of
// their renderer.
//
//   { "Material": { "Color": "#FFC83D", "Shader": "ShaderGlow", "Colors": { "_Skin": "Red" } } }
//
// A material can store properties of any name, but only some have an effect. The colours "_Color", "_BaseColor" and
// "_TintColor" are multiplied with each other. The picture is "_BaseMap", which may also be called "_MainTex",
// "_MainTexture" or "_DiffuseMap". In the interface, "_GrayscaleValue" takes the colour away, and "_SrcBlend" and
// "_DstBlend" are a BlendMode each.
namespace Engine {

class Texture;

// Numbers are faster to compare than names such as "_Color". A property has the same number in all shaders, as long as
// the program runs.
int ShaderPropertyId(std::string_view name);

struct ShaderProperty {
  ShaderProperty(int id) : Id(id) {}
  ShaderProperty(const char* name) : Id(ShaderPropertyId(name)) {}
  ShaderProperty(const std::string& name) : Id(ShaderPropertyId(name)) {}

  int Id;
};

// Stores the values of properties such as "_Color". Each material has its own. A renderer can have some too, which then
// count instead of those of its material. Global() has the values that are the same for all things.
//
// A number or a vector that was never set is 0, a colour is white, and a picture is null. A colour can also be read as
// a vector.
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
    Vector4 Numbers{};  // a number, a vector or a colour
    Ref<Texture> Picture{};
    Vector2 Scale{1, 1}, Offset{};
  };
  const Value* Find(ShaderProperty property) const;
  Value& At(ShaderProperty property);

  std::vector<Value> _values;
};

// Says how the colours of a picture are mixed with those behind it. There is one BlendMode for the picture, and one for
// what is behind it. Each says by what these colours are multiplied, and then both are added. If both modes are One,
// nothing is multiplied, so the picture shines.
enum class BlendMode { Zero = 0, One = 1, DestinationColor = 2, SourceAlpha = 5, OneMinusSourceAlpha = 10 };

// If the colour of a surface is not fully opaque, it is drawn as transparent even if IsTransparent is false.
struct Shading {
  bool IsLit = true;
  bool HasFog = true;
  bool IsTransparent = false;  // its picture or the colours of its corners have transparent parts
  bool IsAdditive = false;     // it shines, and makes brighter what is behind it
  bool IsTwoSided = false;     // it can also be seen from behind
  bool IsOnTop = false;        // it can be seen through things that are nearer
  bool IsMirror = false;       // it shows the global picture "_ReflectionTex", at the same place on the screen
  // The thing has a rectangular hole from top to bottom, in which one sees its inside in a flat, darker colour. Global
  // properties say where the hole is: "_PositionXZ" is its middle, and "_VectorX" and "_VectorZ" are the directions of
  // its sides. "_DistanceX" and "_DistanceZ" make the hole smaller: at 0, a side is 1 long, and at 0.5 there is no
  // hole.
  bool IsSliced = false;

  auto operator<=>(const Shading&) const = default;
};

struct Shader : DataAsset, Shading {
  static void DeclareFields(Framework::Fields<Shader> fields);
};

// A list of shaders. Content can name one, but the engine doesn't need it, so it is always empty.
struct ShaderVariantCollection : DataAsset {};

class Material : public DataAsset, public MaterialProperties {
 public:
  Ref<Engine::Shader> Shader;

  std::unique_ptr<Material> Copy() const;

  void OnLoaded() override;
  static void DeclareFields(Framework::Fields<Material> fields);

 private:
  // The colours as they stand in content. OnLoaded makes properties of them.
  Color _color;
  Framework::OrderedMap<std::string, Color> _colors;
};

}  // namespace Engine
