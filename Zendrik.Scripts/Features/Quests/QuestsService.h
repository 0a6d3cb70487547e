#pragma once

#include <cstdint>
#include <utility>

#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Shared {
struct MilestonesComponent;
}

namespace Zendrik::Game {

// How far the player has come between two milestones of a chain.
class QuestsService {
 public:
  explicit QuestsService(Shared::IUser& user) : _user(user) {}

  // 1 for a chain that is done, and for a milestone that asks for no amount or for no more than the one before.
  float GetCurrentProgress(Shared::MilestonesComponent& milestones, std::int64_t amount) const;
  // The target of the milestone before the active one; 0 without one.
  std::int64_t GetPreviousQuestMaxProgress(const Shared::MilestonesComponent& milestones) const;
  // The amount and the target, both counted from the milestone before.
  static std::pair<std::int64_t, std::int64_t> RearrangeQuestValues(std::int64_t amount,
                                                                    std::int64_t previousMaxProgressTrigger,
                                                                    std::int64_t maxProgressTrigger) {
    return {amount - previousMaxProgressTrigger, maxProgressTrigger - previousMaxProgressTrigger};
  }

 private:
  Shared::IUser& _user;
};

}  // namespace Zendrik::Game
