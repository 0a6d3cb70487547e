// Wherever the player is, and whatever can't be loaded, a way leads back to a board that rolls.
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Tests/Installation.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

// One place to get to and one way to spoil it. Way is run as a script for the player, There names
// what shows the arrival, and File, Text and By go to ChangeContent for the test of failed loads.
struct Place {
  const char* Name;
  const char* Way;    // from the board
  const char* There;  // what is seen then
  // What it is made of: a file, or what one names.
  const char* File;
  const char* Text = "";
  const char* By = "";

  friend void PrintTo(const Place& place, std::ostream* out) { *out << place.Name; }
};

struct WaysOut : Installation, testing::WithParamInterface<Place> {
  // Leaves the game closed: the server's copy is changed after Quit, so that the caller's own
  // Start loads it with the second base.
  void StartWithTwoBases() {
    StartAt = "board+map+base+inventory";
    Start();
    WaitForServer();
    Quit();
    ServerUser().CurrentBuilder().SetValue(&ServerUser().Metadata().Builders.Get("BUILDER_BASE_2"));
    ServerUser().GetCounter("total_builder_amount").SetAmount(2);
  }
  void ExpectBoardThatRolls() {
    Player.WaitUntil([&] { return Get<GameStateMachineModel>().IsIn<PathState>(); }, "the board");
    Bot(*this, {.Restarts = false, .OnlyRolls = true}).Play(1);
  }
};

TEST_P(WaysOut, TheBackKeyOrTheCrossLeadsToTheBoard) {
  StartWithTwoBases();
  Start();
  Player.Run(std::string(GetParam().Way) + "\nwait " + GetParam().There);
  // Four presses whatever the depth: the farm lies two clicks from the board, the map one. The
  // presses left over must still leave a board that rolls.
  for (int presses = 0; presses < 4; ++presses) Player.Run("frames 30\nback");
  if (Engine::Player::Shown("InventoryScreen")) Player.Click("InventoryScreen/CloseButton");
  Player.WaitUntilGone(GetParam().There);
  ExpectBoardThatRolls();
}

TEST_P(WaysOut, AFailedLoadLeadsToTheBoard) {
  StartWithTwoBases();
  ChangeContent(GetParam().File, GetParam().Text, GetParam().By);
  Player.ExpectsErrors = true;
  Start();
  // The spoilt content must not show during the start, so that the error awaited below comes from
  // the way to the place.
  ASSERT_THAT(Player.Errors, testing::IsEmpty());
  Player.Run(GetParam().Way);
  Player.WaitUntil([&] { return !Player.Errors.empty(); }, "the load to fail");
  EXPECT_THAT(Player.Errors, testing::Contains(testing::HasSubstr("can't be entered")));
  Player.Frames(30);
  EXPECT_FALSE(Engine::Player::Shown("exception_dialog/Root"));
  Player.Errors.clear();
  // The base is entered from the map, which may still be open when the base fails to load and then
  // has to be closed by hand.
  if (Engine::Player::Shown("MiningScreen")) Player.Click("MiningScreen/Close");
  ExpectBoardThatRolls();
}

constexpr const char* ToMap = "wait FlaggedGlobalMapButton\nframes 20\nclick FlaggedGlobalMapButton";
// Repeats the steps of ToMap, since a constexpr pointer can't be joined to a literal as two
// literals can.
constexpr const char* ToFarm =
    "wait FlaggedGlobalMapButton\nframes 20\nclick FlaggedGlobalMapButton\n"
    "wait MiningScreen\nframes 20\nclick BuilderWidget";

// Where a name is replaced, its quotes are part of the searched text, so that it matches as a
// whole and not inside a longer one.
INSTANTIATE_TEST_SUITE_P(Places, WaysOut,
                         testing::Values(Place{"map", ToMap, "MiningScreen", "Screens/MapScreens.json",
                                               "\"MiningScreen\"", "\"LostScreen\""},
                                         Place{"inventory",
                                               "wait OpenInventoryButton\nframes 20\nclick OpenInventoryButton",
                                               "InventoryScreen", "Inventory/CharacterInventoryScene.json"},
                                         Place{"finished base", ToFarm, "LeaveBaseButton", "Base/Bases.set.json",
                                               "\"FarmScene\"", "\"LostScene\""}));

}  // namespace
}  // namespace Zendrik::Game
