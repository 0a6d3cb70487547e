/*
 * Shows the location window of the map and the views of mining. The window reads its path before
 * it opens, two mining views share a counter set beforehand, and the level-up view is shown the
 * plain way.
 */
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Map/Locations/LocationInfo.h"
#include "Zendrik.Scripts/Features/Mining/LevelUp.h"
#include "Zendrik.Scripts/Features/Mining/MiningScreen.h"
#include "Zendrik.Scripts/Features/Mining/PaySkip.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"

namespace Zendrik::Game {
namespace {

void ShowNewLocation(GlobalMapLocationInfoViewModel& window, Stage& stage) {
  const Shared::PathDescription& path = stage.Session().Resolve<Shared::IUser>().Metadata().Paths.Get("stage_2");
  // The state is passed in and not worked out here, so stage_2 is drawn as newly available
  // whatever the player has reached.
  const Awaiter<> read = window.UpdateData(path, GlobalMapLandingViewState::AvailableNew);
  stage.Player().WaitUntil([&] { return read.IsCompleted(); }, "the location");
  window.Open();
}

template <class T>
void ShowWithRunningMine(T& screen, Stage& stage) {
  // Written before Show, so the screen finds 480 from the start. The counter is the player's, so
  // the amount stays for whatever is shown next.
  stage.Session().Resolve<Shared::IUser>().GetCounter("max_afk_mining_amount").SetAmount(480);
  screen.Show();
}

const Sample<GlobalMapLocationInfoViewModel> locationInfo({.Show = ShowNewLocation});
// IsClosedByOwner makes Subject::ClosesItself answer false for this screen.
const Sample<AutoRewardScreenViewModel> miningScreen({.Show = ShowWithRunningMine, .IsClosedByOwner = true});
const Sample<PaySkipTimeAFKViewModel> miningSkipOffer({.Show = ShowWithRunningMine});
const Sample<AutorewardLvlUpViewModel> miningLevelUp({.IgnoresBackKey = true});

}  // namespace
}  // namespace Zendrik::Game
