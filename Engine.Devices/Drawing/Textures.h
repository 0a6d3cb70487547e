#pragma once

#include <memory>
#include <optional>
#include <unordered_map>

#include "Engine.Devices/Drawing/GlObjects.h"
#include "Engine/Rendering/RenderTexture.h"

namespace Engine::Gl {

// Keeps copies of textures on the graphics device. A copy that wasn't used for a while is deleted.
class Textures {
 public:
  Textures();

  // Makes this the texture that is drawn next. Copies its pixels to the device first if they have changed. A texture
  // without pixels is drawn as invisible.
  void Bind(const Texture& texture);
  // Returns the picture on the graphics device into which this RenderTexture is drawn.
  const Target& TargetOf(const RenderTexture& texture);
  // Call this once a frame. Deletes the device's copies of textures that weren't used for a while. They are copied
  // again when they are needed. But the picture of a RenderTexture was drawn by the device, and there is no other copy
  // of it. So it is kept as long as the texture exists.
  void ForgetUnused();

 private:
  struct Copy {
    Ref<const Texture> Source;
    std::optional<std::uint32_t> Version;
    TextureName Picture;
    std::unique_ptr<Target> DrawnInto;  // null unless it is drawn on the device
    std::int64_t LastFrame = 0;         // the last frame in which it was used
  };
  Copy& CopyOf(const Texture& texture);

  std::unordered_map<std::uint64_t, Copy> _copies;
  std::int64_t _frame = 0;
  TextureName _nothing;  // an invisible pixel
};

}  // namespace Engine::Gl
