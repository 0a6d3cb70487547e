#pragma once

#include <string>

#include "Orvane.DataBinding/Tweens/ValueTweens.h"

namespace Engine {
class Text;
}

// A number that counts in a text: the "Label", or the one on the tween's object. Inverted, it counts the same way.
// NumberFormat.h has the patterns.
namespace DataBinding {

template <class V>
class CounterTween : public ValueTween<V> {
 public:
  Ref<Engine::Text> Label;
  std::string Format;

  // Counts on from a tenth of the way past the last end.
  void SetDataAndPlay(V newToValue, bool immediately);

  static void DeclareFields(Framework::Fields<CounterTween> fields);

 protected:
  // The format is a text with "{0}" for the number.
  virtual std::string TextOf(V value) const;

 private:
  void OnPlay(bool) override { ValueTween<V>::OnPlay(false); }
  void OnCurrentValue(const V& value) override;
};
extern template class CounterTween<float>;
extern template class CounterTween<std::int64_t>;

class FloatCounterAnimation : public CounterTween<float> {};
class LongCounterAnimation : public CounterTween<std::int64_t> {};

// Its format is the pattern of the number alone, and counts where there is no StringFormat.
class CounterAnimation : public CounterTween<float> {
 public:
  std::string StringFormat;
  std::string GroupSeparator = ",", DecimalSeparator = ".";
  bool ToInt = false;

  static void DeclareFields(Framework::Fields<CounterAnimation> fields);

 private:
  std::string TextOf(float value) const override;
};

}  // namespace DataBinding
