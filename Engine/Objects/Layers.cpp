#include "Engine/Objects/Layers.h"

#include <algorithm>
#include <array>

#include "Orvane.Framework/Errors/Errors.h"

namespace Engine {
namespace {

std::array<std::string, 32> names{"Default"};  // by number; those that are still free are empty

}  // namespace

int LayerNumber(std::string_view name) {
  auto found = std::ranges::find(names, name);
  if (found == names.end()) found = std::ranges::find(names, "");  // a new layer gets the first free number
  if (found == names.end()) throw Framework::InvalidOperationError("There is no room for another layer.");
  *found = name;
  return static_cast<int>(found - names.begin());
}

const std::string& LayerName(int number) {
  return names.at(static_cast<std::size_t>(number));
}

}  // namespace Engine
