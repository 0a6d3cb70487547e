#include "Zendrik.Scripts/Play/Bot/Habit.h"

namespace Zendrik::Game {
namespace {

// Now and then somebody sets the date of the device, which must make no difference to the game.
class DeviceDateHabit : public Habit {
  using Habit::Habit;

  void Watch() override {
    if (IsPatient() || !Fancies("DateSet", 300)) return;
    using namespace std::chrono;
    constexpr std::array<seconds, 4> steps{seconds(90), hours(1), days(1), days(400)};
    const seconds by = steps[Below(steps.size())];
    Game().Play.SetDate(OneIn(2) ? by : -by);
    Met().Add("DateSet");
  }
};

const Learned<DeviceDateHabit> deviceDateHabit({.Expects = {"DateSet"}});

}  // namespace
}  // namespace Zendrik::Game
