#include "Engine.Devices/Window/Photographer.h"

#include <limits>
#include <utility>

#include "Engine.Devices/Drawing/GlDevice.h"
#include "Engine/Frames/FrameLoop.h"
#include "Engine/Rendering/Graphics.h"

namespace Engine {
namespace {

constexpr int AllPictures = std::numeric_limits<int>::max();

}  // namespace

Photographer::Photographer(IntVector2 size)
    : _display(Display::Kind::Unseen, "", size),
      _picturesInAFrame(std::exchange(Graphics::Current().MostPicturesInAFrame, AllPictures)) {
  _display.Device().IsWatched = false;
  _display.Device().LeastSampleCount = 4;
}

Picture Photographer::Take() {
  GlDevice& device = _display.Device();
  device.IsWatched = true;
  FrameLoop::Current().Step({});
  device.IsWatched = false;
  return device.ReadFrame();
}

void Photographer::Film(int every, std::function<void(const Picture&)> call) {
  _every = every;
  // What is late in the game has to be late in the film.
  Graphics::Current().MostPicturesInAFrame = every > 0 ? every * _picturesInAFrame : AllPictures;
  _frames = 0;
  _film = std::move(call);
  _points.clear();
  if (every <= 0) return;
  FrameLoop& loop = FrameLoop::Current();
  _points.push_back(loop.At(FramePoint::Input).Listen(Framework::On<&Photographer::BeforeFrame>(this)));
  _points.push_back(loop.At(FramePoint::EndOfFrame).Listen(Framework::On<&Photographer::AfterFrame>(this)));
}

void Photographer::BeforeFrame() {
  _display.Device().IsWatched = _display.Device().IsWatched || _frames++ % _every == 0;
}

void Photographer::AfterFrame() {
  if (!_display.Device().IsWatched) return;
  _film(_display.Device().ReadFrame());
  _display.Device().IsWatched = false;
}

}  // namespace Engine
