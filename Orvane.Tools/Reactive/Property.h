#pragma once

#include <utility>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Tools/Reactive/Equality.h"

namespace Tools {

// A value that calls its observers when it changes:
//
//   Property<int> Level{1};
//   _changed = model.Level.Changed.Listen(On<&Screen::ShowLevel>(this));
//   model.Level.SetValue(2);   // calls ShowLevel(1, 2)
//
// Observers get a const Property: they can read it and subscribe, but not change it.
template <class T>
class Property {
 public:
  explicit Property(T value = {}) : _value(std::move(value)) {}

  const T& Value() const { return _value; }
  void SetValue(T value) {
    const bool differs = !AreEqual(_value, value);
    Store(std::move(value), differs);
  }
  // Raises Changed even if the value is the same as before.
  void SetValueWithCallChanged(T value) { Store(std::move(value), /*raisesChanged=*/true); }

  // Raised with the old and the new value.
  mutable Framework::Event<const T&, const T&> Changed;

 private:
  void Store(T value, bool raisesChanged) {
    std::swap(_value, value);  // `value` is the old value from here on
    if (!raisesChanged || Changed.SubscriberCount() == 0) return;

    // A handler may set the property again or destroy it. All handlers still get the value of this change.
    const T current = _value;
    Changed.Raise(value, current);
  }

  T _value;
};

}  // namespace Tools
