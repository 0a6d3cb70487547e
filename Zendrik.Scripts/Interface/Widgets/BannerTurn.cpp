/*
 * Holds a banner back until all earlier turns are destroyed.
 */
#include "Zendrik.Scripts/Interface/Widgets/BannerTurn.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {

Framework::Awaiter<> BannerTurn::Comes() const {
  // The condition reads `this`, so the turn must outlive the wait.
  if (!IsNext()) co_await Engine::Until([this] { return IsNext(); });
}

}  // namespace Zendrik::Game
