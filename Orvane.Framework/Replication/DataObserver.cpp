#include "Orvane.Framework/Replication/DataObserver.h"

namespace Framework::Replication {

constinit thread_local int DataObserver::_running = 0;

struct DataObserver::Reports {
  explicit Reports(DataObserver& observer) : Observer(&observer), Outer(std::exchange(observer._reports, this)) {
    ++_running;
  }
  ~Reports() {
    --_running;
    if (Observer) Observer->_reports = Outer;
  }

  DataObserver* Observer;  // null once it has been deactivated or destroyed
  Reports* Outer;
};

void DataObserver::Attach(IData& node, int moreReports) {
  _foundLeaves = 0;
  node.Observe(*this);
  Reports reports(*this);
  for (int left = _foundLeaves + moreReports; left > 0 && reports.Observer; --left) MarkChanged();
}

void DataObserver::EndReports() {
  for (; _reports; _reports = _reports->Outer) _reports->Observer = nullptr;
}

void DataObserver::Activate() {
  Attach(_data, 0);
}

void DataObserver::Deactivate() {
  EndReports();
  _subscriptions.clear();
  _changed = false;
}

void DataObserver::MarkChanged() {
  if (_changed) return;
  _changed = true;
  Reports reports(*this);
  try {
    Changed.Raise(*this);
  } catch (...) {
    // Nobody would complete this batch, and no later change would be reported.
    if (reports.Observer) _changed = false;
    throw;
  }
}

void DataObserver::OnAdded(IData& node) {
  Attach(node, 1);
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
