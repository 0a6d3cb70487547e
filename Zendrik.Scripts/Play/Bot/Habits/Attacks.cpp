#include <fmt/format.h>

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Heists/HeistReward.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"
#include "Zendrik.Scripts/Play/Tour.h"

namespace Zendrik::Game {
namespace {

// Raids the bases of other players. This habit has no function Enter, because only chance cards lead to a raid.
class RaidHabit : public Habit {
  using Habit::Habit;

  // During a raid, lets the bot break a chest, or choose another player to raid.
  bool Answer(const Sight& sight) override {
    if (!sight.Find("RaidScreen")) return false;
    if (sight.Find("Opponents")) return ChooseOpponent(sight);
    if (!OnlyRolls() && WantsToTry("RaidOnAnother", /*oneIn=*/5) && Press(sight, "SwitchOpponent")) return true;
    return Press(sight, fmt::format("RaidScreen/Aim{}", Below(4)));  // one of the four chests
  }

  // During a raid, the bot has opened the list of other players whom it could raid. It picks one of them, changes to
  // another tab, or closes the list.
  bool ChooseOpponent(const Sight& sight) {
    if (OneIn(4)) return Press(sight, OneIn(2) ? "Opponents/FriendsTab" : "Opponents/Close");

    // The tab with the player's friends may be empty. Then change to the other tab, which always offers a raid on a
    // random player.
    if (PressAndCount(sight, "OpponentItem/Go", "RaidOnAnother")) return true;
    return Press(sight, "Opponents/RevengeTab");
  }

  Moment MomentToRestart(const Sight& sight) override {
    return sight.Find("RaidScreen") ? Moment{"RestartInRaid", 150} : Moment{};
  }

  // Is called after each action that the game makes while the bot plays.
  void OnAction(std::string_view id) override {
    // The action "raid" ends a raid. The game must now show the prize. If it doesn't, MustShow lets the bot report a
    // fault.
    if (id == "raid") {
      CountEvent("Raid");
      MustShow("RewardScreen");
    }

    // This is a fault: the game only calls off a raid if it can neither show the raid nor learn from the server how the
    // raid ends.
    if (id == "call_off_raid") throw Framework::Error("a raid was called off");
  }
};

// Opens lockers in a heist. This habit has no function Enter, because only chance cards lead to a heist.
class HeistHabit : public Habit {
  using Habit::Habit;

  // During a heist, lets the bot open one of the 12 lockers, or collect the loot in the end.
  bool Answer(const Sight& sight) override {
    if (!sight.Find("Vault")) return false;
    return Press(sight, "Result/Collect") || Press(sight, fmt::format("Vault/Cell{}", Below(12)));
  }

  Moment MomentToRestart(const Sight& sight) override {
    return sight.Find("Vault") ? Moment{"RestartInHeist", 80} : Moment{};
  }

  // Is called after each action that the game makes while the bot plays.
  void OnAction(std::string_view id) override {
    // Actions such as "heist_mega" end a heist. The game must now show the loot. If it doesn't, MustShow lets the bot
    // report a fault.
    if (id.starts_with("heist_")) {
      CountEvent("Heist");
      MustShow("Result/Haul");
    }

    // This is a fault: the game only calls off a heist if it can neither show the heist nor give the player the loot.
    if (id == "call_off_heist") throw Framework::Error("a heist was called off");
  }
};

const Learned<RaidHabit> raidHabit({.Feature = "raids",
                                    .Expects = {"Raid", "RaidOnAnother", "RestartInRaid", "RaidState"}});
const Learned<HeistHabit> heistHabit({.Feature = "heists", .Expects = {"Heist", "RestartInHeist", "HeistState"}});

// The line "start-heist mega" in a script lets a mega heist begin, as if the player had drawn a chance card for it.
void StartHeistOfKind(SteppedGame& game, std::string_view kind) {
  static constexpr std::string_view kinds[] = {"small", "big", "large", "mega"};
  game.ChangeBoth([&](Shared::IUser& user) {
    Shared::HeistReward heist;
    heist.HeistId = kind;
    heist.Award(user);  // draws how the heist will go

    // Note which kind of heist the player may make now, and how many.
    const std::int64_t number = std::ranges::find(kinds, kind) - kinds + 1;  // 1 for "small"
    user.GetCounter("heist_kind").SetAmount(number);
    user.GetCounter("heist_availability_points").SetAmount(1);
  });
}

const TourStep startHeist("start-heist", &StartHeistOfKind);

}  // namespace
}  // namespace Zendrik::Game
