#include "Orvane.Framework/Time/Timers.h"

#include "Orvane.Framework/Numbers/Convert.h"

namespace Framework {

// Whatever ends a timer takes it out first, for those who wait may start and stop others while they resume or go.

void Timer::Stop() const {
  if (!IsCompleted() && !IsAbandoned()) _timers->_running->extract(_key);
}

Timers::~Timers() {
  while (!_running->empty()) _running->extract(_running->begin());
}

std::int64_t Timers::Now() const {
  return ToInteger(_now.Get());
}

Timer Timers::StartTimer(std::int64_t ts) {
  const Timer::Key key(ts, _started++);
  return Timer((*_running)[key].GetAwaiter(), *this, key);
}

void Timers::Update() {
  const std::int64_t now = Now();
  const std::shared_ptr<Running> running = _running;
  while (!running->empty() && running->begin()->first.first <= now) {
    running->extract(running->begin()).mapped().Complete();
  }
}

}  // namespace Framework
