#pragma once

#include "Engine.Devices/Drawing/Picture.h"
#include "Engine.Devices/Window/Display.h"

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

 private:
  Display _display;
};

}  // namespace Engine
