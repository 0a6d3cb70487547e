#include <fmt/format.h>

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Heists/HeistReward.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"
#include "Zendrik.Scripts/Play/Tour.h"

namespace Zendrik::Game {
namespace {

// Raids the bases of other players. There is no Enter, because only chance cards lead to a raid.
class RaidHabit : public Habit {
  using Habit::Habit;

  bool Answer(const Sight& sight) override {
    if (!sight.Find("RaidScreen")) return false;
    if (sight.Find("Opponents")) return ChooseOpponent(sight);
    if (!IsCalm() && Fancies("RaidOnAnother", 5) && Press(sight, "SwitchOpponent")) return true;
    return Press(sight, fmt::format("RaidScreen/Aim{}", Below(4)));  // one of the four chests
  }

  // Picks somebody from the list of players who can be raided instead.
  bool ChooseOpponent(const Sight& sight) {
    if (OneIn(4)) return Press(sight, OneIn(2) ? "Opponents/FriendsTab" : "Opponents/Close");
    // The list of friends may be empty. That of the other tab never is.
    if (!Press(sight, "OpponentItem/Go")) return Press(sight, "Opponents/RevengeTab");
    Met().Add("RaidOnAnother");
    return true;
  }

  Moment MomentToRestart(const Sight& sight) override {
    return sight.Find("RaidScreen") ? Moment{"RestartInRaid", 150} : Moment{};
  }

  // The game has made this action. When a raid has ended, it must show the prize.
  void OnAction(std::string_view id) override {
    if (id == "raid") {
      Met().Add("Raid");
      MustTell("RewardScreen");
    }
    if (id == "call_off_raid") throw Framework::Error("a raid was called off");
  }
};

// Opens lockers in a heist. Here too, only chance cards lead to it.
class HeistHabit : public Habit {
  using Habit::Habit;

  bool Answer(const Sight& sight) override {
    if (!sight.Find("Vault")) return false;
    return Press(sight, "Result/Collect") || Press(sight, fmt::format("Vault/Cell{}", Below(12)));
  }

  Moment MomentToRestart(const Sight& sight) override {
    return sight.Find("Vault") ? Moment{"RestartInHeist", 80} : Moment{};
  }

  // The game has made this action. When a heist has ended, it must show what was stolen.
  void OnAction(std::string_view id) override {
    if (id.starts_with("heist_")) {
      Met().Add("Heist");
      MustTell("Result/Haul");
    }
    if (id == "call_off_heist") throw Framework::Error("a heist was called off");
  }
};

const Learned<RaidHabit> raidHabit({.Feature = "raids",
                                    .Expects = {"Raid", "RaidOnAnother", "RestartInRaid", "RaidState"}});
const Learned<HeistHabit> heistHabit({.Feature = "heists", .Expects = {"Heist", "RestartInHeist", "HeistState"}});

// The step "start-heist mega" of a tour starts a heist of this kind, as a chance card would.
void StartHeistOfKind(SteppedGame& game, std::string_view kind) {
  static constexpr std::string_view kinds[] = {"small", "big", "large", "mega"};
  game.ChangeBoth([&](Shared::IUser& user) {
    Shared::HeistReward heist;
    heist.HeistId = kind;
    heist.Award(user);
    user.GetCounter("heist_kind").SetAmount(std::ranges::find(kinds, kind) - kinds + 1);
    user.GetCounter("heist_availability_points").SetAmount(1);
  });
}

const TourStep startHeist("start-heist", &StartHeistOfKind);

}  // namespace
}  // namespace Zendrik::Game
