#pragma once

#include <memory>
#include <optional>
#include <unordered_map>

#include "Engine.Devices/Drawing/GlObjects.h"
#include "Engine/Rendering/RenderTexture.h"

namespace Engine::Gl {

// The device's copies of the engine's textures. Those that are no longer shown go after a while.
class Textures {
 public:
  Textures();

  // Sends its pixels first where they have changed. One that has none shows nothing.
  void Bind(const Texture& texture);
  const Target& TargetOf(const RenderTexture& texture);
  // Once a frame. What was drawn on the device is nowhere else, and stays for as long as its texture.
  void ForgetUnused();

 private:
  struct Copy {
    Ref<const Texture> Source;
    std::optional<std::uint32_t> Version;
    TextureName Picture;
    std::unique_ptr<Target> DrawnInto;
    std::int64_t LastFrame = 0;  // that used it
  };
  Copy& CopyOf(const Texture& texture);

  std::unordered_map<std::uint64_t, Copy> _copies;
  std::int64_t _frame = 0;
  TextureName _nothing;
};

}  // namespace Engine::Gl
