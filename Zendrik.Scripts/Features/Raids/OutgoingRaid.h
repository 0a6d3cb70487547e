#pragma once

#include "Orvane.Framework/Events/Event.h"

namespace Zendrik::Game {

// Tells other features how the player's raid on somebody else has ended.
struct OutgoingRaidModel {
  // Raised when the player has got the reward. The value is false if the chest was a trap.
  Framework::Event<bool> OnRaidCompleted;
};

}  // namespace Zendrik::Game
