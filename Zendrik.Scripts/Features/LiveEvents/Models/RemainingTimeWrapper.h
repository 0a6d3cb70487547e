#pragma once

#include <chrono>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Game {

// Tells how long it is until a schedule changes next. Use this for things that have a schedule of their own, such as an
// offer. A live event knows its remaining time itself.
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
