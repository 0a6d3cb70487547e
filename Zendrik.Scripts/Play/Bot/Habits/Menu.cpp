#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

// Opens the board's menu, and closes it again. Other habits also open the menu, to press an entry. They are asked
// first, so MenuHabit only closes a menu that no other habit needs.
class MenuHabit : public Habit {
  using Habit::Habit;

  bool Enter(const Sight& sight) override {
    return WantsToTry("MenuClosed", /*oneIn=*/60) && Press(sight, "OpenMenuButton");
  }

  bool Answer(const Sight& sight) override {
    if (sight.Pressable("MenuPanel/CloseButton").empty()) return false;
    CountEvent("MenuClosed");
    return Press(sight, "MenuPanel/CloseButton");
  }
};

const Learned<MenuHabit> menuHabit({.Feature = "menu", .Expects = {"MenuClosed"}, .Rank = 200});

}  // namespace
}  // namespace Zendrik::Game
