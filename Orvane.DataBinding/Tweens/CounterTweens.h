#pragma once

#include <string>

#include "Orvane.DataBinding/Tweens/ValueTweens.h"

namespace Engine {
class Text;
}

// Tweens that let a number count up or down in a text, such as the player's money after a prize:
//
//   "Text": {}, "LongCounterAnimation": { "Format": "{0:N0}", "Duration": 0.4 }
//
// The text is the one on the tween's own object, unless "Label" names another. NumberFormat.h explains formats.
namespace DataBinding {

template <class V>
class CounterTween : public ValueTween<V> {
 public:
  Ref<Engine::Text> Label;
  std::string Format;

  // Counts from its last target to a new one: from 100 to 200, it begins at about 110.
  void SetDataAndPlay(V newToValue, bool immediately);

  static void DeclareFields(Framework::Fields<CounterTween> fields);

 protected:
  // Format has "{0}" where the number belongs.
  virtual std::string TextOf(V value) const;

 private:
  // A counter always goes from `From` to `To`. PlayInvert, which plays other tweens backwards, makes no difference.
  void OnPlay(bool) override { ValueTween<V>::OnPlay(/*isInverted=*/false); }
  void OnCurrentValue(const V& value) override;
};
extern template class CounterTween<float>;
extern template class CounterTween<std::int64_t>;

class FloatCounterAnimation : public CounterTween<float> {};
class LongCounterAnimation : public CounterTween<std::int64_t> {};

// A counter that can have its own separators. StringFormat is a text with "{0}" for the number. If it is empty, the
// text is only the number, and Format is its pattern, such as "N0".
class CounterAnimation : public CounterTween<float> {
 public:
  std::string StringFormat;
  std::string GroupSeparator = ",", DecimalSeparator = ".";
  bool ToInt = false;  // cuts off the decimals

  static void DeclareFields(Framework::Fields<CounterAnimation> fields);

 private:
  std::string TextOf(float value) const override;
};

}  // namespace DataBinding
