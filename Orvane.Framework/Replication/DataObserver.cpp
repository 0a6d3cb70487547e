#include "Orvane.Framework/Replication/DataObserver.h"

namespace Framework::Replication {

void DataObserver::Activate() {
  _foundLeaf = false;
  _data.Observe(*this);
  if (_foundLeaf) MarkChanged();
}

void DataObserver::Deactivate() {
  _subscriptions.clear();
  _changed = false;
}

void DataObserver::MarkChanged() {
  if (_changed) return;
  _changed = true;
  Changed.Raise(*this);
}

void DataObserver::OnAdded(IData& node) {
  node.Observe(*this);
  MarkChanged();
}

void DataObserver::Hold(Subscription subscription) {
  if (_subscriptions.size() == _subscriptions.capacity()) {
    // Those of nodes that have gone make room before the list grows.
    std::erase_if(_subscriptions, [](const Subscription& held) { return !held.IsSubscribed(); });
    _subscriptions.reserve(2 * _subscriptions.size() + 1);
  }
  _subscriptions.push_back(std::move(subscription));
}

}  // namespace Framework::Replication
