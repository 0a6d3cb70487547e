#pragma once

#include <functional>

#include "Engine/Frames/FrameLoop.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Framework/Promises/Cancellation.h"

// These functions let a coroutine wait:
//
//   co_await NextFrame();
//   co_await Seconds(1.5);
//   co_await Until([this] { return _door.IsOpen(); });
//   Metadata metadata = co_await OnWorker([bytes = std::move(bytes)] { return Decode(bytes); });
//
// Most of them take a token, with which somebody else can cancel the wait. The co_await then throws a CancelledError.
// This error ends the coroutine, but isn't logged.
namespace Engine {

using Framework::CancellationToken;

// The coroutine continues at the point Update of the next frame.
inline Framework::CancellableWait NextFrame(CancellationToken token = {}) {
  return Framework::CancellableWait(FrameLoop::Current().NextFrame(), std::move(token));
}
// If the frame has already passed this point, the coroutine waits for the same point of the next frame.
inline Framework::CancellableWait AfterLateUpdate(CancellationToken token = {}) {
  return Framework::CancellableWait(FrameLoop::Current().Next(FramePoint::AfterLateUpdate), std::move(token));
}
inline Framework::CancellableWait EndOfFrame(CancellationToken token = {}) {
  return Framework::CancellableWait(FrameLoop::Current().Next(FramePoint::EndOfFrame), std::move(token));
}

// The wait never ends in the current frame. Seconds counts game time, and UnscaledSeconds real time (see Time).
Framework::Awaiter<> Seconds(double seconds, CancellationToken token = {});
Framework::Awaiter<> UnscaledSeconds(double seconds, CancellationToken token = {});

// The condition is checked once in each frame, beginning with the next one, as long as the coroutine exists.
Framework::Awaiter<> Until(std::function<bool()> condition, CancellationToken token = {});

// Runs the function on another thread, and returns its result to the coroutine, which continues on the main thread.
template <class F>
auto OnWorker(F work) {
  return FrameLoop::Current().Threads().Run(std::move(work));
}

// A cancellation of `wait` doesn't end the coroutine that asks.
Framework::Awaiter<bool> WasCancelled(Framework::Awaiter<> wait);

}  // namespace Engine
