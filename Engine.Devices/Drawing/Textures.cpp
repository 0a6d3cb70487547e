#include "Engine.Devices/Drawing/Textures.h"

namespace Engine::Gl {
namespace {

// Of what is hidden. Showing it again sends it anew, which is too much work for each change between two screens.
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
  if (copy.DrawnInto) return glBindTexture(GL_TEXTURE_2D, copy.DrawnInto->Picture());
  const std::size_t bytes = std::size_t{4} * texture.Size.X * texture.Size.Y;
  if (bytes == 0 || texture.Pixels.size() != bytes) return glBindTexture(GL_TEXTURE_2D, _nothing);
  if (copy.Version == texture.Version) return glBindTexture(GL_TEXTURE_2D, copy.Picture);
  copy.Version = texture.Version;
  Fill(copy.Picture, texture.Size, texture.Pixels.data());
  if (!texture.ShrinksSmoothly) return;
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
    return !copy.Source || (!copy.DrawnInto && _frame - copy.LastFrame > FramesToKeep);
  });
}

}  // namespace Engine::Gl
