#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

// Asked after the features, which press their own entries: a menu that nobody wants is closed.
class MenuHabit : public Habit {
  using Habit::Habit;

  bool Enter(const Sight& sight) override { return Fancies("MenuClosed", 60) && Press(sight, "OpenMenuButton"); }

  bool Answer(const Sight& sight) override {
    if (sight.Pressable("MenuPanel/CloseButton").empty()) return false;
    Met().Add("MenuClosed");
    return Press(sight, "MenuPanel/CloseButton");
  }
};

const Learned<MenuHabit> menuHabit({.Feature = "menu", .Expects = {"MenuClosed"}, .Rank = 200});

}  // namespace
}  // namespace Zendrik::Game
