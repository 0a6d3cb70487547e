#pragma once

#include <cstdint>
#include <utility>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Shared {
struct MilestonesComponent;
}

namespace Zendrik::Game {

// Calculates how far the player is on the way from one milestone of a live event to the next.
class QuestsService {
 public:
  explicit QuestsService(Shared::IUser& user) : _user(user) {}

  // If the milestones are at 100 and 150 points, 120 points give 0.4. Returns 1 if all milestones are reached.
  float GetCurrentProgress(Shared::MilestonesComponent& milestones, std::int64_t amount) const;
  // Returns how many points the player needed for the last milestone that they have reached, or 0 if there is none.
  std::int64_t GetPreviousQuestMaxProgress(const Shared::MilestonesComponent& milestones) const;
  // With 120 points, and milestones at 100 and 150, returns 20 and 50.
  static std::pair<std::int64_t, std::int64_t> RearrangeQuestValues(std::int64_t amount,
                                                                    std::int64_t previousMaxProgressTrigger,
                                                                    std::int64_t maxProgressTrigger) {
    return {amount - previousMaxProgressTrigger, maxProgressTrigger - previousMaxProgressTrigger};
  }

 private:
  Shared::IUser& _user;
};

}  // namespace Zendrik::Game
