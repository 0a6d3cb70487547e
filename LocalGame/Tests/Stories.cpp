// The story lines of the game's own configuration.
#include <gmock/gmock.h>

#include "LocalGame/GameConfiguration.h"
#include "LocalGame/NewPlayer.h"
#include "LocalGame/RandomMoves.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/StoryLines/StoryLineData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"

namespace Zendrik::LocalGame {
namespace {

using namespace Shared;

// Plays the configured story lines without a server and checks when steps, features, duels and
// lessons appear. Each test loads the configuration and puts a player at a named start point, then
// sets counters and makes actions by id, so a single call stands for a player's move. What follows
// is read from the active steps, open features and counters. The player is set up before it is
// activated and deactivated before it is destroyed, and the metadata has to outlive it.
struct StoryPlayer {
  StoryPlayer(const Metadata& metadata, std::string_view startPoint) : User(metadata) {
    SetUpNewPlayer(User, 1, 1'700'000'000'000, startPoint);
    User.ActivateAll();
  }
  ~StoryPlayer() { User.DeactivateAll(); }

  // A Right result means the action was carried out. A refusal comes back as false, which is what
  // ends the loops that repeat make_step.
  bool Make(std::string_view id) { return User.Metadata().Actions.Get(id).Make(User).IsRight(); }
  std::vector<std::string> ActiveSteps() {
    std::vector<std::string> steps;
    for (const auto& [description, line] : User.StoryLines()) {
      // A line with no active step gives null and adds nothing, so an empty result means that no
      // story is running.
      if (const auto* step = line.TryGetActiveStep()) steps.push_back(step->Id());
    }
    return steps;
  }

  UserClientData User;
};

TEST(Stories, OnlyTheActionThatLeavesTheActiveStepIsAcceptedAndOnlyOnce) {
  const std::unique_ptr<Metadata> metadata = LoadConfiguration();
  std::vector<std::string> actions;
  for (const auto& step : metadata->StoryLineSteps) actions.push_back(step.CompleteCurrentAndStartAction);
  for (const auto& line : metadata->StoryLines) actions.push_back(line.CompleteStepAction);
  // The id "empty" stands in the lists where there is no action to try, so it must not be counted
  // as a candidate.
  std::erase(actions, "empty");

  int made = 0;
  for (const StoryLineStepDescription& step : metadata->StoryLineSteps) {
    // A fresh player for each step keeps the progress of one step from opening the next.
    StoryPlayer player(*metadata, step.Id());
    ASSERT_THAT(player.ActiveSteps(), testing::ElementsAre(step.Id()));
    std::vector<std::string> accepted = actions;
    // Check only asks and changes nothing, so all candidates are judged against the same state
    // before one of them is made.
    std::erase_if(accepted, [&](const auto& id) { return metadata->Actions.Get(id).Check(player.User).IsLeft(); });
    ASSERT_LE(accepted.size(), 1u) << step.Id();
    // A step that accepts none of the actions at its start is passed over. The lower bound on made
    // after the loop keeps the test from succeeding by skipping nearly everything.
    if (accepted.empty()) continue;
    made += player.Make(accepted[0]);
    EXPECT_TRUE(player.User.GetStoryLineStep(step.Id()).Value()) << step.Id();
    EXPECT_FALSE(player.Make(accepted[0])) << step.Id();
  }
  EXPECT_GE(made, 12);
}

TEST(Stories, OnlyANewPlayerStartsInOne) {
  const std::unique_ptr<Metadata> metadata = LoadConfiguration();
  StoryPlayer newcomer(*metadata, "");
  EXPECT_THAT(newcomer.ActiveSteps(), testing::ElementsAre("tutor_step_1"));
  EXPECT_FALSE(newcomer.Make("go_on_to_tutor_step_2")) << "without a roll";
  for (const char* point : {"board", "board+map+pvp+base", "everything"}) {
    StoryPlayer player(*metadata, point);
    // The counts are set before the roll, so the roll and the steps after it are judged as those
    // of a player with 200 rolls and 5 bosses.
    player.User.GetCounter("rolls_made").SetAmount(200);
    player.User.GetCounter("bosses_defeated").SetAmount(5);
    ASSERT_TRUE(player.Make("dice_roll"));
    while (player.Make("make_step")) continue;
    EXPECT_THAT(player.ActiveSteps(), testing::IsEmpty()) << point;
  }
}

TEST(Stories, WhoPlaysOnFromAStartPointMeetsTheRestInItsTurn) {
  const std::unique_ptr<Metadata> metadata = LoadConfiguration();
  const char* const later[] = {"menu",  "chat",   "daily",  "quests", "store",   "map",    "pvp",
                               "raids", "heists", "albums", "events", "friends", "attacks"};
  std::vector<std::string> points{"board", "board+pvp", "everything"};
  for (const auto& step : metadata->StoryLineSteps) {
    // Steps of the tutorial and raid lines are not used as start points here.
    if (step.StoryLine != "tutorial" && step.StoryLine != "raid") points.push_back(step.Id());
  }
  for (const std::string& point : points) {
    SCOPED_TRACE(point);
    StoryPlayer player(*metadata, StartPointToPlayFrom(*metadata, point));
    const auto isOpen = [&](const char* feature) { return IsFeatureOpen(player.User, feature); };
    for (const char* feature : {"base", "inventory", "trophy_road"}) EXPECT_TRUE(isOpen(feature)) << feature;
    // The bool is compared as a number: "board" gives 0, so none of the later features may be
    // open, while "board+pvp" gives 1, so exactly one must be. "everything" does not begin with
    // "board" and is not counted.
    if (point.starts_with("board")) EXPECT_EQ(std::ranges::count_if(later, isOpen), point != "board");
    player.User.GetCounter("rolls_made").SetAmount(130);
    player.User.GetCounter("bosses_defeated").SetAmount(2);
    RandomMoves moves(1, RandomMoves::Bets::Lowest);
    // Play runs from 130 rolls to at least 160, and it ends only because the chosen moves raise
    // rolls_made.
    while (player.User.GetCounter("rolls_made").Amount() < 160) {
      // Refilled on each pass, so that a lack of energy never decides which moves are left.
      player.User.GetCounter("energy").SetAmount(50);
      // No server judges raids and duels here.
      for (const char* meeting : {"raid_availability_points", "heist_availability_points", "pvp_pending"})
        player.User.GetCounter(meeting).SetAmount(0);
      // This flag is held apart from the counters, so clearing pvp_pending is not enough.
      player.User.PvpData().IsPvpScheduled.SetValue(false);
      // No possible move gives null, which fails the test instead of looping on.
      const ActionDescription* const move = moves.Choose(player.User);
      ASSERT_TRUE(move && move->Make(player.User).IsRight());
    }
    for (const char* feature : later) EXPECT_TRUE(isOpen(feature)) << feature;
  }
}

TEST(Stories, AStartPointThatDoesNotExistIsNamedAsItWasTyped) {
  const std::unique_ptr<Metadata> metadata = LoadConfiguration();
  for (const std::string typed : {"board+nope", "boardwalk", "everything+pvp"}) {
    // The whole text is expected in quotes, so "board+nope" may not be reported as just "nope",
    // nor "boardwalk" as "board".
    EXPECT_THAT([&] { StartPointToPlayFrom(*metadata, typed); },
                testing::ThrowsMessage<std::exception>(testing::HasSubstr('"' + typed + '"')));
  }
}

// A player who rolls on before the guide has spoken.
TEST(Stories, TheFirstRivalComesOnceTheLessonHasBeenTold) {
  const std::unique_ptr<Metadata> metadata = LoadConfiguration();
  StoryPlayer player(*metadata, "pvp_1");
  // Asking also plays: the given number of rolls is made first, each with its steps walked to the
  // end. With 0 it only reads the flag.
  const auto isMet = [&](int rolls) {
    for (int roll = 0; roll < rolls; ++roll) {
      player.User.GetCounter("energy").SetAmount(50);
      player.Make("dice_roll");
      while (player.Make("make_step")) continue;
    }
    return player.User.PvpData().IsPvpScheduled.Value();
  };
  EXPECT_FALSE(isMet(3));
  // Shows that the rolls did count and went past 40, so the duel was held back by the untold
  // lesson and not by too few rolls.
  EXPECT_GT(player.User.GetCounter("rolls_made").Amount(), 40);
  ASSERT_TRUE(player.Make("finish_pvp_lesson"));
  // No roll is made here, so finishing the lesson must schedule the duel by itself.
  EXPECT_TRUE(isMet(0));
}

TEST(Stories, TheFirstRaidLeadsToALessonThatEndsWithATrap) {
  const std::unique_ptr<Metadata> metadata = LoadConfiguration();
  StoryPlayer player(*metadata, "friends_1");
  // Each call makes one more roll and walks it out before looking for an active step in the
  // attacks line.
  const auto isTaught = [&] {
    player.User.GetCounter("energy").SetAmount(50);
    player.Make("dice_roll");
    while (player.Make("make_step")) continue;
    return player.User.GetStoryLine("attacks").TryGetActiveStep() != nullptr;
  };
  player.User.GetCounter("rolls_made").SetAmount(130);
  EXPECT_FALSE(isTaught());
  // The feature is already open while the lesson is not yet running, so it is the applied raid
  // below that starts it.
  EXPECT_TRUE(IsFeatureOpen(player.User, "attacks"));
  player.User.GetCounter("raided_applied_count").SetAmount(1);
  EXPECT_TRUE(isTaught());
  const std::int64_t traps = player.User.GetCounter("mine").Amount();
  ASSERT_TRUE(player.Make("finish_attacks_lesson"));
  EXPECT_EQ(player.User.GetCounter("mine").Amount(), traps + 1);
  // raided_applied_count is still 1, yet another roll must not bring the finished lesson back.
  EXPECT_FALSE(isTaught());
}

}  // namespace
}  // namespace Zendrik::LocalGame
