// The global map, in the whole game.

#include "Engine/Interface/Rectangle.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Renderer.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/Map/Bases/BaseMarkers.h"
#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapState.h"
#include "Zendrik.Scripts/Features/Mining/MiningScreen.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {
namespace {

class GlobalMapTest : public GameTest {
 protected:
  GlobalMapTest() { StartAt = "board+map"; }

  // The counter is changed between two runs of the game, so that the second start already finds
  // the location open. With 1, the second location is open, which is Landing2 on the map and leads
  // to stage_2.
  void StartWithOpen(int lastOpenPath) {
    Start();
    WaitForServer();
    Quit();
    ServerUser().GetCounter("last_open_path").SetAmount(lastOpenPath);
    Start();
  }
  void OpenMap() {
    Player.Click("FlaggedGlobalMapButton");
    Player.Wait("MiningScreen");
    Player.Frames(20);
  }
  // Enters the current base with all its work done, which leads over the map to the next.
  void FinishBase() {
    // Client and server get the same change, so that they agree about the base when the player
    // enters it.
    ChangeClientAndServer([](Shared::IUser& user) {
      const Shared::BuilderDescription& base = Shared::GetCurrentBuilder(user).Description;
      for (const Shared::BuildingDescription& each : user.Metadata().Buildings) {
        const Shared::BuildingData& building = user.GetBuilding(each.Id());
        // The loop goes over the buildings of the whole game, so the second condition ends the
        // upgrades as soon as this base is complete. `base` is taken before the first reward, so
        // it stays the same base throughout.
        while (!building.IsFinalGrade() && !Shared::BuilderIsFinalGrade(user, base))
          user.Metadata().Actions.Get(building.Grade().UpgradeAction).Reward->Award(user);
      }
    });
    // Has to be read before the click, because the change of this pointer is the sign that the
    // base is finished. The method can return while the flight is still going on, so tests that
    // need its end wait for the marker.
    const Shared::BuilderDescription* const finished = User().CurrentBuilder().Value();
    Player.Run("wait ShelterButton\nframes 10\nclick ShelterButton");
    Player.WaitUntil([&] { return User().CurrentBuilder().Value() != finished; }, "the next base");
  }
  // Needs a started game, but not an open map, because the scene is loaded while it is still
  // hidden.
  GlobalMapSceneRoot& Map() { return *Get<GlobalMapSceneProvider>().Root(); }
  // The X of the focus is fixed, so Z alone tells how far along the map the camera looks.
  float FocusZ() { return Map().Holder->FocusPointTransform->Position().Z; }
};

TEST_F(GlobalMapTest, FliesToANewLocationAndTravelsThereAndBack) {
  StartWithOpen(1);
  Player.Run("click NewLocationPopup/Stay\n click NewLocationWidget/Open");
  Player.Run("wait MiningScreen\n frames 60");
  // Opening the map from the widget has to bring the camera to the new location without a drag.
  // The 60 frames before this give the flight time to end.
  EXPECT_NEAR(FocusZ(), Player.Wait("Landing2").Position().Z, 0.01);

  Player.Run("click Landing2/Pin\n wait NewLocationBadge/New\n click GoToLocationButton\n gone MiningScreen");
  Player.Run("gone PathLoadingScreen\n wait DiceButton");
  EXPECT_EQ(User().CurrentPath().Path().Id(), "stage_2");
  EXPECT_TRUE(Get<CameraObject>().EnablePhysicRaycaster());

  OpenMap();
  Player.Run("click Landing1/Pin\n click GoToLocationButton\n gone MiningScreen\n gone PathLoadingScreen");
  WaitForServer();
  // The way there was checked on the client. The way back is checked on the server, which has to
  // hear of the journey too, hence the wait.
  EXPECT_EQ(ServerUser().CurrentPath().Path().Id(), "stage_1");
}

TEST_F(GlobalMapTest, ScrollsToTheLastRuins) {
  Start();
  OpenMap();
  // Each drag starts on a pin that has to be on the screen by then, so the order matters. The
  // drags go up, which moves the focus towards a higher Z.
  for (const char* drag : {"Landing2 0 -300", "Landing3 0 -900", "Landing4 0 -900", "Base10 0 -500", "Base10 0 -500"}) {
    Player.Run(std::string("drag ") + drag + "\n frames 20");
  }
  float highest = 0;
  for (const auto& pin : Map().Holder->Pins) {
    const Engine::Vector3 seen = Engine::Camera::Main()->WorldToViewportPoint(pin->Owner().Position());
    // A pin behind the camera has no meaningful height on the screen, so it doesn't count. If no
    // pin is in front, `highest` stays 0 and the first check fails.
    if (seen.Z > 0) highest = std::max(highest, seen.Y);
  }
  // The topmost marker has to end in the upper fifth of the screen, but still on it. At 0.7 the
  // map could be dragged too far, and at 1.1 the last base would be out of sight.
  EXPECT_GT(highest, 0.8f) << "the rest of the screen is empty sea";
  EXPECT_LT(highest, 1);
}

TEST_F(GlobalMapTest, TheBackKeyDisturbsNoJourney) {
  StartWithOpen(1);
  Player.Click("NewLocationPopup/Stay");
  OpenMap();
  Player.Run("click Landing2/Pin\n frames 20\n click GoToLocationButton");
  // 60 presses, 2 frames apart, cover about 120 frames, so they fall into several stages of the
  // journey and not just its first moment.
  for (int presses = 0; presses < 60; ++presses) {
    Player.Back();
    Player.Frames(2);
  }
  Player.Run("gone PathLoadingScreen\n wait DiceButton");
  EXPECT_EQ(User().CurrentPath().Path().Id(), "stage_2");
}

TEST_F(GlobalMapTest, WhoeverQuitsBeforeItIsOpenMeetsNoError) {
  Start();
  const AutoRewardScreenViewModel& screen = Get<AutoRewardScreenViewModel>();
  Player.Click("FlaggedGlobalMapButton");
  Player.WaitUntil([&] { return screen.IsLoading(); }, "the screen's load");
  // Makes sure that the game quits when the state is already entered but its screen is still
  // loading. Otherwise the test would pass without having tried this case.
  ASSERT_TRUE(Get<GameStateMachineModel>().IsIn<GlobalMapState>());
  Quit();
}

TEST_F(GlobalMapTest, ADragOpensNothingAndALockedPinRefuses) {
  Start();
  OpenMap();
  const float before = FocusZ();
  // The same pin is dragged twice. 200 units have to move the map and open nothing, while the 40
  // units further down still have to count as a tap and open the window.
  Player.Drag("Landing2/Pin", {0, -200});
  Player.Frames(30);
  EXPECT_GT(FocusZ(), before + 1);
  EXPECT_FALSE(Player.Shown("GlobalMapLocationPopUpWindow"));

  Player.Drag("Landing2/Pin", {0, 40});  // the tap of a thumb that slips
  Player.Wait("AvailabilityStateGroup/Lock");
  Player.Frames(10);
  // The location is locked, so this press must lead nowhere. The first "back" then closes the
  // window, and the second one leaves the map.
  Player.ClickAt(Player.Wait("GoToLocationButton").Rectangle()->ScreenArea().Center());
  Player.Run("back\n gone GlobalMapLocationPopUpWindow\n back\n wait DiceButton");
  EXPECT_EQ(User().CurrentPath().Path().Id(), "stage_1");
}

TEST_F(GlobalMapTest, AFingerOnAScreenLeavesTheMapWhereItIs) {
  StartAt = "board+map+trophy_road";
  Start();
  OpenMap();
  const auto expectRest = [this](const char* touched) {
    const float before = FocusZ();
    Player.Drag(touched, {0, -300});
    Player.Frames(30);
    // There is no tolerance here, because even a slight movement would mean that the drag has
    // reached the map through the screen.
    EXPECT_EQ(FocusZ(), before) << touched;
  };
  for (int times = 0; times < 3; ++times) {
    expectRest("OpenPopUpReward");
    Player.Run("click OpenPopUpReward\n wait MiningPopup\n frames 30");
    expectRest("MiningPopup/Claim");
    Player.Run("back\n gone MiningPopup\n click PowerPill\n wait TrophyRoadScreen\n frames 40");
    expectRest("TrophyRoadScreen/Road");
    Player.Run("back\n gone TrophyRoadScreen\n frames 20");
    const float before = FocusZ();
    // The direction changes from round to round (-200, 200, -200), so that the map stays near
    // Landing2. This drag shows that the map can be moved again once the screens are closed.
    Player.Drag("Landing2/Pin", {0, times % 2 ? 200.0f : -200.0f});
    Player.Frames(30);
    EXPECT_GT(std::abs(FocusZ() - before), 1);
  }
}

TEST_F(GlobalMapTest, TheLocationsOfTheMapAreSharedOutToTheBases) {
  Start();
  GlobalMapAnimationSettings& settings = *Map().Holder->Settings;
  // This has to be a copy, because UpdatePathsCounts fills the same vector. The counts it works
  // out must match those in the settings file.
  const std::vector<int> authored = settings.PathsCountByBuilders;
  const Awaiter<> read = settings.UpdatePathsCounts();
  Player.WaitUntil([&] { return read.IsCompleted(); }, "the looks of the bases");
  EXPECT_EQ(settings.PathsCountByBuilders, authored);

  // Locations 1 and 2 belong to the first base, none to the second, and 3 to 6 to the third.
  // Location 6 is the last of four, so it runs from 3/4 to 1, with two bases before it. 0 stands
  // for no location and gives zeros, while 7 is beyond the sum of 6 and throws.
  settings.PathsCountByBuilders = {2, 0, 4};
  const auto infoOf = [&](int path) {
    const auto [completed, start, end] = settings.GetPathsInfo(path);
    return std::tuple(completed, start, end);
  };
  EXPECT_EQ(infoOf(0), std::tuple(0, 0, 0));
  EXPECT_EQ(infoOf(2), std::tuple(0, 0.5f, 1));
  EXPECT_EQ(infoOf(3), std::tuple(2, 0, 0.25f));
  EXPECT_EQ(infoOf(6), std::tuple(2, 0.75f, 1));
  EXPECT_THROW(infoOf(7), Framework::ArgumentRangeError);
}

TEST_F(GlobalMapTest, TheFlightFromAFinishedBaseLightsTheNextMarker) {
  Start();
  // With the second base as the current one, CurrentBuilderIndex returns 0, so the flight leads
  // from markers[0] to markers[1].
  User().CurrentBuilder().SetValue(&User().Metadata().Builders.Get("BUILDER_BASE_2"));
  OpenMap();
  const auto& markers = Map().Holder->Pins;
  bool isOver = false;
  Map().ActivateBuilderCutscene([&] { isOver = true; });
  // No frame has passed yet. UpdateBuilderPins lights the markers up to the start at once, and the
  // next one only after the flight.
  EXPECT_TRUE(markers[0]->IsLit());
  EXPECT_FALSE(markers[1]->IsLit());
  const Engine::Vector3 start = Map().Holder->CameraTransform->Position();
  Player.Frames(1);
  EXPECT_EQ(Map().Holder->CameraTransform->Position(), start) << "it jumps as it sets out";

  Player.WaitUntil([&] { return isOver; }, "the flight");
  EXPECT_TRUE(markers[1]->IsLit());
  EXPECT_FALSE(markers[2]->IsLit());
  EXPECT_NEAR(FocusZ(), markers[1]->PinTransform->Position().Z, 0.01);
}

TEST_F(GlobalMapTest, ATapOnTheNextBaseAsItLightsUpCutsNoLaterFlightShort) {
  StartAt = "board+map+base";
  Start();
  const auto& markers = Map().Holder->Pins;
  FinishBase();
  // The tap comes right after the marker is lit, so the player leaves the map before it moves on
  // by itself. Nothing left over from this visit may shorten the second flight.
  Player.WaitUntil([&] { return markers[1]->IsLit(); }, "the flight");
  Player.Run("click Base2/BuilderWidget\nwait BuilderScreen\npressing LeaveBaseButton\nuntil DiceButton");

  FinishBase();
  const auto& model = *Player.Wait("Base3/Model").Find<Engine::Renderer>();
  // Has to be kept before the marker lights up. The test watches the material and not IsLit,
  // because what counts is when the player can see the change.
  const Ref<Engine::Material> unlit = model.SharedMaterial;
  Player.WaitUntil([&] { return model.SharedMaterial != unlit; }, "the base to be seen lit");
  const double lit = Engine::Time::Now();
  Player.WaitUntil([&] { return !Get<GameStateMachineModel>().IsIn<GlobalMapState>(); }, "the way on");
  EXPECT_TRUE(markers[2]->IsLit());
  EXPECT_GT(Engine::Time::Now() - lit, 0.5) << "nobody has time to look at it";
}

TEST_F(GlobalMapTest, ATapThatLeadsToARepairAsTheNextBaseLightsUpIsTheOnlyWayOn) {
  StartAt = "board+map+base";
  Start();
  FinishBase();
  PinContainerBaseMono& marker = *Map().Holder->Pins[1];
  Player.WaitUntil([&] { return marker.IsLit(); }, "the flight");
  ChangeClientAndServer([](Shared::IUser& user) {
    // Damages a building on both sides, so that the way on leads to a repair instead of the next
    // base. `value()` throws if there is nothing to damage.
    const auto [base, group] = Shared::TryGetBuildingDataForDamage(user).value();
    user.RaidChestsDamage().Damage(base, group, Shared::RaidChestDescription::Enum()[0], {});
  });
  // The time to look at the base is over while the screen fades.
  marker.ShowFinalState(true);
  Player.Frames(Player.FramesOf(0.6));
  Player.Run("click Base2/BuilderWidget\nwait ScreenFader\nframes 3");
  // The screen is already fading, but the map is still the current state. Only then can the tap
  // and the end of the waiting time both try to lead on.
  ASSERT_TRUE(Get<GameStateMachineModel>().IsIn<GlobalMapState>());
  Player.Run("wait DamagedBuilderBackground\ngone ScreenFader\nframes 5");
  EXPECT_TRUE(Get<GameStateMachineModel>().IsIn<FixingBuilderState>());
}

}  // namespace
}  // namespace Zendrik::Game
