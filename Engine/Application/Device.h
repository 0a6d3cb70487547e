#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace Engine {

// Returns an id for the game on this machine. No other machine has the same id, and neither has a game with another
// data folder. The id stays the same each time the game is started. Only in some containers, it changes when the
// machine restarts.
std::string DeviceId(const std::filesystem::path& dataFolder);
// Returns true for 32 hexadecimal digits, which is how a device id looks.
bool IsDeviceId(std::string_view text);

// What the system says about this device. Texts are "unknown" if it says nothing.
struct DeviceInfo {
  std::string Model;
  std::string System;
  std::string Language;  // the user's, as a code: "en"
  std::string GraphicsDevice = "none";
  std::string GraphicsVendor = "none";
  int MemoryMegabytes = 0;

  // Returns what is known about this device. The name of the graphics device is missing until one is opened.
  static DeviceInfo& Current();
};

}  // namespace Engine
