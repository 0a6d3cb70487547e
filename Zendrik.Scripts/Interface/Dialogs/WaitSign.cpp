/*
 * Shows the sign after a delay and hides it with the last turn.
 */
#include "Zendrik.Scripts/Interface/Dialogs/WaitSign.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {
namespace {

const Services<WaitSignViewModel> services;

}  // namespace

Awaiter<> WaitSignViewModel::ShowAfter(double seconds) {
  CreateInstanceIfRequired();
  co_await Engine::UnscaledSeconds(seconds);
  if (!IsShowed()) Show();
}

// With two turns alive, the first call only lowers _turns to 1.
void WaitSignViewModel::End() {
  if (--_turns > 0) return;
  if (IsShowed()) Hide();
  ListenToBackButton(false);
}

}  // namespace Zendrik::Game
