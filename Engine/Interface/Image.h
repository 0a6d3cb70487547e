#pragma once

#include "Engine/Interface/Graphic.h"

namespace Engine {

// How an image fits its sprite into its rectangle. Tiled repeats the sprite. The others all do the same: they stretch
// the sprite, but not its border, so that the corners of a button stay round.
enum class ImageType { Simple, Sliced, Tiled, Filled };
// The side at which an image begins if only a part of it is shown. Radial shows a piece of a pie, which begins at the
// top and grows clockwise.
enum class FillOrigin { Left, Right, Bottom, Top, Radial };

// Shows a sprite (see Sprite.h), multiplied by the image's colour. Without a sprite, it shows a rectangle of this
// colour. Only if the colour is white, nothing is shown: such an image usually waits for code to set its sprite.
class Image : public Graphic {
 public:
  Engine::Sprite* Sprite() const { return _sprite.Get(); }
  void SetSprite(Ref<Engine::Sprite> sprite);
  // The override sprite is shown instead of the normal one as long as it exists.
  Engine::Sprite* OverrideSprite() const { return _override ? _override.Get() : _sprite.Get(); }
  void SetOverrideSprite(Ref<Engine::Sprite> sprite);

  ImageType Type() const { return _type; }
  void SetType(ImageType type) { Change(_type, type); }
  // How much of the image is shown, from 0 to 1. An image with a border gets shorter and keeps its round corners, as a
  // progress bar does. Any other image is cut off.
  float FillAmount() const { return _fillAmount; }
  void SetFillAmount(float amount);
  bool PreserveAspect() const { return _preserveAspect; }
  void SetPreserveAspect(bool preserve) { Change(_preserveAspect, preserve); }
  bool FillCenter() const { return _fillCenter; }
  void SetFillCenter(bool fill) { Change(_fillCenter, fill); }

  // Makes the rectangle as large as the sprite.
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

// Shows a texture that isn't a sprite, such as a picture that a camera draws. Without a texture, nothing is shown.
class RawImage : public Graphic {
 public:
  Engine::Texture* Texture() const { return _texture.Get(); }
  void SetTexture(Ref<Engine::Texture> texture);
  // (0, 0) is the upper left corner of the texture, and (1, 1) its lower right one. Beyond 1, the texture repeats: up
  // to (2, 1), it is shown twice side by side.
  void SetUvRect(const Rect& uv);

  static void DeclareFields(Framework::Fields<RawImage> fields);

 protected:
  void PopulateMesh(Quads& quads) override;

 private:
  Ref<Engine::Texture> _texture;
  Rect _uv{{0, 0}, {1, 1}};
};

}  // namespace Engine
