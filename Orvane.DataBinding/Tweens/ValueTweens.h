#pragma once

#include <cstdint>

#include "Orvane.DataBinding/Tweens/Tween.h"

// Tweens by the kind of their value. A derived class writes it somewhere: OnCurrentValue.
namespace DataBinding {

// Beyond the ends where the factor is.
template <class V>
V Mix(const V& from, const V& to, float factor) {
  return from + (to - from) * factor;
}
Engine::Color Mix(const Engine::Color& from, const Engine::Color& to, float factor);
// Cut off towards zero, and at most MaxPrecisionLong.
std::int64_t Mix(std::int64_t from, std::int64_t to, float factor);
constexpr std::int64_t MaxPrecisionLong = 999'999'999'999'999;

template <class V>
class ValueTween : public TweenAnimation {
 public:
  V From{}, To{};

  const V& CurrentValue() const { return _currentValue; }

  static void DeclareFields(Framework::Fields<ValueTween> fields) {
    TweenAnimation::DeclareFields(fields);
    fields("From", &ValueTween::From);
    fields("To", &ValueTween::To);
  }

 protected:
  virtual V Evaluate(float factor) const { return Mix(_from, _to, factor); }
  virtual void OnCurrentValue(const V& value) = 0;

  void OnPlay(bool isInverted) override {
    _from = isInverted ? To : From;
    _to = isInverted ? From : To;
  }
  void OnPinPong() override { std::swap(_from, _to); }
  void Show(float factor) override { OnCurrentValue(_currentValue = Evaluate(factor)); }

  V _from{}, _to{};

 private:
  V _currentValue{};
};

using FloatTweenBase = ValueTween<float>;
using LongTweenBase = ValueTween<std::int64_t>;
using ColorTweenBase = ValueTween<Engine::Color>;
using Vector3TweenBase = ValueTween<Engine::Vector3>;

// Steps in the update, before layouts and scroll views look at what it writes.
class Vector2TweenBase : public ValueTween<Engine::Vector2> {
  bool UpdateInLate() const override { return false; }
};

// Bézier curves.
Engine::Vector3 SquareSplineDraw3D(const Engine::Vector3& start, const Engine::Vector3& first,
                                   const Engine::Vector3& finish, float time);
Engine::Vector3 CubicSplineDraw3D(const Engine::Vector3& start, const Engine::Vector3& first,
                                  const Engine::Vector3& second, const Engine::Vector3& finish, float time);
inline Engine::Vector3 LineMiddle(const Engine::Vector3& start, const Engine::Vector3& finish) {
  return (start + finish) / 2;
}

}  // namespace DataBinding
