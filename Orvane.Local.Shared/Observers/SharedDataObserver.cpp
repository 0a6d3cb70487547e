#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"

namespace Zendrik::Shared {

SharedDataObserver::SharedDataObserver(Framework::Replication::IData& data, std::function<void()> onDataChanged,
                                       DataObserverOptions options)
    : _onDataChanged(std::move(onDataChanged)) {
  _observed.Items.push_back(&data);
  Start(options);
}

SharedDataObserver::SharedDataObserver(const IDependentData& dependentData, IUser& user,
                                       std::function<void()> onDataChanged, DataObserverOptions options)
    : _observed(dependentData, user), _onDataChanged(std::move(onDataChanged)) {
  Start(options);
}

// _observer.Activate reports each observed value once, although nothing has changed. So OnChanged is subscribed before
// that only if the caller has passed CallOnCreate.
void SharedDataObserver::Start(DataObserverOptions options) {
  const bool callsOnCreate = options == DataObserverOptions::CallOnCreate;
  if (!callsOnCreate) {
    _observer.Activate();
    _observer.CompleteChanges();  // or it won't report the next change; later, OnChanged calls this each time
  }
  _observer.Changed.Subscribe(Framework::On<&SharedDataObserver::OnChanged>(this));
  if (callsOnCreate) _observer.Activate();
}

void SharedDataObserver::OnChanged(Framework::Replication::DataObserver&) {
  _observer.CompleteChanges();  // so that it reports the next change
  // A copy, because the function may destroy this observer, and _onDataChanged with it.
  const std::function<void()> callback = _onDataChanged;
  callback();
}

}  // namespace Zendrik::Shared
