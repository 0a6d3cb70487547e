/*
 * Tells whether the device has enough memory, and makes two screen checks available under the same
 * namespace.
 */
#pragma once

#include "Engine/Application/Device.h"
#include "Orvane.DataBinding/States/StateElement.h"

namespace Zendrik::Game::SystemRequirementHelper {

constexpr int LowMemorySize = 1800;  // megabytes

// Exactly 1800 megabytes is enough, 1799 is not.
inline bool Validate() {
  return Engine::DeviceInfo::Current().MemoryMegabytes >= LowMemorySize;
}

using DataBinding::IsLongScreen;
using DataBinding::IsTabletScreen;

}  // namespace Zendrik::Game::SystemRequirementHelper
