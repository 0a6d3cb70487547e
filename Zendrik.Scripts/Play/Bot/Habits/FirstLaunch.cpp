#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

// Watches or skips the intro of a new game, and makes a survivor.
class FirstLaunchHabit : public Habit {
  using Habit::Habit;

  // Lets the bot watch or skip the intro, and press something on the screen for making a survivor.
  bool Answer(const Sight& sight) override {
    if (sight.Find("IntroVideo")) {
      // Some bots never skip the intro (MayDisturb), and so notice if it doesn't end by itself.
      const bool keepsWatching = !MayDisturb() || OneIn(2);
      return keepsWatching ? Wait(1) : SkipIntro(sight);
    }
    return sight.Find("CustomizeScreen") && ChangeLooks(sight);
  }

  // A new player makes their survivor on this screen. The bot changes how the survivor looks, or closes the screen.
  bool ChangeLooks(const Sight& sight) {
    // After more than five changes, the bot soon has enough.
    const bool isDone = WantsToLeave() || (HowOften("LookChanged") > 5 && OneIn(6));
    if (isDone) return Press(sight, "CustomizeScreen/Close");
    if (OneIn(10)) return Drag(sight, "CharacterDrag", {200, 0});  // turns the survivor

    // Press one of these buttons. Those that stand here several times are pressed more often.
    constexpr std::array buttons{"Next", "Next", "Next", "Next", "Prev", "Prev", "ChangeGender", "EditProfile"};
    return Press(sight, "CustomizeScreen/" + std::string(buttons[Below(buttons.size())]));
  }

  void OnAction(std::string_view id) override {
    if (id.starts_with("change_hair") || id.starts_with("change_skin")) CountEvent("LookChanged");
    if (id == "equip_prison_set") CountEvent("SurvivorMade");
  }

  // Skips the intro. This takes two taps, one soon after the other.
  bool SkipIntro(const Sight& sight) {
    return Press(sight, "BackDoubleButton") && Wait(0.15) && Press(Sight(), "BackDoubleButton");
  }
};

const Learned<FirstLaunchHabit> firstLaunchHabit({});

}  // namespace
}  // namespace Zendrik::Game
