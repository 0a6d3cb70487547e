#pragma once

#include <string>
#include <vector>

#include "Engine/Interface/Button.h"

namespace Engine {

class Text;

// The base of widgets by which the player changes a value, such as Slider.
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

  Signal<T> Changed;

  void OnEnabled() override {
    Selectable::OnEnabled();
    Show();
  }
  void OnAnimated() override { Show(); }

 protected:
  // Returns the value that is allowed and nearest to this one: 10 for 12 if the slider ends at 10.
  virtual T Limit(T value) const { return value; }
  virtual void Show() = 0;

  T _value = {};
};

// A bar on which the player chooses a number, with the smallest on the left. The object `Fill` fills the bar up to the
// value, and the object `Handle` marks the value.
class Slider : public ValueWidget<float>, public IDragHandler {
 public:
  float Min() const { return _min; }
  float Max() const { return _max; }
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

// A switch. It shows the object `On` or the object `Off`, and each click changes it.
class Toggle : public ValueWidget<bool>, public IPointerClickHandler {
 public:
  void OnPointerClick(PointerEvent& event) override;
  static void DeclareFields(Framework::Fields<Toggle> fields);

 private:
  void Show() override;

  Ref<Object> _on, _off;
};

// Lets the player choose one of several texts. The value is the number of the chosen text, and `Label` shows it. A
// click opens a list of buttons with the names "Option_0", "Option_1" and so on, which look like the dropdown itself.
class Dropdown : public ValueWidget<int>, public IPointerClickHandler {
 public:
  void OnPointerClick(PointerEvent& event) override;
  void OnDisabled() override;
  static void DeclareFields(Framework::Fields<Dropdown> fields);

 private:
  int Limit(int value) const override;
  void Show() override;
  void AddOption(Object& list, std::size_t number, float height);
  void Open();
  void Close();

  std::vector<std::string> _options;
  Ref<Text> _label;
  Ref<Object> _list;
};

}  // namespace Engine
