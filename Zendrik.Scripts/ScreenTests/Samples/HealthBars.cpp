/*
 * Makes a health bar filled by hand, with no session behind it. Health is 60 of 100, so the bar is
 * partly filled.
 */
#include "Zendrik.Scripts/Interface/HealthBars/HealthBars.h"

#include "Zendrik.Scripts/ScreenTests/Sample.h"

namespace Zendrik::Game {
namespace {

const Sample<HealthBarViewModel> healthBar({.Make = [](Stage&) {
  auto* const bar = new HealthBarViewModel;
  bar->SetViewState(true, true);
  bar->Nickname.SetValue("Rusty Joe");
  bar->Power.SetValue(1250);
  bar->MaxHealth.SetValue(100);
  bar->Health.SetValue(60);
  return bar;
}});

}  // namespace
}  // namespace Zendrik::Game
