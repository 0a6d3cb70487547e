// Arriving in a location and going on to the next, in the whole game.

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/Board/Locations/NewLocationWidgetController.h"
#include "Zendrik.Scripts/Interface/Hud/UIManager.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {

class LocationsTest : public GameTest {
 protected:
  // 16 / 54 is 29.6 % and 17 / 54 is 31.5 %, so one more tile is enough to cross the limit.
  static constexpr int Early = 16, Late = 17;  // tiles of a stage of 54, on either side of 30 %

  LocationsTest() { StartAt = "board+map"; }
  // Edits the server's user between two sessions, so that the second Start loads the changed
  // state. The first Start is skipped when an earlier call has left the game running, as in a loop
  // over cases.
  void StartWithOpen(int lastOpenPath, int tilesPassed) {
    if (!Application) Start();
    WaitForServer();
    Quit();
    ServerUser().GetCounter("last_open_path").SetAmount(lastOpenPath);
    ServerUser().CurrentPath().GraphData.TilesPassedProgressData.SetValue(tilesPassed);
    Start();
  }
  // Makes the handlers of PathState deactivate and activate again within one session. The way out
  // has to be complete before the way back is asked for.
  void LeaveBoardAndComeBack() {
    const Awaiter<> away = Get<ZendrikStateMachine>().SwitchToEmptyAsync();
    Player.WaitUntil([&] { return away.IsCompleted(); }, "the board to be left");
    Get<ZendrikStateMachine>().SwitchToPath();
    Player.Wait("DiceButton");
  }
  // Longer than the biome's panel stays.
  void Linger() { Player.Frames(130); }
};

TEST_F(LocationsTest, ABiomeIsNewOnlyToWhoArrivesAndItsPanelComesOnceForABoard) {
  Start();
  EXPECT_EQ(Player.TextOf("BiomePanel"), "You are in Whispering Woods");
  Player.Frames(30);
  EXPECT_TRUE(Player.Shown("BiomePanel"));
  Player.WaitUntilGone("BiomePanel");

  // The second visit is to the same board, so the panel must stay away.
  LeaveBoardAndComeBack();
  Player.Frames(30);
  EXPECT_FALSE(Player.Shown("BiomePanel"));
}

TEST_F(LocationsTest, TheLastOpenLocationIsOfferedEarlyInAStageAndLaterOnlyByItsWidget) {
  const struct {
    int LastOpenPath, TilesPassed;
    const char* Popup;
    bool Widget;
  } cases[] = {{0, Early, nullptr, false},
               {1, Early, "Dusty Flats", false},
               {2, Early, "Frosty Peaks", false},
               {3, Early, "Carnival Cove", false},
               {1, Late, nullptr, true}};
  // Each case restarts the game, so services are fetched with Get after StartWithOpen and not kept
  // across cases.
  for (const auto& c : cases) {
    SCOPED_TRACE(testing::Message() << c.LastOpenPath << " open, after " << c.TilesPassed);
    StartWithOpen(c.LastOpenPath, c.TilesPassed);
    Linger();
    // With nothing open, TryUpdateNewLocationIndex returns before it stores an index, which leaves
    // -1. With 3 open, the search from the farthest location down stops at 3.
    EXPECT_EQ(Get<NewLocationModel>().NewLocationIndex.Value(), c.LastOpenPath > 0 ? c.LastOpenPath : -1);
    EXPECT_EQ(Player.Shown("NewLocationWidget") != nullptr, c.Widget);
    ASSERT_EQ(Player.Shown("NewLocationPopup") != nullptr, c.Popup != nullptr);
    if (c.Popup) EXPECT_EQ(Player.TextOf("NewLocationPopup/Name"), c.Popup);
  }
}

TEST_F(LocationsTest, TheBossThatOpensALocationHasItOfferedOnTheNextVisitAlsoToWhoHasRefusedBefore) {
  Start();
  WaitForServer();
  Quit();
  Shared::IUser& user = ServerUser();
  user.GetCurrentPath().Stage.SetValue(2);
  // A roll can then only be 1, so the first throw ends on the tile at distance 1, which is turned
  // into a boss below.
  user.GetCounter("dice_roll_max").SetAmount(1);
  user.GetCounter("pvp_attack_multiplier").SetAmount(100);
  Shared::PathGraphData& graph = user.CurrentPath().GraphData;
  graph.Tiles[graph.GetTilesForwardWithDistance(1).at(0).TileId].Tile.SetValue(&user.Metadata().Tiles.Get("boss"));
  Start();
  // Set after Start, because the refusal is kept in the model of the running game and not in the
  // server's user.
  Get<NewLocationModel>().LocationSwitchRejected.SetValue(true);

  Player.Click("DiceButton");
  Player.Wait("Stamp/Defeated");
  Player.Click("ContinueButton");
  // The offer depends on this counter, so the board must not be left before the prize has raised
  // it.
  Player.WaitUntil([&] { return User().GetCounter("last_open_path").Amount() == 1; }, "the prize");
  LeaveBoardAndComeBack();
  Player.Run("wait NewLocationPopup/Name=Dusty Flats\nclick NewLocationPopup/Stay\nwait NewLocationWidget");
}

TEST_F(LocationsTest, WhoStaysHasTheWidgetWhichTheBusyBoardRefuses) {
  StartWithOpen(1, Early);
  Player.Click("NewLocationPopup/Stay");
  Player.Wait("NewLocationWidget");
  EXPECT_FALSE(Player.Shown("NewLocationPopup"));

  bool isBoardBusy = true;
  // The scenario lasts until the flag is cleared. Meanwhile NeedWait holds and TryOpenGlobalMap
  // returns false.
  Get<ScenariosService>().Add(std::make_shared<CustomScenario>([&] { return !isBoardBusy; }, true));
  Player.Click("NewLocationWidget/Open");
  isBoardBusy = false;
  // A refused click is dropped, not kept for later: the widget is still there once the board is
  // free, and only a second click opens the map.
  Player.Frames(30);
  EXPECT_TRUE(Player.Shown("NewLocationWidget"));
  Player.Click("NewLocationWidget/Open");
  Player.Wait("MiningScreen");
}

TEST_F(LocationsTest, WhoGoesArrivesInTheNewLocation) {
  StartWithOpen(1, Early);
  Player.Click("NewLocationPopup/Go");
  Player.Wait("PathLoadingScreen");
  Player.WaitUntilGone("PathLoadingScreen");
  EXPECT_EQ(Player.TextOf("BiomePanel"), "A new land! Dusty Flats");
  Linger();
  // The farthest open location is now the one the player is in, which TryUpdateNewLocationIndex
  // does not count as new.
  EXPECT_FALSE(Player.Shown("NewLocationPopup"));
  EXPECT_FALSE(Player.Shown("NewLocationWidget"));
  WaitForServer();
  // The visit is checked in the game's own user and, after WaitForServer, in the server's, since
  // both have to agree.
  EXPECT_TRUE(User().IsVisitedBiome("desert"));
  EXPECT_TRUE(ServerUser().IsVisitedBiome("desert"));
  EXPECT_EQ(ServerUser().CurrentPath().Path().Id(), "stage_2");

  const int from = User().GetCurrentTileId();
  Player.Click("DiceButton");
  Player.WaitUntil([&] { return User().GetCurrentTileId() != from; }, "a step in the new location");
}

TEST_F(LocationsTest, TheWidgetGivesWayToAClearedHudAndToAStoryAndComesBack) {
  StartWithOpen(1, Late);
  Player.Wait("NewLocationWidget");

  Get<UIManager>().HideViews(Views::All);
  Player.WaitUntilGone("NewLocationWidget");
  Get<UIManager>().ShowHidden();
  Player.Wait("NewLocationWidget");

  // Back before its hide clip is over.
  Get<UIManager>().HideViews(Views::All);
  // An unfinished PlayHide would close the view model at the end of its clip. Activate stops that
  // task first, so the button that has come back stays.
  Get<UIManager>().ShowHidden();
  Player.Frames(30);
  EXPECT_TRUE(Player.Shown("NewLocationWidget"));

  Get<NewLocationWidgetController>().DisableAutoOpen();
  // Changed in the running game while the button is kept away. EnableAutoOpen has to search afresh
  // and find 2, instead of showing the stored location 1 again.
  User().GetCounter("last_open_path").SetAmount(2);
  Player.Frames(30);
  EXPECT_FALSE(Player.Shown("NewLocationWidget"));
  Get<NewLocationWidgetController>().EnableAutoOpen();
  Player.Wait("NewLocationWidget");
  EXPECT_EQ(Get<NewLocationModel>().NewLocationIndex.Value(), 2);
}

}  // namespace
}  // namespace Zendrik::Game
