#pragma once

#include <vector>

#include "Orvane.Framework/Replication/Data.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Shared {

using Influences = std::vector<Framework::Replication::IData*>;

// What is worked out from a player's state, and can tell from which nodes of it.
struct IDependentData {
  virtual ~IDependentData() = default;
  // Appends the nodes, those of its parts in their order. A node may stand in the list more than once, and observers
  // then report it more than once: triggers fire by these reports, so the lists are part of the rules.
  virtual void CollectInfluences(IUser& user, Influences& influences) const = 0;
};

}  // namespace Zendrik::Shared
