#pragma once

#include <string>

namespace Engine {

// Tells this device from others, in this game alone. It stays the same as long as the system keeps an id of its own;
// where it has none, each call makes a new one.
std::string DeviceId();

}  // namespace Engine
