#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"

namespace Zendrik::Game {

// Takes over the options that a JSON file gives for the start.
void StaticOptions::SetOptions(const StartOptionsContainer& options) {
  const StartOptions& authored = *options.Options;
  const ConnectionInfo& connection = *authored.ConnectionInfo;
  RenderingDebuggerEnabled = authored.RenderingDebuggerEnabled;
  CustomConnectionUserId = options.CustomUserId;
  IsOffline = connection.IsOffline;
  Port = connection.Port;
  Address = connection.Address;
  SkipOptions = options.SkipOptions;
  SkipOptions.SkipTutorial = false;  // only developers can skip the tutorial, by a dialog that comes later
}

}  // namespace Zendrik::Game
