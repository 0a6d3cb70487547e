#include "Engine/Frames/Waits.h"

namespace Engine {
namespace {

Framework::Awaiter<> UntilReaches(double (*now)(), double seconds, CancellationToken token) {
  // A microsecond less, so that a time given in single precision ends on the frame that it names.
  const double end = now() + seconds - 1e-6;
  do {
    co_await NextFrame(token);
  } while (now() < end);
}

// Answers at once whether anybody still wants the result of the coroutine that asks.
struct IsStillWanted {
  bool Answer = false;

  bool await_ready() const { return false; }
  template <class Promise>
  bool await_suspend(std::coroutine_handle<Promise> handle) {
    Answer = handle.promise().IsWanted();
    return false;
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
  do {
    co_await NextFrame(token);
  } while (co_await IsStillWanted() && !condition());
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
