/*
 * Shows the player's health bar only once its asynchronous start has completed, so that it doesn't
 * appear before its settings.
 */
#include "Zendrik.Scripts/Features/Hud/PlayerHealthBar.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"

namespace Zendrik::Game {
namespace {

const Sample<PlayerHealthBarViewModel> playerHealthBar({.Show = [](PlayerHealthBarViewModel& bar, Stage& stage) {
  const Awaiter<> start = bar.StartAsync({});
  stage.Player().WaitUntil([&] { return start.IsCompleted(); }, "its settings");
  bar.Show();
}});

}  // namespace
}  // namespace Zendrik::Game
