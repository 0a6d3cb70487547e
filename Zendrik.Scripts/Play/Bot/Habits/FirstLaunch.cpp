#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

class FirstLaunchHabit : public Habit {
  using Habit::Habit;

  bool Answer(const Sight& sight) override {
    if (sight.Find("IntroVideo")) return IsPatient() || OneIn(2) ? Wait(1) : TapTwice(sight);
    if (!sight.Find("CustomizeScreen")) return false;
    if (IsLeaving() || IsCalm() || (Met()["LookChanged"] > 5 && OneIn(6))) return Press(sight, "CustomizeScreen/Close");
    if (OneIn(10)) return Drag(sight, "CharacterDrag", {200, 0});
    constexpr std::array buttons{"Next", "Next", "Next", "Next", "Prev", "Prev", "ChangeGender", "EditProfile"};
    return Press(sight, "CustomizeScreen/" + std::string(buttons[Below(buttons.size())]));
  }

  void OnAction(std::string_view id) override {
    if (id.starts_with("change_hair") || id.starts_with("change_skin")) Met().Add("LookChanged");
    if (id == "equip_prison_set") Met().Add("SurvivorMade");
  }

  bool TapTwice(const Sight& sight) {
    return Press(sight, "BackDoubleButton") && Wait(0.15) && Press(Sight(), "BackDoubleButton");
  }
};

const Learned<FirstLaunchHabit> firstLaunchHabit({});

}  // namespace
}  // namespace Zendrik::Game
