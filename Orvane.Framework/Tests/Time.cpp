/*
 * Drives timers with a clock that is set by hand, so their order doesn't depend on real time. A
 * test starts timers, moves the clock and calls Update; whoever waits adds a letter to a log,
 * which then shows who was woken and in what order. The last test checks the clocks themselves.
 */
#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "Orvane.Framework/Time/TimeHelper.h"
#include "Orvane.Framework/Time/Timers.h"

namespace Framework {
namespace {

struct TimersTest : testing::Test {
  SetNow Clock;
  std::unique_ptr<Timers> Set = std::make_unique<Timers>(Clock);
  std::string Log;

  void Note(const Timer& timer, char name) {
    timer.OnCompleted([this, name] { Log += name; });
  }
};

TEST_F(TimersTest, EndInOrderOfTimeThenOfStart) {
  Clock.Set(1000);
  // The argument is the moment of the end, not a duration: at 1000 the timers for 999 and 1000 are
  // due, the one for 1001 isn't.
  Note(Set->StartTimer(1000), 'b');
  Note(Set->StartTimer(1000), 'c');
  Note(Set->StartTimer(999), 'a');
  Note(Set->StartTimer(1001), 'd');
  EXPECT_EQ(Log, "");
  Set->Update();
  EXPECT_EQ(Log, "abc");
  Clock.Set(1001);
  Set->Update();
  Set->Update();
  EXPECT_EQ(Log, "abcd");
}

TEST_F(TimersTest, WaitersStartAndStopOthers) {
  const Timer first = Set->StartTimer(0);
  const Timer second = Set->StartTimer(0);
  first.OnCompleted([&] {
    Log += 'a';
    second.Stop();
    first.Stop();
    // -5 is already past, so this timer ends within the same Update. The next one doesn't, as the
    // clock still shows 0.
    Note(Set->StartTimer(-5), 'c');
    Note(Set->StartTimer(1), 'd');
  });
  Note(second, 'b');
  Set->Update();
  EXPECT_EQ(Log, "ac");
}

TEST_F(TimersTest, StoppingReleasesWhoeverWaits) {
  // On its way out a waiter stops a timer of its own.
  struct Waiting {
    std::string& Log;
    Timer Other;
    ~Waiting() {
      Log += 'x';
      Other.Stop();
    }
  };
  // The coroutine reaches the captured `this` through the lambda object, so `wait` has to outlive
  // it.
  const auto wait = [this](Timer timer, Timer other) -> Awaiter<> {
    const Waiting local{Log, other};
    co_await timer;
    Log += "never";
  };
  const Timer timer = Set->StartTimer(0);
  Forget(wait(timer, Set->StartTimer(0)));
  timer.Stop();
  EXPECT_EQ(Log, "x");

  // So does the end of the set, even when a waiter brings it about, and where two stop each other's timers.
  const Timer last = Set->StartTimer(5), other = Set->StartTimer(6);
  Forget(wait(last, other));
  Forget(wait(other, last));
  // The set goes away during its own Update, while the timers for 5 and 6 are due as well.
  Set->StartTimer(0).OnCompleted([this] { Set.reset(); });
  Clock.Set(10);
  Set->Update();
  EXPECT_EQ(Log, "xxx");
  last.Stop();
}

TEST(Clock, CountsMilliseconds) {
  SetNow now;
  EXPECT_EQ(now.Get(), 0.0);
  now.Set(1234);
  EXPECT_EQ(Timers(now).Now(), 1234);
  const double before = RealNow().Get();
  EXPECT_GT(before, 1.7e12);
  EXPECT_LT(before, 1e13);
  struct : DeviceClocks {
    double Date() const override { return Shown; }
    double Uptime() const override { return Passed; }
    double Shown = 1e12, Passed = 500;
  } device;
  const RealNow real(device);
  // Only the uptime may move a RealNow that exists already; a new one reads the date again.
  device.Shown = 0;
  device.Passed += 20;
  EXPECT_EQ(real.Get(), 1e12 + 20);
  EXPECT_EQ(RealNow(device).Get(), 0);
  EXPECT_EQ(ConvertToMilliseconds(1.5f), 1500);
  EXPECT_EQ(ConvertToMilliseconds(0.0015f), 1);
}

}  // namespace
}  // namespace Framework
