#pragma once

#include <string>
#include <vector>

#include "Engine/Objects/Object.h"

namespace Zendrik::Game {

// What is wrong with a view that is shown and at rest: terms and clip events that lead nowhere, members that are not
// bound, texts that are cut off or nearly as bright as their ground, buttons that no finger reaches, or whose letters
// differ in size from those beside them.
std::vector<std::string> Inspect(Engine::Object& view);

}  // namespace Zendrik::Game
