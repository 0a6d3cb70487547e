#pragma once

#include <chrono>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Game {

// The countdown of what is bound to a schedule and not to an event: until the schedule changes next.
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
