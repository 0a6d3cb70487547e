/*
 * Gives the raid, the heist and the notice of suffered attacks a made-up opponent and registers
 * them as samples. The order of steps differs: the raid is shown before it gets its data, the
 * heist only after its data has loaded.
 */
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Heists/HeistScreen.h"
#include "Zendrik.Scripts/Features/Raids/RaidScreen.h"
#include "Zendrik.Scripts/Features/Raids/SufferedAttacks.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"

namespace Zendrik::Game {
namespace {

const TargetModel Victim{"Marisol", "avatar_3", true, 5, true};

void ShowRaid(RaidScreenPresenter& screen, Stage&) {
  screen.ShowView();
  screen.Init(Victim, {});
}

void ShowHeist(HeistScreenPresenter& screen, Stage& stage) {
  const Awaiter<> init =
      screen.Init({"sample", Victim, "large", 5, false, {{"small", 1000}, {"big", 2000}, {"large", 4000}}});
  // Init finishes over several frames, so the stage has to be stepped until it is done, or the
  // view would be shown without its icons.
  stage.Player().WaitUntil([&] { return init.IsCompleted(); }, "the icons");
  screen.ShowView();
}

void ShowNotice(RaidHeistWidgetViewModel& screen, Stage& stage) {
  // Times are in milliseconds, so both attacks lie 39,600,000 before now, eleven hours ago.
  constexpr std::int64_t hour = 3'600'000;
  const std::int64_t now = stage.Session().Resolve<Shared::IUser>().Time().Now();
  screen.AutoCloseSeconds = 3;
  // Emptied first, so that the queue holds just the two attacks added below.
  screen.Queue.clear();
  // Each view takes one, and the board has its own.
  for (int views = 0; views < 2; ++views)
    screen.Enqueue({true, true, Victim.Avatar, Victim.Username, now - 11 * hour, "supply", 1250});
  screen.Open();
}

const Sample<RaidScreenPresenter> raid({.Show = ShowRaid, .IgnoresBackKey = true});
const Sample<HeistScreenPresenter> heist({.Show = ShowHeist, .IgnoresBackKey = true});
const Sample<RaidHeistWidgetViewModel> notice({.Show = ShowNotice});

}  // namespace
}  // namespace Zendrik::Game
