#pragma once

#include <string>

namespace Zendrik::Game {

enum class StorePlatform { google_android, ios, windows, macos };

// Facts about the application and the device. There is one, which outlasts reloads.
struct AppClientInfo {
  StorePlatform Platform = StorePlatform::google_android;
  std::string Version = "1.0.0";
  std::string DeviceId;  // a guest signs in with it: it is a secret
  bool ServerCheatsEnabled = false;
};

}  // namespace Zendrik::Game
