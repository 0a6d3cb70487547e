#pragma once

#include <functional>

#include "Orvane.Framework/Replication/DataObserver.h"
#include "Orvane.Local.Shared/Observers/InfluencingData.h"

namespace Zendrik::Shared {

enum class DataObserverOptions {
  Nothing,
  CallOnCreate,  // once for each leaf, inside the constructor
};

// How a screen follows the state, for as long as it holds one:
//
//   SharedDataObserver _supply{user.GetCounter("supply"), [this] { Redraw(); }};
//   SharedDataObserver _cost{action, user, [this] { Redraw(); }, DataObserverOptions::CallOnCreate};
//
// The callback runs inside every store below the node, also inside one that it makes itself.
class SharedDataObserver {
 public:
  SharedDataObserver(Framework::Replication::IData& data, std::function<void()> onDataChanged,
                     DataObserverOptions options = DataObserverOptions::Nothing);
  // Follows everything that an action, a price, a requirement or an amount depends on.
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
