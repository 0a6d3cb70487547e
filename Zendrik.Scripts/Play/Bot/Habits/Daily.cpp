#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {

namespace {

class DailyRewardHabit : public Habit {
  using Habit::Habit;

  bool Answer(const Sight& sight) override {
    if (!sight.Find("DailyRewardsPopup")) return false;
    return Press(sight, "Collect") || (OneIn(12) && Press(sight, "DailyRewardsPopup/Close")) || Wait(0.2);
  }
  Moment MomentToRestart(const Sight& sight) override {
    return sight.Find("DailyRewardsPopup") ? Moment{"RestartOnDailyReward", 40} : Moment{};
  }
  void OnAction(std::string_view id) override {
    if (id == "claim_daily_reward") Met().Add("DailyReward");
    if (id == "claim_daily_reward" || id.starts_with("claim_weekly_reward")) MustTell("RewardScreen");
  }
};

// Looks at the quests when their badge calls, and now and then without.
class QuestHabit : public Habit {
  using Habit::Habit;

  bool Enter(const Sight& sight) override {
    return (sight.Find("DailyUINotifyView/Alarm") ? OneIn(2) : Fancies("Quests", 60)) && Press(sight, "QuestsButton");
  }
  bool Answer(const Sight& sight) override {
    if (!sight.Find("QuestsScreen")) return false;
    if (!IsLeaving() && Press(sight, "QuestLine/Claim")) return true;
    if (!OneIn(3) || !Press(sight, "QuestsScreen/Close")) return false;
    Met().Add("Quests");
    return true;
  }
  void OnAction(std::string_view id) override {
    if (!id.starts_with("claim_quest_")) return;
    Met().Add("QuestClaimed");
    MustTell("RewardScreen");
  }
};

const Learned<DailyRewardHabit> dailyRewardHabit({.Feature = "daily", .Expects = {"DailyReward"}});
const Learned<QuestHabit> questHabit({.Feature = "quests", .Expects = {"Quests", "QuestClaimed"}});

}  // namespace

}  // namespace Zendrik::Game
