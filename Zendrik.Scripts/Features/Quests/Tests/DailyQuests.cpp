/*
 * Plays daily quests through the interface of a running game and checks what the player sees, what
 * the save file holds and whether client and server agree. Five tests share a fixture: StartWith
 * brings up the board with some features, Give and FinishQuest raise counters, and after a click
 * on a claim button CollectReward reads the reward screen and closes it. The other two start no
 * game: one checks the arithmetic of milestone progress, the other the configured quest tiers.
 */
#include <fmt/format.h>

#include <set>

#include "Engine/Storage/Files.h"
#include "LocalGame/GameConfiguration.h"
#include "Orvane.Local.Shared/Counters/CounterAmounts.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Quests/DailyQuestsData.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Orvane.Local.Shared/Triggers/Triggers.h"
#include "Zendrik.Scripts/Features/Quests/QuestsSaveData.h"
#include "Zendrik.Scripts/Features/Quests/QuestsService.h"
#include "Zendrik.Scripts/Interface/Feedback/UIFeedbackContext.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"

namespace Zendrik::Game {

namespace {

using testing::HasSubstr;

TEST(QuestsService, CountsFromTheMilestoneBefore) {
  Shared::TestPlayer player(R"({"counters": {"points": "default"}})");
  const auto chain = Shared::FromJson<std::vector<Shared::Milestone>>(R"([
    [{"have_amount": ["points", 120]}, "empty"], [{"have_amount": ["points", 200]}, "empty"],
    [{"have_amount": ["points", 200]}, "empty"], ["never", "empty"]])");
  Shared::MilestonesComponent milestones(player.User, chain);
  // At index 1, 160 points are 40 of the 80 between 120 and 200, so 0.5. Index 2 has the same
  // target as the milestone before it, which would divide by zero. Index 3 has no amount to reach
  // and index 4 is past the end, so both count as complete.
  for (const auto& [index, amount, share] :
       {std::tuple(0, 30, 0.25f), {1, 160, 0.5f}, {2, 200, 1}, {3, 0, 1}, {4, 0, 1}}) {
    milestones.Index.SetValue(index);
    EXPECT_EQ(QuestsService(player.User).GetCurrentProgress(milestones, amount), share) << index;
  }
}

class DailyQuestTest : public GameTest {
 protected:
  void StartWith(std::string features) {
    StartAt = "board+" + features;
    Start();
    Player.Frames(12);
  }
  Shared::DailyQuestsData& Quests() { return User().GetDailyQuests(DailyQuestsId); }
  std::int64_t Counter(std::string_view id) { return User().GetCounter(id).Amount(); }
  // Adds the amount to the server's copy of the player and to the client's, because changing only
  // one would make the two states differ. The server's clock is first set to the client's, so that
  // both additions happen at the same time.
  void Give(const std::string& counter, std::int64_t amount) {
    WaitForServer();
    ServerUser().Time().CurrentTime.SetValue(User().Time().Now());
    for (Shared::IUser* user : {&ServerUser(), &User()}) user->GetCounter(counter).Add(amount);
  }
  // Gives the full amount that the active quest asks for, whatever has been counted before. There
  // must be an active quest whose trigger compares a counter with an amount; for another type, the
  // casts to references throw std::bad_cast.
  void FinishQuest() {
    const auto& trigger = dynamic_cast<const Shared::AmountTrigger&>(*Quests().ActiveQuest.Value()->CompleteTrigger);
    Give(dynamic_cast<const Shared::CounterAmount&>(*trigger.AmountToCheck).Counter,
         trigger.AmountToMatch->GetLong(User()));
  }
  // What its reward screen shows.
  std::string CollectReward() {
    Player.Wait("RewardScreen/Collect");
    Player.Frames(30);
    const std::string shown = Player.TextOf("RewardScreen/Items");
    Player.Click("RewardScreen/Collect");
    // Two rewards can follow each other, and the next call must not take this screen for its own.
    Player.WaitUntilGone("RewardScreen/Collect");
    return shown;
  }
  std::string Badge(std::string_view name) {
    Player.Frames(2);
    return Player.Shown(fmt::format("{}/NotifyState", name)) ? Player.TextOf(name) : "";
  }
};

TEST_F(DailyQuestTest, WhatHasBeenPaidIsShownThoughLaterQuestsWouldPayMore) {
  StartWith("quests");
  // Adds up the supply that a quest's reward would give if it were calculated now, which may
  // differ from what was paid.
  const auto supplyOf = [&](const std::string& quest) {
    std::int64_t supply = 0;
    const Shared::Reward& reward = *User().Metadata().Quests.Get(quest).CompleteReward;
    Shared::ForEach<Shared::CounterReward>(reward, [&](const Shared::CounterReward& part) {
      if (part.Counter == "supply") supply += part.Amount->GetLong(User());
    });
    return supply;
  };
  const std::string quest = Quests().ActiveQuest.Value()->Id();
  Give("bosses_defeated", 1);
  // With these points given beforehand, claiming a single quest also brings the reward of a
  // milestone, so two reward screens follow.
  Give("daily_quests_points", 115);
  FinishQuest();
  Player.Click("QuestsButton");
  Player.Click("Claim");
  EXPECT_THAT(CollectReward(), HasSubstr("165"));
  EXPECT_THAT(CollectReward(), HasSubstr("880"));

  Give("bosses_defeated", 1);
  // Another defeated boss changes nothing on the same day. On the next day the quest's reward
  // rises from 165 to 180, while the milestone's stays at 880.
  EXPECT_EQ(supplyOf(quest), 165);
  EXPECT_EQ(supplyOf("daily_milestone_2"), 880);
  EXPECT_EQ(supplyOf("daily_milestone_4"), 1800);
  Play.Pass(std::chrono::days(1));
  Player.Frames(5);
  EXPECT_EQ(supplyOf(quest), 180);
  EXPECT_EQ(supplyOf("daily_milestone_2"), 880);
}

TEST_F(DailyQuestTest, ADaysQuestsReachAMilestoneAndMidnightBringsNewOnes) {
  StartWith("quests");
  EXPECT_EQ(Badge("DailyUINotifyView"), "1");
  FinishQuest();
  EXPECT_EQ(Badge("DailyUINotifyView"), "!");

  Player.Click("QuestsButton");
  Player.Wait("QuestLine/Locked");
  Player.Frames(10);
  const std::string lines = Player.TextOf("QuestsRoot");
  for (const char* words : {"Roll the dice", "Fight zombies", "Draw chance cards"})
    EXPECT_THAT(lines, HasSubstr(words));
  EXPECT_EQ(Player.TextOf("MilestoneTimer"), "New week in 7 days");
  // The one that is still to be done stays unseen.
  EXPECT_EQ(Engine::ReadWholeFile(DataFolder / "Files" / "Quests.json"),
            R"({"DailyQuests":{"quest_roll_variant_1":{"Seen":true},"quest_fight_variant_2":{"Seen":false},)"
            R"("quest_chance_variant_3":{"Seen":true}}})");

  for (const char* medals : {"10", "20", "30"}) {
    Player.Click("QuestLine/Claim");
    EXPECT_THAT(CollectReward(), HasSubstr(medals));
    // Each claim makes the next quest active, until none is left after the third.
    if (Quests().ActiveQuest.Value()) FinishQuest();
  }
  EXPECT_EQ(CollectReward(), "15") << "the energy of the first milestone";
  Player.Wait("Milestone1/IsReached");
  // The three quests gave 10, 20 and 30 points.
  EXPECT_EQ(Counter("daily_quests_points"), 60);
  WaitForServer();
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");

  // With the screen open.
  Play.Pass(std::chrono::days(1));
  Player.Wait("QuestLine/Locked");
  EXPECT_FALSE(Player.Shown("QuestLine/Claimed"));
  FinishQuest();
  Player.Click("QuestLine/Claim");
  Player.Wait("RewardScreen");
  // The game restarts while the reward screen is still open. The claim must have counted already:
  // 60 points and 10 more make 70, and the day's first quest is done.
  Restart();
  EXPECT_EQ(Counter("daily_quests_points"), 70);
  EXPECT_EQ(Quests().Index.Value(), 1);

  // Away, into the next week.
  WaitForServer();
  Quit();
  // Together with the day that passed above, this makes the seven days that the timer showed, so
  // points, quests and milestones start afresh.
  Play.Pass(std::chrono::days(6));
  Start();
  EXPECT_EQ(Quests().Index.Value(), 0);
  EXPECT_EQ(Counter("daily_quests_points"), 0);
  EXPECT_TRUE(User().GetQuest("daily_milestone_1").Is(Shared::QuestStateDescription::Enum().Active));
  EXPECT_EQ(DifferenceOfStates(User(), ServerUser()), "");
}

TEST_F(DailyQuestTest, ADayThatBringsAQuestAgainTellsOfItToo) {
  StartWith("quests");
  std::set<std::string> known;
  for (bool isAgain = false; !isAgain;) {
    // Fails if the first four days all begin with different quests. On the day of the repeat, the
    // badge must count the quest although it was seen on an earlier day.
    ASSERT_LT(known.size(), 4u);
    isAgain = !known.insert(Quests().ActiveQuest.Value()->Id()).second;
    EXPECT_EQ(Badge("DailyUINotifyView"), "1") << *known.begin();
    FinishQuest();
    Player.Click("QuestsButton");
    Player.Click("Claim");
    CollectReward();
    WaitForServer();
    Quit();
    Play.Pass(std::chrono::days(1));
    Start();
    Player.Frames(12);
  }
}

TEST(DailyQuestRules, NoDayHasTwoQuestsOfOneKind) {
  const auto configuration = LocalGame::LoadConfiguration();
  constexpr std::size_t Parts = 60;  // of what is drawn: a multiple of every tier's length
  for (std::size_t part = 0; part < Parts; ++part) {
    std::set<std::string> kinds;
    for (const Shared::DailyQuestsTier& tier : configuration->DailyQuests.Get(DailyQuestsId).Groups[0].QuestsTiers) {
      ASSERT_EQ(Parts % tier.Quests.size(), 0);
      // Takes the quest at the same share of each tier. In a tier of three, parts 0 to 19 give the
      // first quest, 20 to 39 the second and 40 to 59 the third.
      const std::string& quest = tier.Quests[part * tier.Quests.size() / Parts];
      // The kind is the id up to "_variant", so "quest_roll_variant_1" and "quest_roll_variant_2"
      // would clash as "quest_roll".
      EXPECT_TRUE(kinds.insert(quest.substr(0, quest.find("_variant"))).second) << quest;
    }
  }
}

TEST_F(DailyQuestTest, WhatIsClaimedWhileTheScreenGoesIsShown) {
  StartWith("quests");
  FinishQuest();
  Player.Click("QuestsButton");
  Player.Wait("QuestLine/Claim");
  Player.Frames(10);
  Player.Click("QuestsScreen/Close");
  // The claim comes right after the click on Close, with no wait for the screen to disappear.
  Player.Click("QuestLine/Claim");
  EXPECT_THAT(CollectReward(), HasSubstr("10"));
}

TEST_F(DailyQuestTest, TheBadgesOfUpgradesFollowTheSuppliesButWaitForRewardsAndForTheirFeature) {
  StartWith("base");
  // Brings the supply to exactly zero, so that no upgrade is affordable at first.
  Give("supply", -Counter("supply"));
  EXPECT_EQ(Badge("ShelterUINotifyView"), "");
  {
    // Stands for rewards being shown. The flag lives only in this block, and after it the badge
    // must appear without any further supply.
    Shared::ConstFlag showingRewards(true);
    Get<IUIFeedbackContext>().GlobalNotificationsFlag.AddFlag(showingRewards);
    Give("supply", 100'000);
    EXPECT_EQ(Badge("ShelterUINotifyView"), "");
  }
  EXPECT_EQ(Badge("ShelterUINotifyView"), "1");
  // The supply is plentiful by now, but the inventory's badge stays away until its counter
  // "inventory_open" is raised.
  EXPECT_EQ(Badge("InventoryUINotifyView"), "");
  EXPECT_EQ(Badge("DailyUINotifyView"), "");
  Give("inventory_open", 1);
  Give("supply", 1);
  EXPECT_EQ(Badge("InventoryUINotifyView"), "5");
}

}  // namespace

}  // namespace Zendrik::Game
