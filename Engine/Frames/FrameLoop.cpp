#include "Engine/Frames/FrameLoop.h"

#include <algorithm>
#include <cmath>
#include <thread>

#include "Engine/Application/Screen.h"
#include "Orvane.Framework/Promises/Awaiter.h"

namespace Engine {
namespace {

FrameLoop* CurrentLoop = nullptr;

int FramesPerSecond() {
  // While a loading screen hides the game, frames follow each other quickly. There is still a limit, because the server
  // may run on the same machine, and needs time to answer.
  constexpr int whileLoading = 500, byDefault = 60;
  if (Screen::IsCovered) return whileLoading;
  return Time::TargetFrameRate() > 0 ? Time::TargetFrameRate() : byDefault;
}

}  // namespace

void Time::SetScale(double scale) {
  const bool isPossible = scale >= 0 && !std::isinf(scale);  // also false for NaN
  if (!isPossible) throw Framework::ArgumentRangeError("The time scale can't be negative.");
  _scale = scale;
}

void Time::Reset() {
  _frame = 0;
  _now = _unscaledNow = _delta = _unscaledDelta = {};
  _scale = 1;
  _targetFrameRate = -1;
}

// `elapsed` is the real time since the last frame.
void Time::Advance(Duration elapsed) {
  ++_frame;
  _unscaledDelta = elapsed;
  _unscaledNow += elapsed;

  // At normal speed, game time and real time stay exactly the same, without a rounding error.
  _delta = elapsed;
  if (_scale != 1) _delta = Duration(std::llround(static_cast<double>(elapsed.count()) * _scale));
  _now += _delta;
}

// From now on, an error that a coroutine throws is logged if nobody waits for this coroutine.
FrameLoop::FrameLoop() {
  if (CurrentLoop) throw Framework::InvalidOperationError("There is a frame loop already.");
  CurrentLoop = this;
  Time::Reset();
  Framework::SetForgottenErrorHandler([](const std::exception_ptr& error) { Log::Exception(error); });
}

FrameLoop::~FrameLoop() {
  for (Point& point : _points) point.Waiters.Abandon();
  _nextFrame.Abandon();
  CurrentLoop = nullptr;
}

FrameLoop& FrameLoop::Current() {
  if (!CurrentLoop) throw Framework::InvalidOperationError("There is no frame loop.");
  return *CurrentLoop;
}

void FrameLoop::Step(Time::Duration elapsed) {
  _workers.Wait();
  RunFrame(elapsed);
  _workers.Wait();
}

void FrameLoop::Run() {
  using Clock = std::chrono::steady_clock;
  constexpr std::chrono::nanoseconds second = std::chrono::seconds(1);
  Clock::time_point lastBegin = Clock::now();
  Clock::time_point nextBegin = lastBegin;
  while (!_hasToQuit) {
    const Clock::time_point begin = Clock::now();
    RunFrame(begin - lastBegin);
    lastBegin = begin;

    // With 60 frames per second, the next frame is planned for 1/60 s after the planned beginning of this one. So if
    // one frame begins a little late, the next one is on time again. If this frame has taken longer than 1/60 s, the
    // next one begins at once.
    nextBegin = std::max(nextBegin + second / FramesPerSecond(), Clock::now());
    std::this_thread::sleep_until(nextBegin);
  }
}

void FrameLoop::Run(int frames) {
  constexpr Time::Duration sixtieth(16'666'667);
  for (int i = 0; i < frames && !_hasToQuit; ++i) Step(sixtieth);
}

void FrameLoop::RunFrame(Time::Duration elapsed) {
  Time::Advance(elapsed);
  // _nextFrame holds the coroutines that have waited for this frame. From now on, it gets those that begin to wait
  // during this frame.
  _dueInThisFrame.Swap(_nextFrame);
  Log::Deliver();
  _workers.Deliver();

  for (std::size_t i = 0; i < _points.size(); ++i) {
    _points[i].Reached.Raise();
    const bool isUpdate = i == static_cast<std::size_t>(FramePoint::Update);
    if (isUpdate) Guard([this] { _dueInThisFrame.Complete(); });
    Guard([this, i] { _points[i].Waiters.Complete(); });  // coroutines that wait for this point of any frame
  }
}

}  // namespace Engine
