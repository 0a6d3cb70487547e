#pragma once

#include <string>
#include <vector>

#include "Engine/Interface/Button.h"

namespace Engine {

class Text;

// A widget that shows a value which the player can change.
template <class T>
class ValueWidget : public Selectable {
 public:
  T Value() const { return _value; }
  void SetValue(T value) {
    const T before = _value;
    SetValueWithoutNotify(value);
    if (_value != before) Changed.Raise(_value);
  }
  void SetValueWithoutNotify(T value) {
    _value = Limit(value);
    Show();
  }

  // Raised for whoever changed it.
  Signal<T> Changed;

  void OnEnabled() override {
    Selectable::OnEnabled();
    Show();
  }
  void OnAnimated() override { Show(); }

 protected:
  virtual T Limit(T value) const { return value; }
  virtual void Show() = 0;

  T _value = {};
};

// From left to right. "Fill" reaches from its parent's left edge to the value, where "Handle" stands.
class Slider : public ValueWidget<float>, public IDragHandler {
 public:
  float Min() const { return _min; }
  float Max() const { return _max; }
  // From 0 to 1.
  float NormalizedValue() const { return _max > _min ? (_value - _min) / (_max - _min) : 0; }

  void OnPointerDown(PointerEvent& event) override;
  void OnPotentialDrag(PointerEvent& event) override { event.UseDragThreshold = false; }
  void OnDrag(PointerEvent& event) override;
  static void DeclareFields(Framework::Fields<Slider> fields);

 private:
  float Limit(float value) const override;
  void Show() override;

  float _min = 0, _max = 1;
  bool _wholeNumbers = false;
  Ref<Object> _fill, _handle;
};

// Shows the object "On" or the object "Off".
class Toggle : public ValueWidget<bool>, public IPointerClickHandler {
 public:
  void OnPointerClick(PointerEvent& event) override;
  static void DeclareFields(Framework::Fields<Toggle> fields);

 private:
  void Show() override;

  Ref<Object> _on, _off;
};

// The value is the position of the choice, which "Label" shows. A click opens a list of buttons "Option_0"... that look
// like the dropdown itself.
class Dropdown : public ValueWidget<int>, public IPointerClickHandler {
 public:
  void OnPointerClick(PointerEvent& event) override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<Dropdown> fields);

 private:
  int Limit(int value) const override;
  void Show() override;
  void Open();
  void Close();

  std::vector<std::string> _options;
  Ref<Text> _label;
  Ref<Object> _list;
};

}  // namespace Engine
