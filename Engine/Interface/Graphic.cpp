#include "Engine/Interface/Graphic.h"

#include "Engine/Interface/Layout.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Text/Atlas.h"

namespace Engine {

Color32 Color32::Of(const Color& color) {
  const auto channel = [](float value) {
    // Negative numbers become 0, and so does NaN, for which `value > 0` is false.
    return static_cast<std::uint8_t>(value > 0 ? std::min(value, 1.f) * 255 + 0.5f : 0);
  };
  return {channel(color.R), channel(color.G), channel(color.B), channel(color.A)};
}

void Quads::Add(const Rect& area, const TextureRegion& region, Color32 color) {
  if (!region.Texture) return;

  // In a texture, Y counts from above.
  const InterfaceVertex corners[] = {{area.Min, {region.TopLeft.X, region.BottomRight.Y}, color},
                                     {{area.Min.X, area.Max.Y}, region.TopLeft, color},
                                     {area.Max, {region.BottomRight.X, region.TopLeft.Y}, color},
                                     {{area.Max.X, area.Min.Y}, region.BottomRight, color}};
  for (const InterfaceVertex& corner : corners) Vertices.push_back(corner);

  // Quads that follow each other and have the same texture are one run.
  if (Runs.empty() || Runs.back().Texture.Get() != region.Texture) Runs.push_back({region.Texture, 0});
  Runs.back().End = static_cast<std::uint32_t>(Vertices.size());
}

void Quads::Add(const Rect& area, Color32 color) {
  Add(area, Atlas::White(), color);
}

void Quads::Clear() {
  Vertices.clear();
  Runs.clear();
}

void MeshEffect::SetDirty() {
  const Rectangle* const rectangle = Owner().Rectangle();
  if (rectangle && rectangle->Components.Graphic) rectangle->Components.Graphic->SetVerticesDirty();
}

void Graphic::DeclareFields(Framework::Fields<Graphic> fields) {
  fields("Color", &Graphic::_color);
  fields("Material", &Graphic::_material);
  fields("RaycastTarget", &Graphic::RaycastTarget);
  fields("RaycastPadding", &Graphic::RaycastPadding);
  fields("Maskable", &Graphic::_maskable);
}

void Graphic::SetColor(const Engine::Color& color) {
  if (color == _color) return;
  _color = color;
  SetVerticesDirty();
}

Material* Graphic::Material() const {
  return _material.Get();
}

void Graphic::SetMaterial(Engine::Material* material) {
  _material = material;
  SetVerticesDirty();
}

void Graphic::SetMaskable(bool isMaskable) {
  if (isMaskable == _maskable) return;
  _maskable = isMaskable;
  SetVerticesDirty();
}

void Graphic::SetVerticesDirty() {
  _isDirty = true;
  if (Engine::Rectangle* const rectangle = Owner().Rectangle()) rectangle->MarkChanged();
}

void Graphic::SetAllDirty() {
  SetVerticesDirty();
  if (Engine::Rectangle* const rectangle = Owner().Rectangle()) Layout::MarkDirty(*rectangle);
}

void Graphic::OnEnabled() {
  Enter(&Engine::Rectangle::KnownComponents::Graphic);
  SetAllDirty();
}

void Graphic::OnDisabled() {
  Leave(&Engine::Rectangle::KnownComponents::Graphic);
  Layout::MarkDirty(Rectangle());
}

void Graphic::PopulateMesh(Quads& quads) {
  quads.Add(Rectangle().Area(), Color32::Of(_color));
}

// The quads show parts of the atlas, so they are made anew when its pictures have moved.
const Quads& Graphic::Mesh(float magnification) {
  const bool isUpToDate = !_isDirty && _mesh.Magnification == magnification && _atlasGeneration == Atlas::Generation();
  if (isUpToDate) return _mesh;

  _isDirty = false;
  _atlasGeneration = Atlas::Generation();
  _written.Build = 0;  // tells the Batcher that its copy is out of date
  _mesh.Clear();
  _mesh.Magnification = magnification;

  // An effect is, for example, a gradient. If it throws an error, this is logged, and the rest of the interface is
  // still drawn.
  const auto makeQuads = [&] {
    PopulateMesh(_mesh);
    for (const auto& component : Owner().Components()) {
      // These two are no effects. To know this without a cast saves time.
      if (component.get() == this || component.get() == Owner().Rectangle()) continue;
      auto* const effect = dynamic_cast<MeshEffect*>(component.get());
      if (effect && effect->IsEnabled()) effect->ModifyMesh(_mesh);
    }
  };
  Guard(makeQuads, this);
  return _mesh;
}

}  // namespace Engine
