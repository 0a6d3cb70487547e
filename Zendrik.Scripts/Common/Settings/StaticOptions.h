#pragma once

#include <string>

#include "Orvane.Framework/Time/Now.h"
#include "Zendrik.Scripts/Common/Settings/StartOptions.h"

namespace Zendrik::Game {

// The options with which the client was started.
struct StaticOptions {
  static inline bool RenderingDebuggerEnabled = false;
  static inline bool IsRelease = true;
  static inline bool TestEnvironment = false;

  static inline bool IsOffline = false;  // if true, the game's clock only moves when it is set
  static inline std::string Address;
  static inline int Port = 0;
  static inline std::string CustomConnectionUserId = "0";

  static inline Game::SkipOptions SkipOptions;

  // This replaces "{services}" in the addresses of BuildSettings.json.
  static inline std::string ServicesUrl = "http://127.0.0.1:8080";
  static inline std::string DeepLink;  // the link that has opened the game, or empty
  // Tests and the bot replace the device's clocks, because they don't follow real time.
  static inline const Framework::DeviceClocks* Clocks = nullptr;

  // Copies the options of the first scene, except for SkipTutorial, which only developers can choose later.
  static void SetOptions(const StartOptionsContainer& options);
};

// Create a new DeviceNow each time: an old one doesn't notice that somebody has changed the device's clock.
struct DeviceNow final : Framework::RealNow {
  DeviceNow() : RealNow(StaticOptions::Clocks ? *StaticOptions::Clocks : Framework::DeviceClocks::Real) {}
};

}  // namespace Zendrik::Game
