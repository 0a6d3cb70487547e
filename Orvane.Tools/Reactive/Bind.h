#pragma once

#include "Orvane.Tools/Reactive/Property.h"

namespace Tools {

// Calls the handler at once, and then whenever the property changes, for as long as the returned Subscription exists. A
// handler gets the old and the new value; at the first call, both are the current one.
template <class T>
[[nodiscard]] Framework::Subscription Bind(const Property<T>& property,
                                           std::type_identity_t<Framework::Handler<const T&, const T&>> handler) {
  const T value = property.Value();
  handler(value, value);
  return property.Changed.Listen(handler);
}

}  // namespace Tools
