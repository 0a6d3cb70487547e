#include "Orvane.DataBinding/Tweens/CounterTweens.h"

#include <algorithm>
#include <cmath>

#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/Behaviours/NumberFormat.h"
#include "Orvane.DataBinding/Binding/Behaviours.h"
#include "Orvane.Framework/Numbers/Convert.h"

namespace DataBinding {

// Counts from the last target to a new one. The first tenth of the way is skipped, so that the text changes at once.
template <class V>
void CounterTween<V>::SetDataAndPlay(V newToValue, bool immediately) {
  constexpr double skippedShare = 0.1f;  // slightly more than 0.1, so 11 of 100 numbers are skipped
  const double skipped = std::ceil(skippedShare * static_cast<double>(newToValue - this->To));
  this->From = this->To + static_cast<V>(Framework::ToInteger<std::int64_t>(skipped));
  this->To = newToValue;
  this->Play(immediately);
}

template <class V>
void CounterTween<V>::DeclareFields(Framework::Fields<CounterTween> fields) {
  Framework::MembersAfter<ValueTween<V>, &CounterTween::Label, &CounterTween::Format>()(fields);
}

template <class V>
std::string CounterTween<V>::TextOf(V value) const {
  return FormatText(Format, value);
}

template <class V>
void CounterTween<V>::OnCurrentValue(const V& value) {
  WidgetOf(*this, Label).SetText(TextOf(value));
}

template class CounterTween<float>;
template class CounterTween<std::int64_t>;

namespace {

const Engine::Register<FloatCounterAnimation, LongCounterAnimation, CounterAnimation> classes;

}  // namespace

void CounterAnimation::DeclareFields(Framework::Fields<CounterAnimation> fields) {
  using Self = CounterAnimation;
  Framework::MembersAfter<CounterTween, &Self::StringFormat, &Self::GroupSeparator, &Self::DecimalSeparator,
                          &Self::ToInt>()(fields);
}

std::string CounterAnimation::TextOf(float value) const {
  // StringFormat is a text with "{0}" for the number. Without it, the text is only the number.
  const auto textOf = [&](auto number) {
    if (!StringFormat.empty()) return FormatText(StringFormat, number);
    Separators separators;
    if (!GroupSeparator.empty()) separators.Group = GroupSeparator;
    if (!DecimalSeparator.empty()) separators.Decimal = DecimalSeparator;
    return FormatNumber(number, Format, separators);
  };
  if (!ToInt) return textOf(value);

  // ToInt stands for a number of 32 bits, so a larger one becomes the largest of these. But FormatText and FormatNumber
  // take all whole numbers as 64 bits.
  const double limited = std::clamp<double>(value, INT32_MIN, INT32_MAX);
  return textOf(Framework::ToInteger<std::int64_t>(limited));
}

}  // namespace DataBinding
