#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace Engine {

// No other machine has the same id, and neither has a game with another data folder. The id never changes, except in
// some containers when the machine restarts.
std::string DeviceId(const std::filesystem::path& dataFolder);
bool IsDeviceId(std::string_view text);  // 32 hexadecimal digits

// Texts are "unknown" if the system says nothing.
struct DeviceInfo {
  std::string Model;
  std::string System;
  std::string Language;  // the user's, as a code: "en"
  std::string GraphicsDevice = "none";
  std::string GraphicsVendor = "none";
  int MemoryMegabytes = 0;

  // The graphics device is "none" until one is opened.
  static DeviceInfo& Current();
};

}  // namespace Engine
