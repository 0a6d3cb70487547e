#pragma once

#include <filesystem>

#include "Orvane.Framework/Events/Event.h"

namespace Engine {

class FrameLoop;

// Gives input, layout and terms their place in an application's frames, and a fresh start.
class InterfaceSystem {
 public:
  InterfaceSystem(FrameLoop& frames, const std::filesystem::path& contentFolder);

 private:
  Framework::Subscription _input, _layout;
};

}  // namespace Engine
