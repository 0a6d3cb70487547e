#include "Engine/Frames/Waits.h"

namespace Engine {
namespace {

// `now` says which time counts: game time or real time.
Framework::Awaiter<> UntilReaches(double (*now)(), double seconds, CancellationToken token) {
  // A time such as 0.3f isn't exact: it is a tiny bit longer than 18 frames of 1/60 s. Without this tolerance, the wait
  // would take 19 frames.
  constexpr double tolerance = 1e-6;
  const double end = now() + seconds - tolerance;
  do {
    co_await NextFrame(token);
  } while (now() < end);
}

// Tells a coroutine whether anybody still needs its result: const bool isWanted = co_await IsStillWanted(). This never
// waits. The co_await is only needed to find out which coroutine asks.
struct IsStillWanted {
  bool Answer = false;

  bool await_ready() const { return false; }
  template <class Promise>
  bool await_suspend(std::coroutine_handle<Promise> handle) {
    Answer = handle.promise().IsWanted();
    return false;  // the coroutine goes on at once
  }
  bool await_resume() const { return Answer; }
};

}  // namespace

Framework::Awaiter<> Seconds(double seconds, CancellationToken token) {
  return UntilReaches(&Time::Now, seconds, std::move(token));
}

Framework::Awaiter<> UnscaledSeconds(double seconds, CancellationToken token) {
  return UntilReaches(&Time::UnscaledNow, seconds, std::move(token));
}

Framework::Awaiter<> Until(std::function<bool()> condition, CancellationToken token) {
  for (;;) {
    co_await NextFrame(token);
    // If nobody waits any more, the condition must not be called: what it looks at may have been destroyed.
    const bool isWanted = co_await IsStillWanted();
    if (!isWanted || condition()) co_return;
  }
}

Framework::Awaiter<bool> WasCancelled(Framework::Awaiter<> wait) {
  try {
    co_await wait;
    co_return false;
  } catch (const Framework::CancelledError&) {
    co_return true;
  }
}

}  // namespace Engine
