#pragma once

#include <string>

#include "Orvane.Framework/Time/Now.h"
#include "Zendrik.Scripts/Common/Settings/StartOptions.h"

namespace Zendrik::Game {

// What the client was started with. The values here hold until the first scene's options are set.
struct StaticOptions {
  static inline bool RenderingDebuggerEnabled = false;
  static inline bool IsRelease = true;
  static inline bool TestEnvironment = false;

  static inline bool IsOffline = false;  // play without the game server
  static inline std::string Address;
  static inline int Port = 0;
  static inline std::string CustomConnectionUserId = "0";

  static inline Game::SkipOptions SkipOptions;

  // From the command line: what "{services}" stands for in the build's addresses, and the link that opened the game.
  static inline std::string ServicesUrl = "http://127.0.0.1:8080";
  static inline std::string DeepLink;
  // In place of the device's, where the frames are stepped.
  static inline const Framework::DeviceClocks* Clocks = nullptr;

  // The tutorial is never skipped at the start.
  static void SetOptions(const StartOptionsContainer& options);
};

// The device's date. One that is kept doesn't hear of it when that is set.
struct DeviceNow final : Framework::RealNow {
  DeviceNow() : RealNow(StaticOptions::Clocks ? *StaticOptions::Clocks : Framework::DeviceClocks::Real) {}
};

}  // namespace Zendrik::Game
