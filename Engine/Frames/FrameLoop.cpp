#include "Engine/Frames/FrameLoop.h"

#include <algorithm>
#include <cmath>
#include <thread>

#include "Engine/Application/Screen.h"
#include "Orvane.Framework/Promises/Awaiter.h"

namespace Engine {
namespace {

FrameLoop* CurrentLoop = nullptr;

}  // namespace

void Time::SetScale(double scale) {
  if (!(scale >= 0) || std::isinf(scale)) throw Framework::ArgumentRangeError("The time scale can't be negative.");
  _scale = scale;
}

void Time::Reset() {
  _frame = 0;
  _now = _unscaledNow = _delta = _unscaledDelta = {};
  _scale = 1;
  _targetFrameRate = -1;
}

void Time::Advance(Duration elapsed) {
  ++_frame;
  _unscaledDelta = elapsed;
  _unscaledNow += elapsed;
  _delta = _scale == 1 ? elapsed : Duration(std::llround(static_cast<double>(elapsed.count()) * _scale));
  _now += _delta;
}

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
  RunFrame(elapsed, true);
}

void FrameLoop::Run() {
  using Clock = std::chrono::steady_clock;
  Clock::time_point last = Clock::now(), due = last;
  while (!_hasToQuit) {
    const Clock::time_point begin = Clock::now();
    RunFrame(begin - last, false);
    last = begin;
    // Even where no frame is held back, other processes need the time to answer.
    constexpr int mostFrames = 500;
    const int rate = Screen::IsCovered ? mostFrames : Time::TargetFrameRate() > 0 ? Time::TargetFrameRate() : 60;
    // A late wake-up puts off no later frame, and none comes sooner because one before it was long.
    due = std::max(due + std::chrono::nanoseconds(std::chrono::seconds(1)) / rate, Clock::now());
    std::this_thread::sleep_until(due);
  }
}

void FrameLoop::Run(int frames) {
  constexpr Time::Duration sixtieth(16'666'667);
  for (int i = 0; i < frames && !_hasToQuit; ++i) Step(sixtieth);
}

void FrameLoop::RunFrame(Time::Duration elapsed, bool repeatable) {
  Time::Advance(elapsed);
  _dueInThisFrame.Swap(_nextFrame);
  Log::Deliver();
  _workers.Deliver(repeatable);
  for (std::size_t i = 0; i < _points.size(); ++i) {
    _points[i].Reached.Raise();
    if (i == static_cast<std::size_t>(FramePoint::Update)) Guard([this] { _dueInThisFrame.Complete(); });
    Guard([this, i] { _points[i].Waiters.Complete(); });
  }
}

}  // namespace Engine
