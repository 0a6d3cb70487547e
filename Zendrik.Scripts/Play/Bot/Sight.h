#pragma once

#include <string_view>
#include <vector>

#include "Engine/Objects/Object.h"

namespace Zendrik::Game {

// One look at all that is shown over the board. It holds until the next frame.
class Sight {
 public:
  Sight();

  // Null when none of the name is shown; where a second name is given, inside an object of that one.
  const Engine::Object* Find(std::string_view name, std::string_view inside = "") const;

 private:
  std::vector<const Engine::Object*> _shown;
};

}  // namespace Zendrik::Game
