#include <fmt/format.h>

#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

class PvpHabit : public Habit {
  using Habit::Habit;

  // The player has met another survivor, and both decide whether to greet or attack.
  bool ActOnScreen(const BotSight& sight) override {
    if (!sight.Find("PvpScreen/Decision")) return false;
    if (sight.Find("PvpScreen/ChatInput")) return Type(sight, "PvpScreen/ChatInput", "Well met!");

    // Now and then, press a button that decides nothing.
    constexpr const char* others[] = {"GreetingsEmote", "AngryEmote", "ChickenEmote", "InfoButton", "ChatButton"};
    if (!IsInHurry() && OneIn(4))
      return Press(sight, fmt::format("PvpScreen/{}", others[RandomBelow(std::size(others))]));

    // In every fifth meeting, don't decide at all, so that the time runs out.
    const bool isFifthMeeting = Counter("pvp_applied_count") % 5 == 4;
    if (!IsInHurry() && isFifthMeeting) return false;
    return Decide(sight);
  }

  bool Decide(const BotSight& sight) {
    const bool hasDecided = sight.Find("FriendlySelected") || sight.Find("HostileSelected");
    if (hasDecided) {
      const bool changesMind = !IsInHurry() && OneIn(20);
      if (!changesMind) return false;
    }

    const bool attacks = Prefers("PvpAttack", /*other=*/"PvpGreet");
    if (attacks) return PressAndCount(sight, "HostileButton", "PvpAttack");
    return PressAndCount(sight, "FriendlyButton", "PvpGreet");
  }

  Moment MomentToRestart(const BotSight& sight) override {
    // The bot must have seen a whole meeting before it closes the game during one.
    const bool isInMeeting = sight.Find("PvpScene/Crate");
    return isInMeeting && HowOften("Pvp") > 0 ? Moment{"RestartInPvp", 150} : Moment{};
  }

  // The action "pvp" ends a meeting with another survivor, and gives the player the prize. Checks that the game then
  // shows the prize.
  void AfterGameAction(std::string_view id) override {
    // The game only calls off a meeting if the server has lost it.
    if (id == "call_off_pvp") throw Framework::Error("a meeting was called off");
    if (id != "pvp") return;
    CountEvent("Pvp");

    // If the game was closed during the meeting, the player gets the prize later, and this screen isn't shown.
    const bool isInMeeting = Engine::Player::Shown("PvpScene");
    if (isInMeeting) ExpectScreen("PvpRewardScreen");
  }
};

const Learned<PvpHabit> pvpHabit({.Feature = "pvp",
                                  .Expects = {"Pvp", "PvpAttack", "PvpGreet", "RestartInPvp", "PvpState"}});

}  // namespace
}  // namespace Zendrik::Game
