#pragma once

#include <functional>
#include <memory>

#include "Engine.Devices/Drawing/BlurFilter.h"
#include "Engine.Devices/Drawing/InterfacePainter.h"
#include "Engine.Devices/Drawing/Picture.h"
#include "Engine.Devices/Drawing/WorldPainter.h"
#include "Engine/Rendering/Graphics.h"

namespace Engine {

// Draws the application's frames with OpenGL ES 3, in the context that is current, for as long as it lives.
class GlDevice final : public IGraphicsDevice {
 public:
  GlDevice();
  ~GlDevice() override;

  // While it is off, only captures are drawn.
  bool IsWatched = true;
  // Of each pixel at least, whatever the quality says.
  int LeastSampleCount = 1;
  // Called when a frame has been drawn.
  std::function<void()> Drawn;

  // The last frame that was drawn.
  Picture ReadFrame() const;
  void CopyFrameToWindow() const;

  bool BeginFrame() override;
  void Draw(const Camera& camera, const RenderQueue& queue, const RenderTexture* target) override;
  void Blur(const RenderTexture& texture, float intensity) override;
  std::vector<std::uint8_t> Read(const RenderTexture& texture) override;
  void EndFrame() override;

 private:
  Gl::Textures _textures;
  Gl::WorldPainter _world{_textures};
  Gl::InterfacePainter _interface{_textures};
  Gl::BlurFilter _blur;
  std::unique_ptr<Gl::Target> _screen;
  std::unique_ptr<Gl::Target> _smallScene;  // where the world is drawn with fewer pixels than the screen has
  bool _isScreenBlank = true;
};

}  // namespace Engine
