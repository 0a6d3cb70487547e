#include "Zendrik.Scripts/Features/Rewards/Screen/CollectionPackPopupExecutor.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

// Shows the popup. Completes when the player has opened all packs.
Awaiter<> CollectionPackPopupExecutor::ExecuteInternal(PopupTriggerEvent) {
  co_await _screen.LoadNextPack();
  while (_screen.IsOpen()) co_await Engine::NextFrame();
}

}  // namespace Zendrik::Game
