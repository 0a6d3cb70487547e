#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Play/Bot/BotSight.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

class StoryHabit : public Habit {
  using Habit::Habit;

  // Lets the bot follow a lesson of the tutorial, in which a hand often points at what the player should press.
  bool ActOnScreen(const BotSight& sight) override {
    const UiBlockController& lock = UiBlockController::Instance();
    if (lock.IsSuspended) return false;  // a popup is shown, and the lesson waits until it is closed
    if (sight.Find("StoryBubble/WaitClick")) return PressAt(sight.Find("StoryBubble/BubbleText"));

    // Most lessons lock all buttons except the one at which the hand points. If a lesson locks nothing, a window may be
    // open in front of the hand. Then other parts of the bot must get their chance to close it.
    const bool areOthersLocked = lock.IsActive();
    const bool followsHand = sight.Find("StoryHand/Finger") && (areOthersLocked || OneIn(2));
    if (followsHand) return PressAt(sight.Find("StoryHand/CursorRect"));
    if (!areOthersLocked) return false;

    // Perhaps the lesson is waiting until the player builds something.
    return Press(sight, "BuildingCard" + std::to_string(1 + RandomBelow(4))) || Wait(0.1);
  }

  Moment MomentToRestart(const BotSight& sight) override {
    return sight.Find("StoryBubble") || sight.Find("StoryHand") ? Moment{"RestartInLesson", 15} : Moment{};
  }

  void AfterGameAction(std::string_view id) override {
    if (id.starts_with("finish_") && id.ends_with("_lesson")) CountEvent("Lesson");
  }
};

const Learned<StoryHabit> storyHabit({.Rank = -1000});

}  // namespace
}  // namespace Zendrik::Game
