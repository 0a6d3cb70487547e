#include "Zendrik.Scripts/Interface/Dialogs/WaitSign.h"

#include "Engine/Frames/Waits.h"

namespace Zendrik::Game {
namespace {

const Services<WaitSignViewModel> services;

}  // namespace

Awaiter<> WaitSignViewModel::ShowSoon() {
  CreateInstanceIfRequired();
  co_await Engine::UnscaledSeconds(0.15);
  if (_turns > 0 && !IsShowed()) Show();
}

void WaitSignViewModel::End() {
  if (--_turns == 0 && IsShowed()) Hide();
}

}  // namespace Zendrik::Game
