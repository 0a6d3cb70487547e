#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace Engine {

// Tells this device from others, in this game alone; each data folder counts as a device. It stays the same as long as
// the system keeps an id of its own or, where it has none, until the machine starts anew.
std::string DeviceId(const std::filesystem::path& dataFolder);
// Whether the text is one: 32 hexadecimal digits.
bool IsDeviceId(std::string_view text);

// What the system tells of itself; "unknown" where it doesn't.
struct DeviceInfo {
  std::string Model;
  std::string System;
  std::string Language;  // of the user, as a code: "en"
  std::string GraphicsDevice = "none";
  std::string GraphicsVendor = "none";
  int MemoryMegabytes = 0;

  // A graphics device enters its name here.
  static DeviceInfo& Current();
};

}  // namespace Engine
