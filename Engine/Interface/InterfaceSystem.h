#pragma once

#include <filesystem>

#include "Orvane.Framework/Events/Event.h"

namespace Engine {

class FrameLoop;

// Makes the interface work in an application. At the beginning of each frame, it finds out what the fingers do, and
// near the end it arranges the layout. When it is created, it forgets the input and the texts of an application that
// ran before in the same program, which happens in tests.
class InterfaceSystem {
 public:
  InterfaceSystem(FrameLoop& frames, const std::filesystem::path& contentFolder);

 private:
  Framework::Subscription _input, _layout;
};

}  // namespace Engine
