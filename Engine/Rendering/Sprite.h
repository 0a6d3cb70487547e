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
//   "box"         a white rectangle; an Image multiplies it by its colour
//   "box:24"      the same with round corners of radius 24, which stay the same in any size
//   "box:24:8"    the same with a darker lower edge, 8 high, as of a thick button
//   "ring:24:4"   only the outline of a box with round corners, 4 thick
//   "hole:24"     the opposite of "box:24": only its corners are filled
//   "circle"
//   "coin"        a file: coin.png, or coin.json with { "Sprite": "🪙" }
//                 or { "Sprite": { "Of": "frame", "Border": 16 } }
namespace Engine {

class Texture : public DataAsset {
 public:
  IntVector2 Size;
  // Red, green, blue and alpha of each pixel, beginning with the top row. The colours are not multiplied by the alpha.
  // The list is empty if only the graphics device has the pixels.
  std::vector<std::uint8_t> Pixels;
  // Grows by 1 whenever the pixels change, so that the graphics device notices it.
  std::uint32_t Version = 0;
  // Set this for a picture that is often shown much smaller than it is. Otherwise, it would look rough.
  bool ShrinksSmoothly = false;

  // Called before the texture is shown. Override this for a texture that is drawn only when it is needed.
  virtual void Prepare() {}

  static constexpr int LargestSide = 8192;  // of a picture in content, in pixels
  // Reads a PNG or JPEG file. Returns false if it is broken or of another kind, or if the picture is wider or higher
  // than `largestSide`.
  bool Read(std::string_view file, int largestSide);
  bool ReadBytes(std::string_view file) override { return Read(file, LargestSide); }
};

// Returns a PNG file with these pixels, the top row first. Each has one byte for red, green and blue, and a fourth for
// alpha if there are 4 channels instead of 3.
std::string MakePng(IntVector2 size, int channels, const void* pixels);

// A part of a texture, given by two corners. (0, 0) is the upper left corner of the whole texture, and (1, 1) its lower
// right one.
struct TextureRegion {
  Engine::Texture* Texture = nullptr;
  Vector2 TopLeft{0, 0}, BottomRight{1, 1};
};

// A picture that can be shown on a screen and in the world.
class Sprite : public DataAsset {
 public:
  // Returns the sprite of an emoji or a shape, such as "🎲" or "box:24". It is never destroyed. Returns null if the
  // name is neither.
  static Sprite* Named(std::string_view name);
  // Makes a sprite that shows a whole texture. The texture belongs to the caller.
  static std::unique_ptr<Sprite> Of(Texture& texture);

  Vector2 Size;  // in pixels
  float PixelsPerUnit = 100;
  // The edges that keep their size when the sprite is stretched, such as round corners.
  Sides Border;

  // Returns where in a texture the pixels of the sprite are. Emoji and shapes are drawn when they are needed, with more
  // pixels for a higher magnification. They may get to another place later, so call this again in each frame.
  TextureRegion Region(float magnification = 1) const;
  // An Image never stretches an emoji.
  bool IsEmoji() const { return _original ? _original->IsEmoji() : _kind == Kind::Emoji; }

  // Shows the whole picture of a PNG or JPEG file. Returns false where Texture::Read does.
  bool Read(std::string_view file, int largestSide);
  bool ReadText(std::string_view name) override;
  bool ReadBytes(std::string_view file) override { return Read(file, Texture::LargestSide); }
  void OnLoaded() override;
  static void DeclareFields(Framework::Fields<Sprite> fields);

 private:
  enum class Kind { Picture, Emoji, Box };

  bool ReadEmoji(std::string_view name);
  bool ReadShape(std::string_view name);
  TextureRegion BoxRegion(float magnification) const;
  TextureRegion DrawBox(float scale) const;
  // The colour of a pixel of a shape. Both numbers are from 0 to 1.
  struct ShapePixel {
    float Brightness, Alpha;
  };
  ShapePixel ShapePixelAt(Vector2 point, float scale) const;

  Kind _kind = Kind::Picture;
  Ref<Sprite> _original;  // another sprite, whose picture this one shows
  Ref<Texture> _texture;
  std::unique_ptr<Texture> _ownTexture;
  std::uint32_t _glyph = 0;  // the emoji's number in the font
  // Of a shape: the radius of its corners, the height of its darker edge, and how thick its outline is.
  float _radius = 0, _edge = 0, _ring = 0;
  bool _isHole = false;
};

}  // namespace Engine
