#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <utility>

#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Framework/Time/Now.h"

// Waits that end at a given time:
//
//   co_await timers.StartTimer(timers.Now() + 3000);
//
// They end inside Update, which the owner calls on every tick or after setting the clock: earliest first, those of the
// same time in the order of their start. One that is started meanwhile and already due ends in the same call.
namespace Framework {

class Timers;

class Timer : public Awaiter<> {
 public:
  // Ends without completing: whoever waits doesn't resume. Does nothing once it has ended.
  void Stop() const;

 private:
  friend class Timers;
  using Key = std::pair<std::int64_t, std::uint64_t>;  // due time, number

  Timer(Awaiter<> awaiter, Timers& timers, Key key) : Awaiter<>(std::move(awaiter)), _timers(&timers), _key(key) {}

  Timers* _timers;  // there as long as the timer runs
  Key _key;
};

class Timers {
 public:
  explicit Timers(const INow& now) : _now(now) {}
  Timers(const Timers&) = delete;
  Timers& operator=(const Timers&) = delete;
  ~Timers();

  std::int64_t Now() const;
  // A time that has passed is due at the next update.
  Timer StartTimer(std::int64_t ts);
  void Update();

 private:
  friend class Timer;
  using Running = std::map<Timer::Key, Deferred<>>;

  const INow& _now;
  std::uint64_t _started = 0;
  // An update keeps it in case a waiter destroys this object.
  std::shared_ptr<Running> _running = std::make_shared<Running>();
};

}  // namespace Framework
