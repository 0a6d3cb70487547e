#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

// Waits until the operation has ended, and throws its error if it has failed. If the operation was abandoned, so that
// it never ends, stops waiting too.
Framework::Awaiter<> UntilOver(Framework::Awaiter<> operation) {
  while (!operation.IsCompleted() && !operation.IsAbandoned()) co_await Engine::NextFrame();
  if (operation.IsCompleted()) operation.GetResult();
}

}  // namespace Zendrik::Game
