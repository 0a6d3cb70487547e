#pragma once

#include <functional>

#include "Engine.Devices/Drawing/Picture.h"
#include "Engine.Devices/Window/Display.h"
#include "Orvane.Framework/Events/Event.h"

namespace Engine {

// Pictures of the application where there is no display. Frames between them are not drawn, and cost nothing.
//
//   Photographer photographer;
//   photographer.Take().SaveAsPng("board.png");
class Photographer {
 public:
  static constexpr IntVector2 UsualSize{540, 960};

  explicit Photographer(IntVector2 size = UsualSize);

  // Runs one frame, in which no time passes.
  Picture Take();
  // From now on the call gets every so many-th frame, drawn as it is played; 0 ends that.
  void Film(int every, std::function<void(const Picture&)> call = nullptr);

 private:
  void BeforeFrame();
  void AfterFrame();

  Display _display;
  const int _picturesInAFrame;
  int _every = 0, _frames = 0;
  std::function<void(const Picture&)> _film;
  std::vector<Framework::Subscription> _points;
};

}  // namespace Engine
