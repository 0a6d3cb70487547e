#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

// Waits until the operation has ended, and throws its error if it has failed. Also ends if there will never be a
// result.
Framework::Awaiter<> UntilOver(Framework::Awaiter<> operation) {
  while (!operation.IsCompleted() && !operation.IsAbandoned()) co_await Engine::NextFrame();
  if (operation.IsCompleted()) operation.GetResult();
}

}  // namespace Zendrik::Game
