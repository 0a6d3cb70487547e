// The base in the whole game: its cards, its stages, the workshop and the repair.
#include <fmt/format.h>

#include "Engine/Audio/AudioSource.h"
#include "Engine/Input/Input.h"
#include "Engine/Interface/Image.h"
#include "Engine/Particles/ParticleSystem.h"
#include "LocalServer/Attacks/Attacks.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuildingCards.h"
#include "Zendrik.Scripts/Features/Base/People/NpcBubbles.h"
#include "Zendrik.Scripts/Features/Base/People/Npcs.h"
#include "Zendrik.Scripts/Features/Base/Progress/BuilderProgress.h"
#include "Zendrik.Scripts/Features/Base/Progress/WeaponStrip.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Roofs.h"
#include "Zendrik.Scripts/Features/Base/Scene/LastBuildBuilderData.h"
#include "Zendrik.Scripts/Features/Base/Screen/BuilderScreen.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"
#include "Zendrik.Scripts/Features/Base/States/CompletedBuildersModel.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollProvider.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Play/BaseShortcuts.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/Sdks/LocalSdks.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/World/Characters/Weapons/WeaponViewDescription.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {

// A test changes StartAt, if at all, before it calls Start or StartBefore. User() is the client's
// copy of the player and ServerUser() the server's. A value that a test changes by hand has to be
// changed in both, because ExpectBoardToRoll compares the two copies at the end.
class Building : public GameTest {
 protected:
  Building() { StartAt = "board+base"; }

  // The supply is set last, so whatever BuildUpTo spends or earns on the way doesn't count.
  // Nothing comes before base_1_1_0, so for that building there is nothing to build up.
  void StartBefore(std::string_view building, std::int64_t supply = 5000) {
    Start();
    if (building != "base_1_1_0") BuildUpTo(*this, building);
    SetSupply(supply);
  }
  // Waits first, so that no answer still on its way from the server mixes with the new amount, and
  // then writes the same amount to both copies.
  void SetSupply(std::int64_t supply) {
    WaitForServer();
    ServerUser().GetCounter("supply").SetAmount(supply);
    User().GetCounter("supply").SetAmount(supply);
  }
  std::int64_t Supply() { return User().GetCounter("supply").Amount(); }
  int Grade(std::string_view building) { return User().GetBuilding(building).GradeIndex.Value(); }
  std::string ShownBase() { return Get<BuilderSceneProvider>().Root()->BuilderDescription->Id(); }
  std::string CurrentBase() { return Shared::GetCurrentBuilder(User()).Description.Id(); }

  // A stage starts with building 0 alone, as BuildingCard1. Once that is finished, the other four
  // come together, and then BuildingCard2 is building 2, for example base_1_1_2. The count has to
  // match exactly, and the last card has to be at rest and free to be pressed, so a test can press
  // right after this returns.
  void WaitForCards(std::size_t count) {
    const auto& screen = Get<BuilderScreenUIPresenter>();
    Player.WaitUntil(
        [&] {
          const auto& cards = screen.BuildingCards.Cards();
          return cards.size() == count && screen.AreCardsAtRest() && cards.back()->ViewIsShowed().Value() &&
                 Engine::Player::CanBePressed(cards.back()->View()->Owner());
        },
        "the cards");
    Player.Frames(8);
  }
  // It takes no press while its panel slides in.
  void PressShelter() { Player.Run("wait ShelterButton\nframes 10\nclick ShelterButton"); }
  void EnterBase(std::size_t cards) {
    PressShelter();
    WaitForCards(cards);
  }
  // Leaves the finger down. The caller lifts it with SetPressed(false), loses it, or lets the test
  // end with it. Something may still cover the button when it appears, so this waits until there
  // is a place where a press would reach it.
  void Hold(std::string_view name) {
    const Engine::Object& button = Player.Wait(name);
    Player.WaitUntil([&] { return Engine::Player::PlaceToPress(button).has_value(); }, "what covers the button");
    Engine::Input::MovePointer(*Engine::Player::PlaceToPress(button));
    Engine::Input::SetPressed(true);
  }
  void Press(std::string_view name, int times) {
    for (; times > 0; --times) Player.Click(name);
  }
  // As the server reports it.
  void Raid(int chest) {
    // Only the server gets the report. The count is read before the report is added, and the wait
    // ends when the client's count has risen, so on return the client has applied the raid. Frames
    // pass meanwhile.
    WaitForServer();
    const std::int64_t suffered = User().GetCounter("raided_applied_count").Amount();
    Shared::RaidedEventData& report = LocalServer::AddReport(ServerUser().ReadOnly().RaidedEvents);
    report.Chest.SetValue(&Shared::RaidChestDescription::Enum()[chest]);
    report.Attacker.Set("Raider", "avatar_1", 100);
    Player.WaitUntil([&] { return User().GetCounter("raided_applied_count").Amount() > suffered; }, "the raid");
  }
  // Damages the current base in both copies without a report and without letting a frame pass. Use
  // it instead of Raid where the damage has to fall into an exact moment, for example while the
  // screen is dark.
  void DamageAtOnce(int chest) {
    for (Shared::IUser* user : {&ServerUser(), &User()}) {
      user->RaidChestsDamage().Damage(user->CurrentBuilder().Value(), 1, Shared::RaidChestDescription::Enum()[chest],
                                      {});
    }
  }
  // Answers the screens that a stage brings.
  void CollectUntil(std::string_view name) {
    Player.Run(fmt::format("pressing Collect MiningLevelUp/Close\nuntil {}", name));
  }
  void Leave() { Player.Run("pressing LeaveBaseButton\nuntil DiceButton"); }
  // Many tests end with this: the dice have to roll again after the visit, and the client and the
  // server must not have drifted apart over what was built, paid and earned.
  void ExpectBoardToRoll() {
    Bot(*this, {.Restarts = false, .OnlyRolls = true}).Play(1);
    WaitForServer();
    EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
  }
};

// 1 of 8 is 12.5 and goes down to 12, while 3 of 8 is 37.5 and goes up to 38. 4 of 6 is no half,
// so 66.7 simply becomes 67. 0 of 0 gives 0.
TEST(BuilderProgress, RoundsHalvesToTheEvenNeighbour) {
  EXPECT_THAT((std::array{ToPercent(1, 8), ToPercent(3, 8), ToPercent(4, 6), ToPercent(0, 0)}),
              testing::ElementsAre(12, 38, 67, 0));
}

TEST_F(Building, TheBotBuildsAllThreeBasesAndTheirWeapons) {
  StartBefore("base_1_1_0", 1'500'000);
  const std::int64_t damage = User().GetStat("damage").GetAmount();
  Bot bot(*this, {.Restarts = false});
  // Throws once the bot has played for more than 1000 seconds, so a game that is stuck fails the
  // test instead of keeping it running forever.
  const auto isInTime = [&bot] {
    if (bot.SecondsPlayed() > 1000) throw std::runtime_error("The bot doesn't get on.");
    return true;
  };
  // What a stage brings leaves a screen with the next cards and a way out.
  for (const char* next : {"base_1_2_", "base_1_3_", "base_2_1_", "base_2_2_", "base_3_1_", "base_3_2_"}) {
    // Stops the bot as soon as the first card belongs to the next stage and is visible. Leave then
    // shows that nothing left over from the finished stage blocks the way out.
    bot.StopAt([&] {
      const auto& cards = Get<BuilderScreenUIPresenter>().BuildingCards.Cards();
      return isInTime() && !cards.empty() && cards[0]->Building()->Description.Id().starts_with(next) &&
             cards[0]->ViewIsShowed().Value();
    });
    Leave();
  }
  bot.PlayUntil([&] {
    return isInTime() && Shared::BuilderIsFinalGrade(User(), User().Metadata().Builders.Get("BUILDER_BASE_3"));
  });

  // There are seven stages, three in the first base and two in each of the others. Each has five
  // buildings with three grades, which makes 15 upgrades a stage and 105 in all.
  EXPECT_EQ(bot.EventCounts()["BaseUpgrade"], 7 * 15);
  EXPECT_EQ(bot.EventCounts()["WeaponCrafted"], 4);
  EXPECT_EQ(bot.EventCounts()["NextBase"], 2);
  EXPECT_EQ(User().GetCounter("stages_finished").Amount(), 7);
  EXPECT_EQ(User().GetEquipment("equipment_weapon").GradeIndex.Value(), 4);
  EXPECT_GE(User().GetStat("damage").GetAmount(), damage + 110);
}

TEST_F(Building, AHeldCardBuildsUntilItIsFinishedOrTheSuppliesEnd) {
  // 24, 36 and 48 pay for the three grades of the first building, and the next 24 for one grade of
  // another. The last 30 are too few for its second grade, so they have to be left over.
  StartBefore("base_1_1_0", 24 + 36 + 48 + 24 + 30);
  EnterBase(1);
  // Dragging over a card isn't a press. Three drags must leave the grade at 0, although the
  // supplies would pay for all three grades.
  for (int i = 0; i < 3; ++i) Player.Drag("BuildingCard1", {0, 600});
  EXPECT_EQ(Grade("base_1_1_0"), 0);
  Player.Click("BuildingCard1", Player.FramesOf(1.5));
  EXPECT_EQ(Grade("base_1_1_0"), 3);

  WaitForCards(4);
  Player.Click("BuildingCard2", Player.FramesOf(1.5));
  EXPECT_EQ(Grade("base_1_1_2"), 1);
  EXPECT_EQ(Supply(), 30);
  EXPECT_EQ(Player.TextOf("BuiltPercent"), "8%");

  // An image rewrites every grade, and builds nothing anew.
  Player.WaitUntil([&] { return Get<BuilderSceneProvider>().Root()->Animations->IsComplete(); }, "the scene");
  User().GetBuilding("base_1_1_2").GradeIndex.SetValue(1);
  EXPECT_TRUE(Get<BuilderSceneProvider>().Root()->Animations->IsComplete());

  Player.Back();
  ExpectBoardToRoll();
}

TEST_F(Building, AHeldCardBuildsNothingMoreOnceTheFingerIsLost) {
  // These supplies pay for all three grades. So if building stops after the first, it's because
  // the finger was lost and not because the supplies ran out.
  StartBefore("base_1_1_0", 24 + 36 + 48);
  EnterBase(1);
  Hold("BuildingCard1");
  Player.WaitUntil([&] { return Grade("base_1_1_0") == 1; }, "the first press");
  Engine::Input::LoseFingers();
  Player.Frames(Player.FramesOf(1.5));
  EXPECT_EQ(Grade("base_1_1_0"), 1);
  // A new press has to work at once, which shows that the lost finger hasn't left the card stuck
  // in a hold.
  Player.Click("BuildingCard1");
  EXPECT_EQ(Grade("base_1_1_0"), 2);
}

TEST_F(Building, WhatWasEarnedComesOnceTheOfferThatAPressHasAskedForIsClosed) {
  StartAt = "board+base+trophy_road+store";
  Start();
  EnterBase(1);
  // Two that only announce themselves, and one that has a scene.
  for (const char* quest : {"trophy_130", "trophy_160", "trophy_220"}) {
    SCOPED_TRACE(quest);
    // Without supplies, the press on the card can't be paid for, and the offer opens instead.
    SetSupply(0);
    Hold("BuildingCard1");
    Player.Frames(5);
    // The quest is completed while the finger is still down, so its reward is already due when the
    // offer opens. It has to wait behind the offer.
    for (Shared::IUser* side : {&ServerUser(), &User()}) side->GetQuest(quest).Complete();
    Engine::Input::SetPressed(false);
    Player.Wait("SituationalPromotion");
    // Gives the reward time to appear too early. Without this pause, the check below would pass
    // even if the reward only came a little later, over the open offer.
    Player.Frames(Player.FramesOf(1.5));
    EXPECT_FALSE(Engine::Player::Shown("TrophyContinue"));
    Player.Run("back\ngone SituationalPromotion\nwait TrophyContinue\nframes 15\nclick TrophyContinue");
    Player.Frames(30);
  }
}

TEST_F(Building, AHoldRepeatsFasterAndFasterAndHoldsTheGameUntilItEnds) {
  Start();
  auto& scenarios = Get<ScenariosService>();
  // The first pause is 0.52 seconds. Each later one is 0.1 shorter, but none is shorter than 0.22.
  // The optional lets the test destroy the helper before the end, which is what sets the game
  // free.
  std::optional<FingerClipHelper> hold(std::in_place, FingerClipSetting{0.52f, 0.22f, 0.1f}, scenarios);
  int frames = 0;
  std::vector<int> gaps;
  Bindings bindings;
  // Notes how many frames have passed since the last trigger, and starts counting anew.
  bindings.Listen(hold->FireTrigger, [&] { gaps.push_back(std::exchange(frames, 0)); });
  // StartHold is called in every frame, as for a finger that stays down. The limit of 30 frames
  // without a trigger ends the loop if the repeats stop coming.
  while (gaps.size() < 5 && frames < 30) {
    hold->StartHold();
    ++frames;
    Player.Frames(1);
  }
  // At 30 frames a second, 0.52 seconds take 15.6 frames, so the trigger comes in the 16th. 0.42,
  // 0.32 and 0.22 seconds give 13, 10 and 7 in the same way, and from then on it stays at 7.
  EXPECT_THAT(gaps, testing::ElementsAre(16, 13, 10, 7, 7));

  // A pause stops the repeats but doesn't release the game: scenarios go on waiting until the
  // helper is destroyed.
  hold->Pause();
  Player.Frames(20);
  EXPECT_EQ(gaps.size(), 5u);
  EXPECT_TRUE(scenarios.NeedWait());
  hold.reset();
  Player.Frames(1);
  EXPECT_FALSE(scenarios.NeedWait());
}

TEST_F(Building, ACardIsPressedOnceInAFrameHoweverLongThatLasts) {
  StartBefore("base_1_1_0", 24 + 36);
  EnterBase(1);
  // A frame of one second is longer than the pauses between repeats. The card must not make up for
  // them with several presses in the same frame.
  Player.FrameTime = std::chrono::seconds(1);
  int presses = 0;
  Bindings bindings;
  // If the card did repeat without end inside one frame, Player.Frames would never return. The
  // exception is the way out of that.
  bindings.Listen(Get<IUIFeedbackContext>().ShowIntermediateValue, [&] {
    if (++presses > 9) throw Framework::Error("There is no end to it.");
  });
  Hold("BuildingCard1");
  // The finger has to rest first, and at last nothing more can be paid.
  for (const int expected : {0, 1, 2, 3, 4}) {
    Player.Frames(1);
    EXPECT_EQ(presses, expected);
  }
  EXPECT_EQ(Grade("base_1_1_0"), 2);
}

TEST_F(Building, EveryRequestForTheCardsIsAnsweredAndTheStrongestIsCarriedOut) {
  StartBefore("base_1_1_1");
  EnterBase(4);
  auto& screen = Get<BuilderScreenUIPresenter>();
  const auto shown = [&] {
    return std::ranges::count_if(screen.BuildingCards.Cards(), [](auto* card) { return card->ViewIsShowed().Value(); });
  };
  int answers = 0;
  const Completion answer = [&] { ++answers; };

  // The hide has the higher priority, so the request to show that follows it changes nothing on
  // screen. Its completion still has to be called, because a caller may be waiting for it. That
  // makes two answers and no visible card.
  screen.ForceHideCards(true, answer, CardCommandPriority::High);
  screen.ShowCards(true, answer);
  Player.Frames(30);
  EXPECT_EQ(std::pair(answers, shown()), std::pair(2, 0L));

  // One is cut short by a hide without clips, and the last by the screen's going.
  screen.ShowCards(true, answer);
  Player.Frames(4);
  // Makes sure that the show is still running after four frames. Otherwise the hide below would
  // have nothing to cut short.
  ASSERT_EQ(answers, 2);
  screen.HideCards(false, answer);
  Player.Frames(4);
  EXPECT_EQ(std::pair(answers, shown()), std::pair(4, 0L));
  screen.ShowCards(true, answer);
  // No frame passes before the check, so the screen has to answer the open request while it is
  // being hidden, not later.
  screen.HideView();
  EXPECT_EQ(answers, 5);
}

TEST_F(Building, AStageLeadsThroughTheWorkshopToItsRewardAndTheNextCard) {
  StartAt = "board+base+map";
  // The three grades of the last building cost 24 + 36 + 48 = 108, which leaves 100. Finishing the
  // stage's buildings then brings 200 more, so the workshop opens with 300.
  StartBefore("base_1_1_4", 108 + 100);
  EnterBase(4);
  Press("BuildingCard4", 3);
  Player.Wait("CraftButton");
  EXPECT_EQ(Player.TextOf("WeaponScreen/Title"), "Nail Gun");
  EXPECT_EQ(Supply(), 100 + 200);
  // Two of the weapon's five parts. The other three follow after the player has left and come
  // back, which shows that the parts already made are kept.
  Press("CraftButton", 2);

  // Whoever leaves the workshop finds it again.
  Player.Back();
  PressShelter();
  Press("CraftButton", 3);
  Player.Wait("WeaponScreen/Done");
  Player.Back();
  Player.Wait("MiningLevelUp");
  CollectUntil("EventRewardScreen/Collect");
  EXPECT_THAT(Player.TextOf("EventRewardScreen"), testing::HasSubstr("Stage complete!"));
  EXPECT_FALSE(Engine::Player::Shown("BuilderScreen"));
  CollectUntil("BuilderScreen");
  WaitForCards(1);
  // The weapon has brought the 300 down to 200. The top panel has to show the same amount as the
  // player's data.
  EXPECT_EQ(Supply(), 200);
  EXPECT_EQ(Player.TextOf("TopPanel/Supply"), "200");

  SetSupply(1000);
  Player.Click("BuildingCard1");
  EXPECT_EQ(Grade("base_1_2_0"), 1);
  Leave();
  ExpectBoardToRoll();
}

TEST_F(Building, WhoeverLeavesInTheFrameThatFinishesABaseLeavesNothingThatStopsTheDice) {
  // The last building of the first base. Two presses take it to one grade below the end, so the
  // next press finishes the whole base.
  StartBefore("base_1_3_4");
  EnterBase(4);
  Press("BuildingCard4", 2);
  Player.WaitUntil([&] { return Get<BuilderSceneProvider>().Root()->Animations->IsComplete(); }, "the scene");
  Player.Frames(5);
  // The press, its release and the Escape key are all given before another frame runs, so the game
  // has to deal with finishing the base and leaving it at the same time.
  Engine::Input::MovePointer(Engine::Player::PlaceToPress(Player.Wait("BuildingCard4")).value());
  Engine::Input::SetPressed(true);
  Engine::Input::SetPressed(false);
  Engine::Input::PressKey(Engine::Key::Escape);
  Player.Wait("DiceButton");
  // Without this, the test would also pass if the press had been lost and the base weren't
  // finished at all.
  ASSERT_TRUE(Shared::BuilderIsFinalGrade(User(), Shared::GetCurrentBuilder(User()).Description));
  Get<IDiceRollProvider>().EnableAuto();
  const std::int64_t rolls = User().GetCounter("rolls_made").Amount();
  Player.WaitUntil([&] { return User().GetCounter("rolls_made").Amount() > rolls + 1; }, "two rolls");
}

TEST_F(Building, WhatAStageBringsComesInOrderAndWhatIsLackingIsOffered) {
  StartAt = "board+base+map+trophy_road+events+store";
  StartBefore("base_1_3_3");
  for (Shared::IUser* user : {&ServerUser(), &User()}) {
    user->GetCounter("mini_event_base_rush_timer").Add(3'600'000);
    user->GetCounter("bosses_defeated").Add(2);  // the last upgrade then reaches a trophy
  }
  Bot bot(*this, {.Restarts = false, .OnlyRolls = true});
  bot.Play(0);
  EnterBase(4);

  SetSupply(0);
  // There is nothing to pay with, so the press has to open the offer. It is closed again, and the
  // bot goes on with the new supplies.
  Player.Click("BuildingCard3");
  Player.Click("SituationalPromotion/Close");
  SetSupply(2000);

  std::vector<std::string> seen;
  // Runs in the bot's stop condition and notes which reward screen is open. A screen that stays
  // open is noted once, but one that came back after another would be noted again and break the
  // expected order. EventRewardScreen serves both the base and the rush, so its text has to tell
  // them apart.
  bot.StopAt([&] {
    std::string screen = Engine::Player::Shown("MiningLevelUp") ? "level" : "";
    if (Engine::Player::Shown("EventRewardScreen/Collect")) {
      screen = Player.TextOf("EventRewardScreen").find("Base complete!") != std::string::npos ? "base" : "rush";
    }
    if (Engine::Player::Shown("TrophyCongratulationsPopup")) screen = "trophy";
    if (!screen.empty() && (seen.empty() || seen.back() != screen)) seen.push_back(screen);
    return CurrentBase() == "BUILDER_BASE_2";
  });
  EXPECT_THAT(seen, testing::ElementsAre("level", "trophy", "rush", "base"));
}

TEST_F(Building, AHeldButtonThatRunsOutOfSuppliesOffersThem) {
  StartAt = "board+base+store";
  StartBefore("base_1_1_4");
  EnterBase(4);
  Press("BuildingCard4", 3);
  CollectUntil("CraftButton");
  // With 20, the hold makes one level and then runs out while the button is still down. With 0,
  // the first press already fails. The offer has to come both times, and the grade has to end at
  // 1.
  for (const int supply : {20, 0}) {  // enough for one level, and for none
    SetSupply(supply);
    Hold("CraftButton");
    Player.Frames(Player.FramesOf(2));
    Engine::Input::SetPressed(false);
    Player.Run("click SituationalPromotion/Close\ngone SituationalPromotion\nframes 30");
  }
  EXPECT_EQ(Grade("weapon_nailgun_basic"), 1);
}

TEST_F(Building, ARestartAtAnyMomentPaysOnceAndPlayGoesOn) {
  StartBefore("base_1_2_4", 2000);
  const std::int64_t level = User().GetCounter("stages_finished").Amount();
  EnterBase(4);
  Hold("BuildingCard4");
  // The restart comes while the card is still held, right after the second grade. The grades cost
  // 120 and 180, so 1700 of the 2000 have to be left.
  Player.WaitUntil([&] { return Grade("base_1_2_4") == 2; }, "a repeat");
  Restart();
  EXPECT_EQ(Supply(), 2000 - 120 - 180);

  EnterBase(4);
  Player.Click("BuildingCard4");
  WaitForServer();
  // The last grade costs 240, so 540 are spent in all, and the server has already heard of it.
  // After the restart, the 700 for the stage have to be there exactly once: 2000 - 540 + 700 =
  // 2160. Paid twice, they would make 2860.
  Kill();
  Start();
  Player.Frames(60);
  EXPECT_FALSE(Player.Shown("EventRewardScreen"));
  EXPECT_EQ(Supply(), 2000 - 540 + 700);
  PressShelter();
  // Restarts in the middle of the weapon too. Two parts before and three after have to cost 300
  // together, so no part is lost or paid for twice.
  Press("CraftButton", 2);
  Restart();
  PressShelter();
  Press("CraftButton", 3);
  WaitForCards(1);
  EXPECT_EQ(Supply(), 2000 - 540 + 700 - 300);
  EXPECT_EQ(User().GetCounter("stages_finished").Amount(), level + 1);

  BuildUpTo(*this, "base_1_3_4");
  EnterBase(4);
  Press("BuildingCard4", 3);
  Bot(*this, {.Restarts = false, .OnlyRolls = true}).StopAt([&] { return CurrentBase() == "BUILDER_BASE_2"; });
  // The restart has to happen on the map, when the next base is already the current one but hasn't
  // been entered yet.
  ASSERT_TRUE(Get<GameStateMachineModel>().IsIn<GlobalMapState>());
  Restart();
  EnterBase(1);
  EXPECT_EQ(ShownBase(), "BUILDER_BASE_2");
  EXPECT_EQ(User().GetCounter("total_builder_amount").Amount(), 2);
  Leave();
  ExpectBoardToRoll();
}

TEST_F(Building, TheMapLeadsFromAFinishedBaseToTheNextAlsoAfterARestart) {
  StartAt = "board+base+map";
  StartBefore("base_1_3_4");
  EnterBase(4);
  Press("BuildingCard4", 3);
  CollectUntil("EventRewardScreen/Collect");
  // The reward for the finished base is on screen but not yet collected. After the restart, the
  // player is on the board and has to reach the next base over the map instead.
  Restart();
  Player.Run("wait ShelterButton\nframes 10");

  Player.Run("click FlaggedGlobalMapButton\nwait MiningScreen\nframes 40\nclick Base1/Name");
  Player.WaitUntil([&] { return CurrentBase() == "BUILDER_BASE_2"; }, "the next base");
  WaitForCards(1);
  EXPECT_EQ(ShownBase(), "BUILDER_BASE_2");
  Leave();
}

TEST_F(Building, AFinishedBaseLeadsOverTheMapToTheNextAndCanBeVisitedFromThere) {
  StartAt = "board+base+map";
  StartBefore("base_1_3_4");
  EnterBase(4);
  Press("BuildingCard4", 3);
  CollectUntil("EventRewardScreen/Collect");
  EXPECT_THAT(Player.TextOf("EventRewardScreen"), testing::HasSubstr("Base complete!"));
  CollectUntil("BuilderWidget");
  WaitForCards(1);
  EXPECT_EQ(ShownBase(), "BUILDER_BASE_2");
  Leave();

  Player.Run("frames 10\nclick FlaggedGlobalMapButton\nwait MiningScreen\nframes 10\nclick BuilderWidget");
  Player.Wait("BuiltPercent=100%");
  // Asks ShownBuilder, because a visited base has a scene of its own in
  // CompletedBuilderSceneProvider. BuilderSceneProvider holds the base that the player is
  // building, here the second one.
  EXPECT_EQ(Get<ShownBuilder>().Root()->BuilderDescription->Id(), "BUILDER_BASE_1");
  EXPECT_FALSE(Engine::Player::Shown("BuildingCard1"));
  Get<ShownBuilder>().Root()->NpcAdditionalHolder->NpcWalkers.front().NpcWalker->ClickHandler->OnClick.Raise();
  Player.Wait("NpcPhraseBubble");
  Player.Back();
  Player.Click("MiningScreen/Close");
  ExpectBoardToRoll();
}

TEST_F(Building, EachChestOfTheCurrentAndOfThePreviousBaseIsRepaired) {
  // In the first case, the damage is in the current base, and in the second, in the one before it.
  // As an example of the price, the last grade in the first stage costs 48, and a fifth of that,
  // rounded down, is 9.
  const struct {
    const char *Before, *Raided;
    std::int64_t Price;  // a fifth of that of the last grade
  } cases[] = {{"base_1_2_0", "BUILDER_BASE_1", 9}, {"base_2_1_0", "BUILDER_BASE_1", 88}};
  Start();
  for (const auto& [before, raided, price] : cases) {
    SCOPED_TRACE(before);
    BuildUpTo(*this, before);
    for (const int chest : {0, 1, 2, 3}) Raid(chest);
    // One too few for a single repair, so the press must leave the supplies untouched.
    SetSupply(price - 1);
    EnterBase(4);
    EXPECT_EQ(ShownBase(), raided);
    Player.Click("BuildingCard1");
    EXPECT_EQ(Supply(), price - 1);

    SetSupply(4 * price);
    Press("BuildingCard2", 1);
    WaitForCards(3);
    // One chest is repaired and three are left. The restart has to keep it that way.
    Restart();
    EnterBase(3);
    // From the last to the first, because a repaired card goes away and the cards behind it would
    // move up and change their names.
    for (const char* card : {"BuildingCard3", "BuildingCard2", "BuildingCard1"}) Player.Click(card);
    EXPECT_FALSE(User().RaidChestsDamage().IsDamaged());
    EXPECT_EQ(Supply(), 0);

    Player.WaitUntil([&] { return Get<GameStateMachineModel>().IsIn<BuilderState>(); }, "the base");
    Player.Wait("BaseWelcome");
    WaitForCards(1);
    EXPECT_EQ(ShownBase(), CurrentBase());
    Leave();
  }
  ExpectBoardToRoll();
}

TEST_F(Building, WhatRaidersHaveBrokenMeanwhileIsRepairedAtTheNextVisit) {
  StartAt = "board+base+store";
  StartBefore("base_1_1_4", 1000);
  EnterBase(4);
  Press("BuildingCard4", 3);
  CollectUntil("CraftButton");
  Press("CraftButton", 2);
  // The raid comes while the player is in the workshop. Finishing the weapon leads back to the
  // base passed to SetWeaponContext, whatever is damaged there, so building goes on. The repair
  // only comes when the player next goes to the base on their own.
  Raid(2);
  Press("CraftButton", 3);
  Player.Wait("EventRewardScreen");
  CollectUntil("BuildingCard1");
  WaitForCards(1);
  Player.Click("BuildingCard1");
  EXPECT_EQ(Grade("base_1_2_0"), 1);
  Leave();

  EnterBase(1);
  EXPECT_TRUE(Get<GameStateMachineModel>().IsIn<FixingBuilderState>());
  Player.Wait("RaidedWidget");

  Player.Click("BuildingCard1");
  Player.WaitUntil([&] { return Get<GameStateMachineModel>().IsIn<BuilderState>(); }, "the base");
  WaitForCards(1);
  Player.Click("BuildingCard1");
  EXPECT_EQ(Grade("base_1_2_0"), 2);
  Leave();
  ExpectBoardToRoll();
}

TEST_F(Building, AWeaponWaitsUntilItsNextPartCanBePaidForAndKeepsNobodyFromTheBase) {
  StartBefore("base_1_1_4");
  EnterBase(4);
  Press("BuildingCard4", 3);
  CollectUntil("CraftButton");
  Press("CraftButton", 1);
  for (const bool isRaided : {false, true}) {
    Player.Run("pressing LeaveWorkshopButton\nuntil DiceButton");
    Player.Frames(60);
    EXPECT_FALSE(Player.Shown("EventRewardScreen"));
    // In the second round, the base is damaged as well, so the same button has to lead to the
    // repair instead of the usual base.
    if (isRaided) Raid(2);
    // One too few, either for the repair or for the weapon's next part.
    const std::int64_t supply = isRaided ? 8 : 14;
    // A repair costs 9 and the weapon's next part 15, so 8 and 14 are each one short. As the part
    // can't be paid for, the button has to open the base and not the workshop.
    SetSupply(supply);
    EnterBase(1);
    EXPECT_EQ(Get<GameStateMachineModel>().IsIn<FixingBuilderState>(), isRaided);
    Player.Click("BuildingCard1");
    EXPECT_EQ(Supply(), supply);
    Leave();

    // Now the next part can be paid for, and the workshop comes first again, in the second round
    // even before the repair.
    SetSupply(1000);
    PressShelter();
    Player.Wait("CraftButton");
  }
}

TEST_F(Building, AVisitBeginsOnTheGroundFloorAndTheRepairOfAnUpperOneThere) {
  Start();
  BuildUpTo(*this, "base_3_1_0");
  Get<CompletedBuildersModel>().ClickedBuilderId.SetValue("BUILDER_BASE_2");
  // The test doesn't wait for the switch itself but for what the screen shows once the visit has
  // begun.
  Forget(Get<ZendrikStateMachine>().SwitchToCompletedBuilder());
  Player.Wait("BuiltPercent=100%");
  EXPECT_EQ(Get<ShownBuilder>().Root()->BuilderObject->BuilderFloors.CurrentBuilderFloor().Value(), 0);
  Player.Click("FloorButton");
  EXPECT_EQ(Get<ShownBuilder>().Root()->BuilderObject->BuilderFloors.CurrentBuilderFloor().Value(), 1);
  Leave();

  DamageChests(*this, "2");
  PressShelter();
  Player.Wait("RaidedWidget");
  BuilderMono& harbour = *Get<BuilderSceneProvider>().Root()->BuilderObject;
  EXPECT_EQ(harbour.BuilderFloors.CurrentBuilderFloor().Value(), 1);
  for (const auto& wall : harbour.Building(0)->BuildingRooms.at(0)->Walls) {
    // Walls may have been given another material while the base was shown. For the repair, they
    // have to be back to their default one.
    if (wall->WallMeshRenderer) EXPECT_EQ(wall->WallMeshRenderer->SharedMaterial, wall->WallDefaultMaterial);
  }
  const Engine::Object& feast = harbour.Building(1)->BuildingRooms.at(0)->RoomRoofObject->Owner();
  const auto& confetti = *feast.FindChild("Confetti")->Find<Engine::ParticleSystem>();
  // Watches 60 frames in a row, because a burst of confetti could be over before a single check at
  // the end.
  for (int frame = 0; frame < 60; ++frame) {
    Player.Frames(1);
    ASSERT_TRUE(confetti.Particles.empty());
  }
}

TEST_F(Building, ARaidInTheMiddleOfARepairBringsItsCardAndItsPrice) {
  StartBefore("base_1_2_0");
  Raid(0);
  EnterBase(1);
  Raid(2);
  WaitForCards(2);
  Player.WaitUntilGone("ScreenFader");
  const std::string price = Player.TextOf("BuildingCard1/Price");
  // Hits a chest that is already damaged. No card is added, but the price of its repair has to
  // rise.
  Raid(0);
  // The screen is built anew with two cards again. Without waiting for the old ones to go,
  // WaitForCards could be content with them, and the old price would be read.
  Player.WaitUntilGone("BuildingCard2");
  WaitForCards(2);
  EXPECT_GT(std::stoi(Player.TextOf("BuildingCard1/Price")), std::stoi(price));

  // One more, while the last repair is being shown.
  Player.WaitUntilGone("ScreenFader");
  Player.Click("BuildingCard2");
  Player.Click("BuildingCard1");
  ASSERT_FALSE(User().RaidChestsDamage().IsDamaged());
  Player.Wait("ScreenFader");
  // Raid would let frames pass until the report has been applied, and the dark moment might be
  // over by then.
  DamageAtOnce(3);
  WaitForCards(1);
  EXPECT_TRUE(Player.Shown("DamagedBuilderBackground"));
  Leave();
  ExpectBoardToRoll();
}

TEST_F(Building, ARaidWhileTheRepairIsStillBeingUncoveredKeepsNobodyThere) {
  StartBefore("base_1_2_0");
  Raid(0);
  WaitForServer();
  PressShelter();
  const auto& states = Get<GameStateMachineModel>();
  Player.WaitUntil([&] { return states.IsIn<FixingBuilderState>(); }, "the repair");
  Player.Frames(2);
  DamageAtOnce(2);
  // Stays empty until the repair is left, so the wait below can tell "not yet" from "left with the
  // screen uncovered".
  std::optional<bool> isLeftInTheDark;
  // The repair is entered anew by way of EmptyState. At that moment, the fader has to cover the
  // screen, or the player would see the scene being changed.
  const Framework::Listener left(states.OnGameStateChange, [&](IState*, IState& next) {
    if (next.Is<EmptyState>()) isLeftInTheDark = Player.Shown("ScreenFader") != nullptr;
  });
  Player.WaitUntil([&] { return isLeftInTheDark.has_value(); }, "the repair to be entered anew");
  EXPECT_TRUE(*isLeftInTheDark);
  WaitForCards(2);
  for (const char* card : {"BuildingCard2", "BuildingCard1"}) Player.Click(card);
  Player.WaitUntil([&] { return states.IsIn<BuilderState>(); }, "the base");
  WaitForCards(1);
  Leave();
  ExpectBoardToRoll();
}

TEST_F(Building, TheFrameRateOfTheFirstBaseIsReportedOnceAsItIsLeft) {
  const auto reports = [this] {
    return std::ranges::count_if(Get<SdkJournal>().Calls, [](const std::string& call) {
      return call.starts_with("analytics: fps ") && call.find("BUILDER_BASE_1") != call.npos;
    });
  };
  Start();
  EnterBase(1);
  EXPECT_EQ(reports(), 0);
  Player.Click("LeaveBaseButton");
  // The report has to be there right after the click, before the board is shown. The last check
  // makes sure that arriving on the board doesn't send it again.
  EXPECT_EQ(reports(), 1);
  Player.Wait("DiceButton");
  Player.Frames(2);
  EXPECT_EQ(reports(), 1);
}

TEST_F(Building, AFinishedLastBaseIsThereAtOnceWithItsMusicAndItsCellar) {
  Start();
  BuildUpTo(*this, "");
  PressShelter();
  Player.WaitUntil([&] { return Get<BuilderSceneProvider>().Root()->BuilderObject->IsActiveInScene(); }, "the scene");
  EXPECT_TRUE(Get<BuilderSceneProvider>().Root()->BuilderObject->Building(1)->IsBuildingBoxComplete());
  Player.Wait("FloorButton");
  Player.WaitUntil(
      [] {
        return std::ranges::any_of(Engine::AudioSource::Active(), [](auto* it) { return it->Name() == "music_base"; });
      },
      "the music");
  EXPECT_FALSE(Player.Shown("BuildingCard1"));
  Leave();
}

TEST_F(Building, ABaseStandsBeforeItsStoryHasBeenLoaded) {
  StartAt = "main_3";
  Start();
  ChangeClientAndServer(
      [](Shared::IUser& user) { user.Metadata().Actions.Get("finish_main_step").Reward->Award(user); });
  BuildUpTo(*this, "base_2_1_1");
  Bot(*this, {.Restarts = false, .OnlyRolls = true}).Play(0);
  const auto stands = [this] {
    return Get<BuilderSceneProvider>().Root()->BuilderObject->Building(0)->IsBuildingBoxComplete();
  };
  // The scene is loaded, but the building doesn't stand yet. Only so does the later check show
  // that entering the base is what completes it.
  ASSERT_FALSE(stands());

  bool isWhole = false, isLoading = false;
  Bindings bindings;
  // Each change of state overwrites both values, so after EnterBase they tell about the last one.
  // The building has to be complete at a time when the new state is still loading.
  bindings.Listen(Get<GameStateMachineModel>().OnGameStateChange, [&](IState*, IState& next) {
    isWhole = stands();
    isLoading = !next.IsActivatablesCompleted();
  });
  EnterBase(4);
  EXPECT_TRUE(isLoading);
  EXPECT_TRUE(isWhole);
}

TEST_F(Building, AfterAWeaponTheCurrentBaseIsShownAlthoughAnOlderOneWasLoaded) {
  StartBefore("base_2_1_0", 20'000);
  DamageChests(*this, "1");
  EnterBase(1);
  ASSERT_EQ(ShownBase(), "BUILDER_BASE_1");
  Player.Click("BuildingCard1");
  Leave();

  WaitForServer();
  // Finishes all five buildings of the stage in the data alone, so the base's screen never opens
  // and the scene of the first base stays loaded. Only the weapon is then missing.
  for (int card = 0; card < 5; ++card) {
    for (Shared::IUser* user : {&ServerUser(), &User()}) {
      user->GetBuilding(fmt::format("base_2_1_{}", card)).GradeIndex.SetValue(3);
    }
  }
  PressShelter();
  Press("CraftButton", 5);
  // The scene has to be exchanged for that of the second base, and Root() may be null until it's
  // there, so the state alone isn't enough.
  Player.WaitUntil(
      [&] { return Get<GameStateMachineModel>().IsIn<BuilderState>() && Get<BuilderSceneProvider>().Root(); },
      "the base");
  EXPECT_EQ(ShownBase(), "BUILDER_BASE_2");
  EXPECT_EQ(User().GetCounter("total_builder_amount").Amount(), 2);
}

TEST_F(Building, WhatCannotBeLoadedOrReadLeavesAGameThatGoesOn) {
  StartBefore("base_1_1_4");
  Player.ExpectsErrors = true;
  auto base = ViewDescriptionManager::TryGetLoadedViewDescription<BuilderViewDescription>("BUILDER_BASE_1");
  const auto held = ViewDescriptionManager::GetViewDescription<BuilderViewDescription>("BUILDER_BASE_1");
  // Keeps the right key, so that the scene can be loaded again later in the test.
  const std::string scene = std::exchange(base->Scene.Key, "NoSuchScene");
  // The scene normally stays loaded. Marking it as stale forces the load that is meant to fail.
  Get<BuilderSceneProvider>().IsStale = true;
  PressShelter();
  Player.WaitUntil([&] { return !Player.Errors.empty(); }, "the load to fail");
  ExpectBoardToRoll();

  base->Scene.Key = scene;
  const auto weapon = ViewDescriptionManager::GetViewDescription<WeaponViewDescription>("weapon_nailgun_basic");
  // The saved data contains values such as -1 that a real build wouldn't leave. Entering the base
  // has to get by without a single error.
  Get<LastBuildBuilderData>().Save({"BUILDER_BASE_1", 40, -1, 9});
  Player.Errors.clear();
  EnterBase(4);
  EXPECT_THAT(Player.Errors, testing::IsEmpty());

  weapon.GetResult()->CraftPrefab.Key = "NoSuchModel";
  Press("BuildingCard4", 3);
  CollectUntil("CraftButton");
  // The weapon's model can't be loaded, which has to be reported as an error. All the same, the
  // five parts have to be made and the way back to the base has to stay open.
  Press("CraftButton", 5);
  EXPECT_THAT(Player.Errors, testing::Not(testing::IsEmpty()));
  CollectUntil("BuilderScreen");
  Player.Run("pressing Collect MiningLevelUp/Close LeaveBaseButton\nuntil DiceButton");

  // On the way to a repair, the screen is dark until the base is there or has failed.
  Raid(2);
  base->Scene.Key = "NoSuchScene";
  Get<BuilderSceneProvider>().IsStale = true;
  PressShelter();
  Player.Wait("ScreenFader");
  Player.WaitUntilGone("ScreenFader");
}

TEST_F(Building, TheWeaponsOpenAtATapAndTheProgressMakesWayForAWidget) {
  StartBefore("base_1_2_0");
  EnterBase(1);
  Player.Wait("WeaponPanel");
  // Taps beside the panel, which closes it and lets the small widget with the progress take its
  // place.
  Player.ClickAt({100, 500});
  Player.WaitUntilGone("WeaponPanel");
  Player.Frames(20);
  EXPECT_EQ(Player.TextOf("WidgetStep"), "67%");
  EXPECT_TRUE(Player.Wait("WidgetIcon").Find<WeaponIconUIComponent>()->Icon->Sprite());
  Player.Click("WeaponWidget");
  Player.Wait("WeaponPanel");

  auto& feedback = Get<IUIFeedbackContext>();
  // A widget asks for the place that the panel takes up. The flag has to be set at once, and is
  // only cleared when the panel has gone.
  feedback.OnWidgetEnqueue.Call();
  EXPECT_TRUE(feedback.GlobalWidgetsFlag.Value());
  Player.WaitUntil([&] { return !feedback.GlobalWidgetsFlag.Value(); }, "the panel to go");
}

}  // namespace
}  // namespace Zendrik::Game
