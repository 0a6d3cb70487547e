#include "Orvane.Framework/Time/Timers.h"

#include "Orvane.Framework/Numbers/Convert.h"

namespace Framework {

// The coroutines that wait for the timer are destroyed. Meanwhile, other timers may be started or stopped, so this one
// is taken out of the list first.
void Timer::Stop() const {
  const bool isRunning = !IsCompleted() && !IsAbandoned();
  if (isRunning) _timers->_running->extract(_key);
}

Timers::~Timers() {
  while (!_running->empty()) _running->extract(_running->begin());
}

std::int64_t Timers::Now() const {
  return ToInteger(_now.Get());
}

Timer Timers::StartTimer(std::int64_t ts) {
  const Timer::Key key{.Due = ts, .Number = _started++};
  return Timer((*_running)[key].GetAwaiter(), *this, key);
}

void Timers::Update() {
  const std::int64_t now = Now();
  const std::shared_ptr<Running> running = _running;  // kept, for whoever resumes may destroy this object
  while (!running->empty()) {
    const auto earliest = running->begin();
    const bool isDue = earliest->first.Due <= now;
    if (!isDue) break;
    running->extract(earliest).mapped().Complete();  // leaves the list first, for those who resume may change it
  }
}

}  // namespace Framework
