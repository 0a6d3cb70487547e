#pragma once

#include <filesystem>

#include "Orvane.Framework/Events/Event.h"

namespace Engine {

class FrameLoop;

// Makes the interface work in an application: it has the fingers read at the beginning of each frame, and the layout
// arranged near its end. It also forgets the input and the texts of an application that ran before in the same program,
// as in a test.
class InterfaceSystem {
 public:
  InterfaceSystem(FrameLoop& frames, const std::filesystem::path& contentFolder);

 private:
  Framework::Subscription _input, _layout;
};

}  // namespace Engine
