#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"

namespace Zendrik::Game {

// Called at the start of the game, with the options of the first scene.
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
