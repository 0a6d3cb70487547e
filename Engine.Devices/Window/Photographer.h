#pragma once

#include <functional>

#include "Engine.Devices/Drawing/Picture.h"
#include "Engine.Devices/Window/Display.h"
#include "Orvane.Framework/Events/Event.h"

namespace Engine {

// Takes pictures of an application that has no display. Frames of which no picture is taken aren't drawn, so they take
// no time.
//
//   Photographer photographer;
//   photographer.Take().SaveAsPng("board.png");
class Photographer {
 public:
  static constexpr IntVector2 UsualSize{540, 960};

  explicit Photographer(IntVector2 size = UsualSize);

  // Runs one frame, in which no time passes in the game, and returns a picture of it.
  Picture Take();
  // Films the game: from now on, `call` gets every tenth frame if `every` is 10, and each frame if it is 1. Pass 0 to
  // end the film.
  void Film(int every, std::function<void(const Picture&)> call = nullptr);

 private:
  void BeforeFrame();
  void AfterFrame();

  Display _display;
  const int _picturesInAFrame;  // how many pictures of models the game draws in a frame if nobody photographs it
  int _every = 0, _frames = 0;
  std::function<void(const Picture&)> _film;
  std::vector<Framework::Subscription> _points;
};

}  // namespace Engine
