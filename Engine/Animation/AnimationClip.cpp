#include "Engine/Animation/AnimationClip.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "Engine/Animation/Pose.h"
#include "Engine/Content/Palette.h"
#include "Engine/Log/Log.h"

namespace Engine {
namespace {

using Json = nlohmann::ordered_json;

const Register<AnimationClip> classes;

// Reads a colour such as "Gold", a number or a flag, or up to four numbers such as [1, 2, 0].
bool ReadKeyValue(const Json& json, ClipTrack::Key& key) {
  if (json.is_string()) {
    key.Color = json.get<std::string>();  // AnimationClip::OnLoaded looks it up
  } else if (json.is_number() || json.is_boolean()) {
    // The track may change something with several parts, such as the scale. All of them then get the same number.
    const float number = json.is_number() ? json.get<float>() : json.get<bool>();
    key.Value = {number, number, number, number};
  } else if (json.is_array() && json.size() <= 4 && std::ranges::all_of(json, &Json::is_number)) {
    const auto part = [&](std::size_t i, float absent) { return i < json.size() ? json[i].get<float>() : absent; };
    key.Value = {part(0, 0), part(1, 0), part(2, 0), part(3, 1)};  // a colour without an opacity is opaque
  } else {
    return false;
  }
  return true;
}

// Reads a key with a time, a value and perhaps an easing, such as [0.2, 1, "Back"].
bool ReadKey(const Json& json, ClipTrack::Key& key) {
  if (!json.is_array() || json.size() < 2 || json.size() > 3 || !json[0].is_number()) return false;
  key.Time = json[0].get<float>();
  const bool hasEasing = json.size() == 3;
  if (hasEasing) {
    if (!json[2].is_string()) return false;
    const std::optional<Easing> easing = Framework::EnumFromName<Easing>(json[2].get<std::string>());
    if (!easing) return false;
    key.Easing = *easing;
  }
  return ReadKeyValue(json[1], key);
}

// Reads keys such as [[0, 1], [0.5, 2]], or only values such as [30, -30, 30].
bool ReadTrack(const Json& json, void* value) {
  if (!json.is_array() || json.empty()) return false;
  ClipTrack track{.Keys = std::vector<ClipTrack::Key>(json.size()), .IsSpread = !json[0].is_array()};
  for (std::size_t i = 0; i < json.size(); ++i) {
    ClipTrack::Key& key = track.Keys[i];
    if (track.IsSpread) {
      // These values are spread evenly over the clip. Its length isn't known yet, so their times go from 0 to 1.
      if (i > 0) key.Time = static_cast<float>(i) / static_cast<float>(json.size() - 1);
      if (!ReadKeyValue(json[i], key)) return false;
    } else {
      if (!ReadKey(json[i], key)) return false;
    }
  }
  if (!std::ranges::is_sorted(track.Keys, {}, &ClipTrack::Key::Time)) return false;
  *static_cast<ClipTrack*>(value) = std::move(track);
  return true;
}

// Reads what an event of a clip passes to the method that it calls.
bool ReadArgument(const Json& json, void* value) {
  auto& argument = *static_cast<ClipEvent::Value*>(value);
  if (json.is_string()) argument.Text = json.get<std::string>();
  if (json.is_number()) argument.Number = json.get<double>();
  if (json.is_boolean()) argument.Number = json.get<bool>();
  return json.is_primitive();
}

}  // namespace

// `share` is the part of the time that has passed. The result is the part of the change that has happened.
float Ease(Easing easing, float share) {
  const float left = 1 - share;
  switch (easing) {
    case Easing::Smooth:
      return share * share * (3 - 2 * share);
    case Easing::In:
      return share * share;
    case Easing::Out:
      return 1 - left * left;
    case Easing::Back:
      return 1 + left * left * (1.7f - 2.7f * left);  // reaches 1.1 on the way
    case Easing::Step:
      return std::floor(share);  // stays 0 until the end
    case Easing::Linear:
      break;
  }
  return share;
}

Vector4 ClipTrack::At(float time) const {
  if (Keys.empty()) return {};
  const auto to = std::ranges::upper_bound(Keys, time, {}, &Key::Time);  // the next key
  if (to == Keys.begin()) return to->Value;
  const Key& from = *std::prev(to);
  if (to == Keys.end()) return from.Value;

  const float shareOfTime = (time - from.Time) / (to->Time - from.Time);
  return Lerp(from.Value, to->Value, Ease(to->Easing, shareOfTime));
}

void ClipEvent::DeclareFields(Framework::Fields<ClipEvent> fields) {
  Framework::Members<&ClipEvent::Time, &ClipEvent::Method, &ClipEvent::Argument, &ClipEvent::Asset>()(fields);
}

void AnimationClip::DeclareFields(Framework::Fields<AnimationClip> fields) {
  using Self = AnimationClip;
  Framework::Members<&Self::Length, &Self::Loops, &Self::Tracks, &Self::Events>()(fields);
}

// Completes the tracks with what wasn't known when they were read.
void AnimationClip::OnLoaded() {
  const bool hasLength = Length > 0;
  if (!hasLength) {
    for (const auto& [target, track] : Tracks) {
      if (!track.IsSpread && !track.Keys.empty()) Length = std::max(Length, track.Keys.back().Time);
    }
  }

  for (auto [target, track] : Tracks) {  // `track` is a copy, which replaces the original in the end
    for (ClipTrack::Key& key : track.Keys) {
      // A spread track has values without times, such as [30, -30, 30]. ReadTrack has given them times from 0 to 1,
      // because it didn't know the length of the clip yet.
      if (track.IsSpread) key.Time *= Length;
      if (key.Color.empty()) continue;
      const std::optional<Color> color = ParseColor(key.Color);
      if (!color) Log::Error(fmt::format("The clip {} names \"{}\", which is not a colour.", Name(), key.Color));
      const auto [r, g, b, a] = color.value_or(Color());
      key.Value = {r, g, b, a};
    }
    track.IsSpread = false;  // its times are in seconds now
    Tracks.Set(target, std::move(track));
  }
  std::ranges::stable_sort(Events, {}, &ClipEvent::Time);
}

void AnimationClip::Sample(Object& animated, float time) const {
  Pose pose(animated);
  pose.Add(*this, time, /*weight=*/1);
  pose.WriteAverage();
}

// Adds the events that a clip passes when it plays from one time to another. In a loop, these times go on beyond the
// clip's length: 2.5 is the middle of the third round of a clip that is 1 second long.
void DueEvents::Add(const AnimationClip& clip, float from, float to, bool loops) {
  const bool playsBackwards = to < from;
  if (playsBackwards || clip.Events.empty()) return;

  // The events at `end` are left for the next call.
  const auto addBetween = [&](float begin, float end) {
    for (const ClipEvent& event : clip.Events) {
      if (event.Time < begin || event.Time >= end) continue;
      _calls.push_back({.Method = event.Method,
                        .Number = event.Argument.Number,
                        .Flag = event.Argument.Number != 0,
                        .Text = event.Argument.Text,
                        .Asset = event.Asset});
    }
  };

  if (!loops || clip.Length <= 0) {
    const bool hasJustBegun = from == 0;  // then even a clip of length 0 still has its events to call
    const bool hadEndedBefore = from >= clip.Length && !hasJustBegun;
    if (hadEndedBefore) return;
    // No later call adds anything, so the one that reaches the end also adds the events at the very end.
    const bool reachesEnd = to >= clip.Length;
    addBetween(from, reachesEnd ? INFINITY : to);
    return;
  }

  // If the loop has begun again since the last call, two parts of it have been played: from `begin` to the end of the
  // clip, and from its start to `end`.
  const float begin = std::fmod(from, clip.Length), end = std::fmod(to, clip.Length);
  const bool isWholeRound = to - from >= clip.Length;
  const bool hasBegunAgain = isWholeRound || end < begin;
  if (hasBegunAgain) {
    addBetween(begin, INFINITY);
    addBetween(0, isWholeRound ? begin : end);  // after a whole round, each event is added only once
  } else {
    addBetween(begin, end);
  }
}

void DueEvents::Raise(Object& animated) {
  const Ref<Object> target = animated;  // one of the methods may destroy it
  for (const MethodCall& call : _calls) {
    if (target) Call(*target, call);
  }
}

}  // namespace Engine

namespace Framework {

const Engine::WrittenType FieldTypeOf<Engine::ClipTrack>::Type{
    {PlainFieldType<Engine::ClipTrack>(FieldKind::Custom), false},
    &Engine::ReadTrack,
    "keys in the order of their times, as in [[0, 1], [0.5, [1, 2, 0], \"Linear\"]], or numbers alone"};
const Engine::WrittenType FieldTypeOf<Engine::ClipEvent::Value>::Type{
    {PlainFieldType<Engine::ClipEvent::Value>(FieldKind::Custom), false},
    &Engine::ReadArgument,
    "a number, a flag or a text"};

}  // namespace Framework
