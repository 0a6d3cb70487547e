/*
 * Lets the bot collect the daily gift and visit the quests, with two habits that share no state.
 * Each presses the buttons on its own screen, but a claim is only counted in AfterGameAction, once
 * the game reports the action. The last lines register both habits, together with the events that
 * they are expected to count.
 */
#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {

namespace {

// Collects the daily gift.
class DailyRewardHabit : public Habit {
  using Habit::Habit;

  bool ActOnScreen(const BotSight& sight) override {
    if (!sight.Find("DailyRewardsPopup")) return false;
    if (Press(sight, "Collect")) return true;
    // Reached only if Collect couldn't be pressed. About one call in 12 then tries to close the
    // popup instead.
    if (OneIn(12) && Press(sight, "DailyRewardsPopup/Close")) return true;
    return Wait(0.2);
  }
  Moment MomentToRestart(const BotSight& sight) override {
    return sight.Find("DailyRewardsPopup") ? Moment{"RestartOnDailyReward", 40} : Moment{};
  }
  void AfterGameAction(std::string_view id) override {
    if (id == "claim_daily_reward") CountEvent("DailyReward");
    if (id == "claim_daily_reward" || id.starts_with("claim_weekly_reward")) ExpectScreen("RewardScreen");
  }
};

class QuestHabit : public Habit {
  using Habit::Habit;

  bool ActOnBoard(const BotSight& sight) override {
    const bool isComplete = sight.Find("DailyUINotifyView/Alarm");
    const bool wantsToLook = isComplete ? OneIn(2) : WantsToTry("Quests", /*oneIn=*/60);
    return wantsToLook && Press(sight, "QuestsButton");
  }

  bool ActOnScreen(const BotSight& sight) override {
    if (!sight.Find("QuestsScreen")) return false;
    if (!HasPlayedEnough() && Press(sight, "QuestLine/Claim")) return true;
    // The visit is counted on closing, so WantsToTry in ActOnBoard stays true until the bot has
    // closed this screen once.
    return OneIn(3) && PressAndCount(sight, "QuestsScreen/Close", "Quests");
  }
  void AfterGameAction(std::string_view id) override {
    if (!id.starts_with("claim_quest_")) return;
    CountEvent("QuestClaimed");
    ExpectScreen("RewardScreen");
  }
};

const Learned<DailyRewardHabit> dailyRewardHabit({.Feature = "daily", .Expects = {"DailyReward"}});
const Learned<QuestHabit> questHabit({.Feature = "quests", .Expects = {"Quests", "QuestClaimed"}});

}  // namespace

}  // namespace Zendrik::Game
