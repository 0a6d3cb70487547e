#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

class DeviceDateHabit : public Habit {
  using Habit::Habit;

  // The bot sets the date of the device, as players can, and the game must cope with it.
  void Watch() override {
    const bool setsDate = MayDisturbGame() && WantsToTry("DateSet", /*oneIn=*/300);
    if (!setsDate) return;
    using namespace std::chrono;
    constexpr std::array<seconds, 4> steps{seconds(90), hours(1), days(1), days(400)};
    const seconds by = steps[RandomBelow(steps.size())];
    Game().Play.SetDate(OneIn(2) ? by : -by);
    CountEvent("DateSet");
  }
};

const Learned<DeviceDateHabit> deviceDateHabit({.Expects = {"DateSet"}});

}  // namespace
}  // namespace Zendrik::Game
