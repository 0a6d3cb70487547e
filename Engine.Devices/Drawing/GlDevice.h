#pragma once

#include <functional>
#include <memory>

#include "Engine.Devices/Drawing/BlurFilter.h"
#include "Engine.Devices/Drawing/InterfacePainter.h"
#include "Engine.Devices/Drawing/Picture.h"
#include "Engine.Devices/Drawing/WorldPainter.h"
#include "Engine/Rendering/Graphics.h"

namespace Engine {

// Draws the frames of the application by OpenGL ES 3. It uses the OpenGL context that is current when it is made, and
// becomes the graphics device of the application until it is destroyed.
class GlDevice final : public IGraphicsDevice {
 public:
  GlDevice();
  ~GlDevice() override;

  // Set this to false while nobody sees the frames. Then nothing is drawn, except for the pictures that somebody has
  // requested by Graphics::Capture.
  bool IsWatched = true;
  // Each pixel has at least this many samples, which make edges smooth, even if the quality settings ask for fewer.
  int LeastSampleCount = 1;
  // Called when a frame has been drawn, to show it.
  std::function<void()> Drawn;

  Picture ReadFrame() const;
  // Copies the frame that was drawn last to the window of the current OpenGL context.
  void CopyFrameToWindow() const;

  bool BeginFrame() override;
  void Draw(const Camera& camera, const RenderQueue& queue, const RenderTexture* target) override;
  void Blur(const RenderTexture& texture, float intensity) override;
  std::vector<std::uint8_t> Read(const RenderTexture& texture) override;
  void EndFrame() override;

 private:
  void EnlargeSmallScene() const;

  Gl::Textures _textures;
  Gl::WorldPainter _world{_textures};
  Gl::InterfacePainter _interface{_textures};
  Gl::BlurFilter _blur;
  std::unique_ptr<Gl::Target> _screen;  // the frame
  std::unique_ptr<Gl::Target>
      _smallScene;             // the world, if it is drawn with fewer pixels than the screen has; otherwise null
  bool _isScreenBlank = true;  // true until a camera has drawn onto the screen in this frame
};

}  // namespace Engine
