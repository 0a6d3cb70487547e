#pragma once

#include <functional>

#include "Engine/Frames/FrameLoop.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Framework/Promises/Cancellation.h"

// What a coroutine can wait for:
//
//   co_await NextFrame();
//   co_await Seconds(1.5);
//   co_await Until([this] { return _door.IsOpen(); });
//   Metadata metadata = co_await OnWorker([bytes = std::move(bytes)] { return Decode(bytes); });
//
// Each takes a token that calls the wait off: it then throws a CancelledError, which is no failure.
namespace Engine {

using Framework::CancellationToken;

// Resumes in the update of the next frame.
inline Framework::CancellableWait NextFrame(CancellationToken token = {}) {
  return Framework::CancellableWait(FrameLoop::Current().NextFrame(), std::move(token));
}
// Resume when the point comes next: in the present frame, if it has not been yet.
inline Framework::CancellableWait AfterLateUpdate(CancellationToken token = {}) {
  return Framework::CancellableWait(FrameLoop::Current().Next(FramePoint::AfterLateUpdate), std::move(token));
}
inline Framework::CancellableWait EndOfFrame(CancellationToken token = {}) {
  return Framework::CancellableWait(FrameLoop::Current().Next(FramePoint::EndOfFrame), std::move(token));
}

// Resume in the update of the first frame in which the time has passed, the next one at the earliest: game time, which
// follows the time scale, or real time.
Framework::Awaiter<> Seconds(double seconds, CancellationToken token = {});
Framework::Awaiter<> UnscaledSeconds(double seconds, CancellationToken token = {});

// The condition is tested once in every update, from the next frame on, and no more once whoever waited has ended.
Framework::Awaiter<> Until(std::function<bool()> condition, CancellationToken token = {});

// Runs the work on another thread and resumes on the main thread.
template <class F>
auto OnWorker(F work) {
  return FrameLoop::Current().Threads().Run(std::move(work));
}

// Waits to the end, called off or not, and tells whether it was called off.
Framework::Awaiter<bool> WasCancelled(Framework::Awaiter<> wait);

}  // namespace Engine
