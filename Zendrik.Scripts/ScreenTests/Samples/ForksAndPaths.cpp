/*
 * Shows the fork screen and the path loading screen on the player's current path. The first
 * borrows the tile the player stands on; the second starts its data load and its fade together and
 * waits for neither.
 */
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Forks/ForkScreen.h"
#include "Zendrik.Scripts/Features/Board/Loading/PathLoadingScreen.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"

namespace Zendrik::Game {
namespace {

void ShowFork(ForkScreenUIPresenter& screen, Stage& stage) {
  auto& user = stage.Session().Resolve<Shared::IUser>();
  auto& tile = user.CurrentPath().GraphData.Tiles[user.GetCurrentTileId()].Tile;
  // The tile is a fork only while ShowView runs and then gets its own description back, so that
  // the board goes on unchanged. The screen has to read its fork within that call.
  const Shared::TileDescription* const stoodOn = tile.Value();
  tile.SetValue(&user.Metadata().Tiles.Get("fork_quiet_risky"));
  screen.ShowView(false);
  tile.SetValue(stoodOn);
}

const Sample<ForkScreenUIPresenter> forkScreen({.Show = ShowFork, .IgnoresBackKey = true});

const Sample<PathLoadingViewModel> pathLoading({
    .Make =
        [](Stage& stage) {
          return new PathLoadingViewModel(stage.Session().Resolve<Shared::IUser>().CurrentPath().Path(),
                                          stage.Session().Resolve<AnalyticsModel>());
        },
    .Show =
        [](PathLoadingViewModel& screen, Stage&) {
          Forget(screen.LoadDataAsync());
          Forget(screen.FadeIn());
        },
});

}  // namespace
}  // namespace Zendrik::Game
