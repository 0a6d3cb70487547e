#pragma once

#include <cstdint>

#include "Orvane.DataBinding/Tweens/Tween.h"

// A tween changes a value little by little (Tween.h). These are the base classes of tweens, one for each type of value.
// A derived class shows the value in OnCurrentValue.
namespace DataBinding {

// A factor of 0 gives `from`, 0.5 the middle, and 1 gives `to`. Factors below 0 or above 1 lead beyond them.
template <class V>
V Mix(const V& from, const V& to, float factor) {
  return from + (to - from) * factor;
}
Engine::Color Mix(const Engine::Color& from, const Engine::Color& to, float factor);
// Halfway from 1 to 4 is 2. The result is never above MaxPrecisionLong.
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
  // `factor` is 0 at the start and 1 at the end. A class may override this function, for example to follow a curve.
  virtual V Evaluate(float factor) const { return Mix(_from, _to, factor); }
  // Shows a new value.
  virtual void OnCurrentValue(const V& value) = 0;

  void OnPlay(bool isInverted) override {
    _from = isInverted ? To : From;
    _to = isInverted ? From : To;
  }
  void OnPinPong() override { std::swap(_from, _to); }
  void Show(float factor) override {
    _currentValue = Evaluate(factor);
    OnCurrentValue(_currentValue);
  }

  V _from{}, _to{};  // the ends of this run: From and To, or the other way round

 private:
  V _currentValue{};
};

using FloatTweenBase = ValueTween<float>;
using LongTweenBase = ValueTween<std::int64_t>;
using ColorTweenBase = ValueTween<Engine::Color>;
using Vector3TweenBase = ValueTween<Engine::Vector3>;

// Layouts and scroll views use the value later in the same frame, so it changes in Update, and not in LateUpdate.
class Vector2TweenBase : public ValueTween<Engine::Vector2> {
  bool UpdateInLate() const override { return false; }
};

// A Bézier curve, which is pulled towards the points between its ends. `time` is 0 at `start` and 1 at `finish`.
Engine::Vector3 SquareSplineDraw3D(const Engine::Vector3& start, const Engine::Vector3& first,
                                   const Engine::Vector3& finish, float time);
Engine::Vector3 CubicSplineDraw3D(const Engine::Vector3& start, const Engine::Vector3& first,
                                  const Engine::Vector3& second, const Engine::Vector3& finish, float time);
inline Engine::Vector3 LineMiddle(const Engine::Vector3& start, const Engine::Vector3& finish) {
  return (start + finish) / 2;
}

}  // namespace DataBinding
