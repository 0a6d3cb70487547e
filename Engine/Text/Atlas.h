#pragma once

#include <cstdint>

#include "Engine/Rendering/Sprite.h"

namespace Engine {

// A few textures that letters, emoji and shapes share, so that a screen is drawn in few batches.
class Atlas {
 public:
  static constexpr int PageSize = 1024, LargestSize = PageSize - 16;

  // Room for a picture, transparent white, which the caller fills at once.
  struct Room {
    TextureRegion Region;
    std::uint8_t* First;

    std::uint8_t* Pixel(int x, int y) const { return First + (y * PageSize + x) * 4; }
  };
  // Throws for what is larger than LargestSize.
  static Room Take(IntVector2 size);
  static TextureRegion White();

  // Rises when it is emptied: regions that were taken before are gone.
  static std::uint32_t Generation() { return _generation; }
  // Sizes that are no longer shown pile up, as when a window is resized.
  static void EmptyWhenFull();

 private:
  static inline std::uint32_t _generation = 1;
};

}  // namespace Engine
