#pragma once

#include <chrono>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Game {

// Tells how much time is left until something begins or ends that has a schedule, such as an offer. Don't use this for
// live events, which have a function of their own for it.
class ScheduleTimeWrapper {
 public:
  ScheduleTimeWrapper(Shared::IUser& user, const Shared::ScheduleDescription& schedule)
      : _user(user), _schedule(schedule) {}
  std::chrono::milliseconds GetRemainingTime() const;

 private:
  Shared::IUser& _user;
  const Shared::ScheduleDescription& _schedule;
};

}  // namespace Zendrik::Game
