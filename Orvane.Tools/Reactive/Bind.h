#pragma once

#include "Orvane.Tools/Reactive/Property.h"

namespace Tools {

// Calls the handler at once, with the value as both the old and the new one, and then at every change for as long as
// the subscription lives.
template <class T>
[[nodiscard]] Framework::Subscription Bind(const Property<T>& property,
                                           std::type_identity_t<Framework::Handler<const T&, const T&>> handler) {
  const T value = property.Value();
  handler(value, value);
  return property.Changed.Listen(handler);
}

}  // namespace Tools
