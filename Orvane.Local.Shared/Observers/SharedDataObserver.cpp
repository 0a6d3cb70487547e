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

void SharedDataObserver::Start(DataObserverOptions options) {
  const bool hearsActivation = options == DataObserverOptions::CallOnCreate;
  if (!hearsActivation) {
    _observer.Activate();
    _observer.CompleteChanges();
  }
  _observer.Changed.Subscribe(Framework::On<&SharedDataObserver::OnChanged>(this));
  if (hearsActivation) _observer.Activate();
}

void SharedDataObserver::OnChanged(Framework::Replication::DataObserver&) {
  _observer.CompleteChanges();
  // A copy, for it may destroy this observer.
  const std::function<void()> callback = _onDataChanged;
  callback();
}

}  // namespace Zendrik::Shared
