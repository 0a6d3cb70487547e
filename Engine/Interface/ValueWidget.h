#pragma once

#include "Engine/Log/Log.h"
#include "Engine/Objects/Component.h"

namespace Engine {

// A widget that shows a value which the player can change.
template <class T>
class ValueWidget : public Component {
 public:
  T Value() const { return _value; }
  void SetValue(T value) {
    if (std::exchange(_value, value) != value) Changed.Raise(value);
  }

  // Raised for whoever changed it.
  Signal<T> Changed;

 private:
  T _value = {};
};

class Slider : public ValueWidget<float> {};
class Toggle : public ValueWidget<bool> {};
// The value is the position of the choice.
class Dropdown : public ValueWidget<int> {};

}  // namespace Engine
