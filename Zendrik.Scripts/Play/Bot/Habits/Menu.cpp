#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

// Closes the menu. Other habits open it too, to press an entry. They are asked first, so this one only closes a menu
// that nobody needs.
class MenuHabit : public Habit {
  using Habit::Habit;

  bool Enter(const Sight& sight) override { return IsNewOrOneIn("MenuClosed", 60) && Press(sight, "OpenMenuButton"); }

  bool Answer(const Sight& sight) override {
    if (sight.Pressable("MenuPanel/CloseButton").empty()) return false;
    CountEvent("MenuClosed");
    return Press(sight, "MenuPanel/CloseButton");
  }
};

const Learned<MenuHabit> menuHabit({.Feature = "menu", .Expects = {"MenuClosed"}, .Rank = 200});

}  // namespace
}  // namespace Zendrik::Game
