// What is seen of the bases, and the people in them.
#include <fmt/format.h>

#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/Base/People/Npcs.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Crane.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Roofs.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Rooms.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Underground.h"
#include "Zendrik.Scripts/Features/Base/Scene/CutScenes.h"
#include "Zendrik.Scripts/Features/Base/Scene/Tests/BaseSceneTest.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Play/BaseShortcuts.h"
#include "Zendrik.Scripts/Play/Tests/Installation.h"
#include "Zendrik.Scripts/World/Rendering/ShaderConstants.h"

namespace Zendrik::Game {
namespace {

TEST_F(BaseSceneTest, EveryGradeOfEveryBuildingHasItsPartAndEveryStageCanBeRaided) {
  for (const int base : {1, 2, 3}) {
    Open(base);
    for (const std::string& id : User().Metadata().Builders.Get(fmt::format("BUILDER_BASE_{}", base)).Buildings) {
      const BuildingView* const view = Root->BuilderViewDescription->BuildingViews.TryGetView(id);
      ASSERT_TRUE(view) << id;
      const BuildingPartsGroupsMono& building = *Root->BuilderObject->Building(view->BuildingIndex);
      // The grades include the one before anything is built. With 4 grades in total there are 3
      // parts: index 2 must exist, and index 3 must not.
      const int parts = User().Metadata().Buildings.Get(id).TotalGrades() - 1;
      EXPECT_TRUE(building.Part(view->CardIndex, parts - 1)) << id;
      EXPECT_FALSE(building.Part(view->CardIndex, parts)) << id;
      EXPECT_TRUE(building.GetFocusAndSlicePointsByPartIndex(view->CardIndex, 0)) << id;
      EXPECT_EQ(building.ChestSystem->ChestsInformations.size(), 4u) << id;
      EXPECT_TRUE(building.ChestRoom->RadingDoor) << id;
    }
  }
}

TEST_F(BaseSceneTest, NothingOfABaseIsSeenBeforeItIsBuilt) {
  for (const int base : {1, 2, 3}) {
    Open(base);
    const auto piecesSeen = [&] {
      int seen = 0;
      for (const auto& house : Root->BuilderObject->Buildings) {
        for (const auto& card : house->BuildingPartsGroups)
          card->Owner().ForTree([&](const Engine::Object& o) { seen += o.Name() == "Mesh" && o.IsActiveInScene(); });
      }
      return seen;
    };
    EXPECT_EQ(piecesSeen(), 0);
    Show(0, 0);
    // This shows that the count does find pieces. Without it, a wrong object name would also give
    // the 0 that is expected above.
    EXPECT_GT(piecesSeen(), 0);
  }
}

TEST_F(BaseSceneTest, ACellarIsOpenedByItsFirstPartAndTheFloorsGoRound) {
  Open(3);
  Show(0);
  const BuilderFloors& floors = Root->BuilderObject->BuilderFloors;
  Root->BuilderObject->GoToFloor(0, true);
  // Nothing of the cellar is built yet, so the next floor after 0 is 0 itself.
  EXPECT_EQ(floors.GetNextAvailableFloor(), 0);

  // The queued flight to the first part of building 1 changes the floor too. It must be over
  // within 3 seconds, with the camera looking at something below the ground.
  Root->EnqueueFocusToPart(1, 0, 0);
  Pass(3);
  EXPECT_TRUE(Root->Animations->IsComplete());
  EXPECT_EQ(floors.CurrentBuilderFloor().Value(), -1);
  EXPECT_LT(Root->CameraSystem->FocusPosition().Y, -1);
  // One change of floor leads from -1 back to 0, which is what going round means here.
  Root->ChangeBuilderElevation();
  Pass(2);
  EXPECT_EQ(floors.CurrentBuilderFloor().Value(), 0);
  EXPECT_NEAR(Root->CameraSystem->FocusPosition().Y, 0, 0.1);
}

TEST_F(BaseSceneTest, TheWaveOfTheWallsEndsInTheCutAndTheFeastWaitsForEveryPart) {
  Open(1);
  BuildingPartsGroupsMono& home = *Root->BuilderObject->Building(0);
  const Engine::Object& bunting = home.ChestRoom->RoomRoofObject->AppearObjects.front()->Owner();
  // Three rounds over five cards make 15 calls, as many as the house has parts. The last part of
  // each card is still missing, though, so repeated calls must not count as new parts.
  for (int visit = 0; visit < 3; ++visit) Show(0, 1);
  EXPECT_FALSE(bunting.IsActive());

  int cuts = 0;
  Bindings bindings;
  bindings.Listen(home.UpdateSlicePointTransformEvent, [&](auto&, auto&) { ++cuts; });
  // Root counts grades from 1, while BuilderObject counts parts from 0: grade 3 here is part 2 in
  // Show.
  Root->CardUpgraded(0, 0, 3, true, false);
  Pass(4);
  // The event may come just once for the whole wave, not once for each wall or frame.
  EXPECT_EQ(cuts, 1);
  Show(0);
  EXPECT_TRUE(bunting.IsActive());
}

// What is seen of a house, without those who live in it and the door that they open.
std::set<std::string> Sight(const BuilderSceneRoot& root, const BuildingPartsGroupsMono& house) {
  // One decimal is kept, so tiny differences of placement don't count: 1.02 and 1.04 are both
  // written as 1.0.
  const auto write = [](const Vector3& at) { return fmt::format("{:.1f} {:.1f} {:.1f}", at.X, at.Y, at.Z); };
  std::set<std::string> sight{
      "cut at " + write(root.CameraSystem->WallSlicerAnchor->Position()),
      fmt::format("cut to {:.1f}", Engine::MaterialProperties::Global().GetFloat(ShaderConstants::DistanceX))};
  for (const Engine::Object* const part :
       {&house.BuildingPartsGroups.front()->Owner(), &house.Beams->Owner(), &house.CompleteActionObject->Owner(),
        &house.ChestRoom->RoomRoofObject->Owner()}) {
    for (const Engine::Renderer* const each : part->FindAllInChildren<Engine::Renderer>()) {
      const Engine::Material* const material = each->SharedMaterial.Get();
      // A piece whose color has an alpha of 0 can't be seen, so it is left out. A renderer without
      // a material isn't taken as clear and stays in the list.
      const bool isClear = material && material->GetColor(ShaderConstants::ColorID).A == 0;
      if (isClear || each->Owner().Name() == "Leaf") continue;
      // A corner is written instead of the origin, so that a piece that is turned or scaled
      // differs too, and not only one that is moved. Pieces with the same name at the same place
      // make one entry, since this is a set.
      sight.insert(each->Owner().Name() + " at " + write(each->Owner().ToWorld().Point({1, 1, 1})));
    }
  }
  return sight;
}

TEST_F(BaseSceneTest, AHouseLooksTheSameWhenItIsBuiltAndAtTheNextVisit) {
  constexpr int Cards = 5, Grades = 3;
  for (const int base : {1, 2, 3}) {
    Open(base);
    const int houses = static_cast<int>(Root->BuilderObject->Buildings.size());
    for (int house = 0; house < houses; ++house) {
      for (int card = 0; card < Cards; ++card) {
        SCOPED_TRACE(fmt::format("base {}, house {}, card {}", base, house, card));
        // First the card is built as in play: for each grade the camera is sent to the part, and
        // then the part arrives with its animation.
        for (int grade = 1; grade <= Grades; ++grade) {
          Root->EnqueueFocusToPart(house, card, grade - 1);
          Pass(0.7);
          Root->CardUpgraded(house, card, grade, true, false);
        }
        // The last grade needs time to come to rest, or the sight would catch pieces that are
        // still moving.
        Pass(4);
        // The new roof lies there until the eye goes into the room.
        Root->CameraSystem->SetCameraFocusImmediately(
            *Root->BuilderObject->Building(house)->ChestRoom->RoomFocusObject);
        const std::set<std::string> built = Sight(*Root, *Root->BuilderObject->Building(house));

        // A newly opened scene stands for the next visit. The next card is then built in this same
        // scene, so all cards up to the present one must be complete in it.
        Open(base);
        for (int earlier = 0; earlier <= card; ++earlier) {
          Root->BuilderObject->CardUpgraded(house, earlier, Grades - 1, true, false, false);
        }
        Root->SetCameraFocusToPart(house, card, 0);
        Pass(1);
        const std::set<std::string> anew = Sight(*Root, *Root->BuilderObject->Building(house));
        std::vector<std::string> differences;
        // Both sets are sorted, as this algorithm requires. It gives what is in only one of them,
        // so a failure names the very pieces that differ.
        std::ranges::set_symmetric_difference(built, anew, std::back_inserter(differences));
        EXPECT_THAT(differences, testing::IsEmpty());
      }
    }
  }
}

TEST_F(BaseSceneTest, NoBuildingSiteIsLeftInAHouseAfterTheWorkshop) {
  Open(1);
  const Engine::Object& plot = *Root->BuilderObject->Building(0)->Beams->Owner().FindChild("Stakes/Plot");
  EXPECT_TRUE(plot.IsActive());
  // The last argument is true here, while Show passes false.
  for (int card = 0; card < 5; ++card) Root->BuilderObject->CardUpgraded(0, card, 2, true, false, true);
  EXPECT_FALSE(plot.IsActive());
}

TEST_F(BaseSceneTest, TheCraneStacksItsFourCratesOfNineOrdersWhileTheCarpenterTakesBreaks) {
  Open(1);
  auto& crane = *Root->Owner().FindInChildren<BuildingCranePartMono>(Engine::Search::All);
  crane.CallCountInOneAction = 9;
  for (const auto& crate : crane.ComponentContainer.CargoContainers) {
    // At this speed the crates can all be stacked within the frames that the test runs.
    crate->CraneHorizontalSpeed = crate->CraneElevationSpeed = 10;
  }
  Show(1);
  Root->StorylineNpcHolder->ForceCompleteNpcBehaviour(0);
  const Engine::Animator& carpenter = *Root->StorylineNpcHolder->NpcControllers.front()->NpcAnimator;
  // The frames of this wait also let the crane work on, so the break and the stacking are tested
  // side by side.
  Player.WaitUntil([&] { return carpenter.GetFloat("RandomIndex") > 0.5; }, "a break");
  Pass(3);
  for (const auto& crate : crane.ComponentContainer.CargoContainers) {
    // A crate has arrived when it hangs from the holder and has a local X above 0; both must be
    // true for each of them.
    EXPECT_EQ(crate->CargoFoundation->Parent(), crane.ComponentContainer.CargoHolder.Get());
    EXPECT_GT(crate->CargoFoundation->Local().Position.X, 0) << "it began on the left";
  }
}

TEST_F(BaseSceneTest, ARoofStaysOverItsRoomUntilTheEyeIsUnderItOrOnAFloorAbove) {
  Open(2);
  BuilderMono& base = *Root->BuilderObject;
  const BuildingPartsGroupsMono& boathouse = *base.Building(0);
  const auto& shade =
      *boathouse.CompleteActionObject->Owner().FindInChildren<BuildingRoofToShadowPartMono>(Engine::Search::All);
  const Engine::Renderer& tiles = *shade.RoofRenderers.at(0);
  base.GoToFloor(0, true);
  // The house isn't built yet, so its roof must be hidden even on its own floor.
  EXPECT_FALSE(tiles.IsActiveInScene());

  Show(0);
  EXPECT_TRUE(tiles.IsActiveInScene());
  EXPECT_NE(tiles.SharedMaterial, shade.ShadowMaterial) << "a thief, who comes to no room, sees it too";
  // The two focus points of the house are told apart: at the one for the whole house the tiles
  // keep their material, and only at the one in the room do they take the shadow material.
  Root->CameraSystem->SetCameraFocusImmediately(*boathouse.FullHouseFocusPoint);
  EXPECT_NE(tiles.SharedMaterial, shade.ShadowMaterial);
  Root->CameraSystem->SetCameraFocusImmediately(*boathouse.ChestRoom->RoomFocusObject);
  EXPECT_EQ(tiles.SharedMaterial, shade.ShadowMaterial);

  // The floor decides whether the tiles are there at all, and the focus only which material they
  // have. From floor 1 they are gone, and back on floor 0 they return.
  base.GoToFloor(1, true);
  EXPECT_FALSE(tiles.IsActiveInScene());
  base.GoToFloor(0, true);
  EXPECT_TRUE(tiles.IsActiveInScene());
}

TEST_F(BaseSceneTest, ABaseIsEnteredWithItsRoofsInPlace) {
  Open(1);
  const Engine::Object& roof = *Root->BuilderObject->Building(0)->CompleteActionObject->Owner().FindChild("Tiles/Top");
  // The second round enters the same scene again, where the objects still have what the first
  // visit left in them.
  for (int visit = 0; visit < 2; ++visit) {
    Show(0);
    Root->SetCameraFocusToPart(1, 0, 0);
    // No frame has passed since Show, so the roof must already lie at height 0. One that still had
    // to fall would be higher.
    EXPECT_EQ(roof.Local().Position.Y, 0) << "it falls past the camera";
    Root->Deactivate();
    Enter();
  }
}

TEST_F(BaseSceneTest, AFinishedHouseKeepsItsRoofWhileTheCameraFliesOn) {
  Open(1);
  for (const int house : {0, 1}) {
    Show(house);
    const BuildingPartsGroupsMono& left = *Root->BuilderObject->Building(house);
    const auto& shade =
        *left.CompleteActionObject->Owner().FindInChildren<BuildingRoofToShadowPartMono>(Engine::Search::All);
    Root->CameraSystem->SetCameraFocusImmediately(*left.FullHouseFocusPoint);
    Root->EnqueueFocusToPart(house + 1, 0, 0);
    // The material is checked in short steps, because a roof that turns to shadow only for a
    // moment of the flight would be missed at the end.
    while (!Root->Animations->IsComplete()) {
      Pass(0.03);
      ASSERT_NE(shade.RoofRenderers.at(0)->SharedMaterial, shade.ShadowMaterial);
    }
    // This proves that the camera has left for the next house, which lies further along Z. If no
    // flight had been queued, the loop above would not have run at all, and only this check would
    // fail.
    EXPECT_GT(Root->CameraSystem->FocusPosition().Z, left.Owner().Position().Z + 10);
  }
}

TEST_F(BaseSceneTest, TheWiresComeAliveWhenTheDrillIsDownAndAtOnceAtTheNextVisit) {
  Open(3);
  Show(0);
  Show(1, 1);
  BuilderMono& base = *Root->BuilderObject;
  base.GoToFloor(-1, true);
  const auto& wires = *Root->Owner().FindInChildren<WiresAnimationController>(Engine::Search::All);
  // The first flag is false, so these parts arrive with their animation, while Show puts them
  // there at once.
  for (const int card : {2, 1}) base.CardUpgraded(1, card, 2, false, false, false);
  Pass(0.6);
  EXPECT_FALSE(wires.ObjectToActivate->IsActive());
  // This makes 1.4 seconds since the upgrades. The wires must come on between 0.6 and 1.4 seconds,
  // neither at once nor much later.
  Pass(0.8);
  EXPECT_TRUE(wires.ObjectToActivate->IsActive());

  // The scene stays loaded between the visits, so the wires would still be on from before, and the
  // last check would prove nothing.
  wires.ObjectToActivate->SetActive(false);
  Root->Deactivate();
  Enter();
  Show(1);
  EXPECT_TRUE(wires.ObjectToActivate->IsActive());
}

TEST_F(BaseSceneTest, TheFlagWaitsForTheStoryHoweverMuchIsBuiltAndStaysUp) {
  Open(1);
  auto& flagpole = *Root->Owner().FindInChildren<BuildingFinalCutSceneDirectorMono>(Engine::Search::All);
  const Engine::Object& flag = *flagpole.Owner().Children().front();
  for (int building = 0; building < 3; ++building) Show(building);
  // Unlike in Show, this part arrives with its animation, and that must not raise the flag either.
  Root->BuilderObject->CardUpgraded(2, 0, 2, false, false, false);
  Pass(3);
  EXPECT_FALSE(flag.IsActive());

  // These are the two steps of StartByStory. If only a story may start the cut scene,
  // SetStartCutScene just notes that all of it is to be played, and the call after it begins the
  // delay.
  flagpole.SetStartCutScene(false);
  flagpole.StartCutScene();
  Pass(0.9);
  // Nothing of the flag is seen yet, but a running delay already counts as a process. The checks
  // at 0.9 and 1.1 seconds put the end of the delay between them.
  EXPECT_TRUE(flagpole.IsCurrentProcess());
  EXPECT_FALSE(flag.IsActive());
  Pass(0.2);
  EXPECT_TRUE(flag.IsActive());
  const float lowered = flag.Local().Position.Y;
  Pass(2);
  const float raised = flag.Local().Position.Y;
  EXPECT_GT(raised, lowered + 3);

  Root->Deactivate();
  Enter();
  // No part is shown again after entering, so the flag has to be up without any help, and at
  // exactly the height where it stopped.
  EXPECT_TRUE(flag.IsActive());
  EXPECT_EQ(flag.Local().Position.Y, raised);
}

TEST_F(BaseSceneTest, TheWeatherIsAnotherOneAtEachVisit) {
  Open(2);
  std::set<float> rains;
  std::set<int> fish;
  for (int visit = 0; visit < 8; ++visit) {
    rains.insert(Player.Wait("Rain").Find<Engine::ParticleSystem>()->Rate);
    for (const char* name : {"Fish1", "Fish2", "Fish3", "Fish4"}) {
      fish.insert(Player.Wait(name).Find<Engine::Animator>()->GetInteger("AnimationID"));
    }
    // Entering enables the objects of the scene again, and their OnEnabled draws a new rate for
    // the rain and new ways for the fish.
    Root->Deactivate();
    Enter();
  }
  // Equal rates are one entry in the set, so more than 4 different ones in 8 visits leaves room
  // for a few repeats.
  EXPECT_GT(rains.size(), 4u);
  // The set is sorted, so its first and last entries are the lowest and the highest rate.
  EXPECT_GE(*rains.begin(), 50);
  EXPECT_LE(*rains.rbegin(), 140);
  // With ids from 0 to 1, DrawFish rounds 0.3 to 0 and 0.7 to 1. Four fish at 8 visits make 32
  // draws, so both ways are all but sure to turn up.
  EXPECT_THAT(fish, testing::ElementsAre(0, 1));
}

// Plays the whole game instead of a lone scene: the tests go from the board into the base by
// clicks, so input, counters and the interface take part.
class InTheBase : public Installation {
 protected:
  // A test that needs another beginning sets StartAt anew before it calls Start.
  InTheBase() { StartAt = "board+base"; }

  // Names count from 1 and indexes from 0: before base_1_2_1, house 0 stands, and house 1 is the
  // next to be built. The building is done before entering, so the base opens with it.
  BuilderSceneRoot& EnterBefore(std::string_view building) {
    Start();
    BuildUpTo(*this, building);
    return Enter();
  }
  BuilderSceneRoot& Enter() {
    Player.Run("wait ShelterButton\nframes 10\nclick ShelterButton\nwait BuildingCard1\nframes 40");
    return *Get<BuilderSceneProvider>().Root();
  }
  void Tap(BuilderSceneRoot& base, const Engine::Object& person) {
    // The person has to be on the screen before a click can be aimed, and the frame after this
    // lets the camera's new place take effect.
    base.CameraSystem->SetCameraFocusImmediately(person);
    Player.Frames(1);
    Player.ClickAt(Player.PlaceOf(person).value() + Vector2{0, 12});
  }
  std::int64_t Counter(std::string_view id) { return User().GetCounter(id).Amount(); }
};

TEST_F(InTheBase, TheCameraIsDraggedButNotOutOfTheBase) {
  BuilderSceneRoot& base = EnterBefore("base_1_1_1");
  const Vector3 before = base.CameraSystem->FocusPosition();
  const Vector2 ground = Player.PlaceOf(*base.BuilderObject->Building(0)->ChestRoom->RoomFocusObject).value();
  // Each drag starts from the same place on the screen, which was found before the camera moved.
  for (int drag = 0; drag < 12; ++drag) Player.DragFrom(ground, {400, 0});
  Player.Frames(60);
  const Vector3 after = base.CameraSystem->FocusPosition();
  EXPECT_GT(Engine::Distance(before, after), 3);
  EXPECT_NEAR(after.Y, before.Y, 0.1);
  // The camera must end within the sphere of at least one building, with half a unit to spare: for
  // a radius of 6, a distance of 6.4 passes and 6.6 doesn't.
  EXPECT_TRUE(std::ranges::any_of(base.BuilderObject->BuildingsBounds,
                                  [&](const BuilderSphereBounds& b) { return b.DistanceTo(after) < b.Radius + 0.5f; }));
}

TEST_F(InTheBase, TheCameraIsDraggedBackToTheHouseThatStands) {
  BuilderSceneRoot& base = EnterBefore("base_1_2_1");
  const BuilderSphereBounds home = base.BuilderObject->Building(0)->GetBuildingBounds();
  // The camera has to begin far from the finished house, or the last check could pass without any
  // drag.
  EXPECT_GT(home.DistanceTo(base.CameraSystem->FocusPosition()), 10);
  const Vector2 ground = Player.PlaceOf(*base.BuilderObject->Building(1)->ChestRoom->RoomFocusObject).value();
  for (int drag = 0; drag < 12; ++drag) Player.DragFrom(ground, {0, 400});
  Player.Frames(60);
  EXPECT_LT(home.DistanceTo(base.CameraSystem->FocusPosition()), 4);
}

TEST_F(InTheBase, ACameraThatIsThrownSlidesOnAndComesToRest) {
  BuilderSceneRoot& base = EnterBefore("base_1_1_1");
  Player.DragFrom(Player.PlaceOf(*base.BuilderObject->Building(0)->ChestRoom->RoomFocusObject).value(), {160, 0});
  // Measuring uses up frames, so the order of the calls matters: they cover frames 1 to 3 after
  // the drag, then 4 to 6, and after 30 more, 37 to 41.
  const auto way = [&](int frames) {
    const Vector3 before = base.CameraSystem->FocusPosition();
    Player.Frames(frames);
    return Engine::Distance(before, base.CameraSystem->FocusPosition());
  };
  const float first = way(3);
  EXPECT_GT(first, 0.1);
  EXPECT_LT(way(3), first);
  Player.Frames(30);
  // Exactly 0 is expected: the camera must be at rest, and not merely slow.
  EXPECT_EQ(way(5), 0);
}

TEST_F(InTheBase, PeopleTalkBringTheirGiftOnceAndTheStrangerLeaves) {
  BuilderSceneRoot& base = EnterBefore("base_1_1_4");
  const std::int64_t energy = Counter("energy"), supply = Counter("supply");
  Player.Run("wait CollectGiftButton\nframes 12\nclick CollectGiftButton\nwait NpcGiftBubble/Amount=+5");
  Player.Run("gone NpcGiftBubble\nframes 20");
  // The bubble was already gone 20 frames ago; it must not have come back with the same gift.
  EXPECT_FALSE(Player.Shown("NpcGiftBubble"));
  EXPECT_EQ(Counter("energy"), energy + 5);

  Tap(base, base.NpcAdditionalHolder->NpcWalkers.front().NpcWalker->ClickHandler->Owner());
  Player.Run("wait NpcPhraseBubble\ngone NpcPhraseBubble");

  const Ref<NpcClickHandlerMono> stranger = base.NpcActionsContainerMono->ActionsData.at(0).ClickHandler;
  // Both the parcel and the stranger are tapped, but the supply may grow by 50 only once.
  Tap(base, *stranger->Owner().FindChild("Parcel"));
  Tap(base, stranger->Owner());
  EXPECT_EQ(Counter("supply"), supply + 50);
  // The stranger has given the parcel, so after leaving and coming back nobody may stand there.
  Player.Run("click LeaveBaseButton");
  Enter();
  EXPECT_FALSE(stranger->Owner().IsActiveInScene());
}

TEST_F(InTheBase, WhoeverNamesAnUnknownActionStaysAway) {
  // The content has to be changed before the game starts, which happens in EnterBefore.
  ChangeContent("Base/Scenes/FarmScene.json", "base_npc_stranger", "base_npc_friend");
  BuilderSceneRoot& base = EnterBefore("base_1_1_4");
  EXPECT_FALSE(base.NpcActionsContainerMono->ActionsData.at(0).ClickHandler->Owner().IsActiveInScene());
}

TEST_F(InTheBase, APhraseAtTheEdgeOfTheScreenIsSeenWholeAndItsTailStaysOverWhoeverSpeaks) {
  EnterBefore("base_1_3_1");
  Player.Run("point Gardener\nwait NpcPhraseBubble\nframes 8");
  const auto areaOf = [&](std::string_view name) { return Engine::Rectangle::Of(Player.Wait(name)).ScreenArea(); };
  // The balloon and its tail are checked apart: the balloon must not cross the left edge, while
  // the tail must stay within 40 of the gardener's X.
  EXPECT_GT(areaOf("NpcPhraseBubble/Balloon").Min.X, 0);
  EXPECT_NEAR(areaOf("NpcPhraseBubble/Tail").Center().X, Player.PlaceOf(Player.Wait("Gardener")).value().X, 40);
}

TEST_F(InTheBase, AWelcomeThatIsLeftAndAGiftThatFailsHoldNothingUp) {
  StartAt = "tutor_step_65";  // the first boss is still ahead
  Start();
  BuildUpTo(*this, "base_1_2_4");
  // The base is left while the welcome is still open. It must not follow the player to the board,
  // nor keep the next visit from reaching the weapon panel.
  Player.Run(
      "wait ShelterButton\nframes 10\nclick ShelterButton\nwait BaseWelcome\nclick LeaveBaseButton\nwait DiceButton");
  EXPECT_FALSE(Player.Shown("BaseWelcome"));
  Enter();
  Player.Wait("WeaponPanel");

  Player.Wait("NpcGiftBubble");
  // The bubble must go while the interface is blocked. The block is lifted again before the gift
  // is clicked below.
  UiBlockController::Instance().BlockUi();
  Player.Frames(2);
  EXPECT_FALSE(Player.Shown("NpcGiftBubble"));
  UiBlockController::Instance().UnlockUi();

  // The points go while the camera is on its way.
  const std::int64_t energy = Counter("energy");
  Player.Click("CollectGiftButton");
  Shared::ICounterData& points = User().GetCounter("builder_reward_complete_points");
  // The amount is kept so that the same gift can be tried again after the first try has failed.
  const std::int64_t earned = points.Amount();
  points.SetAmount(0);
  Player.WaitUntilGone("NpcGiftBubble");
  // The last check counts from this same energy, so the test can't go on if the failed gift has
  // changed it.
  ASSERT_EQ(Counter("energy"), energy);
  points.SetAmount(earned);
  // A try that failed must not use the gift up: the button returns, and now the 5 energy arrive.
  Player.Run("wait CollectGiftButton\nframes 12\nclick CollectGiftButton\ngone NpcGiftBubble");
  EXPECT_EQ(Counter("energy"), energy + 5);
}

TEST_F(InTheBase, TheDoorOpensForWhoeverMovesInAndShutsBehindThem) {
  Start();
  BuilderSceneRoot& base = Enter();
  const Engine::Object& leaf = *base.BuilderObject->Building(0)->ChestRoom->RadingDoor->DoorTransform;
  // The angle is brought into -180 to 180 degrees before its sign is dropped, so a turn either way
  // reads alike: 270 becomes 90, and 359.5 becomes 0.5.
  const auto angle = [&] { return std::abs(std::remainder(leaf.Local().Rotation.ToEuler().Y, 360.0f)); };
  // The card has three grades, and each click builds one.
  for (int press = 0; press < 3; ++press) Player.Run("click BuildingCard1\nframes 10");
  // The opening has to be awaited first, because a door that hasn't moved yet would pass the wait
  // for shutting at once.
  Player.WaitUntil([&] { return angle() > 80; }, "the door to open");
  Player.WaitUntil([&] { return angle() < 1; }, "the door to shut");
}

}  // namespace
}  // namespace Zendrik::Game
