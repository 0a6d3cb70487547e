#pragma once

#include "Engine/Geometry/Vectors.h"

namespace Engine {

// What the game is shown on. Places on it are pixels from its lower left corner. A window keeps the values up to date;
// without one they are those of the phone that the game is laid out for.
struct Screen {
  static constexpr IntVector2 DefaultSize{1080, 1920};

  // What notches and rounded corners take from each edge, in pixels.
  struct Margins {
    float Left, Bottom, Right, Top;

    bool operator==(const Margins&) const = default;
  };

  static inline IntVector2 Size = DefaultSize;
  static inline Margins Unsafe{};
  static inline bool MaySleep = true;
  // While something hides the game that is being loaded, frames aren't held back, and a window shows only some of them.
  static inline bool IsCovered = false;

  static Vector2 Extent() { return {static_cast<float>(Size.X), static_cast<float>(Size.Y)}; }
  static bool IsUpright() { return Size.Y >= Size.X; }
};

}  // namespace Engine
