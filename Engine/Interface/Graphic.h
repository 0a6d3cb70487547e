#pragma once

#include <vector>

#include "Engine/Interface/Batches.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Rendering/Sprite.h"

namespace Engine {

// What a graphic is drawn as, in its object's space: four vertices for each quad, in order around it.
class Quads {
 public:
  // Quads of one texture, up to this vertex.
  struct Run {
    Ref<Engine::Texture> Texture;
    std::uint32_t End;
  };

  std::vector<InterfaceVertex> Vertices;
  std::vector<Run> Runs;
  // Pixels of the screen for each unit: how sharp a sprite has to be.
  float Magnification = 1;

  // Lower left, upper left, upper right, lower right.
  void Add(const Rect& area, const TextureRegion& region, Color32 color);
  // In a plain colour.
  void Add(const Rect& area, Color32 color);
  void Clear();
};

// Changes the quads of the graphic on its object.
class MeshEffect : public Component {
 public:
  virtual void ModifyMesh(Quads& quads) = 0;
  void SetDirty();

  void OnEnabled() override { SetDirty(); }
  void OnDisabled() override { SetDirty(); }
  void OnAnimated() override { SetDirty(); }
};

// Something that is seen in a rectangle; an object has at most one.
class Graphic : public InterfaceComponent {
 public:
  bool RaycastTarget = true;
  Sides RaycastPadding;  // widens what is hit

  const Engine::Color& Color() const { return _color; }
  void SetColor(const Engine::Color& color);
  void SetAlpha(float alpha) { SetColor({_color.R, _color.G, _color.B, alpha}); }
  bool IsMaskable() const { return _maskable; }
  void SetMaskable(bool isMaskable);
  Engine::Material* Material() const;
  void SetMaterial(Engine::Material* material);

  // The size that it would like in a layout, negative for none; the height is asked for once the width is settled.
  virtual float PreferredSize(int /*axis*/) { return -1; }
  // Its own test of a point that lies in its rectangle.
  virtual bool IsHit(Vector2 /*local*/) const { return true; }

  // Called whenever all of it has to be drawn anew, and may take another size.
  virtual void SetAllDirty();
  void SetVerticesDirty();
  // As it is drawn, effects included; built when something has changed.
  const Quads& Mesh(float magnification = 1);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnAnimated() override { SetAllDirty(); }
  static void DeclareFields(Framework::Fields<Graphic> fields);

 protected:
  // The quads are empty. This one fills the rectangle with the colour.
  virtual void PopulateMesh(Quads& quads);

 private:
  friend class Batcher;

  Engine::Color _color;
  Ref<Engine::Material> _material;
  Quads _mesh;
  std::uint32_t _atlasGeneration = 0;
  bool _maskable = true;
  bool _isDirty = true;
  // How its vertices stand among those of the batches.
  struct Written {
    std::uint64_t Build = 0;
    std::uint32_t First = 0;
    DrawState State;

    friend bool operator==(const Written&, const Written&) = default;
  } _written;
  std::uint32_t _room = 0;  // vertices that it takes there
};

}  // namespace Engine
