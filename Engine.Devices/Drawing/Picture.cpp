/*
 * Looks up single pixels of a frame held in memory, and writes the whole frame to a PNG file.
 */
#include "Engine.Devices/Drawing/Picture.h"

#include <fmt/format.h>

#include <fstream>

#include "Engine/Rendering/Sprite.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace Engine {

// The place is counted from the lower left corner.
Color32 Picture::At(Vector2 place) const {
  const Rect all{{}, {static_cast<float>(Size.X), static_cast<float>(Size.Y)}};
  if (!all.Contains(place)) throw Framework::IndexError();
  // Rows are stored from the top, so Y is flipped: with a height of 10, Y = 0.5 gives row 9.
  const int column = static_cast<int>(place.X), rowFromTop = Size.Y - 1 - static_cast<int>(place.Y);
  return Pixels[rowFromTop * Size.X + column];
}

void Picture::SaveAsPng(const std::filesystem::path& file) const {
  std::ofstream out(file, std::ios::binary);
  out << MakePng(Size, /*channels=*/4, Pixels.data());
  // A failed opening or write leaves the stream in a failed state, so this one check after
  // flushing catches both.
  if (!out.flush()) {
    throw Framework::Error(fmt::format("The picture \"{}\" can't be written.", file.string()));
  }
}

}  // namespace Engine
