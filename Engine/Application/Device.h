#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace Engine {

// Returns an id that no other device has. Only this game uses the id, so others can't recognise the player by it. Each
// data folder counts as a device of its own. The id is made from the id of the system, and stays the same as long as
// that does. Some containers have no id. For them, the result changes when the machine restarts.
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
