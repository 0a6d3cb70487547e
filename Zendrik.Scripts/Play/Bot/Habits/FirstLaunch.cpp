#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

class FirstLaunchHabit : public Habit {
  using Habit::Habit;

  bool ActOnScreen(const BotSight& sight) override {
    if (sight.Find("IntroVideo")) {
      // Some bots aren't allowed to skip the intro, and so notice if it doesn't end by itself.
      const bool keepsWatching = !MayDisturbGame() || OneIn(2);
      return keepsWatching ? Wait(1) : SkipIntro(sight);
    }
    return sight.Find("CustomizeScreen") && ChangeLooks(sight);
  }

  bool ChangeLooks(const BotSight& sight) {
    const bool isDone = WantsToLeave() || (HowOften("LookChanged") > 5 && OneIn(6));
    if (isDone) return Press(sight, "CustomizeScreen/Close");
    if (OneIn(10)) return Drag(sight, "CharacterDrag", {200, 0});  // turns the survivor

    // Buttons that stand here several times are pressed more often.
    constexpr std::array buttons{"Next", "Next", "Next", "Next", "Prev", "Prev", "ChangeGender", "EditProfile"};
    return Press(sight, "CustomizeScreen/" + std::string(buttons[RandomBelow(buttons.size())]));
  }

  void AfterGameAction(std::string_view id) override {
    if (id.starts_with("change_hair") || id.starts_with("change_skin")) CountEvent("LookChanged");
    if (id == "equip_prison_set") CountEvent("SurvivorMade");
  }

  bool SkipIntro(const BotSight& sight) {
    return Press(sight, "BackDoubleButton") && Wait(0.15) && Press(BotSight(), "BackDoubleButton");
  }
};

const Learned<FirstLaunchHabit> firstLaunchHabit({});

}  // namespace
}  // namespace Zendrik::Game
