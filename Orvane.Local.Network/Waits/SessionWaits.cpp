/*
 * Turns a timer into a wait that an AwaitComponent can hold and cancel. An end time that has been
 * reached completes the wait in the constructor, and then _timer stays empty.
 */
#include "Orvane.Local.Network/Waits/SessionWaits.h"

namespace Network {

TimerAwaiter::TimerAwaiter(Framework::Timers& timers, std::int64_t endTime) {
  if (timers.Now() >= endTime) {
    CallComplete();
    return;
  }
  _timer = timers.StartTimer(endTime);
  _timer->OnCompleted([this] { CallComplete(); });
}

TimerAwaiter::~TimerAwaiter() {
  // The timer's callback holds `this`, so it must not run after the object is gone.
  if (_timer) _timer->Stop();
}

void TimerAwaiter::Dispose() {
  const std::optional<Framework::Timer> timer = _timer;  // a copy, for the next call may destroy this object
  Tools::IDisposeModel<>::Dispose();
  if (timer) timer->Stop();
}

Tools::IDisposeModel<>& WaitTime(Tools::AwaitComponent& component, Framework::Timers& timers, std::int64_t duration) {
  return component.Create(std::make_unique<TimerAwaiter>(timers, timers.Now() + duration));
}

}  // namespace Network
