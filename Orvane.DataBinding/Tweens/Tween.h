#pragma once

#include <functional>
#include <vector>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Classes/Methods.h"
#include "Engine/Objects/Object.h"
#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Promises/Cancellation.h"

// A tween takes one value from a start to an end in game time, along a curve:
//
//   "ScaleAnimation": { "From": 0.8, "To": 1, "Duration": 0.2, "AutoPlay": true }
//
// ValueTweens.h has the kinds of values, TransformTweens.h and LookTweens.h what they are written to.
namespace DataBinding {

using Engine::Ref;

class BaseTweenAnimation : public Engine::Component {
 public:
  virtual bool IsPlaying() const = 0;
  // Shows that moment at once; whether it plays stays as it is.
  virtual void SetCurrentTime(float time) = 0;
  // From the beginning, whatever it is doing. Immediately: it is at its end, and finishes, inside the call.
  virtual void Play(bool immediately = false) = 0;
  virtual void PlayInvert(bool immediately = false) = 0;
  void Play(bool forward, bool immediately) { forward ? Play(immediately) : PlayInvert(immediately); }
  // Where it is; its finish callbacks are dropped.
  virtual void Stop() = 0;
  // And shows the start.
  virtual void StopAndReset() = 0;

  static void DeclareMethods(Engine::Methods<BaseTweenAnimation> methods);
};

class TweenAnimation : public BaseTweenAnimation {
 public:
  float Duration = 0;  // of one leg, in seconds
  float Delay = 0, EndDelay = 0;
  Engine::Curve Curve = Engine::Curve::Ease();
  bool AutoPlay = false, Loop = false;
  bool PinPong = false;  // there and back

  // Raised when a run finishes, after the callbacks; never while it loops.
  Framework::Event<> Complete;

  bool IsPlaying() const override { return _isPlaying; }
  bool IsComplete() const { return _isComplete; }
  float CountTotalDuration() const { return Delay + Duration + EndDelay; }
  // For the next finish alone.
  void AddOnFinish(std::function<void()> callback) { _finishCallbacks.push_back(std::move(callback)); }

  using BaseTweenAnimation::Play;
  void SetCurrentTime(float time) override;
  void Play(bool immediately = false) override;
  void PlayInvert(bool immediately = false) override;
  void Stop() override;
  void StopAndReset() override;

  void OnStarted() override;
  void Update() override;
  void LateUpdate() override;
  void OnDestroyed() override { Stop(); }
  static void DeclareFields(Framework::Fields<TweenAnimation> fields);

 protected:
  virtual bool UpdateInLate() const { return true; }
  // Takes the authored ends as those of the run.
  virtual void OnPlay(bool isInverted) = 0;
  // Exchanges the ends of the run.
  virtual void OnPinPong() = 0;
  // Writes the value for what the curve gives, which may lie outside 0 to 1.
  virtual void Show(float factor) = 0;
  virtual void OnEndPlay() {}

 private:
  enum class Phase { None, StartDelay, Animation, EndDelay };

  void PlayBase(bool immediately);
  void BeginPass();
  void ProcessUpdate();
  void EndPlay(bool immediately);
  void TurnForward();
  void ShowPresent() { Show(Curve.At(Duration > 0 ? _counter / Duration : 1)); }

  Phase _phase = Phase::None;
  float _counter = 0, _delayCounter = 0;
  double _updateTs = -1;
  bool _isPlaying = false, _isComplete = false;
  bool _isReturning = false;
  std::vector<std::function<void()>> _finishCallbacks;
};

// Every member runs on its own clock. Without a list, the members are all tweens on the object and below it.
class TweenAnimationGroup : public BaseTweenAnimation {
 public:
  std::vector<Ref<TweenAnimation>> Group;

  // The longest of a member, without its delays. Like FindLongest it throws for an empty group.
  float Duration() const;
  void SetDuration(float duration);
  // With its delays; the first of equals.
  TweenAnimation& FindLongest() const;
  // Ends when the group no longer plays, or quietly when it is called off.
  Framework::Awaiter<> PlayAsync(Framework::CancellationToken token = {});

  using BaseTweenAnimation::Play;
  bool IsPlaying() const override;
  void SetCurrentTime(float time) override;
  void Play(bool immediately = false) override;
  void PlayInvert(bool immediately = false) override;
  void Stop() override;
  void StopAndReset() override;

  static constexpr Framework::Members<&TweenAnimationGroup::Group> DeclareFields{};

 private:
  std::vector<TweenAnimation*> Members() const;
};

class TweeUpdateManager : public Engine::Component {
 public:
  Framework::Event<> OnLateUpdate;

  void LateUpdate() override { OnLateUpdate.Raise(); }
};

}  // namespace DataBinding
