#pragma once

#include <vector>

#include "Engine/Interface/Batches.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Rendering/Sprite.h"

namespace Engine {

// What a graphic consists of: quads, which are rectangles with a texture. Each is stored as four vertices, one for each
// corner. Their positions are relative to the object.
class Quads {
 public:
  // Several quads in a row that have the same texture. They end before the vertex with the number `End`.
  struct Run {
    Ref<Engine::Texture> Texture;
    std::uint32_t End;
  };

  std::vector<InterfaceVertex> Vertices;
  std::vector<Run> Runs;
  // How many pixels of the screen one unit takes up. Letters and sprites are drawn as sharp as this requires.
  float Magnification = 1;

  // The part of the texture is multiplied by the colour. The vertices are lower left, upper left, upper right and lower
  // right.
  void Add(const Rect& area, const TextureRegion& region, Color32 color);
  void Add(const Rect& area, Color32 color);
  void Clear();
};

// The base of effects, such as a gradient, that change how the graphic on the same object looks.
class MeshEffect : public Component {
 public:
  // Override this to change the quads, which are the rectangles with a texture that the graphic consists of.
  virtual void ModifyMesh(Quads& quads) = 0;
  void SetDirty();

  void OnEnabled() override { SetDirty(); }
  void OnDisabled() override { SetDirty(); }
  void OnAnimated() override { SetDirty(); }
};

// The base of all that can be seen in the interface, such as Image and Text. An object has at most one graphic.
class Graphic : public InterfaceComponent {
 public:
  bool RaycastTarget = true;
  Sides RaycastPadding;  // a finger also hits the graphic this far outside its rectangle

  const Engine::Color& Color() const { return _color; }
  void SetColor(const Engine::Color& color);
  void SetAlpha(float alpha) { SetColor({_color.R, _color.G, _color.B, alpha}); }
  bool IsMaskable() const { return _maskable; }
  void SetMaskable(bool isMaskable);
  Engine::Material* Material() const;
  void SetMaterial(Engine::Material* material);

  // Returns the width (axis 0) or height (axis 1) that the graphic needs, or a negative number if any size will do.
  // When a layout asks for the height, the width is already decided.
  virtual float PreferredSize(int /*axis*/) { return -1; }
  // Override this for a graphic that doesn't fill its rectangle, such as a round one.
  virtual bool IsHit(Vector2 /*local*/) const { return true; }

  // Call this after a change by which the graphic may need another size, such as a longer text.
  virtual void SetAllDirty();
  // Call this after a change that leaves the size as it is, such as another colour.
  void SetVerticesDirty();
  // Returns the quads after all effects have changed them. They are only made again if something is new.
  const Quads& Mesh(float magnification = 1);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnAnimated() override { SetAllDirty(); }
  static void DeclareFields(Framework::Fields<Graphic> fields);

 protected:
  // Adds what the graphic shows to `quads`, which is empty at first. This base class fills the rectangle with the
  // graphic's colour.
  virtual void PopulateMesh(Quads& quads);

 private:
  friend class Batcher;

  Engine::Color _color;
  Ref<Engine::Material> _material;
  Quads _mesh;
  std::uint32_t _atlasGeneration = 0;
  bool _maskable = true;
  bool _isDirty = true;
  // The Batcher, which draws the interface, notes here where in its list it has put the graphic's vertices, and how
  // they were drawn. If nothing of this is different in the next frame, it doesn't write them again.
  struct Written {
    std::uint64_t Build = 0;
    std::uint32_t First = 0;
    DrawState State;

    friend bool operator==(const Written&, const Written&) = default;
  } _written;
  std::uint32_t _room = 0;  // how many vertices are reserved there, which may be more than the graphic has
};

}  // namespace Engine
