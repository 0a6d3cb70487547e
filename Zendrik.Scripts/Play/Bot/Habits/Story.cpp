#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Play/Bot/Habit.h"
#include "Zendrik.Scripts/Play/Bot/Sight.h"

namespace Zendrik::Game {
namespace {

// Taps the bubbles away, and presses where the hand points.
class StoryHabit : public Habit {
  using Habit::Habit;

  bool Answer(const Sight& sight) override {
    const UiBlockController& lock = UiBlockController::Instance();
    if (lock.IsSuspended) return false;
    if (sight.Find("StoryBubble/WaitClick")) return PressAt(sight.Find("StoryBubble/BubbleText"));
    // Without the lock, something else may have been opened over what it points at.
    if (sight.Find("StoryHand/Finger") && (lock.IsActive() || OneIn(2)))
      return PressAt(sight.Find("StoryHand/CursorRect"));
    if (!lock.IsActive()) return false;
    return Press(sight, "BuildingCard" + std::to_string(1 + Below(4))) || Wait(0.1);
  }

  Moment MomentToRestart(const Sight& sight) override {
    return sight.Find("StoryBubble") || sight.Find("StoryHand") ? Moment{"RestartInLesson", 15} : Moment{};
  }

  void OnAction(std::string_view id) override {
    if (id.starts_with("finish_") && id.ends_with("_lesson")) Met().Add("Lesson");
  }
};

const Learned<StoryHabit> storyHabit({.Rank = -1000});

}  // namespace
}  // namespace Zendrik::Game
