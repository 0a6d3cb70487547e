/*
 * Shows three pieces of a fight with made-up numbers. The landing screen and the power widget are
 * filled when they are shown, while the boss screen is made here because it takes its fight in the
 * constructor.
 */
#include "Zendrik.Scripts/Features/Board/Fights/Boss/BossFightScreen.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/CombatScreen.h"
#include "Zendrik.Scripts/Features/Board/Fights/Combat/ZombiePowerWidget.h"
#include "Zendrik.Scripts/Interface/Blur/BlurController.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {
namespace {

const Sample<LandingCombatScreenUIPresenter> combat({.Show = [](LandingCombatScreenUIPresenter& screen, Stage&) {
  // The qualified name runs the base class's ShowView even if the landing screen overrides it, so
  // nothing that an override adds takes place.
  screen.CombatScreenUIPresenter::ShowView();
  screen.ShowZombieName("widget_power_enemy");
  screen.SetBossFlag(true);
}});

const Sample<ZombiePowerWidgetViewModel> zombiePower({.Show = [](ZombiePowerWidgetViewModel& widget, Stage&) {
  widget.Init(EnemyIcon::Enemy3, "widget_power_enemy", 1250);
  widget.Open();
}});

const Sample<BossFightScreenViewModel> boss({.Make =
                                                 [](Stage& stage) {
                                                   return new BossFightScreenViewModel(
                                                       {true, {12'400, 3'150, 2.35}, 940, "fight_boss", {}},
                                                       stage.Session().Resolve<BlurController>(),
                                                       stage.Session().Resolve<ClientData>().IsAutoDiceRoll);
                                                 },
                                             .Show =
                                                 [](BossFightScreenViewModel& screen, Stage& stage) {
                                                   screen.Open();
                                                   // The frames are stepped after the opening, so the
                                                   // screen is seen as it stands 90 frames later and
                                                   // not in its first one.
                                                   stage.Player().Frames(90);
                                                 }});

}  // namespace
}  // namespace Zendrik::Game
