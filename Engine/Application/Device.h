#pragma once

#include <string>
#include <string_view>

#include "Engine/Storage/Files.h"

namespace Engine {

// Tells this device and data folder from all others. The id is secret, because a guest signs in with it. It is made at
// the first call, and kept in a file that only the player can read. Throws if this file can't be written.
std::string DeviceId(const Files& files);
bool IsDeviceId(std::string_view text);  // 32 hexadecimal digits

// Model and System are "unknown" if the system says nothing.
struct DeviceInfo {
  std::string Model;
  std::string System;
  std::string Language;  // the user's, as a code: "en"
  std::string GraphicsDevice = "none";
  std::string GraphicsVendor = "none";
  int MemoryMegabytes = 0;

  static DeviceInfo& Current();
};

}  // namespace Engine
