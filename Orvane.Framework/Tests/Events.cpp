/*
 * Checks in which order and how often an Event calls its subscribers, and what happens when they
 * change it during a raise. Each Hearer appends its name and the raised value to one shared text,
 * so that text is the record of the calls. The Then of a Hearer runs inside the raise, and there
 * the tests unsubscribe, destroy, raise again or throw.
 */
#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <string>

#include "Orvane.Framework/Events/Event.h"

namespace Framework {
namespace {

struct Hearer {
  std::string& Heard;
  char Name;
  std::function<void()> Then = [] {};
  Subscription Listening = {};

  void Hear(int value) {
    Heard += Name + std::to_string(value) + " ";
    const auto then = Then;  // it may replace itself
    then();
  }
};

TEST(Event, CallsASnapshotInOrder) {
  std::string heard;
  Event<int> event;
  Hearer a{heard, 'a'}, b{heard, 'b'}, c{heard, 'c'};
  event.Subscribe(On<&Hearer::Hear>(&a));
  event.Subscribe(On<&Hearer::Hear>(&b));
  event.Subscribe(On<&Hearer::Hear>(&a));

  event.Raise(1);
  EXPECT_EQ(heard, "a1 b1 a1 ");

  // What leaves or comes during a raise counts from the next one on, a nested one included.
  heard.clear();
  a.Then = [&] {
    // Set first, since a is called again by the nested raise and by the rest of the outer one, and
    // would otherwise raise without end.
    a.Then = [] {};
    event.Unsubscribe(On<&Hearer::Hear>(&b));
    event.Unsubscribe(On<&Hearer::Hear>(&a));
    event.Subscribe(On<&Hearer::Hear>(&c));
    event.Raise(9);
  };
  event.Raise(2);
  // The outer raise still calls b and the second a from its snapshot. The nested one sees the new
  // list, with one a left and c added.
  EXPECT_EQ(heard, "a2 a9 c9 b2 a2 ");

  heard.clear();
  event.Raise(3);
  EXPECT_EQ(heard, "a3 c3 ");
  EXPECT_EQ(event.SubscriberCount(), 2u);
}

TEST(Event, NeverCallsADestroyedSubscriber) {
  std::string heard;
  auto event = std::make_unique<Event<int>>();
  Hearer first{heard, '1'};
  auto left = std::make_unique<Hearer>(heard, 'l');
  auto gone = std::make_unique<Hearer>(heard, 'g');
  Hearer last{heard, '9'};
  first.Listening = event->Listen(On<&Hearer::Hear>(&first));
  left->Listening = event->Listen(On<&Hearer::Hear>(left.get()));
  gone->Listening = event->Listen(On<&Hearer::Hear>(gone.get()));
  last.Listening = event->Listen(On<&Hearer::Hear>(&last));

  first.Then = [&] {
    left->Listening.Leave();
    left.reset();
    // Unlike Unsubscribe above, the end of a Subscription counts at once, even for the raise that
    // is running. Here the Hearer is destroyed without a Leave, and its Subscription member ends
    // with it.
    gone.reset();
    event.reset();  // the rest of the raise still runs
  };
  event->Raise(1);
  EXPECT_EQ(heard, "11 91 ");
}

TEST(Event, ErrorEndsTheRaiseAndReachesTheRaiser) {
  std::string heard;
  Event<int> event;
  Hearer a{heard, 'a', [] { throw 1; }}, b{heard, 'b'};
  event.Subscribe(On<&Hearer::Hear>(&a));
  event.Subscribe(On<&Hearer::Hear>(&b));
  EXPECT_THROW(event.Raise(1), int);
  EXPECT_EQ(heard, "a1 ");
  event.Unsubscribe(On<&Hearer::Hear>(&a));
  // The raise that was cut short leaves the event usable.
  event.Raise(2);
  EXPECT_EQ(heard, "a1 b2 ");
}

}  // namespace
}  // namespace Framework
