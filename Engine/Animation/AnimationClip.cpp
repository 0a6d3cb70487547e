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

bool ReadKeyValue(const Json& json, ClipTrack::Key& key) {
  if (json.is_string()) {
    key.Color = json.get<std::string>();
  } else if (json.is_number() || json.is_boolean()) {
    const float all = json.is_number() ? json.get<float>() : json.get<bool>();
    key.Value = {all, all, all, all};
  } else if (json.is_array() && json.size() <= 4 && std::ranges::all_of(json, &Json::is_number)) {
    const auto part = [&](std::size_t i, float absent) { return i < json.size() ? json[i].get<float>() : absent; };
    key.Value = {part(0, 0), part(1, 0), part(2, 0), part(3, 1)};
  } else {
    return false;
  }
  return true;
}

bool ReadKey(const Json& json, ClipTrack::Key& key) {
  if (!json.is_array() || json.size() < 2 || json.size() > 3 || !json[0].is_number()) return false;
  key.Time = json[0].get<float>();
  if (json.size() == 3) {
    const auto easing =
        json[2].is_string() ? Framework::EnumFromName<Easing>(json[2].get<std::string>()) : std::nullopt;
    if (!easing) return false;
    key.Easing = *easing;
  }
  return ReadKeyValue(json[1], key);
}

bool ReadTrack(const Json& json, void* value) {
  if (!json.is_array() || json.empty()) return false;
  ClipTrack track{.Keys = std::vector<ClipTrack::Key>(json.size()), .IsSpread = !json[0].is_array()};
  for (std::size_t i = 0; i < json.size(); ++i) {
    ClipTrack::Key& key = track.Keys[i];
    if (track.IsSpread && i > 0) key.Time = static_cast<float>(i) / static_cast<float>(json.size() - 1);
    if (!(track.IsSpread ? ReadKeyValue(json[i], key) : ReadKey(json[i], key))) return false;
  }
  if (!std::ranges::is_sorted(track.Keys, {}, &ClipTrack::Key::Time)) return false;
  *static_cast<ClipTrack*>(value) = std::move(track);
  return true;
}

bool ReadArgument(const Json& json, void* value) {
  auto& argument = *static_cast<ClipEvent::Value*>(value);
  if (json.is_string()) argument.Text = json.get<std::string>();
  if (json.is_number()) argument.Number = json.get<double>();
  if (json.is_boolean()) argument.Number = json.get<bool>();
  return json.is_primitive();
}

}  // namespace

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
      return 1 + left * left * (1.7f - 2.7f * left);
    case Easing::Step:
      return std::floor(share);
    case Easing::Linear:
      break;
  }
  return share;
}

Vector4 ClipTrack::At(float time) const {
  if (Keys.empty()) return {};
  const auto to = std::ranges::upper_bound(Keys, time, {}, &Key::Time);
  if (to == Keys.begin()) return to->Value;
  const Key& from = *std::prev(to);
  if (to == Keys.end()) return from.Value;
  return Lerp(from.Value, to->Value, Ease(to->Easing, (time - from.Time) / (to->Time - from.Time)));
}

void ClipEvent::DeclareFields(Framework::Fields<ClipEvent> fields) {
  Framework::Members<&ClipEvent::Time, &ClipEvent::Method, &ClipEvent::Argument, &ClipEvent::Asset>()(fields);
}

void AnimationClip::DeclareFields(Framework::Fields<AnimationClip> fields) {
  using Self = AnimationClip;
  Framework::Members<&Self::Length, &Self::Loops, &Self::Tracks, &Self::Events>()(fields);
}

void AnimationClip::OnLoaded() {
  if (Length <= 0) {
    for (const auto& [target, track] : Tracks) {
      if (!track.IsSpread && !track.Keys.empty()) Length = std::max(Length, track.Keys.back().Time);
    }
  }
  for (auto [target, track] : Tracks) {
    for (ClipTrack::Key& key : track.Keys) {
      if (track.IsSpread) key.Time *= Length;
      if (key.Color.empty()) continue;
      const std::optional<Color> color = ParseColor(key.Color);
      if (!color) Log::Error(fmt::format("The clip {} names \"{}\", which is no colour.", Name(), key.Color));
      const auto [r, g, b, a] = color.value_or(Color());
      key.Value = {r, g, b, a};
    }
    track.IsSpread = false;
    Tracks.Set(target, std::move(track));
  }
  std::ranges::stable_sort(Events, {}, &ClipEvent::Time);
}

void AnimationClip::Sample(Object& animated, float time) const {
  Pose pose(animated);
  pose.Add(*this, time, 1);
  pose.WriteAlone();
}

void DueEvents::Add(const AnimationClip& clip, float from, float to, bool loops) {
  if (to < from || clip.Events.empty()) return;
  const auto addBetween = [&](float begin, float end) {
    for (const ClipEvent& event : clip.Events) {
      if (event.Time < begin || event.Time >= end) continue;
      _calls.push_back(
          {event.Method, event.Argument.Number, event.Argument.Number != 0, event.Argument.Text, event.Asset});
    }
  };
  if (!loops || clip.Length <= 0) {
    if (from < clip.Length || from == 0) addBetween(from, to < clip.Length ? to : INFINITY);
    return;
  }
  const float begin = std::fmod(from, clip.Length), end = std::fmod(to, clip.Length);
  const bool isWholeRound = to - from >= clip.Length;
  if (!isWholeRound && end >= begin) return addBetween(begin, end);
  addBetween(begin, INFINITY);
  addBetween(0, isWholeRound ? begin : end);
}

void DueEvents::Raise(Object& animated) {
  const Ref<Object> target = animated;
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
