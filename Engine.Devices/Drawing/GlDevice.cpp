#include "Engine.Devices/Drawing/GlDevice.h"

#include <GLES2/gl2ext.h>

#include <algorithm>

#include "Engine/Application/Device.h"
#include "Engine/Application/Screen.h"
#include "Engine/Interface/Batches.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Quality.h"

namespace Engine {
namespace {

constexpr Color ColorWithoutCamera{0, 0, 0, 1};  // the screen is black if no camera draws onto it

// The depth buffer is cleared too, so that nothing that was drawn before can hide what is drawn next.
void ClearTarget(const Color& color) {
  glDepthMask(GL_TRUE);
  glClearColor(color.R, color.G, color.B, color.A);
  glClear(GL_DEPTH_BUFFER_BIT | GL_COLOR_BUFFER_BIT);
}

}  // namespace

GlDevice::GlDevice() {
  glDepthFunc(GL_LEQUAL);  // of two things at the same distance, the later one is seen
  // Some drivers give a window for which OpenGL ES converts all colours to sRGB. Ours are sRGB already, and would
  // become pale. A driver that doesn't know this switch ignores it.
  glDisable(GL_FRAMEBUFFER_SRGB_EXT);
  DeviceInfo::Current().GraphicsDevice = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  DeviceInfo::Current().GraphicsVendor = reinterpret_cast<const char*>(glGetString(GL_VENDOR));
  Graphics::Current().Device = this;
}

GlDevice::~GlDevice() {
  Graphics::Current().Device = nullptr;
}

bool GlDevice::BeginFrame() {
  _textures.ForgetUnused();
  _world.ForgetDestroyed();
  if (!IsWatched) return false;  // nobody will see the frame

  // The window or the quality settings may have changed since the last frame.
  const int samples = std::max(LeastSampleCount, Quality::Pipeline().SampleCount);
  const bool isScreenUpToDate = _screen && _screen->Size() == Screen::Size && _screen->Samples() == samples;
  if (!isScreenUpToDate) _screen = std::make_unique<Gl::Target>(Screen::Size, samples);

  // With a low quality, the world is drawn with fewer pixels than the interface. But a scene that is part of the
  // interface, such as a model behind buttons, stays as sharp as that.
  const float scale = Quality::IsSceneInterface ? 1 : Quality::Pipeline().RenderScale;
  const IntVector2 smallSize{static_cast<int>(Screen::Extent().X * scale),
                             static_cast<int>(Screen::Extent().Y * scale)};
  if (scale >= 1) {
    _smallScene.reset();
  } else if (!_smallScene || _smallScene->Size() != smallSize) {
    _smallScene = std::make_unique<Gl::Target>(smallSize);
  }

  _isScreenBlank = true;
  // This call finds out which pictures of 3D models have to be drawn before the interface.
  BuildInterfaceBatches();
  return true;
}

void GlDevice::Draw(const Camera& camera, const RenderQueue& queue, const RenderTexture* target) {
  if (target) {
    _textures.TargetOf(*target).BeginDrawing();
  } else {
    if (!_screen) return;                                    // no frame has begun yet
    (_smallScene ? *_smallScene : *_screen).BeginDrawing();  // with a low quality, EndFrame enlarges the small scene
    _isScreenBlank = false;
  }
  ClearTarget(camera.Background);
  _world.Paint(queue);
  _interface.PaintInWorld(queue.WorldToClip(), camera.CullingMask);
}

void GlDevice::Blur(const RenderTexture& texture, float intensity) {
  _blur.Apply(_textures.TargetOf(texture), intensity);
}

std::vector<std::uint8_t> GlDevice::Read(const RenderTexture& texture) {
  const Gl::Target& target = _textures.TargetOf(texture);
  std::vector<std::uint8_t> pixels(std::size_t{4} * target.Size().X * target.Size().Y);
  target.BindResolved();
  glReadPixels(0, 0, target.Size().X, target.Size().Y, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  return pixels;
}

// Completes the frame: draws the interface over the world, and shows both.
void GlDevice::EndFrame() {
  _screen->BeginDrawing();
  if (_isScreenBlank) ClearTarget(ColorWithoutCamera);
  _screen->Resolve();  // finishes the picture of the world; the rest is drawn over it
  if (_smallScene && !_isScreenBlank) EnlargeSmallScene();  // with a low quality, the world has fewer pixels
  _interface.PaintOnScreen(_screen->Size());
  if (Drawn) Drawn();  // shows the frame in the window, if there is one
}

// With a low quality, the world is drawn into _smallScene, which has fewer pixels than the screen.
void GlDevice::EnlargeSmallScene() const {
  GLint screen = 0;  // OpenGL's number for the screen's picture, which Resolve has bound
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &screen);
  _smallScene->BindResolved();                     // binds it for reading, but also for drawing
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, screen);  // again draws into the screen's picture
  glBlitFramebuffer(0, 0, _smallScene->Size().X, _smallScene->Size().Y, 0, 0, _screen->Size().X, _screen->Size().Y,
                    GL_COLOR_BUFFER_BIT, GL_LINEAR);
  _screen->BindResolved();  // also sets the size of what is drawn next, which was still that of _smallScene
}

Picture GlDevice::ReadFrame() const {
  if (!_screen) throw Framework::InvalidOperationError("No frame has been drawn.");
  const auto [width, height] = _screen->Size();
  Picture picture{{width, height}, std::vector<Color32>(static_cast<std::size_t>(width) * height)};
  _screen->BindResolved();
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
  for (Color32& pixel : picture.Pixels) pixel.A = 255;  // one can't see through the screen
  return picture;
}

void GlDevice::CopyFrameToWindow() const {
  const auto [width, height] = _screen->Size();
  _screen->BindResolved();
  constexpr GLuint window = 0;
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, window);
  // The frame begins with its top row, and the window with its lowest one, so the rows are swapped.
  glBlitFramebuffer(0, 0, width, height, 0, height, width, 0, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

}  // namespace Engine
