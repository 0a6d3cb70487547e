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

float AudioMixer::VolumeNow(const std::string& path, float authored) const {
  const float* const to = _to.Find(path);
  if (!to) return authored;
  const double now = Time::UnscaledNow();
  return now >= _end ? *to : std::lerp(*_from.Find(path), *to, static_cast<float>((now - _begin) / (_end - _begin)));
}

float AudioMixer::Gain(std::string_view path) const {
  float gain = 1;
  for (const auto& [group, volume] : _groups) {
    const bool isAbove = path.starts_with(group) && (path.size() == group.size() || path[group.size()] == '/');
    if (isAbove) gain *= VolumeNow(group, volume);
  }
  return gain;
}

void AudioMixer::TransitionTo(std::span<const Share> shares, float seconds) {
  Volumes from, to;
  for (const auto& [path, authored] : _groups) {
    float sum = 0, weights = 0;
    for (const auto& [name, weight] : shares) {
      const Volumes* const snapshot = _snapshots.Find(name);
      const float* const volume = snapshot ? snapshot->Find(path) : nullptr;
      sum += weight * (volume ? *volume : authored);
      weights += weight;
    }
    from.Set(path, VolumeNow(path, authored));
    to.Set(path, weights > 0 ? sum / weights : authored);
  }
  _from = std::move(from);
  _to = std::move(to);
  _begin = Time::UnscaledNow();
  _end = _begin + seconds;
}

}  // namespace Engine
