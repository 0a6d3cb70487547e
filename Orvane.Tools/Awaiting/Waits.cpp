/*
 * Implements the wait for a trigger without a value, and the short forms that create a model and
 * hand it to the component in one step.
 */
#include "Orvane.Tools/Awaiting/Waits.h"

namespace Tools {

TriggerAwaitModel<void>::TriggerAwaitModel(const Trigger& trigger)
    : _called(trigger.OnCall.Listen(Framework::On<&TriggerAwaitModel::OnCall>(this))) {}

void TriggerAwaitModel<void>::Dispose() {
  _called = {};
  BaseAsyncDisposeModel<>::Dispose();
}

void TriggerAwaitModel<void>::OnCall() {
  // Ends the subscription before completing, since CallComplete may destroy this object, and a
  // further call must not complete it again.
  _called = {};
  CallComplete();
}

std::unique_ptr<IDisposeModel<>> CreateAwaitModel(const Trigger& trigger) {
  return std::make_unique<TriggerAwaitModel<>>(trigger);
}

IDisposeModel<>& WaitForTrue(AwaitComponent& component, const Property<bool>& property) {
  return WaitForValue(component, property, true);
}
IDisposeModel<>& WaitForFalse(AwaitComponent& component, const Property<bool>& property) {
  return WaitForValue(component, property, false);
}
// Unlike the waits for a property, this one can't be over at once, because it needs a new call.
IDisposeModel<>& WaitForTrigger(AwaitComponent& component, const Trigger& trigger) {
  return component.Create(CreateAwaitModel(trigger));
}

}  // namespace Tools
