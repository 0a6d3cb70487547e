#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

Framework::Awaiter<> UntilOver(Framework::Awaiter<> operation) {
  while (!operation.IsCompleted() && !operation.IsAbandoned()) co_await Engine::NextFrame();
  if (operation.IsCompleted()) operation.GetResult();
}

}  // namespace Zendrik::Game
