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

// Some screens show small pictures of 3D models. In a window, the game draws only a few of these pictures in each
// frame, so that it runs smoothly. Here, nobody would notice a slow frame, so the game draws all of them at once.
Photographer::Photographer(IntVector2 size)
    : _display(Display::Kind::Unseen, "", size),
      _picturesInAFrame(std::exchange(Graphics::Current().MostPicturesInAFrame, AllPictures)) {
  _display.Device().IsWatched = false;
  _display.Device().LeastSampleCount = 4;  // smooth edges
}

Picture Photographer::Take() {
  GlDevice& device = _display.Device();
  device.IsWatched = true;  // the device only draws while somebody is watching
  FrameLoop::Current().Step({});
  device.IsWatched = false;
  return device.ReadFrame();
}

// Films the game: `call` gets a picture of every tenth frame if `every` is 10.
void Photographer::Film(int every, std::function<void(const Picture&)> call) {
  _every = every;

  // Some screens show small 3D models, of which the game draws only a few new ones in each frame. In the film, they
  // must not appear later than in the game. If `every` is 10, only one of ten frames is drawn, so this frame may draw
  // ten times as many models. Without a film, a photograph shows all of them at once.
  Graphics::Current().MostPicturesInAFrame = every > 0 ? every * _picturesInAFrame : AllPictures;
  _frames = 0;
  _film = std::move(call);
  _points.clear();
  if (every <= 0) return;
  FrameLoop& loop = FrameLoop::Current();
  _points.push_back(loop.At(FramePoint::Input).Listen(Framework::On<&Photographer::BeforeFrame>(this)));
  _points.push_back(loop.At(FramePoint::EndOfFrame).Listen(Framework::On<&Photographer::AfterFrame>(this)));
}

// Decides whether the frame that begins now is drawn for the film.
void Photographer::BeforeFrame() {
  GlDevice& device = _display.Device();
  if (device.IsWatched) return;  // Take wants this frame, which is filmed too
  device.IsWatched = _frames % _every == 0;
  ++_frames;
}

void Photographer::AfterFrame() {
  if (!_display.Device().IsWatched) return;
  _film(_display.Device().ReadFrame());
  _display.Device().IsWatched = false;
}

}  // namespace Engine
