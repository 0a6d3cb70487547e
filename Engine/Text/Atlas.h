#pragma once

#include <cstdint>

#include "Engine/Rendering/Sprite.h"

namespace Engine {

// Collects the pictures of letters, emoji and shapes in a few large textures, its pages. Pictures on the same page can
// be drawn together, so a screen needs few drawing calls.
class Atlas {
 public:
  static constexpr int PageSize = 1024, LargestSize = PageSize - 16;

  // The place of one picture, which is transparent white at first. Write the pixels right after Take: if you change
  // them later, the graphics device may never notice it.
  struct Room {
    TextureRegion Region;
    std::uint8_t* First;  // the upper left pixel: red, green, blue and alpha

    std::uint8_t* Pixel(int x, int y) const { return First + (y * PageSize + x) * 4; }
  };
  // Throws an ArgumentError if one of the sides is longer than LargestSize.
  static Room Take(IntVector2 size);
  // Areas of a plain colour are drawn with this white spot.
  static TextureRegion White();

  // Returns another number after the atlas was emptied. All regions that you got before then are wrong now, because
  // other pictures are put there.
  static std::uint32_t Generation() { return _generation; }
  // Called before each frame. Empties the atlas when it has grown too large. What is still shown is then drawn again,
  // but old pictures are gone, such as letters in a size that nobody uses any more.
  static void EmptyWhenFull();

 private:
  static inline std::uint32_t _generation = 1;
};

}  // namespace Engine
