#pragma once

#include "Orvane.Framework/Events/Event.h"

namespace Tools {

// Tells its observers that something has happened, with values that say more about it:
//
//   Trigger1<int> Hit;
//   _hit = model.Hit.OnCall.Listen(On<&Screen::ShowDamage>(this));
//   model.Hit.Call(20);   // calls ShowDamage(20)
//
// It keeps no value, so whoever subscribes later hears only of later calls. Observers get a const trigger: they can
// subscribe, but not call it.
template <class... T>
class BasicTrigger {
 public:
  void Call(T... values) { OnCall.Raise(values...); }

  mutable Framework::Event<const T&...> OnCall;
};

using Trigger = BasicTrigger<>;
template <class T>
using Trigger1 = BasicTrigger<T>;
template <class T1, class T2>
using Trigger2 = BasicTrigger<T1, T2>;

}  // namespace Tools
