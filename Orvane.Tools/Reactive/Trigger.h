#pragma once

#include "Orvane.Framework/Events/Event.h"

namespace Tools {

// Something that happens, with what it has to say. It keeps nothing: who subscribes later hears only later calls.
// Observers are handed a const trigger.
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
