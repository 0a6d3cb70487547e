#include "Engine.Devices/Drawing/Textures.h"

namespace Engine::Gl {
namespace {

// After how many frames an unused copy is deleted. If it were deleted at once, many textures would have to be copied
// again each time the player goes from one screen to another and back.
constexpr std::int64_t FramesToKeep = 1800;

}  // namespace

Textures::Textures() {
  constexpr std::uint8_t clear[4] = {};
  Fill(_nothing, {1, 1}, clear);
}

Textures::Copy& Textures::CopyOf(const Texture& texture) {
  Copy& copy = _copies[texture.InstanceId()];
  copy.Source = texture;
  copy.LastFrame = _frame;
  return copy;
}

void Textures::Bind(const Texture& texture) {
  Copy& copy = CopyOf(texture);
  // The device has drawn this picture itself, so there are no pixels to copy.
  if (copy.DrawnInto) return glBindTexture(GL_TEXTURE_2D, copy.DrawnInto->Picture());

  const std::size_t bytes = std::size_t{4} * texture.Size.X * texture.Size.Y;
  const bool hasPixels = bytes > 0 && texture.Pixels.size() == bytes;
  if (!hasPixels) return glBindTexture(GL_TEXTURE_2D, _nothing);
  if (copy.Version == texture.Version) return glBindTexture(GL_TEXTURE_2D, copy.Picture);

  copy.Version = texture.Version;
  Fill(copy.Picture, texture.Size, texture.Pixels.data());  // also binds it
  if (!texture.ShrinksSmoothly) return;

  // The device keeps smaller versions of the picture too, and shows the one that fits best.
  glGenerateMipmap(GL_TEXTURE_2D);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);
}

const Target& Textures::TargetOf(const RenderTexture& texture) {
  std::unique_ptr<Target>& target = CopyOf(texture).DrawnInto;
  if (!target || target->Size() != texture.Size) target = std::make_unique<Target>(texture.Size);
  return *target;
}

void Textures::ForgetUnused() {
  ++_frame;
  std::erase_if(_copies, [&](const auto& entry) {
    const Copy& copy = entry.second;
    // A picture that was drawn on the device has no other copy, so it is kept.
    const bool isUnused = !copy.DrawnInto && _frame - copy.LastFrame > FramesToKeep;
    return !copy.Source || isUnused;
  });
}

}  // namespace Engine::Gl
