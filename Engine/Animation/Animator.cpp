#include "Engine/Animation/Animator.h"

#include <algorithm>
#include <cmath>

#include "Engine/Animation/Pose.h"
#include "Engine/Frames/FrameLoop.h"

namespace Engine {
namespace {

const Register<Animator> classes;

bool IsTrue(const AnimatorController::Term& term, float value) {
  if (term.Comparison == '<') return value < term.Value;
  if (term.Comparison == '>') return value > term.Value;
  const bool isEqual = value == term.Value;
  return term.Comparison == '=' ? isEqual : !isEqual;
}

}  // namespace

Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::DeclareFields(Framework::Fields<Animator> fields) {
  Framework::Members<&Animator::_controller, &Animator::Speed>()(fields);
}

// LayerAt makes new layers as soon as they are needed.
void Animator::SetController(AnimatorController* controller) {
  _controller = controller;
  _layers.clear();
  _dueCalls.clear();
}

float Animator::GetFloat(std::string_view name) const {
  const auto found = _parameters.find(name);
  return found == _parameters.end() ? 0 : found->second.Value;
}

void Animator::Set(std::string_view name, Parameter parameter) {
  // Only a new parameter needs a std::string for its name. Parameters may be set in every frame, so this saves time.
  const auto found = _parameters.find(name);
  if (found != _parameters.end()) {
    found->second = parameter;
  } else {
    _parameters[std::string(name)] = parameter;
  }
}

// Each time `dampingSeconds` have passed, about a third of the difference is left.
void Animator::SetFloat(std::string_view name, float value, float dampingSeconds, float seconds) {
  if (dampingSeconds > 0) {
    const float shareLeft = std::exp(-seconds / dampingSeconds);
    value = std::lerp(value, GetFloat(name), shareLeft);
  }
  SetFloat(name, value);
}

// The first call makes all layers, and each begins in its first state.
Animator::Layer* Animator::LayerAt(int index) {
  if (!_controller) return nullptr;
  const bool hasBegun = !_layers.empty();
  if (!hasBegun) {
    for (const AnimatorController::Layer& authored : _controller->Layers) {
      Layer& layer = _layers.emplace_back();
      layer.Weight = authored.Weight;
      if (authored.States.Count() > 0) layer.Current.State = &*authored.States.begin();
    }
  }
  return index >= 0 && index < std::ssize(_layers) ? &_layers[index] : nullptr;
}

int Animator::LayerIndex(std::string_view name) const {
  if (!_controller) return -1;
  for (int i = 0; i < std::ssize(_controller->Layers); ++i) {
    if (_controller->Layers[i].Name == name) return i;
  }
  return -1;
}

void Animator::SetLayerWeight(int layer, float weight) {
  if (LayerAt(layer)) _layers[layer].Weight = std::clamp(weight, 0.0f, 1.0f);
}

AnimatorStateInfo Animator::CurrentState(int layer) {
  return LayerAt(layer) ? InfoOf(_layers[layer].Current) : AnimatorStateInfo();
}

AnimatorStateInfo Animator::NextState(int layer) {
  return LayerAt(layer) ? InfoOf(_layers[layer].Next) : AnimatorStateInfo();
}

float Animator::TransitionTime(int layer) {
  return LayerAt(layer) ? _layers[layer].Fade : 0;
}

Object* Animator::Bone(std::string_view name) const {
  return FindAnimated(Owner(), name);
}

// A behaviour may remember something about its character, so animators can't share it.
StateBehaviour& Animator::OwnCopy(const StateBehaviour& authored) {
  std::unique_ptr<StateBehaviour>& copy = _behaviours[authored.InstanceId()];
  if (!copy) copy = Clone(authored);
  return *copy;
}

std::vector<StateBehaviour*> Animator::AllBehaviours() {
  std::vector<StateBehaviour*> all;
  if (!_controller) return all;
  for (const AnimatorController::Layer& layer : _controller->Layers) {
    for (const auto& [name, state] : layer.States) {
      for (const Ref<StateBehaviour>& authored : state.Behaviours) {
        if (authored) all.push_back(&OwnCopy(*authored));  // animators can't share them
      }
    }
  }
  return all;
}

// If a state has several clips, its parameter decides: with clips at 0 and 1, the value 0.3 mixes 70 % of the first
// with 30 % of the second.
Animator::Mix Animator::MixOf(const AnimatorController::State& state) const {
  Mix mix{.First = _controller->Overridden(state.Clip)};  // the clip that replaces it, if there is one
  if (!state.Clips.empty()) {
    // `At` is the value of the parameter for which a clip plays alone. Below the lowest value and above the highest
    // one, only one clip plays.
    const float value = GetFloat(state.Blend);
    const auto above = std::ranges::upper_bound(state.Clips, value, {}, &AnimatorController::BlendedClip::At);
    const auto below = above == state.Clips.begin() ? above : std::prev(above);
    mix.First = _controller->Overridden(below->Clip);
    const bool isBetweenTwo = above != below && above != state.Clips.end();
    if (isBetweenTwo) {
      mix.Second = _controller->Overridden(above->Clip);
      mix.Share = (value - below->At) / (above->At - below->At);
    }
  }

  // If two clips are mixed, both get the same length, so that their steps stay together. The more a clip counts, the
  // nearer this length is to its own.
  const float firstLength = mix.First ? mix.First->Length : 0;
  const float secondLength = mix.Second ? mix.Second->Length : 0;
  mix.Length = std::lerp(firstLength, secondLength, mix.Share);
  return mix;
}

float Animator::SpeedOf(const AnimatorController::State& state) const {
  const auto factor = _parameters.find(state.SpeedParameter);
  const bool isSet = factor != _parameters.end();  // unlike elsewhere, one that was never set doesn't count as 0
  return state.Speed * (isSet ? factor->second.Value : 1);
}

AnimatorStateInfo Animator::InfoOf(const Playing& playing) const {
  if (!playing.State) return {};
  const auto& [name, state] = *playing.State;
  const Mix mix = MixOf(state);
  const float speed = std::abs(SpeedOf(state));
  return {.Name = name,
          .Clip = mix.Heavier(),
          .NormalizedTime = playing.NormalizedTime,
          .Length = speed > 0 ? mix.Length / speed : mix.Length};
}

// Returns whether all parts of a condition are true. If so, its triggers are used up: each lets only one transition
// begin.
bool Animator::TakeIfTrue(const std::vector<AnimatorController::Term>& terms) {
  for (const AnimatorController::Term& term : terms) {
    if (!IsTrue(term, GetFloat(term.Parameter))) return false;
  }
  for (const AnimatorController::Term& term : terms) {
    const auto used = _parameters.find(term.Parameter);
    if (used != _parameters.end() && used->second.IsTrigger) used->second.Value = 0;
  }
  return true;
}

// Notes that a function of the state's behaviours, such as OnStateExit, has to be called at the end of Advance.
void Animator::CallLater(decltype(BehaviourCall::Hook) hook, const Playing& playing, int layer) {
  if (!playing.IsEntered || playing.State->second.Behaviours.empty()) return;
  _dueCalls.push_back({.Hook = hook, .State = &playing.State->second, .Info = InfoOf(playing), .Layer = layer});
}

void Animator::BeginTransition(int index, std::string_view state, float fadeSeconds, float normalizedTime) {
  // If there is a transition already, it ends now, and the new one begins in the state to which it led.
  Layer& layer = _layers[index];
  if (layer.Next.State) EndTransition(index);

  const auto& states = _controller->Layers[index].States;
  // There is always such a state: Play checks this, and AnimatorController::OnLoaded for transitions.
  const auto next = std::ranges::find_if(states, [&](const auto& nameAndState) { return nameAndState.first == state; });
  layer.Next = {.State = &*next, .NormalizedTime = normalizedTime};
  layer.FadeSeconds = fadeSeconds;
  if (fadeSeconds <= 0) EndTransition(index);
}

void Animator::EndTransition(int index) {
  Layer& layer = _layers[index];
  CallLater(&StateBehaviour::OnStateExit, layer.Current, index);
  layer.Current = std::exchange(layer.Next, {});
  layer.Fade = 0;
}

bool Animator::Play(std::string_view state, int layer, float normalizedTime) {
  if (!LayerAt(layer) || !_controller->Layers[layer].States.Find(std::string(state))) return false;
  BeginTransition(layer, state, /*fadeSeconds=*/0, normalizedTime);
  return true;
}

bool Animator::TryTransition(int layer, std::size_t transitionIndex, const Playing& state) {
  const AnimatorController::Transition& transition = _controller->Layers[layer].Transitions[transitionIndex];

  // A transition without a condition waits for the end of the clip, unless it has an ExitTime of its own.
  float exitTime = transition.ExitTime;
  if (exitTime < 0 && transition.When.empty()) exitTime = 1;
  const bool hasPlayedEnough = exitTime < 0 || state.NormalizedTime >= exitTime;
  if (!hasPlayedEnough) return false;

  // Checked last, because TakeIfTrue uses up the triggers in the condition.
  if (!TakeIfTrue(_controller->TermsOf(layer, transitionIndex))) return false;

  BeginTransition(layer, transition.To, transition.Duration, /*normalizedTime=*/0);
  return true;
}

void Animator::TryTransitions(int index) {
  const Layer& layer = _layers[index];
  const bool isInTransition = layer.Next.State != nullptr;
  const Playing& latest = isInTransition ? layer.Next : layer.Current;
  const std::string& name = latest.State->first;
  const auto& transitions = _controller->Layers[index].Transitions;

  // Transitions from any state, such as the one to "Dead", are tried first. They can even begin during another
  // transition.
  for (std::size_t i = 0; i < transitions.size(); ++i) {
    const bool leadsAway = transitions[i].From == "*" && transitions[i].To != name;
    if (leadsAway && TryTransition(index, i, latest)) return;
  }
  if (isInTransition) return;
  for (std::size_t i = 0; i < transitions.size(); ++i) {
    if (transitions[i].From == name && TryTransition(index, i, latest)) return;
  }
}

// Plays one state of a layer for the length of a frame. During a transition, two states play, and `weight` says how
// much this one counts.
void Animator::Advance(int layer, Playing& playing, float seconds, float weight, DueEvents& events) {
  if (!playing.IsEntered) {
    playing.IsEntered = true;
    CallLater(&StateBehaviour::OnStateEnter, playing, layer);
  }

  const AnimatorController::State& state = playing.State->second;
  const Mix mix = MixOf(state);
  const float from = playing.NormalizedTime;
  if (mix.Length > 0) {
    playing.NormalizedTime += seconds * SpeedOf(state) / mix.Length;
  } else if (seconds > 0) {
    playing.NormalizedTime += 1;  // there is nothing to play, so the state is over after a frame
  }
  const float now = playing.NormalizedTime;

  // If two clips are mixed, only the one with more influence calls its events. Otherwise, a sound that both make would
  // be heard twice.
  const AnimationClip* const heavier = mix.Heavier();
  if (heavier && now > from && _layers[layer].Weight > 0) {
    // A clip without a length calls its events in the first frame, when `from` is 0. Add would take every frame for the
    // first one if `from` were multiplied by the length 0.
    const float length = heavier->Length > 0 ? heavier->Length : 1;
    events.Add(*heavier, from * length, now * length, heavier->Loops);
  }

  for (const auto& [clip, share] : {std::pair(mix.First, 1 - mix.Share), {mix.Second, mix.Share}}) {
    if (!clip) continue;
    const float timeInRound = clip->Loops ? now - std::floor(now) : now;
    _pose->Add(*clip, timeInRound * clip->Length, weight * share);
  }
  CallLater(&StateBehaviour::OnStateUpdate, playing, layer);
  CallLater(&StateBehaviour::OnStateMove, playing, layer);
}

void Animator::Advance(float seconds) {
  // LayerAt fills _layers if they are still empty. Without a controller, it returns null.
  if (!LayerAt(0)) return;
  if (!_pose) _pose = std::make_unique<Pose>(Owner());
  seconds *= Speed;
  DueEvents events;
  for (int i = 0; i < std::ssize(_layers); ++i) {
    Layer& layer = _layers[i];
    if (!layer.Current.State) continue;  // the controller's layer has no states
    TryTransitions(i);

    // `Next` is only set during a transition. `Fade` then goes from 0 to 1, and is the influence of the next state.
    if (layer.Next.State) layer.Fade = std::min(layer.Fade + seconds / layer.FadeSeconds, 1.0f);
    Advance(i, layer.Current, seconds, 1 - layer.Fade, events);
    if (layer.Next.State) Advance(i, layer.Next, seconds, layer.Fade, events);
    if (layer.Fade >= 1) EndTransition(i);
    _pose->EndLayer(layer.Weight);
  }

  // From here on, this function calls code that may do anything: destroy this animator, or give it another controller.
  const Ref<AnimatorController> controller = _controller;
  const std::vector<BehaviourCall> dueCalls = std::exchange(_dueCalls, {});
  _pose->WriteLayers();
  events.Raise(Owner());
  for (const BehaviourCall& call : dueCalls) CallBehaviours(call, controller);
}

// Makes a call such as OnStateEnter to all behaviours of the state. Each of them may destroy this animator, or the
// controller to which the state belongs, so both are checked before each call.
void Animator::CallBehaviours(const BehaviourCall& call, const Ref<AnimatorController>& controller) {
  for (std::size_t i = 0; controller && !IsDestroyed() && i < call.State->Behaviours.size(); ++i) {
    // The behaviour before this one may have restarted the animator, which empties _layers: for example, a dead zombie
    // was put away, to be used again later. The old states are over then. Only their OnStateExit is still called,
    // because it may have to end what the state has begun, such as an alarm.
    const bool hasBegunAnew = _layers.empty();
    if (hasBegunAnew && call.Hook != &StateBehaviour::OnStateExit) return;

    const Ref<StateBehaviour>& authored = call.State->Behaviours[i];
    if (authored) Guard([&] { (OwnCopy(*authored).*call.Hook)(*this, call.Info, call.Layer); }, this);
  }
}

void Animator::Rebind() {
  if (_pose) {
    // No clip was added to the pose since the last frame. So WriteLayers brings all bones back to where they were
    // before any animation.
    _pose->WriteLayers();
    _pose->Forget();
  }
  _parameters.clear();
  SetController(_controller.Get());
}

void Animator::AdvanceFrame() {
  Advance(Time::Delta());
}

void Animator::OnEnabled() {
  _frames = FrameLoop::Current().At(FramePoint::Motion).Listen(Framework::On<&Animator::AdvanceFrame>(this));
}

// If the object itself is switched off, the animation begins from the start when it appears again.
void Animator::OnDisabled() {
  _frames = {};
  if (Owner().IsActiveInScene()) return;  // only this component was switched off, so it will go on where it is
  _parameters.clear();
  SetController(_controller.Get());
}

}  // namespace Engine
