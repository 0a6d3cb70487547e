#pragma once

#include <cstdint>
#include <optional>

#include "Orvane.Framework/Time/Timers.h"
#include "Orvane.Tools/Awaiting/AwaitComponent.h"

// Lets a coroutine of the session wait for some time. The wait is held by an AwaitComponent, and is cancelled when this
// is destroyed:
//
//   co_await WaitTime(waiter, timers, 1000);   // a second
namespace Network {

// Completes at a certain time of the timers. If this has passed already, it completes at once.
class TimerAwaiter final : public Tools::BaseAsyncDisposeModel<> {
 public:
  TimerAwaiter(Framework::Timers& timers, std::int64_t endTime);
  ~TimerAwaiter() override;
  void Dispose() override;

 private:
  std::optional<Framework::Timer> _timer;
};

// Waits for `duration` milliseconds.
Tools::IDisposeModel<>& WaitTime(Tools::AwaitComponent& component, Framework::Timers& timers, std::int64_t duration);

}  // namespace Network
