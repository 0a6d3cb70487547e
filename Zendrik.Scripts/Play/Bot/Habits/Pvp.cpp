#include <fmt/format.h>

#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

// Meets another survivor: greets or attacks them, or doesn't decide at all. Meanwhile, it sends emotes and chats.
class PvpHabit : public Habit {
  using Habit::Habit;

  // While another survivor is there, lets the bot greet or attack them, or send an emote.
  bool Answer(const Sight& sight) override {
    if (!sight.Find("PvpScreen/Decision")) return false;
    if (sight.Find("PvpScreen/ChatInput")) return Type(sight, "PvpScreen/ChatInput", "Well met!");

    // Now and then, press something that decides nothing.
    constexpr const char* others[] = {"GreetingsEmote", "AngryEmote", "ChickenEmote", "InfoButton", "ChatButton"};
    if (!OnlyRolls() && OneIn(4)) return Press(sight, fmt::format("PvpScreen/{}", others[Below(std::size(others))]));

    // In every fifth meeting the bot doesn't decide, so that the time runs out.
    const bool staysUndecided = !OnlyRolls() && Counter("pvp_applied_count") % 5 == 4;
    return !staysUndecided && Decide(sight);
  }

  // Decides whether to greet or attack the survivor. Once the bot has decided, it rarely changes its mind.
  bool Decide(const Sight& sight) {
    const bool hasDecided = sight.Find("FriendlySelected") || sight.Find("HostileSelected");
    const bool keepsDecision = hasDecided && (OnlyRolls() || !OneIn(20));
    if (keepsDecision) return false;

    const bool attacks = Prefers("PvpAttack", "PvpGreet");
    if (!Press(sight, attacks ? "HostileButton" : "FriendlyButton")) return false;
    CountEvent(attacks ? "PvpAttack" : "PvpGreet");
    return true;
  }

  Moment MomentToRestart(const Sight& sight) override {
    // The bot must have seen a whole meeting before it closes the game during one.
    const bool isInMeeting = sight.Find("PvpScene/Crate");
    return isInMeeting && HowOften("Pvp") > 0 ? Moment{"RestartInPvp", 150} : Moment{};
  }

  // Is called after each action of the game. The action "pvp" ends a meeting, and the game must then show the result.
  void OnAction(std::string_view id) override {
    if (id != "pvp") return;
    CountEvent("Pvp");
    // If the game was closed during the meeting, the player gets the result later, on the board, and PvpRewardScreen
    // isn't shown.
    if (Engine::Player::Shown("PvpScene")) MustShow("PvpRewardScreen");
  }
};

const Learned<PvpHabit> pvpHabit({.Feature = "pvp",
                                  .Expects = {"Pvp", "PvpAttack", "PvpGreet", "RestartInPvp", "PvpState"}});

}  // namespace
}  // namespace Zendrik::Game
