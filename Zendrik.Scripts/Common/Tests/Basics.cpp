/*
 * Tests for the small helpers that much of the game shares: the queue by priority, the repeatable
 * random numbers, the exception for crash reports and the event bus. CustomRandom and EventManager
 * keep their state in static members. Hence the tests seed the first before they compare numbers,
 * and unsubscribe their listeners from the second before these go out of scope.
 */
#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Zendrik.Scripts/Common/Collections/PriorityQueue.h"
#include "Zendrik.Scripts/Common/Diagnostics/CrashReportException.h"
#include "Zendrik.Scripts/Common/Events/EventManager.h"
#include "Zendrik.Scripts/Common/Random/CustomRandom.h"

namespace Zendrik::Game {
namespace {

using testing::ElementsAre;

// The virtual destructor makes the class polymorphic, so that typeid on a Widget* target can tell
// a Toast from a plain Widget.
struct Widget {
  virtual ~Widget() = default;
};
struct Toast : Widget {};

TEST(PriorityQueue, HandsOutTheLowestPriorityFirst) {
  PriorityQueue<char, int> queue;
  // An empty queue peeks as 0, which ends the loop; therefore no element of these tests may be the
  // character 0.
  const auto takeAll = [&] {
    std::string taken;
    while (queue.Peek()) taken += queue.Dequeue();
    return taken;
  };
  EXPECT_EQ(queue.Peek(), 0);
  EXPECT_EQ(queue.Dequeue(), 0);
  for (const auto& [element, priority] : {std::pair('A', 2), {'B', 1}, {'C', 2}, {'D', 1}}) {
    queue.Enqueue(element, priority);
  }
  queue.Dequeue('B');
  // Removing an element that isn't in the queue changes nothing.
  queue.Dequeue('X');
  // B is gone, so D with priority 1 comes first. A and C both have 2 and keep the order in which
  // they were added.
  EXPECT_EQ(takeAll(), "DAC");

  for (int i = 0; i < 5; ++i) queue.Enqueue(static_cast<char>('A' + i), i);
  queue.Dequeue();
  queue.Dequeue('B');
  queue.Enqueue('Z', 2);
  queue.RemoveAllWithPriority(3);
  // A was handed out, B removed by name and D by its priority 3. Z joins C at priority 2 but came
  // later, which leaves C, Z, E.
  EXPECT_EQ(takeAll(), "CZE");
}

TEST(PriorityQueue, RemovesThoseOfOneClass) {
  Widget widget;
  Toast toast;
  PriorityQueue<Widget*, int> queue;
  queue.Enqueue(&toast, 1);
  queue.Enqueue(&widget, 2);
  // The class must match exactly: the Toast stays, although it is derived from Widget.
  queue.RemoveAllWithType(typeid(Widget));
  EXPECT_EQ(queue.Count(), 1u);
  EXPECT_EQ(queue.Peek(), &toast);
}

TEST(CustomRandom, TheSameSeedGivesTheSameScenery) {
  const auto draw = [](int seed) {
    CustomRandom::InitSeed(seed);
    std::vector<int> numbers(8);
    for (int& number : numbers) number = CustomRandom::Seed();
    return numbers;
  };
  // The seed 1 starts from 0, 0, 1 and 0. The first two numbers stay 0, and the third mixes the 1:
  // 1 ^ 1 << 11 is 2049, and 2049 ^ 2049 >> 8 is 2057.
  EXPECT_THAT(draw(1), ElementsAre(0, 0, 2057, 2057, 2057, 2057, 4196416, 2049));
  // 100 starts from 50, 90, 100 and 80: in single precision, 0.9 of it is not less than 90.
  EXPECT_EQ(draw(100)[0], (50 ^ 50 << 11 ^ (50 ^ 50 << 11) >> 8) ^ 80);
  // The second number mixes the second start, 90, with the number before it, here 102898.
  EXPECT_EQ(draw(100)[1], (90 ^ 90 << 11 ^ (90 ^ 90 << 11) >> 8) ^ draw(100)[0]);
  for (const int seed : {-1, INT32_MIN, INT32_MAX}) EXPECT_THAT(draw(seed), testing::Each(testing::Ge(0)));

  EXPECT_EQ(CustomRandom::Range(5, 6), 5);
  // The upper end is excluded, and the width of this range doesn't fit in an int.
  EXPECT_THAT(CustomRandom::Range(INT32_MIN, INT32_MAX), testing::Lt(INT32_MAX));
  EXPECT_THROW(CustomRandom::Range(5, 5), Framework::ArgumentRangeError);
}

TEST(CrashReportException, NamesKindAndCodeInItsTrace) {
  const CrashReportException error(CrashReportExceptionType::ReStart, "lost", "at Lobby.Start", 7);
  // The kind and the code go between "at" and the rest of the trace, which keeps its own leading
  // space.
  EXPECT_EQ(error.StackTrace(), "at ReStarterror_code_7. Lobby.Start");
  EXPECT_STREQ(error.what(), "lost");
  for (const std::string_view trace : {"", "a b", "Lobby.Start now"}) {
    EXPECT_EQ(CrashReportException(CrashReportExceptionType::Quit, "!", "", trace).StackTrace(),
              "at Quit!." + std::string(trace));
  }
}

TEST(EventManager, TellsEachListenerOnce) {
  struct Listener : IEventListener {
    void Notify(IEventSender*, BusEventType, const std::any& data) override { Sum += std::any_cast<int>(data); }
    int Sum = 0;
  } first, second;
  constexpr auto event = BusEventType::OnChangeTestValue;
  // Unsubscribing a listener that was not subscribed is allowed.
  EventManager::Unsubscribe(event, first);
  for (Listener* listener : {&first, &first, &second}) EventManager::Subscribe(event, *listener);
  EventManager::Notify(nullptr, event, 3);
  EventManager::Unsubscribe(event, first);
  EventManager::Notify(nullptr, event, 4);
  EventManager::Unsubscribe(event, second);
  // Though subscribed twice, the first listener got the 3 once, and a single Unsubscribe was
  // enough to spare it the 4. The second got 3 + 4 = 7.
  EXPECT_EQ(first.Sum, 3);
  EXPECT_EQ(second.Sum, 7);
}

}  // namespace
}  // namespace Zendrik::Game
