#pragma once

#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/Triggers/TriggerDescription.h"

namespace Zendrik::Shared {

// A trigger's state for one player. Its owner subscribes to Fire before it attaches, for a condition that holds already
// fires inside Attach. It fires at every report of its data while the condition holds, not only when it begins to.
//
// A handler may detach the trigger that is firing, and remove it from its collection, but not destroy it otherwise.
struct TriggerData : CompositeData {
  TriggerData(IUser& user, const TriggerDescription& trigger) : User(user), Trigger(trigger) {}

  IUser& User;
  const TriggerDescription& Trigger;
  Framework::Event<IUser&, const TriggerDescription&> Fire;

  virtual void Attach() {}
  virtual void Detach() {}
  // Starts counting again.
  virtual void Reset() {}
  virtual bool Check() = 0;
  // For the searches of Composites.h.
  virtual void ForEachChild(FunctionRef<void(const TriggerData&)>) const {}

 protected:
  void CallFire() { Fire.Raise(User, Trigger); }
  void FireIfMet() {
    if (Check()) CallFire();
  }
};

}  // namespace Zendrik::Shared
