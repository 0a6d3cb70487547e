#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

// Other habits are asked first, so MenuHabit only closes a menu that none of them needs.
class MenuHabit : public Habit {
  using Habit::Habit;

  bool ActOnBoard(const BotSight& sight) override {
    return WantsToTry("MenuClosed", /*oneIn=*/60) && Press(sight, "OpenMenuButton");
  }

  bool ActOnScreen(const BotSight& sight) override {
    if (sight.Pressable("MenuPanel/CloseButton").empty()) return false;
    CountEvent("MenuClosed");
    return Press(sight, "MenuPanel/CloseButton");
  }
};

const Learned<MenuHabit> menuHabit({.Feature = "menu", .Expects = {"MenuClosed"}, .Rank = 200});

}  // namespace
}  // namespace Zendrik::Game
