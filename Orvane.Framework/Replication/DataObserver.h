#pragma once

#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Replication/Data.h"

namespace Framework::Replication {

// Watches a node with everything below it, now and later, and reports once for each batch of changes:
//
//   DataObserver observer(user.Buildings);
//   observer.Changed.Subscribe(...);
//   observer.Activate();         // reports each leaf that is there, too
//   ...
//   observer.CompleteChanges();  // the next change will be reported again
//
// Nodes may go before their observer; the one it was made for has to be there when it is activated.
class DataObserver {
 public:
  explicit DataObserver(IData& data) : _data(data) {}
  ~DataObserver() { EndReports(); }

  // Raised inside the operation that changes the tree, when the observer has done its part: a handler may destroy it.
  Event<DataObserver&> Changed;

  void Activate();
  void Deactivate();
  void CompleteChanges() { _changed = false; }
  bool HasChanged() const { return _changed; }
  // Whether any of them is calling its handlers.
  static bool IsReporting() { return _running > 0; }

  // For the nodes, while they are observed.
  void FindLeaf() { ++_foundLeaves; }
  void OnAdded(IData& node);
  void Hold(Subscription subscription);
  // Reports whatever the event reports.
  template <class... Args>
  void Watch(Event<Args...>& event) {
    Hold(event.Listen({this, [](void* observer, Args...) { static_cast<DataObserver*>(observer)->MarkChanged(); }}));
  }

 private:
  struct Reports;
  static constinit thread_local int _running;

  void MarkChanged();
  // Watches the node, then reports each of its leaves and so many times more, until a handler ends the observer.
  void Attach(IData& node, int moreReports);
  void EndReports();

  IData& _data;
  bool _changed = false;
  int _foundLeaves = 0;
  Reports* _reports = nullptr;  // the innermost that runs
  std::vector<Subscription> _subscriptions;
};

}  // namespace Framework::Replication
