#pragma once

#include "Engine/Geometry/Vectors.h"

namespace Engine {

// Places on the screen are counted in pixels from its lower left corner. A window keeps these values up to date.
// Without a window, the screen has the size of a phone for which the game is laid out.
struct Screen {
  static constexpr IntVector2 DefaultSize{1080, 1920};

  // How many pixels at each edge may be hidden by a notch or a rounded corner.
  struct Margins {
    float Left, Bottom, Right, Top;

    bool operator==(const Margins&) const = default;
  };

  static inline IntVector2 Size = DefaultSize;
  static inline Margins Unsafe{};
  // If this is false, the system keeps the screen on even if nobody touches it.
  static inline bool MaySleep = true;
  // True while a loading screen hides the game. Frames then follow each other quickly, so that loading ends sooner,
  // and the window shows only some of them.
  static inline bool IsCovered = false;

  static Vector2 Extent() { return {static_cast<float>(Size.X), static_cast<float>(Size.Y)}; }
  static bool IsUpright() { return Size.Y >= Size.X; }
};

}  // namespace Engine
