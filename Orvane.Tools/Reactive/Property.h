#pragma once

#include <utility>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Tools/Reactive/Equality.h"

namespace Tools {

// A value that tells its observers when it changes. Observers are handed a const Property: they read and subscribe.
//
//   Property<int> Level{1};
//   _changed = model.Level.Changed.Listen(On<&Screen::ShowLevel>(this));  // called with the old and the new value
template <class T>
class Property {
 public:
  explicit Property(T value = {}) : _value(std::move(value)) {}

  const T& Value() const { return _value; }
  // Always stores the value; observers hear of it when it differs from the old one.
  void SetValue(T value) {
    const bool differs = !AreEqual(_value, value);
    Store(std::move(value), differs);
  }
  // Observers hear of it in any case.
  void SetValueWithCallChanged(T value) { Store(std::move(value), true); }

  // Old and new value.
  mutable Framework::Event<const T&, const T&> Changed;

 private:
  void Store(T value, bool tells) {
    std::swap(_value, value);
    if (!tells || Changed.SubscriberCount() == 0) return;
    // Handlers may write again, or destroy this property.
    const T current = _value;
    Changed.Raise(value, current);
  }

  T _value;
};

}  // namespace Tools
