#pragma once

#include <functional>
#include <vector>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Classes/Methods.h"
#include "Engine/Objects/Object.h"
#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Promises/Cancellation.h"

// A tween is a component that changes one value of its object little by little, such as the size, the position or a
// colour. This one lets an object grow from 80 % to its full size in 0.2 s of game time:
//
//   "ScaleAnimation": { "From": 0.8, "To": 1, "Duration": 0.2, "AutoPlay": true }
//
// Most tweens are listed in TransformTweens.h, LookTweens.h and CounterTweens.h.
namespace DataBinding {

using Engine::Ref;

// What single tweens and groups of tweens have in common.
class BaseTweenAnimation : public Engine::Component {
 public:
  virtual bool IsPlaying() const = 0;
  // Shows the value that belongs to a time, in seconds after the start. The tween neither starts nor stops by this.
  virtual void SetCurrentTime(float time) = 0;
  // Both functions play the tween from its beginning, even if it is playing already: Play goes from From to To, and
  // PlayInvert from To to From. If `immediately` is set, the end is shown and the run has finished before they return.
  virtual void Play(bool immediately = false) = 0;
  virtual void PlayInvert(bool immediately = false) = 0;
  void Play(bool forward, bool immediately) { forward ? Play(immediately) : PlayInvert(immediately); }
  // Stops, and leaves the value as it is now. The callbacks of AddOnFinish aren't called, and are forgotten.
  virtual void Stop() = 0;
  virtual void StopAndReset() = 0;

  static void DeclareMethods(Engine::Methods<BaseTweenAnimation> methods);
};

// The base of all single tweens. It keeps the time; what is shown at each moment is up to the class derived from it.
class TweenAnimation : public BaseTweenAnimation {
 public:
  float Duration = 0;             // how many seconds it takes from one end to the other
  float Delay = 0, EndDelay = 0;  // seconds to wait before and after that
  Engine::Curve Curve = Engine::Curve::Ease();
  bool AutoPlay = false, Loop = false;
  bool PinPong = false;  // goes to the end and back to the start

  // Raised when a run has finished, after the callbacks of AddOnFinish. A tween that loops doesn't finish by itself.
  Framework::Event<> Complete;

  bool IsPlaying() const override { return _isPlaying; }
  bool IsComplete() const { return _isComplete; }
  float CountTotalDuration() const { return Delay + Duration + EndDelay; }
  // Calls `callback` once, when the tween finishes next.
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
  // Each frame has two steps: first the Update of all components, and then their LateUpdate. Returns true if the tween
  // changes its value in LateUpdate, and false if it does so in Update.
  virtual bool UpdateInLate() const { return true; }
  // The value goes from From to To, or the other way if `isInverted` is set.
  virtual void OnPlay(bool isInverted) = 0;
  // From now on, the value goes in the other direction.
  virtual void OnPinPong() = 0;
  // `factor` is 0 at the start and 1 at the end. Some curves go a bit below 0 or above 1.
  virtual void Show(float factor) = 0;
  virtual void OnEndPlay() {}

 private:
  enum class Phase { None, StartDelay, Animation, EndDelay };

  void PlayBase(bool immediately);
  void RestartTime();
  void ProcessUpdate();
  void EndPlay(bool jumpedToEnd);
  void TurnForward();
  void ShowPresent() { Show(Curve.At(Duration > 0 ? _counter / Duration : 1)); }

  Phase _phase = Phase::None;
  float _counter = 0;       // the seconds since this way began
  float _delayCounter = 0;  // the seconds that are left of the present delay
  double _updateTs = -1;    // the game time of the last update
  bool _isPlaying = false, _isComplete = false;
  bool _isReturning = false;  // true on the way back of PinPong
  std::vector<std::function<void()>> _finishCallbacks;
};

// Plays several tweens at once. Each has its own duration and delays. If "Group" is empty, the members are all tweens
// on the group's object and the objects below it.
class TweenAnimationGroup : public BaseTweenAnimation {
 public:
  std::vector<Ref<TweenAnimation>> Group;

  // The longest Duration of all members, without their delays. Throws an InvalidOperationError if the group is empty.
  float Duration() const;
  void SetDuration(float duration);
  // Counts the delays too. If several take equally long, returns the first. Throws an IndexError if the group is empty.
  TweenAnimation& FindLongest() const;
  // Completes when no member plays any more. It also completes if the token is cancelled, but then the members play on.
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

// Lets other code do something in each frame after the Update of all components.
class TweeUpdateManager : public Engine::Component {
 public:
  Framework::Event<> OnLateUpdate;

  void LateUpdate() override { OnLateUpdate.Raise(); }
};

}  // namespace DataBinding
