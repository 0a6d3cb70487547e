#pragma once

#include <cstdint>
#include <filesystem>
#include <vector>

#include "Engine/Interface/Batches.h"

namespace Engine {

// What was on the screen.
struct Picture {
  IntVector2 Size;
  std::vector<Color32> Pixels;  // the top row first

  // From the lower left corner, as places on the screen are; throws outside.
  Color32 At(Vector2 place) const;
  // Throws when the file can't be written.
  void SaveAsPng(const std::filesystem::path& file) const;
};

}  // namespace Engine
