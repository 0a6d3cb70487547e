#pragma once

#include <vector>

#include "Orvane.Framework/Replication/Data.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"

namespace Zendrik::Shared {

// The influences of a value are the parts of a player's state from which it is worked out, such as a counter. When one
// of them changes, the value may have changed too. Observers (Observers/Observer.h) then work it out again.
using Influences = std::vector<Framework::Replication::IData*>;

// The base class of all that depends on a player's state: amounts, requirements, prices, rewards and actions.
struct IDependentData {
  virtual ~IDependentData() = default;
  // `influences` may contain the same part of the state several times. Observers then report each change of this part
  // several times, and some quests count these reports. So don't remove duplicates.
  virtual void CollectInfluences(IUser& user, Influences& influences) const = 0;
};

}  // namespace Zendrik::Shared
