#pragma once

#include "Engine/Interface/Graphic.h"

namespace Engine {

// Simple and Sliced both keep the size of a sprite's border, where it has one. Filled shows a share of the image.
enum class ImageType { Simple, Sliced, Tiled, Filled };
// Where the share grows from; Radial goes clockwise from the top.
enum class FillOrigin { Left, Right, Bottom, Top, Radial };

// Shows a sprite (see Sprite.h) in a colour, or without one the colour alone. A white image without a sprite is waiting
// for one and shows nothing.
//
//   "Image": "🎲"        "Image": { "Sprite": "box:24:8", "Color": "#4CC94F" }
class Image : public Graphic {
 public:
  Engine::Sprite* Sprite() const { return _sprite.Get(); }
  void SetSprite(Ref<Engine::Sprite> sprite);
  // Shown in the sprite's place while it is there.
  Engine::Sprite* OverrideSprite() const { return _override ? _override.Get() : _sprite.Get(); }
  void SetOverrideSprite(Ref<Engine::Sprite> sprite);

  ImageType Type() const { return _type; }
  void SetType(ImageType type) { Change(_type, type); }
  // From 0 to 1; below 1 the image is filled whatever its type. A box that is filled from a side keeps its corners.
  float FillAmount() const { return _fillAmount; }
  void SetFillAmount(float amount);
  bool PreserveAspect() const { return _preserveAspect; }
  void SetPreserveAspect(bool preserve) { Change(_preserveAspect, preserve); }
  bool FillCenter() const { return _fillCenter; }
  void SetFillCenter(bool fill) { Change(_fillCenter, fill); }

  // Gives the rectangle the sprite's size.
  void SetNativeSize();

  static void DeclareFields(Framework::Fields<Image> fields);

 protected:
  void PopulateMesh(Quads& quads) override;

 private:
  template <class T>
  void Change(T& member, T value) {
    if (std::exchange(member, value) != value) SetVerticesDirty();
  }

  Ref<Engine::Sprite> _sprite, _override;
  ImageType _type = ImageType::Simple;
  FillOrigin _fillOrigin = FillOrigin::Left;
  float _fillAmount = 1;
  bool _preserveAspect = false;
  bool _fillCenter = true;
};

// Shows a whole texture; nothing without one.
class RawImage : public Graphic {
 public:
  Engine::Texture* Texture() const { return _texture.Get(); }
  void SetTexture(Ref<Engine::Texture> texture);
  // The part of the texture that is shown, from its upper left corner; beyond 0 to 1 it repeats.
  void SetUvRect(const Rect& uv);

  static void DeclareFields(Framework::Fields<RawImage> fields);

 protected:
  void PopulateMesh(Quads& quads) override;

 private:
  Ref<Engine::Texture> _texture;
  Rect _uv{{0, 0}, {1, 1}};
};

}  // namespace Engine
