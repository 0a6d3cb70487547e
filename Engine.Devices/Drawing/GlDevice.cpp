#include "Engine.Devices/Drawing/GlDevice.h"

#include <algorithm>

#include "Engine/Application/Device.h"
#include "Engine/Application/Screen.h"
#include "Engine/Interface/Batches.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Quality.h"

namespace Engine {
namespace {

constexpr Color WithoutCamera{0, 0, 0, 1};

void ClearTarget(const Color& color) {
  glDepthMask(GL_TRUE);
  glClearColor(color.R, color.G, color.B, color.A);
  glClear(GL_DEPTH_BUFFER_BIT | GL_COLOR_BUFFER_BIT);
}

}  // namespace

GlDevice::GlDevice() {
  glDepthFunc(GL_LEQUAL);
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
  if (!IsWatched) return false;
  const int samples = std::max(LeastSampleCount, Quality::Pipeline().SampleCount);
  if (!_screen || _screen->Size() != Screen::Size || _screen->Samples() != samples) {
    _screen = std::make_unique<Gl::Target>(Screen::Size, samples);
  }
  const float scale = Quality::IsSceneInterface ? 1 : Quality::Pipeline().RenderScale;
  const IntVector2 small{static_cast<int>(Screen::Extent().X * scale), static_cast<int>(Screen::Extent().Y * scale)};
  if (scale >= 1) {
    _smallScene.reset();
  } else if (!_smallScene || _smallScene->Size() != small) {
    _smallScene = std::make_unique<Gl::Target>(small);
  }
  _isScreenBlank = true;
  BuildInterfaceBatches();  // tells the pictures on it that they are to be shown
  return true;
}

void GlDevice::Draw(const Camera& camera, const RenderQueue& queue, const RenderTexture* target) {
  if (!target && !_screen) return;
  (target ? _textures.TargetOf(*target) : _smallScene ? *_smallScene : *_screen).BeginDrawing();
  if (!target) _isScreenBlank = false;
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

void GlDevice::EndFrame() {
  _screen->BeginDrawing();
  if (_isScreenBlank) ClearTarget(WithoutCamera);
  _screen->Resolve();
  if (_smallScene && !_isScreenBlank) {
    GLint screen = 0;
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &screen);
    _smallScene->BindResolved();
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, screen);
    glBlitFramebuffer(0, 0, _smallScene->Size().X, _smallScene->Size().Y, 0, 0, _screen->Size().X, _screen->Size().Y,
                      GL_COLOR_BUFFER_BIT, GL_LINEAR);
    _screen->BindResolved();
  }
  _interface.PaintOnScreen(_screen->Size());
  if (Drawn) Drawn();
}

Picture GlDevice::ReadFrame() const {
  if (!_screen) throw Framework::InvalidOperationError("No frame has been drawn.");
  const auto [width, height] = _screen->Size();
  Picture picture{{width, height}, std::vector<Color32>(static_cast<std::size_t>(width) * height)};
  _screen->BindResolved();
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
  for (Color32& pixel : picture.Pixels) pixel.A = 255;
  return picture;
}

void GlDevice::CopyFrameToWindow() const {
  const auto [width, height] = _screen->Size();
  _screen->BindResolved();
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glBlitFramebuffer(0, 0, width, height, 0, height, width, 0, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

}  // namespace Engine
