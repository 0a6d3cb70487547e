#pragma once

#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/Triggers/TriggerDescription.h"

namespace Zendrik::Shared {

// Checks a trigger for one player, between Attach and Detach. Fire is raised when the condition is met. While it stays
// met, Fire is raised again whenever something changes on which the condition depends.
//
// If the condition is already met at the beginning, Fire is raised within Attach. So subscribe to it before.
//
// A handler of Fire may call Detach. It may also remove the trigger from the collection that holds it, but it must not
// destroy the trigger in any other way.
struct TriggerData : CompositeData {
  TriggerData(IUser& user, const TriggerDescription& trigger) : User(user), Trigger(trigger) {}

  IUser& User;
  const TriggerDescription& Trigger;
  Framework::Event<IUser&, const TriggerDescription&> Fire;

  virtual void Attach() {}
  virtual void Detach() {}
  // Lets a trigger that counts something begin at 0 again.
  virtual void Reset() {}
  // Returns whether the condition is met now.
  virtual bool Check() = 0;
  // Lets code search a trigger for parts of a certain kind (Composites.h).
  virtual void ForEachChild(FunctionRef<void(const TriggerData&)>) const {}

 protected:
  void CallFire() { Fire.Raise(User, Trigger); }
  void FireIfMet() {
    if (Check()) CallFire();
  }
};

}  // namespace Zendrik::Shared
