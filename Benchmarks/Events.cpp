// Raising an event and subscribing to it, against Boost.Signals2.
#include <benchmark/benchmark.h>

#include <boost/signals2.hpp>
#include <vector>

#include "Orvane.Framework/Events/Event.h"

namespace {

struct Counter {
  int Sum = 0;
  void Add(int value) { Sum += value; }
};

void RaiseOurs(benchmark::State& state) {
  // Arg gives the length: 1, 10 or 100 observers. The vector has its full size before the loop
  // below, so the addresses that the event gets stay valid.
  std::vector<Counter> counters(static_cast<std::size_t>(state.range(0)));
  Framework::Event<int> event;
  for (Counter& counter : counters) event.Subscribe(Framework::On<&Counter::Add>(&counter));
  for (auto _ : state) event.Raise(1);
  // The sums are not read again, so this keeps the compiler from dropping the additions as work
  // without a result.
  benchmark::DoNotOptimize(counters.data());
}

void RaiseOther(benchmark::State& state) {
  std::vector<Counter> counters(static_cast<std::size_t>(state.range(0)));
  boost::signals2::signal<void(int)> signal;
  for (Counter& counter : counters) signal.connect([&counter](int value) { counter.Add(value); });
  for (auto _ : state) signal(1);
  benchmark::DoNotOptimize(counters.data());
}

BENCHMARK(RaiseOurs)->Name("RaiseEvent/ours")->Arg(1)->Arg(10)->Arg(100);
BENCHMARK(RaiseOther)->Name("RaiseEvent/other")->Arg(1)->Arg(10)->Arg(100);

// Ten observers come and go.
void SubscribeOurs(benchmark::State& state) {
  std::vector<Counter> counters(10);
  Framework::Event<int> event;
  for (auto _ : state) {
    // Declared inside the loop, so the ten are destroyed at the end of a round and that is timed
    // along with subscribing. The event outlives them.
    Framework::Subscription subscriptions[10];
    for (std::size_t i = 0; i < 10; ++i) {
      subscriptions[i] = event.Listen(Framework::On<&Counter::Add>(&counters[i]));
    }
  }
}

void SubscribeOther(benchmark::State& state) {
  std::vector<Counter> counters(10);
  boost::signals2::signal<void(int)> signal;
  for (auto _ : state) {
    // A scoped_connection disconnects when it is destroyed, which a plain connection doesn't do;
    // without that the signal would gain ten slots a round.
    boost::signals2::scoped_connection connections[10];
    for (std::size_t i = 0; i < 10; ++i) {
      connections[i] = signal.connect([counter = &counters[i]](int value) { counter->Add(value); });
    }
  }
}

BENCHMARK(SubscribeOurs)->Name("SubscribeEvent/ours");
BENCHMARK(SubscribeOther)->Name("SubscribeEvent/other");

}  // namespace
