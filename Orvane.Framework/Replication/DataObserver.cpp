#include "Orvane.Framework/Replication/DataObserver.h"

namespace Framework::Replication {

constinit thread_local int DataObserver::_runningCalls = 0;

struct DataObserver::HandlerCall {
  explicit HandlerCall(DataObserver& observer) : Observer(&observer), Outer(observer._innermostCall) {
    observer._innermostCall = this;
    ++_runningCalls;
  }
  ~HandlerCall() {
    --_runningCalls;
    if (Observer) Observer->_innermostCall = Outer;
  }

  DataObserver* Observer;  // null after a handler has deactivated or destroyed the observer
  HandlerCall* Outer;      // the call within which this one runs, or null
};

// Begins to watch a node and everything below it. Each value there counts as a change, because it is new to the
// observer. If the node was just added to a list or dictionary, that is one more change, and `moreChanges` is 1.
void DataObserver::Attach(IData& node, int moreChanges) {
  _foundLeaves = 0;
  node.Observe(*this);  // each leaf calls FindLeaf

  // Each leaf is a change of its own, as if its value had been set just now. But Changed is raised only once for all of
  // them, unless a handler calls CompleteChanges: then the next change raises it again.
  HandlerCall call(*this);  // its Observer becomes null if a handler destroys this object
  int changesLeft = _foundLeaves + moreChanges;
  while (changesLeft > 0 && call.Observer) {
    MarkChanged();
    --changesLeft;
  }
}

// A handler may deactivate or destroy the observer that has called it. The caller then finds HandlerCall::Observer
// null, and stops using the observer.
void DataObserver::AbandonCalls() {
  while (_innermostCall) {
    _innermostCall->Observer = nullptr;
    _innermostCall = _innermostCall->Outer;
  }
}

void DataObserver::Activate() {
  Attach(_data, /*moreChanges=*/0);
}

void DataObserver::Deactivate() {
  AbandonCalls();
  _subscriptions.clear();
  _changed = false;
}

void DataObserver::MarkChanged() {
  if (_changed) return;  // the handlers know already that something has changed
  _changed = true;

  HandlerCall call(*this);  // its Observer becomes null if a handler destroys this object
  try {
    Changed.Raise(*this);
  } catch (...) {
    // A handler has thrown an error, so perhaps none has called CompleteChanges. Do it here instead. Otherwise, the
    // observer would never raise Changed again.
    if (call.Observer) _changed = false;
    throw;
  }
}

void DataObserver::OnAdded(IData& node) {
  Attach(node, /*moreChanges=*/1);  // that an item was added is a change too, besides its leaves
}

void DataObserver::Hold(Subscription subscription) {
  // Nodes that were destroyed leave ended subscriptions behind. These are dropped whenever the list is full. It then
  // gets room for twice as many, so that this doesn't happen at every call.
  const bool isFull = _subscriptions.size() == _subscriptions.capacity();
  if (isFull) {
    std::erase_if(_subscriptions, [](const Subscription& held) { return !held.IsSubscribed(); });
    _subscriptions.reserve(2 * _subscriptions.size() + 1);
  }
  _subscriptions.push_back(std::move(subscription));
}

}  // namespace Framework::Replication
