#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

// An operation is abandoned, and never ends, if its service is destroyed.
Framework::Awaiter<> UntilOver(Framework::Awaiter<> operation) {
  while (!operation.IsCompleted() && !operation.IsAbandoned()) co_await Engine::NextFrame();
  if (operation.IsCompleted()) operation.GetResult();  // throws if the operation has failed
}

}  // namespace Zendrik::Game
