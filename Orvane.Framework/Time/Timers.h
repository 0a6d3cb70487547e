#pragma once

#include <compare>
#include <cstdint>
#include <map>
#include <memory>
#include <utility>

#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Framework/Time/Now.h"

// Waits that end at a given time:
//
//   co_await timers.StartTimer(timers.Now() + 3000);   // resumes after three seconds
//
// Timers end only inside Update, which the owner calls on every tick, or after it has set the clock. The earliest ends
// first; if two have the same time, the one that was started first. If a timer is started during Update and is already
// due, it ends in the same Update.
namespace Framework {

class Timers;

class Timer : public Awaiter<> {
 public:
  // Whoever waits for the timer never resumes.
  void Stop() const;

 private:
  friend class Timers;
  // Timers end in the order of their keys.
  struct Key {
    std::int64_t Due;
    std::uint64_t Number;  // how many timers were started before this one

    auto operator<=>(const Key&) const = default;
  };

  Timer(Awaiter<> awaiter, Timers& timers, Key key) : Awaiter<>(std::move(awaiter)), _timers(&timers), _key(key) {}

  Timers* _timers;  // exists at least as long as the timer runs
  Key _key;
};

class Timers {
 public:
  explicit Timers(const INow& now) : _now(now) {}
  Timers(const Timers&) = delete;
  Timers& operator=(const Timers&) = delete;
  ~Timers();

  std::int64_t Now() const;
  // `ts` is in milliseconds, as Now counts them. If that time has passed, the timer ends at the next Update.
  Timer StartTimer(std::int64_t ts);
  // The coroutines that wait for the timers resume before Update returns, and one of them may destroy this object.
  void Update();

 private:
  friend class Timer;
  using Running = std::map<Timer::Key, Deferred<>>;

  const INow& _now;
  std::uint64_t _started = 0;
  // The running timers. They are shared, so that Update can still use them after a waiter has destroyed this object.
  std::shared_ptr<Running> _running = std::make_shared<Running>();
};

}  // namespace Framework
