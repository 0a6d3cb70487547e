#include "Orvane.DataBinding/Tweens/Tween.h"

#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Engine/Frames/Waits.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace DataBinding {
namespace {

const Engine::Register<TweenAnimationGroup, TweeUpdateManager> classes;

}  // namespace

void BaseTweenAnimation::DeclareMethods(Engine::Methods<BaseTweenAnimation> methods) {
  methods("Play", static_cast<void (BaseTweenAnimation::*)(bool)>(&BaseTweenAnimation::Play));
  methods("PlayInvert", &BaseTweenAnimation::PlayInvert);
  methods("Stop", &BaseTweenAnimation::Stop);
  methods("StopAndReset", &BaseTweenAnimation::StopAndReset);
}

void TweenAnimation::DeclareFields(Framework::Fields<TweenAnimation> fields) {
  using Self = TweenAnimation;
  Framework::Members<&Self::Duration, &Self::Delay, &Self::EndDelay, &Self::Curve, &Self::AutoPlay, &Self::Loop,
                     &Self::PinPong>()(fields);
}

void TweenAnimation::SetCurrentTime(float time) {
  _counter = std::max(std::min(time, Duration), 0.f);
  ShowPresent();
}

void TweenAnimation::Play(bool immediately) {
  OnPlay(/*isInverted=*/false);
  PlayBase(immediately);
}

void TweenAnimation::PlayInvert(bool immediately) {
  OnPlay(/*isInverted=*/true);
  PlayBase(immediately);
}

void TweenAnimation::Stop() {
  _finishCallbacks.clear();
  _phase = Phase::None;
  _isPlaying = false;
  TurnForward();
}

void TweenAnimation::StopAndReset() {
  Stop();
  OnPlay(/*isInverted=*/false);
  Show(Curve.At(0));
}

void TweenAnimation::OnStarted() {
  if (AutoPlay) Play();
}

void TweenAnimation::Update() {
  if (_isPlaying && !UpdateInLate()) ProcessUpdate();
}

void TweenAnimation::LateUpdate() {
  if (_isPlaying && UpdateInLate()) ProcessUpdate();
}

// Begins to play. The caller has already called OnPlay, which sets the direction: from From to To, or from To to From.
void TweenAnimation::PlayBase(bool immediately) {
  _isComplete = false;
  _isReturning = false;  // true when a tween with PinPong has reached its end and goes back to its start
  if (Duration <= 0 || immediately) {
    Show(Curve.At(1));  // the end
    return EndPlay(/*jumpedToEnd=*/true);
  }
  _isPlaying = true;
  RestartTime();
  ProcessUpdate();
}

// Called when the tween begins to play and, if it loops, each time it begins again.
void TweenAnimation::RestartTime() {
  _counter = 0;
  _delayCounter = Delay;
  _phase = Delay > 0 ? Phase::StartDelay : Phase::Animation;
}

// Does the step of one frame: waits, changes the value, or ends the run.
void TweenAnimation::ProcessUpdate() {
  // If Play was called earlier in this frame, it has already done this frame's step.
  const double now = Engine::Time::Now();
  if (_updateTs == now) return;
  _updateTs = now;

  const float delta = Engine::Time::Delta();
  if (_phase == Phase::StartDelay) {
    _delayCounter -= delta;
    if (_delayCounter <= 0) _phase = Phase::Animation;
  }

  // The tween has shown its last value in the frame before, so that the player can see it. Only now does the tween turn
  // round, begin again or finish.
  const bool hasArrived = _phase == Phase::Animation && _counter >= Duration;
  if (hasArrived) {
    if (PinPong && !_isReturning) {
      _counter = 0;
      _isReturning = true;
      OnPinPong();
    } else if (EndDelay > 0) {
      _phase = Phase::EndDelay;
      _delayCounter = EndDelay;
    } else {
      return EndPlay(/*jumpedToEnd=*/false);
    }
  }

  if (_phase == Phase::Animation) {
    _counter += delta;
    ShowPresent();
  } else if (_phase == Phase::EndDelay) {
    _delayCounter -= delta;
    if (_delayCounter <= 0) EndPlay(/*jumpedToEnd=*/false);
  }
}

// A tween with PinPong goes to its end and back, and may be on its way back now.
void TweenAnimation::TurnForward() {
  if (!_isReturning) return;
  _isReturning = false;
  OnPinPong();
}

// Called when the value has arrived at its end. If `jumpedToEnd` is set, Play has shown only the end, and even a tween
// that loops finishes.
void TweenAnimation::EndPlay(bool jumpedToEnd) {
  TurnForward();  // a tween with PinPong may be on its way back
  if (Loop && !jumpedToEnd) {
    Show(Curve.At(0));
    return RestartTime();
  }

  OnEndPlay();
  _phase = Phase::None;
  _isPlaying = false;
  for (const auto& callback : std::exchange(_finishCallbacks, {})) callback();
  _isComplete = !_isPlaying;  // a callback may have played the tween again
  Complete.Raise();           // this run has finished, even if a callback has begun the next one
}

std::vector<TweenAnimation*> TweenAnimationGroup::Members() const {
  if (Group.empty()) return Owner().FindAllInChildren<TweenAnimation>(Engine::Search::All);
  std::vector<TweenAnimation*> members;
  for (const Ref<TweenAnimation>& member : Group) {
    if (member) members.push_back(member.Get());
  }
  return members;
}

float TweenAnimationGroup::Duration() const {
  const std::vector<TweenAnimation*> members = Members();
  if (members.empty()) throw Framework::InvalidOperationError("The group has no tweens.");
  return std::ranges::max(members, {}, &TweenAnimation::Duration)->Duration;
}

void TweenAnimationGroup::SetDuration(float duration) {
  for (TweenAnimation* member : Members()) member->Duration = duration;
}

TweenAnimation& TweenAnimationGroup::FindLongest() const {
  const std::vector<TweenAnimation*> members = Members();
  if (members.empty()) throw Framework::IndexError();
  return **std::ranges::max_element(members, {}, &TweenAnimation::CountTotalDuration);
}

Framework::Awaiter<> TweenAnimationGroup::PlayAsync(Framework::CancellationToken token) {
  Play();
  do {
    co_await Engine::NextFrame();
  } while (!IsDestroyed() && IsPlaying() && !token.IsCancelled());
}

bool TweenAnimationGroup::IsPlaying() const {
  return std::ranges::any_of(Members(), &TweenAnimation::IsPlaying);
}

void TweenAnimationGroup::SetCurrentTime(float time) {
  for (TweenAnimation* member : Members()) member->SetCurrentTime(time);
}

void TweenAnimationGroup::Play(bool immediately) {
  for (TweenAnimation* member : Members()) member->Play(immediately);
}

void TweenAnimationGroup::PlayInvert(bool immediately) {
  for (TweenAnimation* member : Members()) member->PlayInvert(immediately);
}

void TweenAnimationGroup::Stop() {
  for (TweenAnimation* member : Members()) member->Stop();
}

void TweenAnimationGroup::StopAndReset() {
  for (TweenAnimation* member : Members()) member->StopAndReset();
}

}  // namespace DataBinding
