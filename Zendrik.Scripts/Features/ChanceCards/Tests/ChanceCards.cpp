// Chance cards in the whole game. With SCREEN_PICTURES naming a folder, each phase leaves its picture there.

#include <fmt/format.h>

#include <cstdlib>

#include "Engine.Devices/Window/Photographer.h"
#include "Engine/Application/Screen.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Input/Input.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Scopes/LifetimeScope.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/ChanceCards/ChanceCardsHelper.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Quests/QuestData.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Texts/Localization.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/ChanceCards/Cumulative/CumulativeChoiceCardViewModel.h"
#include "Zendrik.Scripts/Features/ChanceCards/Entry/CardChanceEntryService.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollProvider.h"
#include "Zendrik.Scripts/Features/TrophyRoad/TrophyRoadPopupScene.h"
#include "Zendrik.Scripts/Interface/Blur/BlurController.h"
#include "Zendrik.Scripts/Play/Tests/Installation.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {
namespace {

using testing::HasSubstr;
using testing::StartsWith;

constexpr const char* Stash = "chance_card_stash";
constexpr const char* Hole = "chance_card_hole";
constexpr const char* Car = "chance_card_moral_choice_abandoned_car";
constexpr const char* Backpack = "chance_card_moral_choice_backpack";
constexpr const char* Camp = "cumulative_choice_chance_card_camp";

// Where the next draw of a stream falls, as a share of its weights.
constexpr double FirstEntry = 0, LastEntry = 0.98, AbandonedCarDraw = 0.41, CampDraw = 0.73;

// What Deal needs to know about a card. Luck is the share at which the next draw of
// "chance_outcomes" falls, GoodPicks matters only for a cumulative card, and Bet is written to
// both bet counters. Tests fill the members by position too, as in {Backpack, LastEntry}, so their
// order can't change freely.
struct Dealt {
  const char* Id;
  double Luck = FirstEntry;
  int GoodPicks = 0;
  int Bet = 1;
};

// Plays chance cards in the running game, where the client and the server each hold their own copy
// of the player. A test usually puts a card into play with Deal, acts through Player like somebody
// at the screen, and ends with ExpectBackOnTheBoard, which compares the two copies.
class ChanceCardTest : public Installation {
 protected:
  void SetUp() override {
    Reopen();
    // With 1000 in hand, a card that takes supplies has something to take, and tests can compare
    // with plain sums, such as 1000 + 160 = 1160.
    Change([](Shared::IUser& user) { user.GetCounter("supply").SetAmount(1000); });
  }
  void TearDown() override { _photographer.reset(); }

  // The frozen frame has a picture only where somebody draws from the beginning.
  void Reopen(const std::function<void()>& whileClosed = [] {}) {
    // The order matters. The photographer goes before the game does, whileClosed runs when no
    // client is there, so that the next one starts from what has been changed on the server, and
    // the new photographer comes before the wait, so that it is there from the first frames on.
    _photographer.reset();
    Quit();
    whileClosed();
    Launch();
    if (!_pictures.empty()) _photographer.emplace();
    WaitUntilPlaying();
  }

  // In the client and on the server alike.
  void Change(const std::function<void(Shared::IUser&)>& change) {
    // Without this wait, the server could still have actions of the client to carry out. The
    // change would then come before them there, but after them here.
    WaitForServer();
    change(User());
    change(ServerUser());
  }
  // Tries seeds from 1 upwards until one gives a number from share up to share + 0.02. For
  // AbandonedCarDraw, that is 0.41 to 0.43, which about one seed in fifty meets if the numbers are
  // spread evenly. The search has no other end, so share must be a value that a draw can reach. It
  // takes the same steps for the client and the server, so both get the same seed.
  static void SetNextDraw(Shared::IUser& user, std::string_view stream, double share) {
    Shared::RandomData& random = user.GetRandom(stream);
    for (std::int64_t seed = 1;; ++seed) {
      random.SetSeed(seed);
      if (const double drawn = random.GetDouble(false); drawn >= share && drawn < share + 0.02) return;
    }
  }
  // Ahead of the player, with a die that always shows one.
  void LayChanceTiles(double firstDraw) {
    // Only the server is changed, so this belongs into the function given to Reopen: the client
    // then loads the new tiles when it starts.
    Shared::IUser& server = ServerUser();
    server.GetCounter("dice_roll_max").SetAmount(1);
    // Two of the tests roll three times, and each of these rolls has to end on a chance tile.
    for (const auto& ahead : server.CurrentPath().GraphData.GetTilesForwardWithDistance(3)) {
      server.CurrentPath().GraphData.Tiles[ahead.TileId].Tile.SetValue(&server.Metadata().Tiles.Get("chance"));
    }
    SetNextDraw(server, "chance_cards", firstDraw);
  }
  // Puts a card into play without a roll, and returns when its dialog is there. The card is
  // activated on both sides first, because Enter takes no card and leaves again if none is active.
  void Deal(const Dealt& dealt) {
    Change([&](Shared::IUser& user) {
      Shared::ChanceCardData& card = user.GetChanceCard(dealt.Id);
      card.Activate(user);
      // Tests deal several cards in a row, so whatever an earlier one has left in these counters
      // is overwritten.
      user.GetCounter("chance_card_dealt").SetAmount(1);
      user.GetCounter("cards_picked").SetAmount(0);
      for (const char* bet : {"rate", "roll_rate"}) user.GetCounter(bet).SetAmount(dealt.Bet);
      if (auto* const cumulative = dynamic_cast<Shared::CumulativeChoiceChanceCardData*>(&card)) {
        // So many picks win before one loses. With 4, all four cards can be won; with 1, the
        // second pick ends the card; with 0, the first one does.
        cumulative->PositiveChoices.SetValue(dealt.GoodPicks);
      }
      // Comes last, so that nothing above can use up the draw that is meant for the outcome.
      SetNextDraw(user, "chance_outcomes", dealt.Luck);
    });
    Get<CardChanceCheatsProvider>().Enter();
    Player.Wait("ChanceDialog");
  }

  std::int64_t Supply() const { return User().GetCounter("supply").Amount(); }
  // The dialog may be gone while a step on the path, such as a fight, is still playing or a
  // scenario still has to be waited for. Only when both are over is the board free again.
  bool IsBoardBusy() const {
    return Get<PathSceneProvider>().Root()->IsStepPlaying.Value() || Get<ScenariosService>().NeedWait();
  }
  // Picks once and leaves with the prize. It needs an open Camp card with at least one good pick
  // and none made yet, since the count must be exactly 1 and only a won prize can be collected.
  void ExpectItCanBePlayed() {
    Pick(0);
    WaitForTurn();
    EXPECT_EQ(User().GetChanceCard<Shared::CumulativeChoiceChanceCardData>(Camp).GetChoicesMadeAmount(), 1);
    Player.Click("LeaveButton");
    Player.Click("Collect");
    ExpectBackOnTheBoard();
  }
  // The common end of the tests. It takes no action itself, so a card that nobody has touched must
  // close by its countdown within the wait. After that, the dice and the camera's background must
  // be back, and neither side may still have an active card.
  void ExpectBackOnTheBoard() {
    Player.WaitUntilGone("ChanceDialog");
    Player.WaitUntil([&] { return !IsBoardBusy(); }, "the board");
    EXPECT_TRUE(Player.Shown("DiceButton"));
    EXPECT_EQ(Engine::Camera::Main()->Background, Engine::RenderSettings::Current().FogColor);
    EXPECT_FALSE(User().TryGetActiveChance());
    WaitForServer();
    EXPECT_FALSE(ServerUser().TryGetActiveChance());
    EXPECT_EQ(ServerUser().GetCounter("supply").Amount(), Supply());
    // Equal supplies could be a coincidence. Equal seeds show in addition that the client and the
    // server have left the two streams at the same place, so that later cards will come out alike
    // on both sides.
    for (const char* stream : {"chance_outcomes", "chance_fakes"}) {
      EXPECT_EQ(ServerUser().GetRandom(stream).Seed(), User().GetRandom(stream).Seed()) << stream;
    }
  }

  // Works only for a cumulative card, as it looks for the deck of that screen. The raycaster
  // belongs to the scope of the dialog and is resolved there. Both are looked up in each call,
  // because those of an earlier card are gone.
  void WaitForTurn() {
    auto& dialog = *Player.Wait("ChanceDialog/Scope").Find<Engine::LifetimeScope>()->Container();
    const Engine::Animation& deck = *Player.Wait("CumulativeChoiceCard/Deck").Find<Engine::Animation>();
    Player.WaitUntil([&] { return dialog.Resolve<CardsRaycaster>().IsEnabled() && !deck.IsPlaying(); },
                     "the player's turn");
  }
  void Pick(int card) {
    WaitForTurn();
    Player.Click(fmt::format("Card{}", card));
  }
  // What the stash of the open cumulative card holds of a counter.
  std::int64_t Stashed(std::string_view counter) const {
    std::int64_t sum = 0;
    for (const auto& reward : User().GetChanceCard<Shared::CumulativeChoiceChanceCardData>(Camp).PeekRewards()) {
      // The cast to a reference throws if the stash holds another kind of reward. Such a prize
      // makes the test fail here, instead of being left out of the sum.
      const auto& gain = dynamic_cast<const Shared::CounterReward&>(*reward);
      if (gain.Counter == counter) sum += gain.Amount->GetLong(User());
    }
    return sum;
  }
  void ExpectAllWordsFit() {
    for (Engine::Text* label : Player.Wait("ChanceDialog").FindAllInChildren<Engine::Text>()) {
      EXPECT_FALSE(label->Overflows()) << label->Value();
      // The value of an empty text would say nothing in the message, so this one gives the name of
      // its object.
      EXPECT_NE(label->Value(), "") << label->Name();
    }
  }
  void Look(std::string_view name, int afterFrames = 0) {
    // The frames pass without a photographer too, so that a test takes the same course with and
    // without pictures.
    Player.Frames(afterFrames);
    if (_photographer) _photographer->Take().SaveAsPng(_pictures / fmt::format("Chance{}.png", name));
  }

 private:
  // getenv returns null for a variable that isn't set, and a path can't be made from that. The
  // empty path stands for "no pictures", and Reopen tests for it.
  const std::filesystem::path _pictures = std::getenv("SCREEN_PICTURES") ? std::getenv("SCREEN_PICTURES") : "";
  std::optional<Engine::Photographer> _photographer;
};

// A card ends here in each of these ways: by a touch, by its countdown, and by a countdown that
// meets a second wish to leave. The supplies go from 1000 to 1160 (80 with a bet of 2), to 1120 (a
// loss of 40) and to 1200 (80 with a bet of 1).
TEST_F(ChanceCardTest, AnAutomaticCardIsPaidAndLeftOnceHoweverItEnds) {
  int exits = 0;
  const Framework::Listener listener(Get<CardChanceEntryService>().OnExit, [&] { ++exits; });

  Deal({.Id = Stash, .Bet = 2});
  Player.Wait("TapToClose");
  Look("Gain", 10);
  EXPECT_FALSE(Player.Shown("DiceButton"));
  EXPECT_EQ(Player.TextOf("Card0"), "Hidden stash x2");
  EXPECT_THAT(Player.TextOf("RewardPanel"), HasSubstr("+160"));
  Player.Click("TapToClose");
  // The board comes out of the blur, not in one frame, and what the card has brought begins after that.
  Player.WaitUntilGone("ChanceDialog");
  // This is a reference, so each check below reads the mask as it is at that moment. Layer 0 must
  // still be left out just after the dialog has gone, and be drawn again when OnExit is raised.
  const Engine::LayerMask& drawn = Engine::Camera::Main()->CullingMask;
  EXPECT_FALSE(drawn.Has(0));
  Player.WaitUntil([&] { return exits == 1; }, "the board");
  EXPECT_TRUE(drawn.Has(0));
  ExpectBackOnTheBoard();
  EXPECT_EQ(Supply(), 1160);

  // Left alone.
  Deal({.Id = Hole, .Bet = 2});
  Player.Wait("TapToClose");
  Look("Loss", 10);
  // The bet is 2 here as well, but the title has no "x2", since Warm calls TryShowBet only for a
  // gain.
  EXPECT_EQ(Player.TextOf("Card0"), "Hole in the bag");
  EXPECT_THAT(Player.TextOf("RewardPanel"), HasSubstr("-40"));
  ExpectBackOnTheBoard();
  EXPECT_EQ(Supply(), 1120);

  // The time is up, and a second wish to leave comes in the same frame.
  Deal({Stash});
  Player.Wait("TapToClose");
  const Ref ui = Player.Wait("AutoChanceCard/UI").Find<ChanceCardsUIComponentContainer>();
  ui->Timer->FillAnimation->Play(true);
  Player.WaitUntilGone("AutoChanceCard");
  Get<CardChanceCheatsProvider>().Exit();
  ExpectBackOnTheBoard();
  EXPECT_EQ(Supply(), 1200);
  // One exit for each of the three cards. A fourth would mean that the second wish to leave had
  // been counted.
  EXPECT_EQ(exits, 3);

  // Without a card.
  Get<CardChanceCheatsProvider>().Enter();
  Player.WaitUntil([&] { return exits == 4; }, "the dialog to leave");
  ExpectBackOnTheBoard();
}

TEST_F(ChanceCardTest, EachAnswerIsPaidAsItsCardSays) {
  struct Case {
    const char* Name;
    Dealt Card;
    const char* Outcome;  // none for a no
    std::int64_t Gain;
  };
  // The draw decides what a yes brings: 100 at FirstEntry, a loss of 25 at LastEntry. The cases
  // share one player, whose supplies go from 1000 to 1040, 1140 and 1115, so each case compares
  // with the amount before it.
  for (const Case& each : {Case{"No", {Backpack}, nullptr, 40}, Case{"Good", {Backpack}, "Finders keepers", 100},
                           Case{"Bad", {Backpack, LastEntry}, "Bait!", -25}}) {
    SCOPED_TRACE(each.Name);
    const std::int64_t before = Supply();
    Deal(each.Card);
    EXPECT_EQ(Player.TextOf("NoButton"), "Look elsewhere +40");
    Look("Question", 10);
    Player.Click(each.Outcome ? "YesButton" : "NoButton");
    if (each.Outcome) {
      Player.Wait("TapToClose");
      Look(each.Name, 20);
      EXPECT_EQ(Player.TextOf("Card1"), each.Outcome);
      EXPECT_THAT(Player.TextOf("RewardPanel"), HasSubstr(fmt::format("{:+}", each.Gain)));
      // The good card is closed by a touch and the bad one is left to its countdown, so that both
      // ways out of the second card are taken.
      if (each.Gain > 0) Player.Click("TapToClose");
    }
    ExpectBackOnTheBoard();
    EXPECT_EQ(Supply() - before, each.Gain);
  }

  Deal({Car, LastEntry});
  Player.Click("YesButton");
  Player.Wait("TapToClose");
  Look("Fight", 10);
  EXPECT_EQ(Player.TextOf("Card1"), "Car alarm!");
  // For a fight, ShowOutcome returns before it sets Prize, so no amount may appear.
  EXPECT_FALSE(Player.Shown("RewardPanel"));
  Player.Click("TapToClose");
  Player.WaitUntil([&] { return Get<ClientData>().IsInCombat.Value(); }, "the fight");
  // The fight is counted already, although the board is only now showing it: the award was made
  // when the player answered.
  EXPECT_EQ(User().GetCounter("fights_fought").Amount(), 1);
  Look("FightOnTheBoard", 20);
  EXPECT_TRUE(Get<PathSceneProvider>().Root()->IsStepPlaying.Value());
  ExpectBackOnTheBoard();
}

// Each pass answers yes with the last draw and makes a present due while the card is still open,
// so that the present follows the outcome directly. After 60 frames, in which the display can
// finish counting, the energy on the screen must be that of the player.
TEST_F(ChanceCardTest, TheEnergyCountsALossAndThePresentThatFollowsIt) {
  constexpr int Cache = 23;
  Reopen([&] {
    LayChanceTiles(FirstEntry);
    ServerUser().GetCounter("chance_card_override").SetAmount(Cache);
  });
  for (int time = 0; time < 3; ++time) {
    SCOPED_TRACE(time);
    Player.WaitUntil([&] { return !Get<IDiceRollProvider>().IsExecuting(); }, "the end of the last roll");
    // Needed in each pass, because the answer of the last one has used up its draw.
    Change([](Shared::IUser& user) { SetNextDraw(user, "chance_outcomes", LastEntry); });
    Player.Click("DiceButton");
    Player.Click("YesButton");
    Player.Wait("TapToClose");
    Change([](Shared::IUser& user) {
      user.GetCounter("store_open").SetAmount(1);
      // The gift of the last pass has been given, so this is set back to 0 to make the next one
      // due.
      user.GetCounter("opening_gift_given").SetAmount(0);
    });
    Player.Click("TapToClose");
    Player.Click("EventRewardScreen/Collect");
    ExpectBackOnTheBoard();
    Player.Frames(60);
    EXPECT_THAT(Player.TextOf("Energy"), StartsWith(std::to_string(User().GetCounter("energy").Amount())));
  }
}

struct ChanceCardWithABaseTest : ChanceCardTest {
  // Set in the constructor because GoogleTest calls SetUp after it, and SetUp starts the game.
  ChanceCardWithABaseTest() { StartAt = "board+base"; }
};

// Whoever came back in the middle of the fight would find its tile cleared.
TEST_F(ChanceCardWithABaseTest, TheBaseWaitsForTheFightThatACardHasBrought) {
  Deal({Car, LastEntry});
  Player.Click("YesButton");
  Player.Click("TapToClose");
  Player.WaitUntil([&] { return Get<ClientData>().IsInCombat.Value(); }, "the fight");
  // During the fight, this press must not lead away from the board. The same press after
  // ExpectBackOnTheBoard must, which shows that the button itself works.
  Player.Click("ShelterButton");
  Player.Frames(10);
  EXPECT_TRUE(Get<GameStateMachineModel>().IsIn<PathState>());
  EXPECT_TRUE(Get<ClientData>().IsInCombat.Value());
  ExpectBackOnTheBoard();
  Player.Click("ShelterButton");
  Player.Wait("LeaveBaseButton");
}

// Three Camp cards in a row: the first is left after two good picks, the second is lost at the
// second pick, and the third is won with all four. Only the first and the third may change the
// supplies.
TEST_F(ChanceCardTest, AStashIsKeptByLeavingOrWinningAndLostByABadPick) {
  Deal({.Id = Camp, .GoodPicks = 4});  // all picks would win, but the player leaves after two
  WaitForTurn();
  // Nothing has been picked yet, so this click must not end the card. The assertion below checks
  // that it is still active.
  Player.Click("LeaveButton");
  Look("Dealt", 10);
  ASSERT_TRUE(User().TryGetActiveChance());
  Pick(1);
  Look("Picked", 30);
  EXPECT_EQ(Player.TextOf("Card1"), "40");
  Look("Flying", 18);
  const Engine::Animation& slot = *Player.Wait("Slot0").Find<Engine::Animation>();
  Player.WaitUntil([&] { return slot.IsPlaying("Hit"); }, "the prize to arrive");
  // Picks again as soon as the first prize reaches its slot, without waiting for the rest of the
  // animation. The slot must still show the sum of both picks in the end.
  Pick(2);
  WaitForTurn();
  Look("Stash");
  // Read before the prize is collected, since the sum depends on the draws and is needed for the
  // checks that follow.
  const std::int64_t kept = Stashed("supply");
  EXPECT_EQ(Player.TextOf("Slot0"), std::to_string(kept));
  Player.Click("LeaveButton");
  Player.Wait("Collect");
  Look("Kept", 40);
  EXPECT_THAT(Player.TextOf("RewardScreen"), HasSubstr("Hooray!"));
  Player.Click("Collect");
  ExpectBackOnTheBoard();
  EXPECT_EQ(Supply(), 1000 + kept);

  Deal({.Id = Camp, .GoodPicks = 1});
  Pick(0);
  Pick(3);
  Player.Wait("TapToClose");
  Look("Lost", 10);
  EXPECT_TRUE(Player.Shown("Mark1/Lost"));
  // Card3 has lost, and the other cards now show what they held. That must be a prize of the
  // second pick, 60 or 2, and not the 40 that the first pick brings.
  for (const char* other : {"Card0", "Card1", "Card2"}) {
    EXPECT_THAT(Player.TextOf(other), testing::AnyOf("60", "2")) << "the second pick could not have brought it";
  }
  Player.Click("TapToClose");
  ExpectBackOnTheBoard();
  // The first pick had put a prize into the stash. It is lost with the bad pick, so the supplies
  // stay as they were.
  EXPECT_EQ(Supply(), 1000 + kept);

  Deal({.Id = Camp, .GoodPicks = 4, .Bet = 3});
  for (int card = 0; card < 3; ++card) Pick(card);
  WaitForTurn();
  // Taken before the fourth pick, so that the check at the end can subtract it and is left with
  // the prize of that pick alone.
  const std::int64_t ofThreePicks = Stashed("supply");
  const std::int64_t energy = User().GetCounter("energy").Amount() + Stashed("energy");
  Pick(3);
  // Nobody clicks LeaveButton this time. After the fourth good pick, the reward screen comes by
  // itself.
  Player.Wait("Mark3/Won");
  Look("Won", 60);
  Player.Wait("Collect");
  Look("Sweep", 40);
  EXPECT_THAT(Player.TextOf("EventRewardScreen"), HasSubstr("Clean sweep!"));
  Player.Click("Collect");
  ExpectBackOnTheBoard();
  using testing::Pair;
  // With a bet of 3, the last prize is 540 supplies (3 times 180) or 24 energy (3 times 8). The
  // pair makes sure that one of them has come and the other hasn't changed.
  EXPECT_THAT(std::pair(Supply() - 1000 - kept - ofThreePicks, User().GetCounter("energy").Amount() - energy),
              testing::AnyOf(Pair(540, 0), Pair(0, 24)));
}

TEST_F(ChanceCardTest, ACardIsPickedAsSoonAsAFingerTouchesItAndOnlyOnce) {
  Deal({.Id = Camp, .GoodPicks = 4});
  const auto picks = [&] {
    return User().GetChanceCard<Shared::CumulativeChoiceChanceCardData>(Camp).GetChoicesMadeAmount();
  };
  // The finger goes down and stays there. The pick must count before it is lifted, and the count
  // must not have moved again when the next turn has begun and ten more frames have passed.
  for (const int before : {0, 1}) {  // the first time while the cards are still being dealt
    Engine::Input::MovePointer(*Engine::Player::PlaceOf(Player.Wait("Card0")));
    Engine::Input::SetPressed(true);
    Player.WaitUntil([&] { return picks() > before; }, "the pick");
    Look(fmt::format("Touched{}", before), 20);
    WaitForTurn();
    Player.Frames(10);
    EXPECT_EQ(picks(), before + 1) << "the finger stayed on";
    Engine::Input::SetPressed(false);
    // The game needs a frame in which the finger is up. Otherwise, the second press would look
    // like the first one going on.
    Player.Frames(1);
  }
  Player.Click("LeaveButton");
  Player.Click("Collect");
  ExpectBackOnTheBoard();
}

// Whoever presses the dice while a screen still opens is dealt the card behind it.
TEST_F(ChanceCardTest, AScreenThatWasOpenBeforeClosesOverTheCard) {
  // The first demand stands for a screen that was opened before the card, the second for one that
  // comes right after it. The second is withdrawn before the card is dealt, the first only when
  // the dialog is open. The card must be playable after that.
  BlurDemand screen(Get<BlurController>()), next(Get<BlurController>());
  Forget(screen.DemandBlur());
  EXPECT_FALSE(next.DemandBlur().IsCompleted()) << "it could take the camera before the frame is captured";
  next.WithdrawBlur();
  Player.Frames(5);
  Deal({.Id = Camp, .GoodPicks = 4});
  screen.WithdrawBlur();
  Player.Frames(60);
  Look("BehindAScreen");
  ExpectItCanBePlayed();
}

struct ChanceCardOverATrophyTest : ChanceCardTest {
  ChanceCardOverATrophyTest() { StartAt = "board+trophy_road"; }
};

TEST_F(ChanceCardOverATrophyTest, TheSceneOfASetLeavesTheCardItsCameraAndNoHud) {
  const auto leave = [&] {
    // Gives whatever the trophy's scene still does at its end the time to bring back the HUD,
    // before the check that it hasn't.
    Player.Frames(60);
    EXPECT_FALSE(Player.Shown("DiceButton"));
    ExpectItCanBePlayed();
  };
  for (Shared::IUser* side : {&ServerUser(), &User()}) side->GetQuest("trophy_160").Complete();
  Player.Wait("CharacterTrophyRoadScene/Character");
  Player.Wait("TrophyContinue");
  // The card is dealt while the trophy's scene is still open, and that scene closes over it. In
  // the second part, the scene is entered after the card.
  Deal({.Id = Camp, .GoodPicks = 4});
  Player.Frames(15);
  Player.Click("TrophyContinue");
  Player.WaitUntilGone("CharacterTrophyRoadScene");
  Look("AfterATrophy", 60);
  leave();

  // A scene that loads slowly is there after the card.
  Deal({.Id = Camp, .GoodPicks = 4});
  auto& trophy = Get<TrophyRoadPopupEntryService>();
  Forget(trophy.Enter());
  Player.Frames(30);
  trophy.Exit();
  leave();
}

// The client was closed between the last pick and its payment.
TEST_F(ChanceCardTest, AFullStashCanOnlyBeTaken) {
  Reopen([&] {
    Shared::IUser& server = ServerUser();
    auto& card = server.GetChanceCard<Shared::CumulativeChoiceChanceCardData>(Camp);
    card.Activate(server);
    // Must be set before the picks are made, so that all four of them win.
    card.PositiveChoices.SetValue(4);
    const Shared::ActionDescription& pick = server.Metadata().Actions.Get(card.Description.ChoiceAction);
    while (card.GetChoicesMadeAmount() < 4) pick.Make(server);
  });
  Player.Wait("Mark3/Won");
  Player.Frames(60);
  const std::int64_t stashed = Stashed("supply");
  ASSERT_GT(stashed, 0);
  // With four picks made, a further one must change nothing. Here the player has to press
  // LeaveButton to be paid.
  Player.Click("Card0");
  ASSERT_EQ(Stashed("supply"), stashed);
  Player.Click("LeaveButton");
  Player.Click("Collect");
  ExpectBackOnTheBoard();
  EXPECT_EQ(Supply(), 1000 + stashed);
}

TEST_F(ChanceCardTest, ACardThatCanNotBeShownIsPaidAndLeft) {
  // The missing description is reported as an error, which would otherwise count against the test.
  Player.ExpectsErrors = true;
  std::int64_t supply = Supply();
  // A question counts as answered with a no, and the last card holds the prize of one pick.
  for (const auto& [id, gain] : {std::pair(Stash, 80), {Backpack, 40}, {Camp, 40}}) {
    SCOPED_TRACE(id);
    Reopen([&] {
      // Gives the description of this card's look another name, so that the client can't find it.
      ChangeContent("ChanceCards/Cards.set.json", std::string("ChanceCardViewDescription_") + id,
                    std::string("Lost_") + id);
      ServerUser().GetChanceCard(id).Activate(ServerUser());
      // The stash of the cumulative card is empty until something is picked, and then there would
      // be nothing to pay.
      if (id == Camp) ServerUser().Metadata().Actions.Get(std::string("pick_") + id).Make(ServerUser());
    });
    ExpectBackOnTheBoard();
    // Adds the gain to the expected amount as it compares: 1080, 1120 and 1160. The server keeps
    // the supplies from one pass to the next, although the client is started anew.
    EXPECT_EQ(Supply(), supply += gain);
  }
}

TEST_F(ChanceCardTest, WildTappingPaysEachCardOnce) {
  int grabs = 0, exits = 0;
  const Framework::Listener exited(Get<CardChanceEntryService>().OnExit, [&] { ++exits; });
  const std::vector<Dealt> cards = {{Stash},
                                    {Backpack},
                                    {Backpack, LastEntry},
                                    {Car, LastEntry},
                                    {Camp, FirstEntry, 0},
                                    {Camp, FirstEntry, 1},
                                    {Camp, FirstEntry, 2},
                                    {Camp, FirstEntry, 4}};
  for (const Dealt& card : cards) {
    SCOPED_TRACE(card.Id);
    // Each card has its own grab action, so this listener lives for one pass only, while the one
    // for exits lasts for the whole test.
    const Framework::Listener grabbed(User().Metadata().Actions.Get(fmt::format("grab_{}", card.Id)).OnMade,
                                      [&](const Shared::ActionDescription&, Shared::IUser&) { ++grabs; });
    Deal(card);
    for (int taps = 0; Player.Shown("ChanceDialog"); ++taps) {
      // A card that never closes makes the test fail here, instead of keeping it in the loop.
      ASSERT_LT(taps, 1000);
      const Vector2 screen = Engine::Screen::Extent();
      // Stays in the middle of the screen. With 1000 by 2000 pixels, x lies between 250 and 750
      // and y between 100 and 1400.
      Player.ClickAt({screen.X * Engine::Random::Range(0.25f, 0.75f), screen.Y * Engine::Random::Range(0.05f, 0.7f)});
    }
    ExpectBackOnTheBoard();
    // Returns the count and sets it back to 0 for the next card.
    EXPECT_EQ(std::exchange(grabs, 0), 1);
    EXPECT_EQ(std::exchange(exits, 0), 1);
  }
}

TEST_F(ChanceCardTest, ATileDealsACardThatOutlastsARestartAndTheBoardGoesOn) {
  Reopen([&] { LayChanceTiles(AbandonedCarDraw); });
  const auto roll = [&] {
    Player.WaitUntil([&] { return !Get<IDiceRollProvider>().IsExecuting(); }, "the end of the last roll");
    Player.Click("DiceButton");
  };

  roll();
  Player.Wait("YesButton");
  Look("FromATile", 10);
  EXPECT_EQ(Player.TextOf("Card0"), "Abandoned car");
  // The question hasn't been answered, so the card is still active on the server, and the new
  // client must ask it again.
  Reopen();
  Player.Wait("YesButton");
  Look("Restored", 10);
  EXPECT_EQ(Player.TextOf("Card0"), "Abandoned car");
  Player.Click("NoButton");
  ExpectBackOnTheBoard();
  Look("Left");
  EXPECT_EQ(Supply(), 1040);

  // The next tile would otherwise deal whatever the stream holds. Both sides are changed, as the
  // client is running.
  Change([](Shared::IUser& user) { SetNextDraw(user, "chance_cards", CampDraw); });
  roll();
  Pick(0);
  WaitForTurn();
  const std::string stash = Player.TextOf("Slot0");
  const std::int64_t supply = Stashed("supply");
  Reopen();
  WaitForTurn();
  // The stash and the marks must come back from the saved card alone: one pick won, the second one
  // next.
  EXPECT_EQ(Player.TextOf("Slot0"), stash);
  EXPECT_TRUE(Player.Shown("Mark0/Won"));
  EXPECT_TRUE(Player.Shown("Mark1/Next"));
  Player.Click("LeaveButton");
  Player.Click("Collect");
  ExpectBackOnTheBoard();
  EXPECT_EQ(Supply(), 1040 + supply);

  // An automatic card has been paid by the time it is seen.
  Change([](Shared::IUser& user) { SetNextDraw(user, "chance_cards", FirstEntry); });
  roll();
  Player.Wait("TapToClose");
  Reopen();
  // No click is needed. The award was grabbed before the card was shown, so the new client finds
  // no active card.
  ExpectBackOnTheBoard();
  EXPECT_EQ(Supply(), 1040 + supply + 80);

  Deal({"chance_card_skirmish"});
  Player.Click("TapToClose");
  Player.Wait("RewardDrop");  // what a zombie has left
}

// Another roll would be shown before what the card has brought.
TEST_F(ChanceCardTest, TheRollThatACardBelongsToOutlastsARestart) {
  Reopen([&] { ServerUser().GetChanceCard(Backpack).Activate(ServerUser()); });
  const std::int64_t energy = User().GetCounter("energy").Amount();
  Player.Click("NoButton");
  Player.WaitUntilGone("ChanceDialog");
  Player.Click("DiceButton");
  // Makes sure that the click fell into the time between the end of the dialog and the return of
  // the board. Later, it would be an ordinary roll, and the energy would tell nothing about the
  // card.
  ASSERT_TRUE(Get<CardChanceEntryService>().IsActive()) << "the board has come back already";
  ExpectBackOnTheBoard();
  EXPECT_EQ(User().GetCounter("energy").Amount(), energy);
  EXPECT_EQ(Supply(), 1040);
  // The same click now does roll, which is seen from the energy it costs.
  Player.Click("DiceButton");
  EXPECT_LT(User().GetCounter("energy").Amount(), energy);
}

// Unlike a restart, a reload leaves the frame loop running, and with it whatever the card still waits for.
TEST_F(ChanceCardTest, AReloadInAnyPhaseLeavesNothingOfTheCardBehind) {
  const auto reload = [&] {
    WaitForServer();
    Get<ILobbyReloadController>().Reload();
    // The loading screen must be seen first. Otherwise, the wait below could be content with the
    // game that is about to end.
    Player.Wait("LoadingScreen");
    WaitUntilPlaying();
  };

  Deal({.Id = Camp, .GoodPicks = 3});
  reload();  // as it comes
  Pick(0);
  Player.Frames(35);
  reload();  // while the prize flies
  WaitForTurn();
  const std::int64_t kept = Stashed("supply");
  // The reload has cut off the flight of the prize, but the pick itself was made before it, so the
  // stash must hold it.
  ASSERT_GT(kept, 0);
  Player.Click("LeaveButton");
  Player.Wait("Collect");
  reload();  // on the reward screen
  ExpectBackOnTheBoard();
  // The reload came before anybody pressed Collect on the reward screen, and the prize must be
  // there all the same, exactly once.
  EXPECT_EQ(Supply(), 1000 + kept);
  EXPECT_FALSE(Get<IUIFeedbackContext>().GlobalCurrencyFlag.Value());

  Deal({Car, LastEntry});
  Player.Click("YesButton");
  reload();  // while the outcome turns up
  ExpectBackOnTheBoard();
}

TEST_F(ChanceCardTest, TheDiceThatRollByThemselvesWaitForACardAndGoOn) {
  Reopen([&] { LayChanceTiles(FirstEntry); });
  const int from = User().GetCurrentTileId();
  Get<IDiceRollProvider>().EnableAuto();
  Player.Wait("TapToClose");
  const int dealtAt = User().GetCurrentTileId();
  EXPECT_NE(dealtAt, from);
  // For 90 frames, the dice must not move the player on while the card is open. Nobody touches the
  // card, so its countdown has to close it before the next roll can come.
  Player.Frames(90);
  EXPECT_EQ(User().GetCurrentTileId(), dealtAt);
  Player.WaitUntilGone("ChanceDialog");
  Player.WaitUntil([&] { return User().GetCurrentTileId() != dealtAt; }, "the next roll");
}

class ChanceCardWords : public ChanceCardTest, public testing::WithParamInterface<std::string> {};
// The empty first argument leaves out the prefix of the suite, and the function names each test by
// its language, such as "en".
INSTANTIATE_TEST_SUITE_P(, ChanceCardWords, testing::Values("en", "de"), [](const auto& code) { return code.param; });

TEST_P(ChanceCardWords, EveryCardHasAPictureAndWordsThatFit) {
  ChooseLanguage(GetParam());
  for (const std::string_view id : Shared::ChanceCardsHelper::ALL_CARDS) {
    const bool asks = id.starts_with("chance_card_moral"), picks = id.starts_with("cumulative");
    for (const double luck : {FirstEntry, LastEntry}) {
      SCOPED_TRACE(fmt::format("{} {}", id, luck));
      const bool isLucky = luck == FirstEntry;
      // A card that only pays has no answer or pick to show, so one pass is enough for it.
      if (!isLucky && !asks && !picks) continue;
      // data() is used as a C string here, so the entries of ALL_CARDS must end with a null
      // character. A cumulative card gets one good pick in the first pass and none in the second,
      // so that a won and a lost pick are both seen.
      Deal({id.data(), luck, isLucky ? 1 : 0});
      Player.Frames(25);
      ExpectAllWordsFit();
      if (!picks) EXPECT_TRUE(Player.Wait("Card0/Background").Find<Engine::Image>()->Sprite());
      if (asks || picks) {
        Player.Click(asks ? "YesButton" : "Card0");
        Player.Frames(25);
        ExpectAllWordsFit();
      }
      if (picks && isLucky) Pick(0);  // which loses, and closes the card
      // Leaves at once, without waiting for a touch or the countdown, whatever the card is
      // showing.
      Get<CardChanceCheatsProvider>().Exit();
      Player.WaitUntilGone("ChanceDialog");
      // Some cards lead away from the board.
      for (const std::string attack : {"raid", "heist"}) {
        if (User().GetCounter(attack + "_availability_points").Amount() == 0) continue;
        // The server must have carried out the answer before the raid or heist is called off
        // there, or there would be nothing to call off yet.
        WaitForServer();
        Reopen([&] { ServerUser().Metadata().Actions.Get("call_off_" + attack).Make(ServerUser()); });
      }
      ExpectBackOnTheBoard();
    }
  }
  // The language must have lasted through the restarts above, or the later cards would have been
  // checked in another one.
  EXPECT_EQ(Engine::Localization::CurrentLanguage().Code, GetParam());
}

}  // namespace
}  // namespace Zendrik::Game
