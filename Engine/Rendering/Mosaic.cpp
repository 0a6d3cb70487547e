/*
 * Paints blocks of colour into the pixels of a texture when it is loaded. The size is fixed in the
 * constructor, and OnLoaded starts from transparent pixels.
 */
#include "Engine/Rendering/Mosaic.h"

#include <algorithm>

#include "Engine/Classes/Class.h"

namespace Engine {
namespace {

const Register<Mosaic> classes;

constexpr int MosaicCells = 16, PixelsOfCell = 8;

}  // namespace

Mosaic::Mosaic() {
  Size = {MosaicCells * PixelsOfCell, MosaicCells * PixelsOfCell};
}

void Mosaic::OnLoaded() {
  Pixels.assign(Size.X * Size.Y * 4, 0);
  // Only the blocks of the other mosaic are used, so it needn't be painted yet, and its own With
  // isn't followed.
  if (With) Paint(With->Blocks);
  Paint(Blocks);
  ++Version;
}

void Mosaic::Paint(const std::vector<Block>& blocks) {
  const auto pixelAt = [](std::int64_t cell) { return std::clamp<std::int64_t>(cell, 0, MosaicCells) * PixelsOfCell; };
  const auto byte = [](float share) { return static_cast<std::uint8_t>(std::clamp(share, 0.f, 1.f) * 255 + 0.5f); };
  for (const auto& [color, left, top, width, height] : blocks) {
    const std::uint8_t pixel[] = {byte(color.R), byte(color.G), byte(color.B), byte(color.A)};
    for (auto y = pixelAt(top); y < pixelAt(std::int64_t{top} + height); ++y) {
      // With left 4 and width 9, x runs from 32 to 103.
      for (auto x = pixelAt(left); x < pixelAt(std::int64_t{left} + width); ++x) {
        std::ranges::copy(pixel, Pixels.begin() + (y * Size.X + x) * 4);
      }
    }
  }
}

}  // namespace Engine
