#include <fmt/format.h>

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Heists/HeistReward.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"
#include "Zendrik.Scripts/Play/Tour.h"

namespace Zendrik::Game {
namespace {

// This habit has no function ActOnBoard, because no button there leads to a raid.
class RaidHabit : public Habit {
  using Habit::Habit;

  bool ActOnScreen(const BotSight& sight) override {
    if (!sight.Find("RaidScreen")) return false;
    if (sight.Find("Opponents")) return ChooseOpponent(sight);
    if (!IsInHurry() && WantsToTry("RaidOnAnother", /*oneIn=*/5) && Press(sight, "SwitchOpponent")) return true;
    return Press(sight, fmt::format("RaidScreen/Aim{}", RandomBelow(4)));  // one of the four chests
  }

  bool ChooseOpponent(const BotSight& sight) {
    if (OneIn(4)) return Press(sight, OneIn(2) ? "Opponents/FriendsTab" : "Opponents/Close");

    // FriendsTab may be empty, but RevengeTab always offers a raid on a random player.
    if (PressAndCount(sight, "OpponentItem/Go", "RaidOnAnother")) return true;
    return Press(sight, "Opponents/RevengeTab");
  }

  Moment MomentToRestart(const BotSight& sight) override {
    return sight.Find("RaidScreen") ? Moment{"RestartInRaid", 150} : Moment{};
  }

  void AfterGameAction(std::string_view id) override {
    // This action ends a raid, and gives the player the prize. The game has to show it now, or the bot reports a fault.
    if (id == "raid") {
      CountEvent("Raid");
      ExpectScreen("RewardScreen");
    }

    // Once a raid has begun, the game only calls it off if it can't show the raid, or if the server doesn't decide how
    // it ends.
    const bool hasBegun = Game().Player.Shown("ScreenFader") || Game().Player.Shown("RaidScreen");
    if (id == "call_off_raid" && hasBegun) throw Framework::Error("a raid was called off");
  }
};

// This habit has no function ActOnBoard, because no button there leads to a heist.
class HeistHabit : public Habit {
  using Habit::Habit;

  bool ActOnScreen(const BotSight& sight) override {
    if (!sight.Find("Vault")) return false;
    return Press(sight, "Result/Collect") || Press(sight, fmt::format("Vault/Cell{}", RandomBelow(12)));
  }

  Moment MomentToRestart(const BotSight& sight) override {
    return sight.Find("Vault") ? Moment{"RestartInHeist", 80} : Moment{};
  }

  void AfterGameAction(std::string_view id) override {
    // Actions such as "heist_mega" end a heist, and give the player the loot. The game has to show it now, or the bot
    // reports a fault.
    if (id.starts_with("heist_")) {
      CountEvent("Heist");
      ExpectScreen("Result/Haul");
    }

    // The game only calls off a heist if it can neither show the heist nor give the player the loot.
    if (id == "call_off_heist") throw Framework::Error("a heist was called off");
  }
};

const Learned<RaidHabit> raidHabit({.Feature = "raids",
                                    .Expects = {"Raid", "RaidOnAnother", "RestartInRaid", "RaidState"}});
const Learned<HeistHabit> heistHabit({.Feature = "heists", .Expects = {"Heist", "RestartInHeist", "HeistState"}});

// The line "start-heist mega" in a script lets a mega heist begin, as if the player had drawn a chance card for it.
void StartHeistOfKind(SteppedGame& game, std::string_view kind) {
  static constexpr std::string_view kinds[] = {"small", "big", "large", "mega"};
  game.ChangeClientAndServer([&](Shared::IUser& user) {
    Shared::HeistReward heist;
    heist.HeistId = kind;
    heist.Award(user);  // draws how the heist will go

    const std::int64_t number = std::ranges::find(kinds, kind) - kinds + 1;  // 1 for "small"
    user.GetCounter("heist_kind").SetAmount(number);
    user.GetCounter("heist_availability_points").SetAmount(1);
  });
}

const TourStep startHeist("start-heist", &StartHeistOfKind);

}  // namespace
}  // namespace Zendrik::Game
