#include "Engine/Animation/Animation.h"

#include <algorithm>
#include <cmath>

#include "Engine/Animation/Pose.h"
#include "Engine/Frames/FrameLoop.h"

namespace Engine {
namespace {

const Register<Animation> classes;

void StopState(ClipState& state) {
  state.IsPlaying = false;
  state.Time = state.Weight = state.WeightSpeed = 0;
}

// The weight of a clip is its influence on the objects.
void Fade(ClipState& state, float weight, float seconds) {
  state.TargetWeight = weight;
  state.WeightSpeed = seconds > 0 ? 1 / seconds : 0;
  if (seconds <= 0) state.Weight = weight;
}

bool HasEnded(const ClipState& state) {
  const bool hasFadedOut = state.Weight <= 0 && state.TargetWeight <= 0;
  if (hasFadedOut) return true;
  if (state.Loops) return false;
  if (state.Speed < 0) return state.Time <= 0;  // it plays backwards
  return state.Speed > 0 && state.Time >= state.Length();
}

}  // namespace

Animation::Animation() = default;
Animation::~Animation() = default;

void Animation::DeclareFields(Framework::Fields<Animation> fields) {
  using Self = Animation;
  Framework::Members<&Self::Clip, &Self::Clips, &Self::Default, &Self::PlaysAutomatically>()(fields);
}

std::list<ClipState>& Animation::States() {
  if (_hasStates) return _states;
  _hasStates = true;  // at once, because AddClip calls this function again
  if (Clip) AddClip(*Clip, Clip->Name());
  for (const auto& [name, clip] : Clips) {
    if (clip) AddClip(*clip, name);
  }
  return _states;
}

// An empty name means the default clip.
ClipState* Animation::State(std::string_view name) {
  if (name.empty() && Default.empty()) return Clip ? &State(*Clip) : nullptr;
  const std::string_view wanted = name.empty() ? Default : name;
  const auto found = std::ranges::find(States(), wanted, &ClipState::Name);
  return found == _states.end() ? nullptr : &*found;
}

AnimationClip* Animation::Find(std::string_view name) {
  const ClipState* const state = State(name);
  return state ? state->Clip.Get() : nullptr;
}

ClipState& Animation::State(AnimationClip& clip) {
  const auto found = std::ranges::find_if(States(), [&](const ClipState& state) { return state.Clip == &clip; });
  return found == _states.end() ? AddClip(clip, clip.Name()) : *found;
}

ClipState& Animation::AddClip(AnimationClip& clip, std::string name) {
  if (name.empty()) name = std::to_string(clip.InstanceId());  // an empty name would mean the default clip
  std::list<ClipState>& states = States();                     // these include the clips that the content names
  const auto found = std::ranges::find(states, name, &ClipState::Name);
  ClipState& state = found == states.end() ? states.emplace_back() : *found;
  state = {.Name = std::move(name), .Clip = clip, .Loops = clip.Loops};
  return state;
}

// Plays a clip in addition to the others.
bool Animation::Blend(std::string_view name, float weight, float seconds) {
  ClipState* const state = State(name);
  if (!state) return false;
  state->IsPlaying = true;
  Fade(*state, weight, seconds);
  ListenToFrames();
  return true;
}

bool Animation::CrossFade(std::string_view name, float seconds) {
  if (!Blend(name, /*weight=*/1, seconds)) return false;
  const ClipState* const played = State(name);
  for (ClipState& other : _states) {
    if (&other == played || !other.IsPlaying) continue;
    if (seconds > 0) {
      Fade(other, /*weight=*/0, seconds);
    } else {
      StopState(other);
    }
  }
  _queued.clear();
  return true;
}

void Animation::PlayQueued(std::string name) {
  if (Playing()) {
    _queued.push_back(std::move(name));
  } else {
    Play(name);
  }
}

void Animation::Stop(std::string_view name) {
  if (name.empty()) _queued.clear();
  for (ClipState& state : _states) {
    if (name.empty() || state.Name == name) StopState(state);
  }
}

bool Animation::IsPlaying(std::string_view name) const {
  return IsActiveInScene() && std::ranges::any_of(_states, [&](const ClipState& state) {
           return state.IsPlaying && (name.empty() || state.Name == name);
         });
}

const ClipState* Animation::Playing() const {
  const ClipState* heaviest = nullptr;
  for (const ClipState& state : _states) {
    if (state.IsPlaying && (!heaviest || state.Weight > heaviest->Weight)) heaviest = &state;
  }
  return heaviest;
}

void Animation::Sample() {
  if (!_pose) _pose = std::make_unique<Pose>(Owner());
  for (const ClipState& state : _states) {
    if (!state.IsPlaying || !state.Clip) continue;
    // In a loop, the time goes on beyond the clip's length, so the rounds that are over are subtracted.
    const float length = state.Length();
    const float finishedRounds = state.Loops && length > 0 ? std::floor(state.Time / length) : 0;
    _pose->Add(*state.Clip, state.Time - finishedRounds * length, state.Weight);
  }
  _pose->WriteAverage();
}

void Animation::Show(std::string_view name, float share) {
  if (!Play(name)) return;
  State(name)->SetNormalizedTime(share);
  Sample();
  Stop();
}

void Animation::OnEnabled() {
  if (PlaysAutomatically && !Playing()) Play();
  if (Playing()) ListenToFrames();
}

void Animation::OnDisabled() {
  Stop();
  _frames = {};
  _isListening = false;
}

// Advance ends these calls when nothing plays any more.
void Animation::ListenToFrames() {
  if (!IsActiveInScene() || _isListening) return;
  _isListening = true;
  _frames = FrameLoop::Current().At(FramePoint::Motion).Listen(Framework::On<&Animation::Advance>(this));
}

void Animation::Advance() {
  if (!Playing() && _queued.empty()) {
    // Ends the calls of this function, until ListenToFrames starts them again.
    _frames = {};
    _isListening = false;
    return;
  }

  DueEvents events;
  for (ClipState& state : _states) {
    if (!state.IsPlaying) continue;
    const float from = state.Time;
    const float largestChange = state.WeightSpeed * Time::Delta();
    state.Time += state.Speed * Time::Delta();
    state.Weight += std::clamp(state.TargetWeight - state.Weight, -largestChange, largestChange);
    if (state.Clip && state.Speed > 0) events.Add(*state.Clip, from, state.Time, state.Loops);
  }
  Sample();  // before clips are stopped, so that each is shown at its very end

  for (ClipState& state : _states) {
    if (state.IsPlaying && HasEnded(state)) StopState(state);
  }
  // If Blend finds no clip with this name, the one after it is tried.
  while (!Playing() && !_queued.empty()) {
    Blend(_queued.front(), /*weight=*/1, /*seconds=*/0);
    _queued.pop_front();
  }
  events.Raise(Owner());  // last, because these methods may do anything
}

}  // namespace Engine
