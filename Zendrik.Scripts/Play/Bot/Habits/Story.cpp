#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"
#include "Zendrik.Scripts/Play/Bot/Sight.h"

namespace Zendrik::Game {
namespace {

// Follows the tutorial and other lessons: taps speech bubbles away, and presses where the hand points.
class StoryHabit : public Habit {
  using Habit::Habit;

  // During a lesson, lets the bot do what the lesson asks for.
  bool Answer(const Sight& sight) override {
    const UiBlockController& lock = UiBlockController::Instance();
    if (lock.IsSuspended) return false;  // a popup is shown, and the lesson waits until it is closed
    if (sight.Find("StoryBubble/WaitClick")) return PressAt(sight.Find("StoryBubble/BubbleText"));

    // If the lesson hasn't locked the other buttons, a window may have been opened in front of the hand. So only follow
    // the hand half of the time, and leave the window to other habits.
    if (sight.Find("StoryHand/Finger") && (lock.IsActive() || OneIn(2)))
      return PressAt(sight.Find("StoryHand/CursorRect"));

    if (!lock.IsActive()) return false;

    // The lesson has locked all buttons but some, and shows no hand. Perhaps it is waiting until the player builds
    // something.
    return Press(sight, "BuildingCard" + std::to_string(1 + Below(4))) || Wait(0.1);
  }

  Moment MomentToRestart(const Sight& sight) override {
    return sight.Find("StoryBubble") || sight.Find("StoryHand") ? Moment{"RestartInLesson", 15} : Moment{};
  }

  void OnAction(std::string_view id) override {
    if (id.starts_with("finish_") && id.ends_with("_lesson")) CountEvent("Lesson");
  }
};

const Learned<StoryHabit> storyHabit({.Rank = -1000});

}  // namespace
}  // namespace Zendrik::Game
