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
  ~DataObserver() { AbandonCalls(); }

  // Raised before the function that changes something has returned. A handler may deactivate or destroy the observer.
  Event<DataObserver&> Changed;

  // Each value that exists already counts as a change, so Changed is raised at once. If a handler calls
  // CompleteChanges, Changed is raised again for the next value, and so on.
  void Activate();
  void Deactivate();
  // Ends the batch: the next change raises Changed again.
  void CompleteChanges() { _changed = false; }
  bool HasChanged() const { return _changed; }  // since the last CompleteChanges
  // True while any observer on this thread calls its handlers. A function that handlers must not call can check this.
  static bool IsReporting() { return _runningCalls > 0; }

  // The nodes of the data tree call these functions, to tell the observer what there is to watch. A node with a single
  // value calls FindLeaf once, and passes the event that tells of its changes to Watch. A list or dictionary calls
  // OnAdded for each item that is added later.
  void FindLeaf() { ++_foundLeaves; }
  void OnAdded(IData& node);
  // Keeps a subscription until the observer is deactivated.
  void Hold(Subscription subscription);
  // It counts as a change whenever this event is raised.
  template <class... Args>
  void Watch(Event<Args...>& event) {
    Hold(event.Listen({this, [](void* observer, Args...) { static_cast<DataObserver*>(observer)->MarkChanged(); }}));
  }

 private:
  // Exists while the handlers are called. It notes whether one of them has deactivated or destroyed the observer.
  struct HandlerCall;
  static constinit thread_local int _runningCalls;  // how many of them there are on this thread

  void MarkChanged();
  void Attach(IData& node, int moreChanges);
  void AbandonCalls();

  IData& _data;
  bool _changed = false;
  int _foundLeaves = 0;
  // The call of the handlers that runs at the moment, or null. A handler can cause another change, and then several
  // calls run within each other. This is the innermost one.
  HandlerCall* _innermostCall = nullptr;
  std::vector<Subscription> _subscriptions;
};

}  // namespace Framework::Replication
