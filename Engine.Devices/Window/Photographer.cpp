#include "Engine.Devices/Window/Photographer.h"

#include <limits>

#include "Engine.Devices/Drawing/GlDevice.h"
#include "Engine/Frames/FrameLoop.h"
#include "Engine/Rendering/Graphics.h"

namespace Engine {

Photographer::Photographer(IntVector2 size) : _display(Display::Kind::Unseen, "", size) {
  _display.Device().IsWatched = false;
  _display.Device().LeastSampleCount = 4;
  Graphics::Current().MostPicturesInAFrame = std::numeric_limits<int>::max();
}

Picture Photographer::Take() {
  GlDevice& device = _display.Device();
  device.IsWatched = true;
  FrameLoop::Current().Step({});
  device.IsWatched = false;
  return device.ReadFrame();
}

}  // namespace Engine
