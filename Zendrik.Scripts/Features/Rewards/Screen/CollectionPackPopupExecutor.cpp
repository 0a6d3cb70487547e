/*
 * Holds its popup's turn until the player has finished with the packs.
 */
#include "Zendrik.Scripts/Features/Rewards/Screen/CollectionPackPopupExecutor.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

Awaiter<> CollectionPackPopupExecutor::ExecuteInternal(PopupTriggerEvent) {
  // This waits only for opening, hence the loop.
  co_await _screen.LoadNextPack();
  while (_screen.IsOpen()) co_await Engine::NextFrame();
}

}  // namespace Zendrik::Game
