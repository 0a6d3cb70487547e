#pragma once

#include <functional>

#include "Orvane.Framework/Replication/DataObserver.h"
#include "Orvane.Local.Shared/Observers/InfluencingData.h"

namespace Zendrik::Shared {

enum class DataObserverOptions {
  Nothing,
  CallOnCreate,  // also calls the callback in the constructor: once for each observed value
};

// Calls a function whenever something in the player's state changes. Screens keep one for as long as they show it:
//
//   SharedDataObserver _supply{user.GetCounter("supply"), [this] { Redraw(); }};
//   SharedDataObserver _cost{action, user, [this] { Redraw(); }, DataObserverOptions::CallOnCreate};
//
// The code that changes a value calls the function at once. This also happens if the function itself changes the value.
class SharedDataObserver {
 public:
  // Observes a part of the state, with everything in it.
  SharedDataObserver(Framework::Replication::IData& data, std::function<void()> onDataChanged,
                     DataObserverOptions options = DataObserverOptions::Nothing);
  // Observes everything on which an action, a price, a requirement or an amount depends.
  SharedDataObserver(const IDependentData& dependentData, IUser& user, std::function<void()> onDataChanged,
                     DataObserverOptions options = DataObserverOptions::Nothing);

 private:
  void Start(DataObserverOptions options);
  void OnChanged(Framework::Replication::DataObserver&);

  InfluencingData _observed;
  std::function<void()> _onDataChanged;
  Framework::Replication::DataObserver _observer{_observed};
};

}  // namespace Zendrik::Shared
