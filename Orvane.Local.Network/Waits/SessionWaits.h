#pragma once

#include <cstdint>
#include <optional>

#include "Orvane.Framework/Time/Timers.h"
#include "Orvane.Tools/Awaiting/AwaitComponent.h"

// Lets a coroutine of the session wait for some time. An AwaitComponent holds the wait. When the AwaitComponent is
// destroyed, the wait is cancelled:
//
//   co_await WaitTime(waiter, timers, 1000);   // a second
namespace Network {

// Completes when the timers reach `endTime`, or at once if they have reached it already.
class TimerAwaiter final : public Tools::BaseAsyncDisposeModel<> {
 public:
  TimerAwaiter(Framework::Timers& timers, std::int64_t endTime);
  ~TimerAwaiter() override;
  void Dispose() override;

 private:
  std::optional<Framework::Timer> _timer;
};

// `duration` is in milliseconds.
Tools::IDisposeModel<>& WaitTime(Tools::AwaitComponent& component, Framework::Timers& timers, std::int64_t duration);

}  // namespace Network
