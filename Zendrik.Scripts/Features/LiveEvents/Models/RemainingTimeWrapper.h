#pragma once

#include <chrono>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Shared {
struct RangeRequirement;
}

// Countdowns that are not an event's own: those of offers.
namespace Zendrik::Game {

struct RemainingTimeWrapper {
  virtual ~RemainingTimeWrapper() = default;
  virtual std::chrono::milliseconds GetRemainingTime() const = 0;
};

struct EmptyTimeWrapper : RemainingTimeWrapper {
  std::chrono::milliseconds GetRemainingTime() const override { return {}; }
};

// Until the schedule changes next.
class ScheduleTimeWrapper : public RemainingTimeWrapper {
 public:
  ScheduleTimeWrapper(Shared::IUser& user, const Shared::ScheduleDescription& schedule)
      : _user(user), _schedule(schedule) {}
  std::chrono::milliseconds GetRemainingTime() const override;

 private:
  Shared::IUser& _user;
  const Shared::ScheduleDescription& _schedule;
};

// Until a time leaves its range.
class RangeRequirementTimeWrapper : public RemainingTimeWrapper {
 public:
  RangeRequirementTimeWrapper(const Shared::RangeRequirement& timeRequirement, Shared::IUser& user)
      : _timeRequirement(timeRequirement), _user(user) {}
  std::chrono::milliseconds GetRemainingTime() const override;

 private:
  const Shared::RangeRequirement& _timeRequirement;
  Shared::IUser& _user;
};

}  // namespace Zendrik::Game
