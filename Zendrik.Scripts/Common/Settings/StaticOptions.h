#pragma once

#include <string>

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

  // The tutorial is never skipped at the start.
  static void SetOptions(const StartOptionsContainer& options);
};

}  // namespace Zendrik::Game
