#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Layers sort objects for cameras and rays. Each is known by its name; the numbers, 0 to 31, are given out as the names
// come up, and last for the run. Objects without a layer of their own are on "Default", which is 0.
namespace Engine {

// Throws when there are too many.
int LayerNumber(std::string_view name);
const std::string& LayerName(int number);

// A choice of layers: all of them, unless it is told otherwise.
struct LayerMask {
  std::uint32_t Bits = ~0u;

  bool Has(int layer) const { return Bits >> layer & 1; }
};

}  // namespace Engine
