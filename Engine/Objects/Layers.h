#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Each object is on a layer. Cameras and rays can be limited to some layers. A layer is known by its name, and gets a
// number from 0 to 31 when the name is used for the first time. It keeps the number until the game ends. Objects are on
// the layer "Default", whose number is 0, unless they are put on another one.
namespace Engine {

// There can be 32 layers. The next new name throws an InvalidOperationError.
int LayerNumber(std::string_view name);
const std::string& LayerName(int number);

// Each layer has one bit. By default, all of them are set.
struct LayerMask {
  std::uint32_t Bits = ~0u;

  bool Has(int layer) const { return Bits >> layer & 1; }
};

}  // namespace Engine
