#pragma once

#include <cstdint>
#include <optional>

#include "Orvane.Framework/Time/Timers.h"
#include "Orvane.Tools/Awaiting/AwaitComponent.h"

// Waits of the session's routines, which end with the component that holds them:
//
//   co_await WaitTime(waiter, timers, 1000);
namespace Network {

// Completes at a time of the timers, at once when it has passed.
class TimerAwaiter final : public Tools::BaseAsyncDisposeModel<> {
 public:
  TimerAwaiter(Framework::Timers& timers, std::int64_t endTime);
  ~TimerAwaiter() override;
  void Dispose() override;

 private:
  std::optional<Framework::Timer> _timer;
};

// A pause of so many milliseconds.
Tools::IDisposeModel<>& WaitTime(Tools::AwaitComponent& component, Framework::Timers& timers, std::int64_t duration);

}  // namespace Network
