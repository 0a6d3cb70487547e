#pragma once

#include <cstdint>
#include <filesystem>
#include <vector>

#include "Engine/Interface/Batches.h"

namespace Engine {

// The pixels of a frame.
struct Picture {
  IntVector2 Size;
  std::vector<Color32> Pixels;  // the top row first

  // Like all places on the screen, this one is counted from the lower left corner. Throws if it is outside the picture.
  Color32 At(Vector2 place) const;
  // Throws an error if the file can't be written.
  void SaveAsPng(const std::filesystem::path& file) const;
};

}  // namespace Engine
