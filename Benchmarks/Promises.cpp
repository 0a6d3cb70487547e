// Asynchronous calls as coroutines, against the same work through callbacks that share a state on the heap.
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <functional>
#include <memory>
#include <new>
#include <optional>
#include <utility>
#include <vector>

#include "Orvane.Framework/Promises/Awaiter.h"

// Grows with each call of the operator below, which replaces the global one for the whole program.
// The standard array form ends up there too.
static std::size_t Allocations = 0;

void* operator new(std::size_t size) {
  ++Allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
  std::free(memory);
}
// The compiler may choose this form where it knows the size. Both forms have to use free, since
// the memory comes from malloc.
void operator delete(void* memory, std::size_t) noexcept {
  std::free(memory);
}

namespace {

using Framework::Awaiter;
using Framework::Deferred;

// What a promise comes down to without coroutines.
class CallbackState {
 public:
  // The value is set first and the list is emptied before the calls. A callback that calls Then on
  // this state is thus run at once and doesn't alter the list being walked, and no callback runs
  // twice.
  void Complete(int value) {
    _value = value;
    for (const auto& callback : std::exchange(_callbacks, {})) callback(value);
  }
  void Then(std::function<void(int)> callback) {
    if (_value) {
      callback(*_value);
    } else {
      _callbacks.push_back(std::move(callback));
    }
  }

 private:
  std::optional<int> _value;
  std::vector<std::function<void(int)>> _callbacks;
};
using Future = std::shared_ptr<CallbackState>;

// Without inlining, a call stays a real call, and the compiler can't merge the coroutine's frame
// into its caller.
[[gnu::noinline]] Awaiter<int> Ready(int value) {
  co_return value;
}
[[gnu::noinline]] Awaiter<int> AddOne(Awaiter<int> value) {
  // The await binds tighter than the plus, so 1 is added to the awaited result.
  co_return co_await std::move(value) + 1;
}

[[gnu::noinline]] Future ReadyFuture(int value) {
  auto future = std::make_shared<CallbackState>();
  future->Complete(value);
  return future;
}
[[gnu::noinline]] Future AddOneFuture(const Future& value) {
  auto future = std::make_shared<CallbackState>();
  // The callback owns a share of the new state, which keeps it alive until the value comes, even
  // if the caller drops its own.
  value->Then([future](int result) { future->Complete(result + 1); });
  return future;
}

void CallOurs(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(AddOne(Ready(1)).GetResult());
}
void CallOther(benchmark::State& state) {
  for (auto _ : state) AddOneFuture(ReadyFuture(1))->Then([](int value) { benchmark::DoNotOptimize(value); });
}
BENCHMARK(CallOurs)->Name("AsyncCall/ours");
BENCHMARK(CallOther)->Name("AsyncCall/other");

// AddOne is called before there is a value, so it has to suspend. Complete(1) lets it go on, and
// the result read right after is 2.
void CallAndSuspend() {
  Deferred<int> deferred;
  const Awaiter<int> sum = AddOne(deferred.GetAwaiter());
  deferred.Complete(1);
  benchmark::DoNotOptimize(sum.GetResult());
}

void SuspendOurs(benchmark::State& state) {
  for (auto _ : state) CallAndSuspend();

  // Frames and promises come from the pool, and a suspension needs nothing else.
  const std::size_t before = Allocations;
  // The timed loop has made the same call before, so the pool has had its chance to fill, and one
  // more call must leave the counter as it was.
  CallAndSuspend();
  if (Allocations != before) state.SkipWithError("a suspension allocates");
}
void SuspendOther(benchmark::State& state) {
  for (auto _ : state) {
    const auto future = std::make_shared<CallbackState>();
    // The future has no value yet, so the callback is stored. Complete(1) runs it and gives the
    // sum its 2, which the Then below finds ready.
    const Future sum = AddOneFuture(future);
    future->Complete(1);
    sum->Then([](int value) { benchmark::DoNotOptimize(value); });
  }
}
BENCHMARK(SuspendOurs)->Name("AsyncWait/ours");
BENCHMARK(SuspendOther)->Name("AsyncWait/other");

}  // namespace
