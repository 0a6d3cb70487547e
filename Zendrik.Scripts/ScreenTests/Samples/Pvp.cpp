/*
 * Shows the duel screen with two made-up players. The profiles and the health bar are filled
 * before it opens: the enemy is ready, and health is full at 420 of 420.
 */
#include "Zendrik.Scripts/Features/Pvp/Screen/PvpScreen.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"

namespace Zendrik::Game {
namespace {

const Sample<PvpScreenViewModel> pvpScreen({.Show = [](PvpScreenViewModel& screen, Stage&) {
  screen.Model().PlayerProfileWidgetModel.Init("Robin", "avatar_3", false);
  screen.Model().EnemyProfileWidgetModel.Init("Scrapyard Sam", "avatar_7", true);
  screen.Model().EnemyProfileWidgetModel.IsReady.SetValue(true);
  screen.Stats.Bar.MaxHealth.SetValue(420);
  screen.Stats.Bar.Health.SetValue(420);
  screen.Stats.Bar.SetViewState(true, true);
  screen.Open();
}});

}  // namespace
}  // namespace Zendrik::Game
