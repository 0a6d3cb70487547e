#include "Engine/Audio/AudioMixer.h"

#include <cmath>

#include "Engine/Frames/Time.h"

namespace Engine {
namespace {

const Register<AudioMixer> classes;

}  // namespace

void AudioMixer::DeclareFields(Framework::Fields<AudioMixer> fields) {
  Framework::Members<&AudioMixer::_groups, &AudioMixer::_snapshots>()(fields);
}

std::string AudioMixer::FindGroup(std::string_view text) const {
  for (const auto& [path, volume] : _groups) {
    if (path.find(text) != path.npos) return path;
  }
  return {};
}

// A transition may be changing the group's volume at this moment. `authored` is its normal volume.
float AudioMixer::VolumeNow(const std::string& path, float authored) const {
  const float* const to = _to.Find(path);
  if (!to) return authored;  // there was no transition yet

  const double now = Time::UnscaledNow();
  if (now >= _end) return *to;
  const auto share = static_cast<float>((now - _begin) / (_end - _begin));
  return std::lerp(*_from.Find(path), *to, share);
}

// For "Master/Music", this is the volume of "Master" multiplied by the volume of "Master/Music".
float AudioMixer::Gain(std::string_view path) const {
  float gain = 1;
  for (const auto& [group, volume] : _groups) {
    const bool isGroupOrAround =
        path.starts_with(group) && (path.size() == group.size() || path[group.size()] == '/');  // not "Mast"
    if (isGroupOrAround) gain *= VolumeNow(group, volume);
  }
  return gain;
}

// A snapshot is a set of volumes with a name, such as "Quiet".
void AudioMixer::TransitionTo(std::span<const Share> shares, float seconds) {
  Volumes from, to;
  for (const auto& [path, authored] : _groups) {
    // Each group gets the average of its volumes in the snapshots. A snapshot that doesn't name the group counts with
    // the group's normal volume.
    float sum = 0, weights = 0;
    for (const auto& [name, weight] : shares) {
      const Volumes* const snapshot = _snapshots.Find(name);
      const float* const volume = snapshot ? snapshot->Find(path) : nullptr;
      sum += weight * (volume ? *volume : authored);
      weights += weight;
    }
    // Each volume changes from what it is at this moment, even if an earlier transition is still changing it.
    from.Set(path, VolumeNow(path, authored));
    to.Set(path, weights > 0 ? sum / weights : authored);
  }
  _from = std::move(from);
  _to = std::move(to);
  _begin = Time::UnscaledNow();
  _end = _begin + seconds;
}

}  // namespace Engine
