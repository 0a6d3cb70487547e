#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Content/DataAsset.h"
#include "Engine/Geometry/Rect.h"

// Pictures. Content names a sprite in one of these ways:
//
//   "🎲"          an emoji
//   "box"         a white rectangle, which an Image gives its colour
//   "box:24"      with corners of that radius, whatever its size
//   "box:24:8"    and a darker lower edge of that height
//   "ring:24:4"   the outline of such a box, so thick
//   "hole:24"     the corners around such a box
//   "circle"
//   "coin"        a file: coin.png, or coin.json with { "Sprite": "🪙" }
//                 or { "Sprite": { "Of": "frame", "Border": 16 } }
namespace Engine {

class Texture : public DataAsset {
 public:
  IntVector2 Size;
  // Red, green, blue and alpha (not multiplied in), the top row first. Empty where only the graphics device has them.
  std::vector<std::uint8_t> Pixels;
  // Rises whenever the pixels change.
  std::uint32_t Version = 0;
  // For what is also shown much smaller than it is.
  bool ShrinksSmoothly = false;

  // Called before it is shown, for those that only then fill in their pixels.
  virtual void Prepare() {}

  // Of a PNG or JPEG file; false when it is broken.
  bool ReadBytes(std::string_view bytes) override;
};

// A part of a texture. U runs from left to right, V from the top row down, both from 0 to 1.
struct TextureRegion {
  Engine::Texture* Texture = nullptr;
  Vector2 TopLeft{0, 0}, BottomRight{1, 1};
};

class Sprite : public DataAsset {
 public:
  // An emoji or a shape by its name, for the whole run; null when the name is neither.
  static Sprite* Named(std::string_view name);
  // The whole of a texture that somebody else keeps.
  static std::unique_ptr<Sprite> Of(Texture& texture);

  Vector2 Size;  // in pixels
  float PixelsPerUnit = 100;
  // What keeps its size when the sprite is stretched.
  Sides Border;

  // Where its pixels are. Emoji and shapes are drawn at the first call, magnified so much; ask anew for each frame.
  TextureRegion Region(float magnification = 1) const;
  // An emoji is never stretched.
  bool IsEmoji() const { return _of ? _of->IsEmoji() : _kind == Kind::Emoji; }

  bool ReadText(std::string_view name) override;
  bool ReadBytes(std::string_view bytes) override;
  void OnLoaded() override;
  static void DeclareFields(Framework::Fields<Sprite> fields);

 private:
  enum class Kind { Picture, Emoji, Box };

  bool ReadEmoji(std::string_view name);
  bool ReadShape(std::string_view name);
  TextureRegion BoxRegion(float magnification) const;
  TextureRegion DrawBox(float scale) const;

  Kind _kind = Kind::Picture;
  Ref<Sprite> _of;
  Ref<Texture> _texture;
  std::unique_ptr<Texture> _ownTexture;
  std::uint32_t _glyph = 0;
  float _radius = 0, _edge = 0, _ring = 0;
  bool _isHole = false;
};

}  // namespace Engine
