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

// Continues in the Update of the next frame.
inline Framework::CancellableWait NextFrame(CancellationToken token = {}) {
  return Framework::CancellableWait(FrameLoop::Current().NextFrame(), std::move(token));
}
// Continue when the frame reaches this point, or in the next frame if the current one has already passed it.
inline Framework::CancellableWait AfterLateUpdate(CancellationToken token = {}) {
  return Framework::CancellableWait(FrameLoop::Current().Next(FramePoint::AfterLateUpdate), std::move(token));
}
inline Framework::CancellableWait EndOfFrame(CancellationToken token = {}) {
  return Framework::CancellableWait(FrameLoop::Current().Next(FramePoint::EndOfFrame), std::move(token));
}

// Continue after this time, in the Update of a frame, and at the earliest in the next one. Seconds counts game time,
// and UnscaledSeconds counts real time (see Time).
Framework::Awaiter<> Seconds(double seconds, CancellationToken token = {});
Framework::Awaiter<> UnscaledSeconds(double seconds, CancellationToken token = {});

// Continues when the condition is true. The condition is checked once per frame, in the Update, and for the first time
// in the next frame. If the waiting coroutine is destroyed, the condition isn't checked any more.
Framework::Awaiter<> Until(std::function<bool()> condition, CancellationToken token = {});

// Runs the function on another thread, and returns its result to the coroutine, which continues on the main thread.
template <class F>
auto OnWorker(F work) {
  return FrameLoop::Current().Threads().Run(std::move(work));
}

// Waits until `wait` ends, and returns whether it was cancelled. So a cancellation doesn't end the coroutine that asks.
Framework::Awaiter<bool> WasCancelled(Framework::Awaiter<> wait);

}  // namespace Engine
