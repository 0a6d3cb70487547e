#pragma once

#include "Orvane.Framework/Events/Event.h"

namespace Zendrik::Game {

// A service of the session.
struct OutgoingRaidModel {
  // The chest has opened and the raid is paid: whether it has succeeded.
  Framework::Event<bool> OnRaidCompleted;
};

}  // namespace Zendrik::Game
