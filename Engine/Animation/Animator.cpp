#include "Engine/Animation/Animator.h"

#include <algorithm>
#include <cmath>

#include "Engine/Animation/Pose.h"
#include "Engine/Frames/FrameLoop.h"

namespace Engine {
namespace {

const Register<Animator> classes;

}  // namespace

Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::DeclareFields(Framework::Fields<Animator> fields) {
  Framework::Members<&Animator::_controller, &Animator::Speed>()(fields);
}

void Animator::SetController(AnimatorController* controller) {
  _controller = controller;
  _layers.clear();
  _notices.clear();
}

float Animator::GetFloat(std::string_view name) const {
  const auto found = _parameters.find(name);
  return found == _parameters.end() ? 0 : found->second.Value;
}

void Animator::Set(std::string_view name, Parameter parameter) {
  const auto found = _parameters.find(name);
  (found == _parameters.end() ? _parameters[std::string(name)] : found->second) = parameter;
}

void Animator::SetFloat(std::string_view name, float value, float dampingSeconds, float seconds) {
  SetFloat(name, dampingSeconds > 0 ? std::lerp(value, GetFloat(name), std::exp(-seconds / dampingSeconds)) : value);
}

Animator::Layer* Animator::LayerAt(int index) {
  if (!_controller) return nullptr;
  if (_layers.empty()) {
    for (const AnimatorController::Layer& authored : _controller->Layers) {
      Layer& layer = _layers.emplace_back();
      layer.Weight = authored.Weight;
      if (authored.States.Count()) layer.Current.State = &*authored.States.begin();
    }
  }
  return index >= 0 && index < std::ssize(_layers) ? &_layers[index] : nullptr;
}

int Animator::LayerIndex(std::string_view name) const {
  for (int i = 0; _controller && i < std::ssize(_controller->Layers); ++i) {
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
        if (authored) all.push_back(&OwnCopy(*authored));
      }
    }
  }
  return all;
}

Animator::Mix Animator::MixOf(const AnimatorController::State& state) const {
  Mix mix{.First = _controller->Overridden(state.Clip)};
  if (!state.Clips.empty()) {
    const float value = GetFloat(state.Blend);
    const auto above = std::ranges::upper_bound(state.Clips, value, {}, &AnimatorController::BlendedClip::At);
    const auto below = above == state.Clips.begin() ? above : std::prev(above);
    mix.First = _controller->Overridden(below->Clip);
    if (above != below && above != state.Clips.end()) {
      mix.Second = _controller->Overridden(above->Clip);
      mix.Share = (value - below->At) / (above->At - below->At);
    }
  }
  mix.Length = std::lerp(mix.First ? mix.First->Length : 0, mix.Second ? mix.Second->Length : 0, mix.Share);
  return mix;
}

float Animator::SpeedOf(const AnimatorController::State& state) const {
  const auto factor = _parameters.find(state.SpeedParameter);
  return state.Speed * (factor == _parameters.end() ? 1 : factor->second.Value);
}

AnimatorStateInfo Animator::InfoOf(const Playing& playing) const {
  if (!playing.State) return {};
  const auto& [name, state] = *playing.State;
  const Mix mix = MixOf(state);
  const float speed = std::abs(SpeedOf(state));
  return {name, mix.Heavier(), playing.NormalizedTime, speed > 0 ? mix.Length / speed : mix.Length};
}

bool Animator::Take(const std::vector<AnimatorController::Term>& terms) {
  for (const auto& [name, comparison, operand] : terms) {
    const float value = GetFloat(name);
    const bool holds = comparison == '<'   ? value < operand
                       : comparison == '>' ? value > operand
                                           : (value == operand) == (comparison == '=');
    if (!holds) return false;
  }
  for (const AnimatorController::Term& term : terms) {
    const auto used = _parameters.find(term.Parameter);
    if (used != _parameters.end() && used->second.IsTrigger) used->second.Value = 0;
  }
  return true;
}

void Animator::Note(decltype(Notice::Hook) hook, const Playing& playing, int layer) {
  if (playing.IsEntered && !playing.State->second.Behaviours.empty()) {
    _notices.push_back({hook, &playing.State->second, InfoOf(playing), layer});
  }
}

void Animator::Begin(int index, std::string_view state, float fadeSeconds, float normalizedTime) {
  Layer& layer = _layers[index];
  if (layer.Next.State) EndTransition(index);
  const auto& states = _controller->Layers[index].States;
  layer.Next = {&*std::ranges::find_if(states, [&](const auto& one) { return one.first == state; }), normalizedTime};
  layer.FadeSeconds = fadeSeconds;
  if (fadeSeconds <= 0) EndTransition(index);
}

void Animator::EndTransition(int index) {
  Layer& layer = _layers[index];
  Note(&StateBehaviour::OnStateExit, layer.Current, index);
  layer.Current = std::exchange(layer.Next, {});
  layer.Fade = 0;
}

bool Animator::Play(std::string_view state, int layer, float normalizedTime) {
  if (!LayerAt(layer) || !_controller->Layers[layer].States.Find(std::string(state))) return false;
  Begin(layer, state, 0, normalizedTime);
  return true;
}

// A fade is broken off only by a transition from any state.
void Animator::StartTransition(int index) {
  const Layer& layer = _layers[index];
  const Playing& latest = layer.Next.State ? layer.Next : layer.Current;
  const std::string& name = latest.State->first;
  const auto& transitions = _controller->Layers[index].Transitions;
  for (const bool fromAny : {true, false}) {
    for (std::size_t i = 0; i < transitions.size(); ++i) {
      const AnimatorController::Transition& transition = transitions[i];
      if (fromAny ? transition.From != "*" || transition.To == name : layer.Next.State || transition.From != name) {
        continue;
      }
      const float exitTime = transition.ExitTime < 0 && transition.When.empty() ? 1 : transition.ExitTime;
      if ((exitTime < 0 || latest.NormalizedTime >= exitTime) && Take(_controller->TermsOf(index, i))) {
        return Begin(index, transition.To, transition.Duration, 0);
      }
    }
  }
}

void Animator::Advance(int layer, Playing& playing, float seconds, float weight, DueEvents& events) {
  if (!std::exchange(playing.IsEntered, true)) Note(&StateBehaviour::OnStateEnter, playing, layer);
  const AnimatorController::State& state = playing.State->second;
  const Mix mix = MixOf(state);
  const float from = playing.NormalizedTime;
  playing.NormalizedTime += mix.Length > 0 ? seconds * SpeedOf(state) / mix.Length : seconds > 0;
  const float now = playing.NormalizedTime;
  if (const AnimationClip* const clip = mix.Heavier(); clip && now > from && _layers[layer].Weight > 0) {
    const float length = clip->Length > 0 ? clip->Length : 1;
    events.Add(*clip, from * length, now * length, clip->Loops);
  }
  for (const auto& [clip, share] : {std::pair(mix.First, 1 - mix.Share), {mix.Second, mix.Share}}) {
    if (clip) _pose->Add(*clip, (clip->Loops ? now - std::floor(now) : now) * clip->Length, weight * share);
  }
  Note(&StateBehaviour::OnStateUpdate, playing, layer);
  Note(&StateBehaviour::OnStateMove, playing, layer);
}

void Animator::Advance(float seconds) {
  if (!LayerAt(0)) return;
  if (!_pose) _pose = std::make_unique<Pose>(Owner());
  seconds *= Speed;
  DueEvents events;
  for (int i = 0; i < std::ssize(_layers); ++i) {
    Layer& layer = _layers[i];
    if (!layer.Current.State) continue;
    StartTransition(i);
    if (layer.Next.State) layer.Fade = std::min(layer.Fade + seconds / layer.FadeSeconds, 1.0f);
    Advance(i, layer.Current, seconds, 1 - layer.Fade, events);
    if (layer.Next.State) Advance(i, layer.Next, seconds, layer.Fade, events);
    if (layer.Fade >= 1) EndTransition(i);
    _pose->EndLayer(layer.Weight);
  }
  // From here on others' code runs, which may do anything to this animator.
  const Ref<AnimatorController> controller = _controller;
  const std::vector<Notice> notices = std::exchange(_notices, {});
  _pose->WriteLayers();
  events.Raise(Owner());
  for (const Notice& notice : notices) {
    for (std::size_t i = 0; controller && !IsDestroyed() && i < notice.State->Behaviours.size(); ++i) {
      // Once it has begun anew, as a body does that goes back to its pool, the old states only end.
      if (_layers.empty() && notice.Hook != &StateBehaviour::OnStateExit) break;
      if (const Ref<StateBehaviour>& authored = notice.State->Behaviours[i]) {
        Guard([&] { (OwnCopy(*authored).*notice.Hook)(*this, notice.Info, notice.Layer); }, this);
      }
    }
  }
}

void Animator::Rebind() {
  if (_pose) {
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

void Animator::OnDisabled() {
  _frames = {};
  if (Owner().IsActiveInScene()) return;
  _parameters.clear();
  SetController(_controller.Get());
}

}  // namespace Engine
