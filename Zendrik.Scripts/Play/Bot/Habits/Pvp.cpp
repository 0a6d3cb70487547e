#include <fmt/format.h>

#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

// Greets, attacks or keeps silent, and makes faces meanwhile.
class PvpHabit : public Habit {
  using Habit::Habit;

  bool Answer(const Sight& sight) override {
    if (!sight.Find("PvpScreen/Decision")) return false;
    constexpr const char* asides[] = {"GreetingsEmote", "AngryEmote", "ChickenEmote", "InfoButton", "ChatButton"};
    if (sight.Find("PvpScreen/ChatInput")) return Type(sight, "PvpScreen/ChatInput", "Well met!");
    if (!IsCalm() && OneIn(4)) return Press(sight, fmt::format("PvpScreen/{}", asides[Below(std::size(asides))]));
    const bool isSilent = !IsCalm() && Counter("pvp_applied_count") % 5 == 4;
    const bool hasDecided = sight.Find("FriendlySelected") || sight.Find("HostileSelected");
    if (isSilent || (hasDecided && (IsCalm() || !OneIn(20)))) return false;
    const bool attacks = Prefers("PvpAttack", "PvpGreet");
    if (!Press(sight, attacks ? "HostileButton" : "FriendlyButton")) return false;
    Met().Add(attacks ? "PvpAttack" : "PvpGreet");
    return true;
  }

  Moment MomentToRestart(const Sight& sight) override {
    // Not before it has seen one to its end.
    return sight.Find("PvpScene/Crate") && Met()["Pvp"] > 0 ? Moment{"RestartInPvp", 150} : Moment{};
  }

  void OnAction(std::string_view id) override {
    if (id != "pvp") return;
    Met().Add("Pvp");
    // The board pays what has been settled without the player.
    if (Engine::Player::Shown("PvpScene")) MustTell("PvpRewardScreen");
  }
};

const Learned<PvpHabit> pvpHabit({.Feature = "pvp",
                                  .Expects = {"Pvp", "PvpAttack", "PvpGreet", "RestartInPvp", "PvpState"}});

}  // namespace
}  // namespace Zendrik::Game
