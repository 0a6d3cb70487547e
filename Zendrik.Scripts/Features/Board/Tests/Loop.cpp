// Rolling, walking, forks, fights and the change of path, in the whole game.

#include <fmt/format.h>

#include "Engine/Input/Input.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Rendering/Camera.h"
#include "LocalGame/RandomMoves.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/Board/Actors/Enemies.h"
#include "Zendrik.Scripts/Features/Board/Actors/RewardsAnimationMono.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"
#include "Zendrik.Scripts/Features/Board/Dice/DiceMono.h"
#include "Zendrik.Scripts/Features/Board/Forks/ForkScreen.h"
#include "Zendrik.Scripts/Features/Board/Loading/ChangePathModel.h"
#include "Zendrik.Scripts/Features/Board/PathScreen/DungeonScreen.h"
#include "Zendrik.Scripts/Features/Board/Rolls/RollBets.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/Board/Steps/PathMovement.h"
#include "Zendrik.Scripts/Features/Board/Tiles/DrawPath.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileView.h"
#include "Zendrik.Scripts/Features/Hud/Dice/DiceRollProvider.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/World/Cameras/CameraRigs.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {

// A server runs beside the game: ServerUser is its copy of the player, User the client's. A test
// prepares the server's copy between two runs with StartWith or StartBefore, then acts through
// Player or the services while PlayOutRoll passes the frames. ExpectAtRest checks that the board
// has settled and that both copies agree.
class LoopTest : public GameTest {
 protected:
  using Change = std::function<void(Shared::IUser&)>;

  // Begins on a road of supply tiles, but for what the change makes of it.
  void StartWith(const Change& change = {}) {
    // The first run gives the server a player to edit. The edits fall between the two runs, so the
    // second one loads them as a saved game.
    Start();
    Quit();
    for (const Shared::TileAhead& ahead : ServerUser().CurrentPath().GraphData.GetTilesForwardWithDistance(12)) {
      Lay(ServerUser(), ahead.TileId, "supply");
    }
    // Comes after the supply tiles, so that whatever it lays replaces them.
    if (change) change(ServerUser());
    Start();
  }
  // With a die that always shows one.
  void StartBefore(std::vector<std::string> tiles, const Change& change = {}) {
    StartWith([&](Shared::IUser& user) {
      user.GetCounter("dice_roll_max").SetAmount(1);
      for (const auto& ahead : user.CurrentPath().GraphData.GetTilesForwardWithDistance(std::ssize(tiles))) {
        Lay(user, ahead.TileId, tiles[ahead.Distance - 1]);
      }
      if (change) change(user);
    });
  }
  // The tile comes from the given user's own metadata. When both copies are in play, a change that
  // they must agree on has to be made for each.
  static void Lay(Shared::IUser& user, int tileId, std::string_view kind) {
    user.CurrentPath().GraphData.Tiles[tileId].Tile.SetValue(&user.Metadata().Tiles.Get(kind));
  }

  // Returns as soon as the tile's id has changed, while the step is still being played;
  // PlayOutRoll takes it to its end.
  void Walk() {
    const int from = User().GetCurrentTileId();
    Player.Click("DiceButton");
    Player.WaitUntil([&] { return User().GetCurrentTileId() != from; }, "a step");
  }

  IDiceRollProvider& Dice() const { return Get<IDiceRollProvider>(); }
  PathSceneRoot& Board() const { return *Get<PathSceneProvider>().Root(); }
  std::int64_t Counter(std::string_view id) const { return User().GetCounter(id).Amount(); }
  Vector3 TilePosition() const { return Get<PathViewManager>().GetCurrentTileView()->Position(); }

  // Answers the number of frames, in each of which the call is made.
  int PlayOutRoll(const std::function<void()>& watch = [] {}) {
    int frames = 0;
    Player.WaitUntil(
        [&] {
          watch();
          ++frames;
          return !Dice().IsExecuting();
        },
        "the end of the roll");
    return frames;
  }
  // Measures against the tile the player is on, so it fits after a walk of whatever length. The
  // client may be ahead of the server, hence the two are compared after WaitForServer.
  void ExpectAtRest() {
    Player.Frames(20);
    EXPECT_LT(Distance(Board().Character->GetPosition(), TilePosition()), 0.01f);
    EXPECT_LT(Distance(Board().CameraSystem->RootPosition(), TilePosition()), 0.01f);
    EXPECT_FALSE(Board().Character->IsMoving);
    EXPECT_FALSE(Board().IsStepPlaying.Value());
    EXPECT_FALSE(Get<ClientData>().IsInCombat.Value());
    WaitForServer();
    EXPECT_EQ(ServerUser().GetCurrentTileId(), User().GetCurrentTileId());
    EXPECT_EQ(ServerUser().GetCounter("supply").Amount(), Counter("supply"));
  }
  // Counted from the dots of the side that lies highest.
  int DieShows() const {
    const Engine::Object* top = nullptr;
    const auto height = [](const Engine::Object& side) { return side.Find<Engine::MeshRenderer>()->Bounds().Center.Y; };
    for (const auto& side : Board().DiceMono->DiceView->Children()) {
      if (!top || height(*side) > height(*top)) top = side.get();
    }
    // Each dot is a renderer of its own, so a side with four dots answers 4.
    return static_cast<int>(top->FindAll<Engine::MeshRenderer>().size());
  }
};

// The die is left free here, and rolls repeat until one goes further than two tiles, four at the
// most. Three rolls of up to 2 steps and a last one of up to 6 make 12, as many supply tiles as
// StartWith lays.
TEST_F(LoopTest, TheCharacterWalksWithoutAHaltAsFarAsTheDieShowsAndGetsThePrize) {
  StartWith();
  int longest = 0;
  std::int64_t handedOver = 0;
  const Framework::Listener prizes(
      Board().Character->RewardApplied, [&](const Shared::SharedAwardResult& award, RewardSource) {
        // The cast to a reference throws std::bad_cast for an award that is no counter, so nothing
        // else can slip into the sum.
        handedOver += dynamic_cast<const Shared::ICounterAwardResult&>(*award).GetLongDiff();
      });
  const std::int64_t supply = Counter("supply");
  for (int roll = 0; roll < 4 && longest <= 2; ++roll) {
    const int from = User().GetCurrentTileId();
    Player.Click("DiceButton");
    Player.WaitUntil([&] { return Dice().IsExecuting(); }, "the roll");
    // Read as soon as the roll begins, while the counter still holds the whole throw; the walk
    // uses it up.
    const int steps = static_cast<int>(Counter("step"));
    longest = std::max(longest, steps);

    std::vector<float> strides;
    Vector3 place = Board().Character->GetPosition();
    PlayOutRoll([&] {
      // The exchange answers the place of the last frame and stores the new one, so a stride is
      // the way made in a single frame.
      const float stride =
          Distance(std::exchange(place, Board().Character->GetPosition()), Board().Character->GetPosition());
      // Frames before the first movement are left out here, and those after the last one are
      // dropped below. A zero that remains is a halt in the middle of the walk, and 0.5 or more is
      // a leap.
      if (stride > 0 || !strides.empty()) strides.push_back(stride);
      // The character may not set out while the die is still rolling.
      EXPECT_FALSE(stride > 0 && Board().DiceMono->IsCurrentProcess());
    });
    while (!strides.empty() && strides.back() == 0) strides.pop_back();
    EXPECT_THAT(strides, testing::Each(testing::AllOf(testing::Gt(0), testing::Lt(0.5f))));
    EXPECT_EQ(DieShows(), steps);
    EXPECT_EQ(User().GetCurrentTileId(), from + steps);
    ExpectAtRest();
  }
  EXPECT_GT(longest, 2);
  EXPECT_GT(handedOver, 0);
  EXPECT_EQ(handedOver, Counter("supply") - supply);
}

// Sixty throws bring each of the six sides up ten times. The first 24, four for each side, must
// not fall to the right; of the other 36 at least one has to. The side is counted from 0 and its
// dots from 1, hence the + 1.
TEST_F(LoopTest, EveryThrowEndsWithTheWantedSideUpOnTheWantedSideOfTheCharacter) {
  Start();
  DiceMono& die = *Board().DiceMono;
  const Engine::Object& character = Board().Character->LandingObjectTransform();
  int toTheRight = 0;
  for (int i = 0; i < 60; ++i) {
    const bool isOnlyLeft = i < 24;
    die.Drop(i % 6, character, isOnlyLeft, true);
    EXPECT_EQ(DieShows(), i % 6 + 1);
    const float aside = die.DiceView->Position().X - character.Position().X;
    EXPECT_FALSE(isOnlyLeft && aside > 0);
    toTheRight += aside > 0;
  }
  EXPECT_GT(toTheRight, 0);
}

TEST_F(LoopTest, AutoRollWaitsForPopupsAndEndsWithTheEnergy) {
  StartBefore({}, [](Shared::IUser& user) { user.GetCounter("energy").SetAmount(2); });
  // Gathers what happens in its order, so that one comparison covers both the events and their
  // sequence.
  std::string told;
  const Framework::Listener ended(Dice().RollEnded,
                                  [&](const Shared::PriceResult& next) { told += next.IsRight() ? "more " : "last "; });
  const Framework::Listener disabled(Dice().AutoDisabled, [&] { told += "off "; });
  const Framework::Listener empty(Dice().OnOutOfEnergyRoll, [&] { told += "empty "; });

  Dice().EnableAuto();
  Player.WaitUntil([&] { return Dice().IsExecuting(); }, "the first roll");
  // Holds the popup open until the test completes it, and with it the second roll.
  Framework::Deferred<> closed;
  Get<PopupManager>().AddRootPopup(std::make_unique<SimpleTaskExecutor>(
      [&](PopupTriggerEvent) {
        EXPECT_EQ(Counter("step"), 0);
        EXPECT_FALSE(Board().IsStepPlaying.Value());
        told += "popup ";
        return closed.GetAwaiter();
      },
      0, PopupTriggerEvent::PathIdle, false));
  Player.Frames(200);
  // The energy of 2 paid for one roll. RollEnded has already announced that another can be paid,
  // but it must not begin while the popup is open.
  EXPECT_EQ(Counter("energy"), 1);
  EXPECT_EQ(told, "popup more ");

  closed.Complete();
  Player.WaitUntil([&] { return !Get<ClientData>().IsAutoDiceRoll.Value(); }, "the end of auto roll");
  EXPECT_THAT(told, testing::StartsWith("popup more last "));
  // These two may come in either order, as long as both follow the end of the last roll.
  EXPECT_THAT(told, testing::AllOf(testing::HasSubstr("off "), testing::HasSubstr("empty ")));
  EXPECT_EQ(Counter("energy"), 0);
  EXPECT_FALSE(Dice().IsCanMakeRoll());
  ExpectAtRest();
}

TEST_F(LoopTest, ATapOnAButtonThatRestsDuringARollOnlySwitchesAutoRollOff) {
  StartAt = "board+quests";
  StartBefore({}, [](Shared::IUser& user) { user.GetCounter("auto_roll_enabled").SetAmount(1); });
  for (const char* button : {"QuestsButton", "BetButton"}) {
    SCOPED_TRACE(button);
    // Holding the button for 0.6 seconds, unlike a short click, turns auto roll on.
    Player.Click("DiceButton", Player.FramesOf(0.6));
    Player.WaitUntil([&] { return Board().IsStepPlaying.Value(); }, "a step");
    ASSERT_TRUE(Get<ClientData>().IsAutoDiceRoll.Value());
    // Noted while a step plays, when its roll is already paid, so the same amount 150 frames later
    // means that no other roll was made. The closed quests and the rate of 1 show that the tap did
    // not do what the button itself is for.
    const std::int64_t energy = Counter("energy");
    Player.Run(std::string("point ") + button);
    EXPECT_FALSE(Get<ClientData>().IsAutoDiceRoll.Value());
    Player.Frames(150);
    EXPECT_FALSE(Dice().IsExecuting() || Player.Shown("QuestsScreen"));
    EXPECT_EQ(Counter("energy"), energy);
    EXPECT_EQ(Counter("rate"), 1);
  }
}

// A roll costs its rate. Of 3 energy the first roll at rate 2 leaves 1, too little for another, so
// the offer comes and the rate falls to 1. The second roll takes the last energy and brings the
// offer again.
TEST_F(LoopTest, EnergyIsOfferedAfterARollWhoseBetCannotBePaidAgain) {
  StartAt = "board+store";
  StartBefore({}, [](Shared::IUser& user) {
    user.GetCounter("energy").SetAmount(3);
    user.GetCounter("rate").SetAmount(2);
  });
  for (int roll = 0; roll < 2; ++roll) {
    Player.Run("click DiceButton\nwait SituationalPromotion");
    EXPECT_FALSE(Dice().IsExecuting());
    Player.Run("click SituationalPromotion/Close\ngone SituationalPromotion\nframes 10");
    EXPECT_EQ(Counter("rate"), 1);
  }
  EXPECT_EQ(Counter("energy"), 0);
}

TEST_F(LoopTest, ABetThatCannotBePaidDropsAtOnceWhileTheStoreIsShut) {
  StartBefore({}, [](Shared::IUser& user) {
    user.GetCounter("energy").SetAmount(3);
    user.GetCounter("rate").SetAmount(2);
  });
  // Again 1 energy is left against a rate of 2. Here no offer has to be closed first, so the rate
  // must be down by the time the roll ends.
  Player.Click("DiceButton");
  PlayOutRoll();
  EXPECT_EQ(Counter("rate"), 1);
  EXPECT_EQ(Player.TextOf("DiceButton/Title"), "ROLL");
}

TEST_F(LoopTest, AutoRollEndsWhenTheWindowLosesTheFocus) {
  StartBefore({});
  Dice().EnableAuto();
  Player.WaitUntil([&] { return Dice().IsExecuting(); }, "the first roll");
  Application->FocusChanged.Raise(false);
  // Read before the step is made. The roll under way is still played out and leads one tile on;
  // the 150 frames leave time for another one, which must not come.
  const int from = User().GetCurrentTileId();
  Player.Frames(150);
  EXPECT_EQ(User().GetCurrentTileId(), from + 1);
  EXPECT_FALSE(Dice().IsExecuting());
}

TEST_F(LoopTest, BetsGoRoundTheLevelsThatCanBePaid) {
  StartWith([](Shared::IUser& user) { user.GetCounter("energy").SetAmount(4); });
  RollBetService& bets = Get<RollBetService>();
  std::vector<std::int64_t> rates;
  for (int click = 0; click < 4; ++click) {
    bets.ChangeRateByClick(bets.FindRateIndex(Counter("rate")));
    rates.push_back(Counter("rate"));
  }
  // With 4 energy the clicks lead from 1 to 2 and 3 and then back to 1, since the level above 3
  // costs more than there is.
  EXPECT_THAT(rates, testing::ElementsAre(2, 3, 1, 2));
  EXPECT_EQ(bets.GetPossibleMaxRate().Text(), "×3");
  EXPECT_EQ(bets.TryFindAvailableNearestRate(0), nullptr);

  WaitForServer();
  Quit();
  // Edited after the client's own changes have arrived and the game has quit. The saved rate of 10
  // is beyond the 4 energy, so the next start has to bring it down to 3.
  ServerUser().GetCounter("rate").SetAmount(10);
  Start();
  EXPECT_EQ(Counter("rate"), 3);
}

TEST_F(LoopTest, AZombieIsIntroducedOnceAndAFightCanBeSkipped) {
  StartBefore({"horde", "horde"});
  bool wasHudAway = false;
  Dice().Roll();
  // One frame without the button is enough to set the flag. The number of frames, with the
  // introduction and the whole fight in it, is the measure for the second roll.
  const int frames = PlayOutRoll([&] { wasHudAway |= !Player.Shown("DiceButton"); });
  EXPECT_TRUE(wasHudAway);
  EXPECT_TRUE(Player.Shown("DiceButton"));
  ExpectAtRest();
  const std::vector<std::string> met = Get<ClientData>().ZombiesData.Memory.ShownZombies;
  EXPECT_EQ(met.size(), 1);

  // The second horde is now the next tile. The restart shows that the memory of met zombies was
  // saved and not merely held by the running game.
  Restart();
  EXPECT_EQ(Get<ClientData>().ZombiesData.Memory.ShownZombies, met);
  Dice().Roll();
  Dice().SpeedUp();
  EXPECT_LT(PlayOutRoll(), frames / 2);
  ExpectAtRest();
}

// The first fight runs at its own pace and shows its finds one by one; the second is sped up, so
// that they overlap. Either way there must be four, each nearly opaque for more than 26 frames.
TEST_F(LoopTest, WhatEachZombieLeavesIsSeenHoweverSoonTheNextFalls) {
  StartBefore({"horde", "horde"});
  for (const int fight : {1, 2}) {
    SCOPED_TRACE(fight);
    std::map<std::uint64_t, int> framesSeen;
    std::size_t atOnce = 0;
    const auto look = [&] {
      std::size_t seen = 0;
      for (const RewardUIMono* find : Board().Owner().FindAllInChildren<RewardUIMono>()) {
        if (find->AlphaAnimation->Owner().Find<Engine::CanvasGroup>()->Alpha < 0.9f) continue;
        // Counted by the object's id, so a find keeps its number of frames after its object is
        // gone.
        ++framesSeen[find->Owner().InstanceId()];
        ++seen;
      }
      atOnce = std::max(atOnce, seen);
    };
    Dice().Roll();
    if (fight == 2) Dice().SpeedUp();
    PlayOutRoll(look);
    // The last find may still be on its way when the roll ends, so the look goes on until no
    // animation runs.
    Player.WaitUntil(
        [&] {
          look();
          return std::ranges::none_of(Board().Owner().FindAllInChildren<RewardsAnimationMono>(),
                                      &RewardsAnimationMono::IsAnimating);
        },
        "the end of the last find");
    EXPECT_EQ(framesSeen.size(), 4);
    EXPECT_EQ(atOnce > 1, fight == 2);
    for (const auto& [find, frames] : framesSeen) EXPECT_GT(frames, 26) << find;
  }
}

TEST_F(LoopTest, ATrapThatAChestHoldsComesOutOfIt) {
  StartBefore({"chest"}, [](Shared::IUser& user) {
    // Tries the seeds 1, 2, 3 and so on until the draw is 0.3 or less, which makes the chest hold
    // a trap whatever the seed was before.
    std::int64_t seed = 0;
    while (user.GetRandom("mines").GetDouble(false) > 0.3) user.GetRandom("mines").SetSeed(++seed);
  });
  std::size_t prizes = 0;
  Player.Click("DiceButton");
  // Keeps the greatest number seen in one frame: both prizes have to be on the board together, not
  // one after the other.
  PlayOutRoll([&] { prizes = std::max(prizes, Board().Owner().FindAllInChildren<RewardUIMono>().size()); });
  EXPECT_EQ(Counter("mine"), 1);
  EXPECT_EQ(prizes, 2) << "supply and the trap";
}

TEST_F(LoopTest, ANewZombieIsIntroducedAloneAlsoInASkippedFight) {
  StartBefore({"horde"});
  Dice().Roll();
  Dice().SpeedUp();
  std::ptrdiff_t atIntroduction = 0, atMost = 0;
  // Zombies that exist but are inactive in the scene are not counted. One may be seen while the
  // name is shown, and more have to appear at some other time, or the first check would prove
  // little.
  PlayOutRoll([&] {
    const auto zombies = Board().Owner().FindAllInChildren<EnemyCommonMono>();
    const auto seen = std::ranges::count_if(
        zombies, [](const EnemyCommonMono* zombie) { return zombie->LandingObject().IsActiveInScene(); });
    atMost = std::max(atMost, seen);
    if (Player.Shown("ZombieNameRoot")) atIntroduction = std::max(atIntroduction, seen);
  });
  EXPECT_EQ(atIntroduction, 1);
  EXPECT_GT(atMost, 1);
}

TEST_F(LoopTest, NothingOffersTheNextRollBeforeThisOneIsOver) {
  // The first walk is left from an earlier run.
  StartBefore({"supply", "horde", "horde", "horde"}, [](Shared::IUser& user) {
    // The two steps lead over the supply tile to the first horde as soon as the game starts,
    // without a click. Two rolls of one step each then reach the other hordes.
    user.GetCounter("step").SetAmount(2);
    user.GetCounter("double_tap_to_skip_enabled").SetAmount(1);
  });
  for (int roll = 0; roll < 3; ++roll) {
    SCOPED_TRACE(roll);
    if (roll > 0) Player.Click("DiceButton");
    int framesOfFight = 0, framesOfOffer = 0;
    PlayOutRoll([&] {
      // Frames in which the HUD is away, as during an introduction, say nothing about an offer and
      // are passed over.
      if (!Get<ClientData>().IsInCombat.Value() || !Player.Shown("DiceButton")) return;
      ++framesOfFight;
      // In a fight the button has to read FASTER and the bet must not be open to a press. A frame
      // that breaks either rule counts once.
      framesOfOffer += Player.TextOf("DiceButton/Title") != "FASTER" || Player.CanBePressed(*Player.Shown("BetButton"));
    });
    // Had the fight hardly been seen, the zero below would prove nothing.
    EXPECT_GT(framesOfFight, 10);
    EXPECT_EQ(framesOfOffer, 0);
    EXPECT_EQ(Player.TextOf("DiceButton/Title"), "ROLL");
  }
}

TEST_F(LoopTest, AfterALostFightTheCharacterStandsAgainAndRollsOn) {
  // With so long a cooldown the hero cannot win, so the fight ends with his death.
  StartBefore({"horde"}, [](Shared::IUser& user) { user.GetCounter("weapon_cooldown").SetAmount(100'000); });
  int revivals = 0;
  // Adds 1 only if the fader is shown at that moment, so the single revival expected below is also
  // one that happened behind it.
  const Framework::Listener revived(Board().Character->Revived,
                                    [&] { revivals += Player.Shown("ScreenFader") != nullptr; });
  Dice().Roll();
  float nearest = 99;
  PlayOutRoll([&] {
    for (const auto* zombie : Board().Owner().FindAllInChildren<EnemyCommonMono>()) {
      if (!zombie->LandingObject().IsActiveInScene()) continue;
      // Looks at the zombies that are active in the scene and keeps the smallest distance of the
      // whole fight. They have to come within 1.1 to 2.1 of the character's tile, neither staying
      // far off nor walking into him.
      nearest = std::min(nearest, Distance(zombie->GetPosition(), TilePosition()));
    }
  });
  EXPECT_NEAR(nearest, 1.6f, 0.5f);
  EXPECT_EQ(revivals, 1);
  EXPECT_FALSE(Player.Shown("ScreenFader"));
  EXPECT_FALSE(Board().Owner().FindInChildren<EnemyCommonMono>());
  ExpectAtRest();

  Player.Click("DiceButton");
  // The click alone does not mean that the roll has begun, and PlayOutRoll would return at once if
  // it had not.
  Player.WaitUntil([&] { return Dice().IsExecuting(); }, "the next roll");
  PlayOutRoll();
  ExpectAtRest();
}

TEST_F(LoopTest, AForkAsksTheWayAlsoAfterARestartAndTheWalkGoesOnThere) {
  std::vector<Shared::TileAhead> branches;
  StartWith([&](Shared::IUser& user) {
    // Makes moves on the server's copy until path_direction is negative, which is where a fork
    // waits for a choice. The fixed seed of 1 keeps the way there the same from run to run.
    LocalGame::RandomMoves moves(1, LocalGame::RandomMoves::Bets::Lowest);
    while (user.GetCounter("path_direction").Amount() >= 0) moves.Choose(user)->Make(user);
    user.GetCounter("step").SetAmount(2);
    Lay(user, user.GetCurrentTileId(), "fork_quiet_risky");
    const Shared::PathGraphData& graph = user.CurrentPath().GraphData;
    for (const Shared::TileAhead& ahead : graph.GetTilesForwardWithDistance(2)) Lay(user, ahead.TileId, "supply");
    // Two ways of two tiles each make four entries. The last one, at index 3, is the second tile
    // of the right way, where the two steps that are left have to end.
    branches = graph.GetTilesForwardWithDistance(2);
  });
  // Going back must not get the player past the choice: the fork is still shown afterwards.
  Player.Back();
  Player.Frames(20);
  EXPECT_EQ(Player.TextOf("LeftWay"), "Calm Some loot Go left");
  EXPECT_FALSE(Player.Shown("DiceButton"));

  // From a slow disk, the board is ready before the fork's screen.
  Get<ForkScreenUIPresenter>().ReleaseInstanceIfRequired();
  Player.Frames(2);
  // After the release the view has to be loaded again, so the request stays pending while the
  // board's state is activated. The bottom panel must not come up in that gap.
  Get<ForkScreenUIPresenter>().ShowView(false);
  ASSERT_TRUE(Get<ForkScreenUIPresenter>().IsShowPending());
  Get<DungeonScreenUIPresenter>().OnActivateState({});
  Player.Wait("LeftWay/Go");
  EXPECT_FALSE(Player.Shown("BottomPanel"));

  // The same view at a fork of another kind.
  Lay(User(), User().GetCurrentTileId(), "fork_risky_lucky");
  // Hidden and shown without a release, the view has to take its texts from the new tile and not
  // keep those of the last fork.
  Get<ForkScreenUIPresenter>().HideView(false);
  Get<ForkScreenUIPresenter>().ShowView(false);
  EXPECT_EQ(Player.TextOf("LeftWay"), "Dangerous Rich loot Go left");

  // The first tap was meant for what lay there before, the second is beside the button.
  Player.ClickAt(*Player.PlaceOf(*Player.Shown("LeftWay/Go")));
  Player.Click("LeftWay/Loot");
  EXPECT_TRUE(Player.Shown("ForkScreen"));
  Player.Click("RightWay/Go");
  // The walk goes on without a new roll, so its end is told by the steps used up and by no
  // scenario left to wait for.
  Player.WaitUntil([&] { return Counter("step") == 0 && !Get<ScenariosService>().NeedWait(); }, "the end of the walk");
  EXPECT_EQ(User().GetCurrentTileId(), branches.at(3).TileId);
  EXPECT_FALSE(Player.Shown("ForkScreen"));
  EXPECT_TRUE(Player.Shown("DiceButton"));
  ExpectAtRest();
}

TEST_F(LoopTest, TheCameraStaysWithWhoeverStopsForThePrizeAtTheEndOfAWay) {
  StartWith();
  for (const bool hasPrize : {true, false}) {
    SCOPED_TRACE(hasPrize);
    CameraLandingMonoSystem& camera = *Board().CameraSystem;
    camera.SetRootRotation(Engine::Rotation::Looking({-1, 0, 0}));  // so that it has far to turn
    ChangeClientAndServer([&](Shared::UserClientData& user) {
      // The end of a way is put two tiles ahead with 5 steps to go, so the character comes to it
      // in the middle of the walk. The bool becomes the variant's index, 1 in the first pass and 0
      // in the second.
      Shared::PathGraphData& graph = user.CurrentPath().GraphData;
      Shared::TileNodeData& end = graph.Tiles[graph.GetTilesForwardWithDistance(2).at(1).TileId];
      end.EndOfFork.SetValue(&user.Metadata().Tiles.Get("fork_quiet_risky"));
      end.EndVariantIndex.SetValue(hasPrize);
      user.GetCounter("step").SetAmount(5);
    });
    Player.WaitUntil([&] { return Board().Character->IsMoving; }, "the walk");

    int framesOfHalt = 0;
    float ahead = 0, leap = 0;
    Vector3 place, facing = camera.RootForward(), turn;
    Player.WaitUntil(
        [&] {
          const Vector3 last = std::exchange(place, Board().Character->GetPosition());
          // A frame in the same place counts as a halt while steps are left; standing still after
          // the last step does not.
          framesOfHalt += place == last && Counter("step") > 0;
          ahead = std::max(ahead, camera.RootPosition().Z - place.Z);
          // Holds how much the view turned in this frame, and hands back the same for the frame
          // before.
          const Vector3 before = std::exchange(turn, camera.RootForward() - facing);
          facing = camera.RootForward();
          // Compares two turns in a row, not two directions. A long turn is allowed, but one that
          // starts or stops with a jerk is not.
          leap = std::max(leap, Distance(turn, before));
          return Counter("step") == 0 && !Get<ScenariosService>().NeedWait();
        },
        "the end of the walk");
    EXPECT_EQ(framesOfHalt > 20, hasPrize) << framesOfHalt;
    // The walk leads along Z, so a camera that went on while the character takes his prize would
    // show up here as being ahead.
    EXPECT_LT(ahead, 0.01f);
    EXPECT_LT(leap, 0.01f);
    ExpectAtRest();
  }
}

TEST_F(LoopTest, ARollFromAForkWhoseWayIsChosenMarksOnlyTheTileOnThatWay) {
  StartWith([&](Shared::IUser& user) {
    LocalGame::RandomMoves moves(1, LocalGame::RandomMoves::Bets::Lowest);
    while (user.GetCounter("path_direction").Amount() >= 0) moves.Choose(user)->Make(user);
    // With no steps left the choice does not set off a walk, so the character stays on the fork
    // for the roll.
    user.GetCounter("step").SetAmount(0);
    for (const auto& ahead : user.CurrentPath().GraphData.GetTilesForwardWithDistance(6)) {
      Lay(user, ahead.TileId, "supply");
    }
  });
  Player.Click("RightWay/Go");
  EXPECT_FALSE(Board().PathDrawer->DiceFirstVariantValues[0]->IsShown()) << "a number on the left way";
  Player.Click("DiceButton");
  // Counts the selectors shown anywhere on the board. Two ways lie ahead, so a mark on each would
  // make 2.
  const auto marks = [&] {
    int shown = 0;
    Player.ForEachShown(Board().Owner(), [&](Engine::Object& object) { shown += object.Name() == "TileSelector"; });
    return shown;
  };
  Player.WaitUntil([&] { return marks() > 0; }, "a mark");
  EXPECT_EQ(marks(), 1);
}

TEST_F(LoopTest, AForkIsCoveredOnlyByWhatMayComeUpAnywhere) {
  StartWith([&](Shared::IUser& user) {
    LocalGame::RandomMoves moves(1, LocalGame::RandomMoves::Bets::Lowest);
    while (user.GetCounter("path_direction").Amount() >= 0) moves.Choose(user)->Make(user);
    user.GetCounter("step").SetAmount(0);
  });
  std::string come;
  // The popup for a board at rest is queued first, and yet the other one overtakes it, because a
  // fork that waits for its choice does not count as rest.
  for (const auto& [name, trigger] :
       {std::pair{"at rest ", PopupTriggerEvent::AnyPath}, {"anywhere ", PopupTriggerEvent::Any}}) {
    Get<PopupManager>().AddRootPopup(std::make_unique<SimpleTaskExecutor>(
        [&come, name](PopupTriggerEvent) {
          come += name;
          return Framework::ToAsync();
        },
        0, trigger, false));
  }
  Player.Frames(30);
  // After 30 frames the first popup is still waiting. It has not been lost, for it comes once the
  // way is chosen.
  EXPECT_EQ(come, "anywhere ");
  Player.Click("RightWay/Go");
  Player.WaitUntil([&] { return come == "anywhere at rest "; }, "the popup after the choice");
}

TEST_F(LoopTest, TheCountersWaitForWhatIsToComeUpOnTheBoardButNotElsewhere) {
  StartAt = "board+base+events";
  StartBefore({"supply"});
  const Shared::IFlag& areHeld = Get<IUIFeedbackContext>().GlobalCurrencyFlag;
  Shared::ConstFlag nothingComesUp{true};
  // Keeps the queued popups from opening, so the board stays in the state of waiting for them for
  // as long as the test needs.
  ScreenContext::Current().Popups.ManualBlockFlag.AddFlag(nothingComesUp);
  const auto queuePopup = [&] {
    // Would finish at once if it came up. What matters is that it is queued for the idle board
    // when the step ends.
    Get<PopupManager>().AddRootPopup(std::make_unique<SimpleTaskExecutor>(
        [](PopupTriggerEvent) { return Framework::ToAsync(); }, 0, PopupTriggerEvent::PathIdle, false));
    Walk();
    PlayOutRoll();
  };
  const auto reachMilestone = [&] {
    // The second reason for something to come up: points that reach a milestone, with no popup
    // queued by the test.
    ChangeClientAndServer([](Shared::IUser& user) { user.GetCounter("tournament_0_points").SetAmount(100); });
  };
  for (const std::function<void()>& wait : {std::function<void()>(queuePopup), std::function<void()>(reachMilestone)}) {
    wait();
    Player.Frames(60);
    EXPECT_TRUE(areHeld.Value());
    Player.Run("pressing ShelterButton\nuntil BuildingCard1");
    EXPECT_FALSE(areHeld.Value());
    // Supply that arrives in the shelter has to show in the panel there, although the popup on the
    // board is still waiting.
    ChangeClientAndServer([](Shared::IUser& user) { user.GetCounter("supply").Add(1000); });
    Player.Frames(60);
    EXPECT_EQ(Player.TextOf("TopPanel/Supply"), NumberFormatter::AsLargeReward(Counter("supply")));
    Player.Run("click LeaveBaseButton\nwait DiceButton\nframes 30");
  }

  // A step that was left in its middle ends elsewhere.
  Walk();
  Player.Frames(40);  // until the tile gives its prize
  ASSERT_TRUE(Board().IsStepPlaying.Value());
  // The step is cut off after its prize has been given. Its end, reached on another screen, must
  // still release the counters.
  Get<ZendrikStateMachine>().SwitchToInventory();
  Player.Run("wait InventoryScreen");
  Player.WaitUntil([&] { return !Board().IsStepPlaying.Value(); }, "the end of the step");
  EXPECT_FALSE(areHeld.Value());
}

TEST_F(LoopTest, AnotherPathIsBuiltUnderItsLoadingScreenWithOrWithoutNotice) {
  StartWith([](Shared::IUser& user) { user.GetCounter("last_open_path").SetAmount(2); });
  const struct {
    const char *Action, *Name;
    bool ReloadState;
  } changes[] = {{"start_stage_2", "Dusty Flats", false}, {"start_stage_3", "Frosty Peaks", true}};
  for (const auto& change : changes) {
    // Turns false once the board is destroyed, so it tells whether the old one is still there.
    const Ref<PathSceneRoot> old = Board();
    // Set by hand before each change, so that one path is loaded with false and the other with
    // true.
    Get<ChangePathModel>().ReloadState = change.ReloadState;
    ASSERT_TRUE(User().Metadata().Actions.Get(change.Action).Make(User()).IsRight());
    // The path has changed but the old board still stands, and a roll asked for in between must
    // not start.
    Dice().Roll();
    EXPECT_FALSE(Dice().IsExecuting());

    Player.Wait("PathLoadingScreen");
    EXPECT_THAT(Player.TextOf("PathLoadingScreen"), testing::HasSubstr(change.Name));
    // The old board has to last until the loading screen covers it, and to be gone when the screen
    // is.
    EXPECT_TRUE(old);
    Player.WaitUntilGone("PathLoadingScreen");
    EXPECT_FALSE(old);
    ExpectAtRest();
  }
  Walk();
}

TEST_F(LoopTest, WhoeverComesBackBeforeTheBoardWasLeftFindsItBuiltAnew) {
  StartWith([](Shared::IUser& user) { user.GetCounter("last_open_path").SetAmount(1); });
  for (int journey = 0; journey < 3; ++journey) {
    const Ref<PathSceneRoot> old = Board();
    // Both changes are made without a frame between them. The path is then the same as before, yet
    // the old board must not be kept.
    for (const char* action : {"start_stage_2", "start_stage_1"}) {
      ASSERT_TRUE(User().Metadata().Actions.Get(action).Make(User()).IsRight()) << action;
    }
    Player.Wait("PathLoadingScreen");
    Player.WaitUntilGone("PathLoadingScreen");
    EXPECT_FALSE(old);
    ExpectAtRest();
  }
  Walk();
}

TEST_F(LoopTest, APathThatChangesInTheMiddleOfARollLeavesNothingOfItBehind) {
  // Each moment is recognised by what can be seen: movement, the HUD put away, the zombies' power,
  // the fader.
  const std::pair<const char*, std::function<bool()>> moments[] = {
      {"the walk", [&] { return Board().Character->IsMoving; }},
      {"the introduction", [&] { return !Player.Shown("DiceButton"); }},
      {"the fight", [&] { return Player.Shown("ZombiePowerWidget") != nullptr; }},
      {"the revival", [&] { return Player.Shown("ScreenFader") != nullptr; }}};
  StartAt = "board+map";
  StartWith([](Shared::IUser& user) {
    user.GetCounter("last_open_path").SetAmount(1);
    user.GetCounter("dice_roll_max").SetAmount(1);
    // Makes the character lose, without which the last of the moments would not come.
    user.GetCounter("weapon_cooldown").SetAmount(100'000);
  });
  for (const auto& [moment, hasCome] : moments) {
    SCOPED_TRACE(moment);
    // Client and server both get the horde, since each of them works out the step on its own copy.
    for (Shared::IUser* user : std::initializer_list<Shared::IUser*>{&User(), &ServerUser()}) {
      Lay(*user, user->CurrentPath().GraphData.GetTilesForwardWithDistance(1).at(0).TileId, "horde");
    }
    // Forgets the zombies already met, so that the introduction plays in each pass and not just in
    // the first.
    Get<ClientData>().ZombiesData.Memory = {};
    Dice().Roll();
    Player.WaitUntil(hasCome, moment);
    // Takes whichever of the two paths is not the current one, so the passes go to and fro between
    // them.
    const char* const start = User().CurrentPath().Path().Id() == "stage_1" ? "start_stage_2" : "start_stage_1";
    ASSERT_TRUE(User().Metadata().Actions.Get(start).Make(User()).IsRight());
    Player.Wait("PathLoadingScreen");
    Player.WaitUntilGone("PathLoadingScreen");
    ExpectAtRest();
    // A fight cut off in slow motion must not leave the next path running slowly.
    EXPECT_EQ(Engine::Time::Scale(), 1);
    EXPECT_TRUE(Player.Shown("DiceButton"));
    for (const char* gone : {"CombatScreen", "HpFill", "ScreenFader", "ZombiePowerWidget"}) {
      EXPECT_FALSE(Player.Shown(gone)) << gone;
    }
  }
}

TEST_F(LoopTest, ABossHaltsAWalkWhichGoesOnAfterItsScreen) {
  int from = 0;
  StartBefore({"supply", "supply", "boss"}, [&](Shared::IUser& user) {
    from = user.GetCurrentTileId();
    user.GetCounter("step").SetAmount(5);
    // Takes the force out of the character's attack, so the boss gets away and the stamp says so.
    user.GetCounter("pvp_attack_multiplier").SetAmount(0);
  });
  Player.Wait("Stamp/Escaped");
  // The boss stands on the third tile, so of 5 steps 2 are left while its screen is open.
  EXPECT_EQ(Counter("step"), 2);
  EXPECT_LT(Distance(Board().Character->GetPosition(), TilePosition()), 0.01f);
  Player.Click("ContinueButton");
  Player.WaitUntil([&] { return Counter("step") == 0 && !Get<ScenariosService>().NeedWait(); }, "the end of the walk");
  EXPECT_EQ(User().GetCurrentTileId(), from + 5);
  ExpectAtRest();
  EXPECT_EQ(Player.TextOf("DiceButton/Title"), "ROLL");
}

TEST_F(LoopTest, OnlyTheHighestBetStandsOutAlsoAfterEnergyCameOnTheWay) {
  StartBefore({"boss"}, [](Shared::IUser& user) { user.GetCounter("step").SetAmount(3); });
  Player.Wait("ContinueButton");
  ASSERT_GT(Counter("step"), 0);
  // The energy arrives while the boss's screen is open and steps are left, so the bet button has
  // to take it into account by the end of the walk.
  ChangeClientAndServer([](Shared::UserClientData& user) { user.GetCounter("energy").Add(3); });
  Player.Click("ContinueButton");
  Player.WaitUntil([&] { return Counter("step") == 0 && !Get<ScenariosService>().NeedWait(); }, "the end of the walk");
  // The same element is asked again after DropRate, so its state has to change in place.
  const auto& look = *Player.Wait("BetButton/Bet").Find<DataBinding::StateElementBase>();
  EXPECT_EQ(look.State(), 0);
  Get<RollBetService>().DropRate();
  EXPECT_EQ(look.State(), 1);
}

TEST_F(LoopTest, TheCameraIsStraightAgainForWhoeverLeavesTheBoardInAFight) {
  StartAt = "board+base";
  StartBefore({"zombie", "zombie", "zombie"});
  for (int fight = 0; fight < 3; ++fight) {
    Dice().Roll();
    // The length of the camera's own shift from its root; it grows above 1 in a fight and has to
    // return to nearly 0.
    const auto aside = [&] { return Length(Board().CameraSystem->LocalPosition()); };
    Player.WaitUntil([&] { return aside() > 1; }, "the camera beside the fight");
    // The switch is not awaited, as the test has to go on passing frames for it to happen.
    Framework::Forget(Get<ZendrikStateMachine>().SwitchToBuilder());
    Player.Run("wait LeaveBaseButton\npressing LeaveBaseButton\nuntil DiceButton\nframes 10");
    // The roll may still be under way after the return, so it is played out before the camera is
    // measured.
    PlayOutRoll();
    Player.Frames(60);
    EXPECT_LT(aside(), 0.01f) << fight;
  }
}

TEST_F(LoopTest, AForkThatIsDecidedElsewhereOrLeftWithItsPathGivesTheHudBack) {
  for (const char* action : {"path_decision_left", "start_stage_2"}) {
    SCOPED_TRACE(action);
    if (Application) Quit();
    StartWith([&](Shared::IUser& user) {
      LocalGame::RandomMoves moves(1, LocalGame::RandomMoves::Bets::Lowest);
      while (user.GetCounter("path_direction").Amount() >= 0) moves.Choose(user)->Make(user);
      user.GetCounter("step").SetAmount(0);
    });
    Player.Wait("ForkScreen");
    for (Shared::IUser* user : std::initializer_list<Shared::IUser*>{&User(), &ServerUser()}) {
      // Opens the second path for the action that needs it; the comparison gives 1 there and 0 for
      // the choice of the left way.
      user->GetCounter("last_open_path").SetAmount(std::string_view(action) == "start_stage_2");
    }
    ASSERT_TRUE(User().Metadata().Actions.Get(action).Make(User()).IsRight());
    Player.Wait("DiceButton");
    Player.WaitUntilGone("PathLoadingScreen");
    EXPECT_FALSE(Player.Shown("ForkScreen"));
    EXPECT_FALSE(Board().IsMakingDecision);
    ExpectAtRest();
    // A step takes the player off the fork.
    Quit();
    // Made after the quit, so that the next pass starts with a walk and then looks for a fork of
    // its own.
    ServerUser().GetCounter("step").SetAmount(1);
  }
}

// One case of ReloadInPlay: how to reach a moment at which the game is reloaded.
struct Interruption {
  const char* Name;
  const char* Tile;   // that the roll leads to; without one, the path is changed
  const char* Shown;  // when the reload comes; without one, it comes in the slow motion
  // Gives the weapon so long a cooldown that the character cannot win.
  bool IsHopeless = false;
};

// Unlike a restart, a reload keeps the root with its camera, layers and clock, and whatever is static.
struct ReloadInPlay : LoopTest, testing::WithParamInterface<Interruption> {
  // Describes the clock, the camera and the objects of all scenes as text, so that two states can
  // be compared and a failure shows the lines that differ. The 30 frames let what has just started
  // or ended come to rest.
  std::string Everything() {
    Player.Frames(30);
    const Engine::Camera& camera = *Engine::Camera::Main();
    std::string all = fmt::format("time {}, view {:.1f}, layers {}\n", Engine::Time::Scale(), camera.FieldOfView,
                                  camera.CullingMask.Bits);
    for (const auto& scene : Application->World().Scenes()) {
      for (const auto& root : scene->Roots()) List(*root, all);
    }
    return all;
  }
  // Goes through the tree from parent to child. An object that is passed over takes its children
  // with it, and a "Root" that has a parent is listed like the others.
  static void List(const Engine::Object& object, std::string& all) {
    // The root's pools keep as many sounds and grounds as they once needed; a busy machine may lose the connection.
    if ((object.Name() == "Root" && !object.Parent()) || object.Name() == "connection_widget") return;
    all += fmt::format("{} {}\n", object.Name(), object.IsActiveInScene());
    for (const auto& child : object.Children()) List(*child, all);
  }
};

TEST_P(ReloadInPlay, LeavesNothingBehind) {
  const Interruption& test = GetParam();
  StartBefore({test.Tile ? test.Tile : "supply"}, [&](Shared::IUser& user) {
    if (test.IsHopeless) user.GetCounter("weapon_cooldown").SetAmount(100'000);
    if (!test.Tile) user.GetCounter("last_open_path").SetAmount(2);
  });
  WaitForServer();
  // Taken together with the description, before the roll changes anything, so that both stand for
  // the same moment.
  const Framework::IValue before = ServerUser().WriteValue();
  const std::string clean = Everything();

  if (test.Tile) {
    Player.Click("DiceButton");
  } else {
    ASSERT_TRUE(User().Metadata().Actions.Get("start_stage_2").Make(User()).IsRight());
  }
  // A case that names nothing to be shown waits for the clock to fall below half its speed.
  Player.WaitUntil([&] { return test.Shown ? Player.Shown(test.Shown) != nullptr : Engine::Time::Scale() < 0.5; },
                   "the moment");
  // The client's changes have to reach the server first; arriving later, they would alter the
  // state that is put back below.
  WaitForServer();
  Get<ILobbyReloadController>().Reload();
  Player.Frames(1);
  // The server's copy may be put back only once the old lobby is gone and before the new one has
  // read it. The reloaded game then starts from the same player as the first, and a difference in
  // the description is something left behind.
  ASSERT_EQ(LobbyScope(), nullptr);
  ASSERT_TRUE(ServerUser().ReadValue(before));
  WaitUntilPlaying();
  EXPECT_EQ(Everything(), clean);
}

INSTANTIATE_TEST_SUITE_P(, ReloadInPlay,
                         testing::Values(Interruption{"SlowMotion", "horde", nullptr},
                                         Interruption{"Revival", "horde", "ScreenFader", true},
                                         Interruption{"BossScreen", "boss", "ContinueButton", true},
                                         Interruption{"ChangeOfPath", nullptr, "PathLoadingScreen"}),
                         [](const auto& test) { return test.param.Name; });

// The boss stands on the first tile, so a single step fills the progress. After it the count
// begins at 0%, and the next step makes it 1%.
TEST_F(LoopTest, TheProgressIsFullAtTheBossAndStartsAnewAfterIt) {
  StartBefore({"boss", "supply"});
  Player.Run("click DiceButton\nwait Percent=100%\npressing ContinueButton\nuntil DiceButton/Title=ROLL\nframes 60");
  EXPECT_EQ(Player.TextOf("Percent"), "0%");
  WaitForServer();
  // Reads the progress from the saved player again, so the 0% is not merely what the last screen
  // happened to show.
  Restart();
  EXPECT_EQ(Player.TextOf("Percent"), "0%");
  Player.Click("DiceButton");
  PlayOutRoll();
  Player.Frames(60);
  EXPECT_EQ(Player.TextOf("Percent"), "1%");
}

}  // namespace
}  // namespace Zendrik::Game
