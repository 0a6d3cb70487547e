#pragma once

#include <algorithm>
#include <memory>
#include <string>

#include "Engine/Frames/Time.h"
#include "Engine/Geometry/Curve.h"
#include "Engine/Objects/Object.h"
#include "Zendrik.Scripts/World/Scenarios/Scenario.h"

namespace Engine {
class Animator;
}

// Changes a value smoothly, such as the position of an object. An evaluator (IEvaluate) says which value belongs to
// which progress, and a changer (IValueChanger) writes this value to the object. ChangeBetweenScenario does this in
// each frame:
//
//   sequence.Enqueue<ChangeBetweenScenario<Vector3>>(std::make_shared<TransformPositionChanger>(chest), 0.4f,
//                                                    std::make_shared<Vector3Lerp>(from, to), true);
namespace Zendrik::Game {

inline float ProgressOf(float time, float duration) {
  return duration > 0 ? std::clamp(time / duration, 0.0f, 1.0f) : 1;
}

// Says which value is reached at a progress from 0 to 1.
template <class T>
class IEvaluate {
 public:
  virtual ~IEvaluate() = default;
  virtual T Evaluate(float progress) = 0;
};

// Reads and changes one value of an object, such as its position.
template <class T>
class IValueChanger {
 public:
  virtual ~IValueChanger() = default;

  // Returns false if the object has been destroyed.
  virtual bool Enable() const = 0;
  virtual T Value() const = 0;
  virtual void SetValue(const T& value) = 0;
  // Called when a scenario is ended early. From then on, the object isn't changed any more.
  virtual void ForceDestroy() {}
};

template <class T>
class LinearLerp : public IEvaluate<T> {
 public:
  LinearLerp(const T& from, const T& to) : _from(from), _to(to) {}

  T Evaluate(float progress) override { return Engine::Lerp(_from, _to, std::clamp(progress, 0.0f, 1.0f)); }

 private:
  T _from, _to;
};
using FloatLerp = LinearLerp<float>;
using Vector3Lerp = LinearLerp<Engine::Vector3>;

// Turns the shorter way round.
class QuaternionLerp : public IEvaluate<Engine::Rotation> {
 public:
  QuaternionLerp(const Engine::Rotation& from, const Engine::Rotation& to) : _from(from), _to(to) {}

  Engine::Rotation Evaluate(float progress) override;

 private:
  Engine::Rotation _from, _to;
};

// Changes the speed of a movement by a curve, so that it can start slowly, for example. If `restoreProgress` is true, a
// new movement goes on at the place on the curve that the old one has reached. So when a character's walk gets longer,
// the character keeps its speed.
template <class T>
class CurveLerp : public IEvaluate<T> {
 public:
  CurveLerp() = default;
  CurveLerp(Engine::Curve curve, std::shared_ptr<IEvaluate<T>> base)
      : _curve(std::move(curve)), _base(std::move(base)) {}

  void Initialize(Engine::Curve curve, std::shared_ptr<IEvaluate<T>> base, bool restoreProgress) {
    _curve = std::move(curve);
    _base = std::move(base);
    if (restoreProgress) _offset = _reached;
  }
  // The next movement begins at the start of the curve.
  void ResetLocals() { _reached = _offset = 0; }
  float RemainingProgress() const { return 1 - _reached; }

  T Evaluate(float progress) override {
    // A movement that goes on from an earlier one doesn't begin at the start of the curve, but at the place _offset.
    _reached = _offset + std::clamp(progress, 0.0f, 1.0f) * (1 - _offset);
    return _base->Evaluate(_curve.At(_reached));
  }

 private:
  Engine::Curve _curve;
  std::shared_ptr<IEvaluate<T>> _base;
  // Two places on the curve, from 0 to 1: how far the movement has got, and where it has begun.
  float _reached = 0, _offset = 0;
};

// If `breakTime` is above 0, the scenario finishes after that many seconds, instead of after `duration`.
template <class T>
class ChangeBetweenScenario : public Scenario {
 public:
  ChangeBetweenScenario(std::shared_ptr<IValueChanger<T>> changer, float duration, std::shared_ptr<IEvaluate<T>> lerp,
                        bool needWait, float breakTime = -1)
      : Scenario(needWait),
        _changer(std::move(changer)),
        _lerp(std::move(lerp)),
        _duration(duration),
        _breakTime(breakTime > 0 ? breakTime : duration) {}

  void Start() override { _time = 0; }
  bool EvaluateTick() override {
    if (!_changer || !_changer->Enable()) return true;  // the target has been destroyed
    _time += Engine::Time::Delta();
    _changer->SetValue(_lerp->Evaluate(ProgressOf(_time, _duration)));
    return _time >= _breakTime;
  }
  void ForceDestroy() override {
    const auto changer = std::exchange(_changer, nullptr);
    if (changer) changer->ForceDestroy();
  }
  void SpeedUp() override { _time = _breakTime; }

 private:
  std::shared_ptr<IValueChanger<T>> _changer;
  std::shared_ptr<IEvaluate<T>> _lerp;
  float _duration, _breakTime;
  float _time = 0;
};

template <class T>
class TransformChanger : public IValueChanger<T> {
 public:
  explicit TransformChanger(Engine::Ref<Engine::Object> transform) : Transform(transform) {}

  Engine::Ref<Engine::Object> Transform;

  bool Enable() const override { return static_cast<bool>(Transform); }
  void ForceDestroy() override { Transform = nullptr; }
};

struct TransformPositionChanger : TransformChanger<Engine::Vector3> {
  using TransformChanger::TransformChanger;
  Engine::Vector3 Value() const override { return Transform->Position(); }
  void SetValue(const Engine::Vector3& value) override { Transform->SetPosition(value); }
};
struct TransformRotationChanger : TransformChanger<Engine::Rotation> {
  using TransformChanger::TransformChanger;
  Engine::Rotation Value() const override { return Transform->Rotation(); }
  void SetValue(const Engine::Rotation& value) override { Transform->SetRotation(value); }
};

// The parameter "Move", for example, moves the legs of the character.
class AnimatorFloatChanger : public IValueChanger<float> {
 public:
  AnimatorFloatChanger(Engine::Ref<Engine::Animator> animator, std::string parameter)
      : _animator(animator), _parameter(std::move(parameter)) {}

  bool Enable() const override { return static_cast<bool>(_animator); }
  float Value() const override;
  void SetValue(const float& value) override;
  void ForceDestroy() override { _animator = nullptr; }

 private:
  Engine::Ref<Engine::Animator> _animator;
  std::string _parameter;
};

}  // namespace Zendrik::Game
