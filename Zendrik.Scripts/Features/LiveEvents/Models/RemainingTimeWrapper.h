#pragma once

#include <chrono>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Game {

// Tells how much time is left until a schedule begins or ends, such as the schedule of an offer. For a live event, call
// GetRemainingTime of its model instead.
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
