#pragma once

#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Replication/Data.h"

namespace Framework::Replication {

// Tells when anything changes in a node of the data tree or below it, also in items that are added later. It raises
// Changed at the first change, and then stays silent until CompleteChanges is called:
//
//   DataObserver observer(user.Buildings);
//   observer.Changed.Subscribe(...);
//   observer.Activate();                     // raises Changed, because the values that exist already count as changes
//   user.Buildings[mine].Grade.SetValue(2);  // raises nothing: it is still the same batch of changes
//   observer.CompleteChanges();
//   user.Buildings[mine].Grade.SetValue(3);  // raises Changed
//
// When Activate is called, the node must exist. It may be destroyed before its observer.
class DataObserver {
 public:
  explicit DataObserver(IData& data) : _data(data) {}
  ~DataObserver() { EndReports(); }

  // Raised at once, inside the call that changes the tree. A handler may deactivate or destroy the observer.
  Event<DataObserver&> Changed;

  // Begins to watch the node. If a handler calls CompleteChanges each time, Changed is raised once for each leaf that
  // exists already.
  void Activate();
  void Deactivate();
  // Ends the batch: the next change raises Changed again.
  void CompleteChanges() { _changed = false; }
  // Returns true if something has changed since CompleteChanges was last called.
  bool HasChanged() const { return _changed; }
  // Returns true if any observer on this thread is calling its handlers right now.
  static bool IsReporting() { return _running > 0; }

  // The nodes call these in IData::Observe, to tell what has to be watched: each leaf counts itself with FindLeaf, and
  // each event that tells of a change is passed to Watch. Collections call OnAdded for every item that is added later.
  void FindLeaf() { ++_foundLeaves; }
  void OnAdded(IData& node);
  // Keeps a subscription until the observer is deactivated.
  void Hold(Subscription subscription);
  // Treats it as a change whenever the event is raised.
  template <class... Args>
  void Watch(Event<Args...>& event) {
    Hold(event.Listen({this, [](void* observer, Args...) { static_cast<DataObserver*>(observer)->MarkChanged(); }}));
  }

 private:
  // A call in which this observer is calling handlers.
  struct Reports;
  static constinit thread_local int _running;  // how many Reports there are on this thread

  void MarkChanged();
  // Begins to watch a node and everything below it. Then counts one change for each leaf found there, and as many more
  // as `moreReports` says. Stops early if a handler deactivates or destroys the observer.
  void Attach(IData& node, int moreReports);
  // Tells all running Reports that they must not use the observer any more.
  void EndReports();

  IData& _data;
  bool _changed = false;
  int _foundLeaves = 0;
  // The innermost of the running Reports: while a handler is called, it may cause a further change. Null if none runs.
  Reports* _reports = nullptr;
  std::vector<Subscription> _subscriptions;
};

}  // namespace Framework::Replication
