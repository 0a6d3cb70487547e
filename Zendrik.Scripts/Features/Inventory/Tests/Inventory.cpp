// The inventory, in the whole game.

#include <set>

#include "Engine/Figures/Figure.h"
#include "Engine/Interface/Image.h"
#include "Engine/Rendering/Light.h"
#include "Orvane.AudioEngine/BaseAudioModel.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Inventory/Screen/InventoryViewModel.h"
#include "Zendrik.Scripts/Play/Bot/Referee.h"
#include "Zendrik.Scripts/Play/Tests/Installation.h"

namespace Zendrik::Game {
namespace {

// Drives the inventory of a running game through its buttons and compares texts, meshes and the
// player's data. A state that must exist from the start is written to the server's user while the
// client is closed; a change during play goes to client and server alike, because the two must
// stay equal.
class InventoryTest : public Installation {
 protected:
  InventoryTest() { StartAt = "board+inventory"; }

  // The first start and the wait let the server have its user before `prepare` changes it. The
  // client has quit by then, so it gets the changes when it starts again.
  void StartWith(const std::function<void(Shared::IUser&)>& prepare) {
    Start();
    WaitForServer();
    Quit();
    prepare(ServerUser());
    Start();
  }
  static void Upgrade(Shared::IUser& user, const char* item, int times) {
    const Shared::EquipmentData& data = user.GetEquipment(std::string("equipment_") + item);
    // Awards what the upgrade action gives without paying its price. The grade is read again in
    // each round, because every award moves the item on to a grade with another action.
    for (int i = 0; i < times; ++i) user.Metadata().Actions.Get(data.Grade().UpgradeAction).Reward->Award(user);
  }
  // The cards come in only some time after the screen does, so the extra frames let them arrive
  // before a test presses one.
  void Enter() { Player.Run("click OpenInventoryButton\n wait InventoryScreen\n frames 30"); }
  void Leave() { Player.Run("click InventoryScreen/CloseButton\n wait DiceButton"); }
  // The long press lets a card buy several grades in a row: in the first test, a single hold takes
  // the hat from grade 0 to 3.
  void Hold(const char* card) { Player.ClickAt(Player.PlaceToPress(Player.Wait(card)).value(), 90); }
  std::int64_t Supply() { return User().GetCounter("supply").Amount(); }
  // Looks the part up in the scene that is shown now, so the same call works on the board and in
  // the inventory. Call it again after a change of scene instead of keeping the reference.
  static const Engine::FigureRenderer& Worn(const char* part) {
    return *Engine::Player::Shown(std::string("CharacterContainer/") + part)->Find<Engine::FigureRenderer>();
  }
};

TEST_F(InventoryTest, AHeldCardUpgradesUntilANewLookOrTheEndOfTheSupplies) {
  // Three grades of the hat and two of the torso cost 230 together. The hat's hold ends at its new
  // look, the torso's because the remaining 10 can't pay for another grade.
  StartWith([](Shared::IUser& user) { user.GetCounter("supply").SetAmount(150 + 90); });
  const auto cap = Worn("Hat").SharedMesh;
  // The count must rise by one on entering and fall back on leaving, which shows that the
  // preloaded sound is also freed.
  const auto usesOfFanfare = [&] { return Get<AudioManager>().Model()->AudioLoadModel.UseCount("sound_fanfare"); };
  const long before = usesOfFanfare();
  Enter();
  EXPECT_EQ(usesOfFanfare(), before + 1) << "it is ready for a set";
  for (const Engine::Vector2 swipe : {Engine::Vector2{0, 600}, {500, 0}, {0, 60}}) Player.Drag("HatCard/Body", swipe);
  EXPECT_EQ(Supply(), 150 + 90) << "a swipe that begins on a card buys nothing";
  Hold("HatCard/Body");
  Hold("TorsoCard/Body");
  EXPECT_EQ(User().GetEquipment("equipment_hat").GradeIndex.Value(), 3);
  EXPECT_EQ(User().GetEquipment("equipment_torso").GradeIndex.Value(), 2);
  EXPECT_EQ(Supply(), 10);
  // Health comes first, then damage. FollowStat shortens numbers only from 10000 on, so 1,068
  // keeps all its digits.
  EXPECT_EQ(Player.TextOf("Stats"), "1,068 384");
  EXPECT_EQ(Player.TextOf("PowerPill"), "120");
  EXPECT_EQ(Player.TextOf("HatCard"), "160");
  // When the effects of the upgrades are over, they must leave no changed properties on the
  // clothes and no mesh on the helper part.
  EXPECT_TRUE(Worn("Hat").PropertyBlock.IsEmpty() && Worn("Torso").PropertyBlock.IsEmpty());
  EXPECT_FALSE(Worn("OldPart").SharedMesh);

  const auto hat = Worn("Hat").SharedMesh;
  EXPECT_TRUE(hat && hat != cap);
  Leave();
  EXPECT_EQ(usesOfFanfare(), before);
  // This is the character on the board, who must wear the new hat too.
  EXPECT_TRUE(Worn("Hat").SharedMesh == hat);
  WaitForServer();
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
}

TEST_F(InventoryTest, OpensAlsoWithClothesThatHaveNoLook) {
  const std::string look = "EquipmentCollectionViewDescription_collection_1";
  ChangeContent("Inventory/Sets.set.json", look, "Lost");
  // A changed type matches no item, so BindItems finds no component for the boots and skips their
  // slot and card.
  for (int place = 0; place < 2; ++place)  // the slot and the card
    ChangeContent("Inventory/CharacterInventoryScene.json", "\"equipment_boots\"", "\"lost\"");
  Player.ExpectsErrors = true;
  StartWith([](Shared::IUser& user) {
    Upgrade(user, "torso", 3);
    user.GetCounter("supply").SetAmount(150);
  });
  Enter();
  EXPECT_EQ(Worn("Torso").SharedMesh->Name(), "BlueJacketMesh");
  Hold("HatCard/Body");
  EXPECT_EQ(User().GetEquipment("equipment_hat").GradeIndex.Value(), 3);
  Leave();
  // Errors may only be about the look that was renamed. Each also accepts an empty list.
  EXPECT_THAT(Player.Errors, testing::Each(testing::HasSubstr(look)));
}

TEST_F(InventoryTest, ACardRestsWhileItsNewLookFliesIn) {
  StartWith([](Shared::IUser& user) {
    // These grades give the power that the torso needs for its fourth grade, so only the card's
    // rest can refuse a press below.
    for (const char* item : {"legs", "boots"}) Upgrade(user, item, 12);
  });
  Enter();
  const auto& torso = User().GetEquipment("equipment_torso").GradeIndex;
  // The first three presses reach grade 3 and with it a new look. The fourth comes while the card
  // rests and must buy nothing; after 20 more frames, a press counts again.
  for (int press = 0; press < 4; ++press) Player.Click("TorsoCard/Body");
  EXPECT_EQ(torso.Value(), 3);
  Player.Run("frames 20\n click TorsoCard/Body");
  EXPECT_EQ(torso.Value(), 4) << "there was power for it";
}

TEST_F(InventoryTest, WhatCannotBePaidLooksSo) {
  StartWith([](Shared::IUser& user) { user.GetCounter("supply").SetAmount(20); });
  Enter();
  const auto colour = [&](const std::string& card) {
    return Player.Wait(card + "/ActionStateGroup").Find<Engine::Image>()->Color();
  };
  const auto grey = colour("BootsCard");
  // The colour is compared before each press, so the hat's second turn shows that a refused press
  // didn't change how its card looks.
  for (const std::string card : {"HatCard", "BootsCard", "HatCard"}) {
    EXPECT_EQ(colour(card), grey);
    Player.Run("click " + card + "/Body\nframes 20");
  }
  EXPECT_EQ(Supply(), 20);
  ChangeClientAndServer([](Shared::UserClientData& user) { user.GetCounter("supply").SetAmount(2000); });
  Player.Frames(3);
  EXPECT_NE(colour("BootsCard"), grey);
}

TEST_F(InventoryTest, TheFirstHatsCardAsksForNoPowerThatTheNewcomerHas) {
  StartAt = "tutor_step_60";
  Start();
  Enter();
  // The text is read after the press, so 50 is already the price of the second upgrade. The first
  // price isn't checked.
  for (const char* const nextPrice : {"50", "70", "120"}) {
    Player.Run("click HatCard/Body\n frames 2");
    EXPECT_EQ(Player.TextOf("HatCard"), nextPrice);
  }
}

TEST_F(InventoryTest, TheFaceStaysAsBrightWhereverItTurns) {
  Start();
  Enter();
  float least = 1, most = 0, left = 0, right = 0;
  for (int frame = 0; frame < 150; ++frame) {
    Player.Frames(1);
    const Engine::Vector3 ahead = Player.Wait("Spine/Head").Rotation() * Engine::Vector3{0, 0, 1};
    // The cosine of the angle between the direction of the face and the direction against the
    // sun's forward axis: 1 if the face looks straight into the light, less the further it turns
    // away.
    const float light = Dot(ahead, Engine::Light::Sun()->Owner().Rotation() * Engine::Vector3{0, 0, -1});
    least = std::min(least, light);
    most = std::max(most, light);
    left = std::min(left, ahead.X);
    right = std::max(right, ahead.X);
  }
  // Without this, a head that keeps still would pass the next check. For a level gaze, 0.8 means
  // for example from -0.4 to 0.4, about 24 degrees to either side.
  ASSERT_GT(right - left, 0.8f) << "it looks around";
  EXPECT_LT(most - least, 0.15f);
}

TEST_F(InventoryTest, ASetThatWasLeftUnclaimedIsPaidOnce) {
  StartWith([](Shared::IUser& user) {
    for (const char* item : {"hat", "torso", "legs", "boots", "backpack"}) Upgrade(user, item, 3);
  });
  const std::int64_t before = Supply();
  // Enter would let 30 frames pass, but the order in which the cards and the new set's screen
  // appear has to be watched from the start.
  Player.Click("OpenInventoryButton");
  const auto isIn = [&](const char* card) { return Player.Shown(card) && Player.PlaceOf(*Player.Shown(card)); };
  // Ends at whichever comes first, the cards or the new set's screen, and the next check tells
  // which it was.
  Player.WaitUntil([&] { return (isIn("HatCard/Body") && isIn("BackpackCard/Body")) || Player.Shown("NewSetScreen"); },
                   "the cards");
  EXPECT_FALSE(Player.Shown("NewSetScreen")) << "they come in before they make room";
  Player.Wait("NewSetScreen/TapToContinue");
  EXPECT_EQ(Player.TextOf("NewSetScreen/Name"), "Scout");
  // The game ends before the screen is tapped. The 300 supplies must still be there afterwards,
  // and neither the screen nor the payment may come a second time.
  Restart();
  Enter();
  Player.Frames(60);
  EXPECT_FALSE(Player.Shown("NewSetScreen"));
  EXPECT_EQ(Supply(), before + 300);
  Player.Click("RadioSlot");
  EXPECT_EQ(Player.TextOf("InfoItemPopUpWindow/Title"), "Radio");
  const Vector2 title = *Player.PlaceOf(Player.Wait("InfoItemPopUpWindow/Title"));
  // A tap inside the window must leave it open. The later one, at the same X but near the edge of
  // the screen, closes it.
  Player.ClickAt(title);
  Player.Frames(20);
  EXPECT_TRUE(Player.Shown("InfoItemPopUpWindow"));
  Player.ClickAt({title.X, 20});
  Player.WaitUntilGone("InfoItemPopUpWindow");
}

TEST_F(InventoryTest, TheTrophyRoadWaitsForTheCelebrationOfASet) {
  StartAt = "board+inventory+trophy_road";
  StartWith([](Shared::IUser& user) {
    for (const char* item : {"hat", "torso", "legs", "boots"}) Upgrade(user, item, 3);
    // The backpack stays one grade short, so a single press completes the set and also raises the
    // power to 160, which is a goal of the trophy road. Both screens are then due at once.
    Upgrade(user, "backpack", 2);
  });
  Enter();
  Player.Click("BackpackCard/Body");
  EXPECT_EQ(User().GetStat("power").GetAmount(), 160);
  Player.WaitUntil([&] { return Player.Shown("NewSetScreen/TapToContinue") || Player.Shown("TrophyContinue"); },
                   "a screen");
  EXPECT_FALSE(Player.Shown("TrophyContinue"));
  Player.Run(
      "point NewSetScreen/TapToContinue\n wait TrophyCongratulationsPopup/Points=160\n frames 15\n click "
      "TrophyContinue");
  Player.Run("gone CharacterTrophyRoadScene\n frames 30");
  Leave();
  WaitForServer();
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
}

TEST_F(InventoryTest, APowerGoalThatIsReachedDuringTheCelebrationOfASetWaitsForItsEnd) {
  StartAt = "board+inventory+trophy_road";
  StartWith([](Shared::IUser& user) {
    for (const char* item : {"hat", "torso", "legs", "boots", "backpack"}) Upgrade(user, item, 3);
  });
  Player.Click("OpenInventoryButton");
  // Activate turns the input on, so the first time that it is off marks the beginning of the
  // celebration. While it is off, InventoryIdleTriggerController holds its popups back.
  Player.WaitUntil([&] { return !Get<InventoryViewModel>().IsInputEnabled.Value(); }, "the celebration");
  ChangeClientAndServer([](Shared::IUser& user) { user.GetQuest("trophy_220").Complete(); });
  Player.Wait("NewSetScreen/TapToContinue");
  EXPECT_FALSE(Player.Shown("TrophyContinue"));
  Player.Run("point NewSetScreen/TapToContinue\n wait TrophyCongratulationsPopup/Points=220");
}

TEST_F(InventoryTest, EveryWindowOpensAtTheFirstGradeAndAtTheLast) {
  // Opens the windows in the order of the list and joins their power texts. Windows without such a
  // text add nothing, so the result ends with the weapon's, although the keepsakes come after it.
  const auto openAll = [&] {
    std::string powers;
    for (const char* slot :
         {"Hat", "Torso", "Legs", "Boots", "Backpack", "Weapon", "Radio", "FlashDrive", "Dog", "Bike"}) {
      Player.Click(std::string(slot) + "Slot");
      // The first set has neither hat nor backpack.
      if ((slot == std::string("Hat") || slot == std::string("Backpack")) &&
          User().GetEquipment("equipment_hat").GradeIndex.Value() == 0) {
        Player.Frames(15);
        EXPECT_FALSE(Player.Shown("Window/Description"));
        EXPECT_TRUE(Player.Shown(slot + std::string("Slot/Tooltip"))) << "a tap has an answer";
        continue;
      }
      Player.Wait("Window/Description");
      EXPECT_EQ(Player.Shown("Window/Banner") != nullptr, std::set<std::string>({"Dog", "Bike"}).contains(slot));
      EXPECT_NE(Player.TextOf("Window/Title"), "") << slot;
      if (Player.Shown("Window/Power")) powers += Player.TextOf("Window/Power") + ";";
      Player.Run("click Window/Close\n gone Window/Description");
    }
    return powers;
  };
  Start();
  Enter();
  // The hat is skipped at grade 0, so the first text is the torso's.
  EXPECT_THAT(openAll(), testing::AllOf(testing::StartsWith("Power 0 → 4 next upgrade;"),
                                        testing::EndsWith("Power 0 → 50 next weapon;")));

  WaitForServer();
  Quit();
  for (const char* item : {"torso", "legs", "boots", "backpack"}) Upgrade(ServerUser(), item, 18);
  // The hat is one grade behind the others, which keeps the last set incomplete. Three sets are
  // celebrated one after another on entering, and the press after "Titan" buys the grade that
  // brings "Phoenix".
  Upgrade(ServerUser(), "hat", 17);
  ServerUser().GetCounter("supply").SetAmount(100'000);
  ServerUser().GetEquipment("equipment_weapon").GradeIndex.SetValue(4);
  Start();
  Player.Click("OpenInventoryButton");
  for (const std::string set : {"Scout", "Rescuer", "Titan", "Phoenix"}) {
    Player.Wait("NewSetScreen/TapToContinue");
    EXPECT_EQ(Player.TextOf("NewSetScreen/Name"), set);
    Player.Run("point NewSetScreen/TapToContinue\n gone NewSetScreen\n frames 30");
    if (set == "Titan") Player.Click("HatCard/Body");
  }
  // At the last grade, the texts name only the present power, without an arrow to a next one.
  EXPECT_THAT(openAll(), testing::AllOf(testing::StartsWith("Power 174;"), testing::EndsWith("Power 200;")));
  EXPECT_EQ(Player.TextOf("BootsCard"), "MAX");
}

TEST_F(InventoryTest, AHideDuringAHideCompletesBoth) {
  Start();
  Enter();
  auto& inventory = Get<InventoryViewModel>();
  // The second Hide calls CompleteMove before it begins its own move, and that completes the
  // first. The second completes when the view has moved the screen out.
  const Awaiter<> first = inventory.Hide(), second = inventory.Hide();
  Player.WaitUntil([&] { return first.IsCompleted() && second.IsCompleted(); }, "both hides");
  EXPECT_FALSE(Player.CanBePressed(Player.Wait("PowerPill")));
  const Awaiter<> shown = inventory.Show();
  Player.WaitUntil([&] { return shown.IsCompleted(); }, "the show");
  // A press that buys a grade shows that the cards work again after the interrupted hide.
  Player.Run("frames 10\n click HatCard/Body");
  EXPECT_TRUE(Player.CanBePressed(Player.Wait("PowerPill")));
  EXPECT_EQ(User().GetEquipment("equipment_hat").GradeIndex.Value(), 1);
}

}  // namespace
}  // namespace Zendrik::Game
