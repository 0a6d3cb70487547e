// Whoever sets the date of a device loses nothing in the game.

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterAmounts.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/LiveEvents/EventData.h"
#include "Orvane.Local.Shared/Quests/DailyQuestsData.h"
#include "Orvane.Local.Shared/Quests/QuestDescription.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Triggers/Triggers.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Features/Quests/QuestsSaveData.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"

namespace Zendrik::Game {
namespace {

using namespace std::chrono_literals;

// The parameter pairs how far the device's date is moved with whether the services run elsewhere.
class DeviceDate : public GameTest, public testing::WithParamInterface<std::tuple<std::chrono::seconds, bool>> {
 protected:
  DeviceDate() { StartAt = "board+daily+quests+events+map"; }

  std::int64_t Counter(const char* id) { return User().GetCounter(id).Amount(); }
  void Make(const char* id) { EXPECT_TRUE(User().Metadata().Actions.Get(id).Make(User()).IsRight()) << id; }
  void Pass(std::chrono::milliseconds time) {
    Play.Pass(time);
    Player.Frames(2);
  }
  // Adds the amount on both sides, so that client and server still agree, and a negative amount
  // takes away. The server's clock is brought to the client's time first. The "empty" action then
  // goes the usual way, and the last wait lets the server catch up.
  void Give(const char* counter, std::int64_t amount) {
    WaitForServer();
    ServerUser().Time().CurrentTime.SetValue(User().Time().Now());
    for (Shared::IUser* user : {&ServerUser(), &User()}) user->GetCounter(counter).Add(amount);
    Make("empty");
    WaitForServer();
  }

  void RollOnce() { Bot(*this, {.Restarts = false, .OnlyRolls = true}).Play(1); }
  // With the referee's checks, of which one is that client and server agree. A refusal is an error in the log.
  void PlayADay(const char* when) {
    SCOPED_TRACE(when);
    // One game carries its counters from day to day, so the checks compare with what was there
    // before.
    const std::int64_t rolls = Counter("rolls_made"), days = Counter("weekly_reward");
    // The 24 hours that end the previous call must have started the quests over, whatever the date
    // did.
    EXPECT_EQ(User().GetDailyQuests(DailyQuestsId).Index.Value(), 0);
    RollOnce();
    EXPECT_EQ(Counter("rolls_made"), rolls + 1);
    // It offers itself only when the player comes to the board.
    if (Counter("weekly_reward") == days) Make("claim_daily_reward");

    // The quest's own trigger tells which counter it watches. The casts are to references, so a
    // quest of another kind throws and fails the test.
    const auto& quest = *User().GetDailyQuests(DailyQuestsId).ActiveQuest.Value();
    Give(dynamic_cast<const Shared::CounterAmount&>(
             *dynamic_cast<const Shared::AmountTrigger&>(*quest.CompleteTrigger).AmountToCheck)
             .Counter.c_str(),
         500);
    EXPECT_GT(User().GetDailyQuests(DailyQuestsId).Index.Value(), 0);

    while (!User().GetEvent("tournament_event_0").IsActive()) Pass(5min);
    Give("tournament_0_points", 20);
    EXPECT_EQ(User().ReadOnly().Tournaments.Events.Count(), 1);

    // Emptied first, so that the 5 found below comes from the ten minutes alone.
    Give("energy", -Counter("energy"));
    Pass(10min);
    EXPECT_EQ(Counter("energy"), 5);
    RollOnce();
    Pass(24h);
  }
};

// Quit comes before the second SetDate, so that change meets a game that isn't running, while the
// first meets a running one.
TEST_P(DeviceDate, MayBeSetAtAnyTime) {
  const auto [by, areServicesElsewhere] = GetParam();
  Play.AreServicesElsewhere = areServicesElsewhere;
  Start();
  PlayADay("before");
  Play.SetDate(by);
  PlayADay("set during the game");
  Restart();
  PlayADay("after a restart");
  Quit();
  Play.SetDate(-by);
  Start();
  PlayADay("set right between two games");
}

// Eight shifts, four back and four ahead, times two places for the services make 16 games.
INSTANTIATE_TEST_SUITE_P(All, DeviceDate,
                         testing::Combine(testing::Values(-90s, -1h, -24h, -400 * 24h, 90s, 1h, 24h, 400 * 24h),
                                          testing::Bool()));

}  // namespace
}  // namespace Zendrik::Game
