#pragma once

#include <cstdint>

#include "Engine/Rendering/Sprite.h"

namespace Engine {

// Collects the pictures of letters, emoji and shapes in a few large textures. Pictures in the same texture can be drawn
// together, so a screen needs few draw calls.
class Atlas {
 public:
  static constexpr int PageSize = 1024, LargestSize = PageSize - 16;

  // The place of one picture, which is transparent white at first. Write the pixels right after Take: what changes
  // later may never reach the graphics device.
  struct Room {
    TextureRegion Region;
    std::uint8_t* First;  // the upper left pixel: red, green, blue and alpha

    std::uint8_t* Pixel(int x, int y) const { return First + (y * PageSize + x) * 4; }
  };
  // Reserves the place for a picture of this size. Throws an ArgumentError if one of its sides is longer than
  // LargestSize.
  static Room Take(IntVector2 size);
  // A white spot, for areas of a plain colour.
  static TextureRegion White();

  // Changes when the atlas is emptied. Regions that were taken before then show other pictures, so take new ones.
  static std::uint32_t Generation() { return _generation; }
  // Called before each frame. Empties the atlas when it has grown too large. Otherwise, pictures that are no longer
  // shown would pile up, such as the letters of each size that a window has had.
  static void EmptyWhenFull();

 private:
  static inline std::uint32_t _generation = 1;
};

}  // namespace Engine
