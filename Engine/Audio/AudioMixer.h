#pragma once

#include <span>
#include <string>
#include <vector>

#include "Engine/Content/DataAsset.h"

// The volumes of groups of sounds. Those of a group and of all above it multiply; a snapshot gives some of them others.
//
//   { "AudioMixer": { "Groups": { "Master": 1, "Master/Music": 0.6 }, "Snapshots": { "Quiet": { "Master": 0.2 } } } }
namespace Engine {

class AudioMixer : public DataAsset {
 public:
  struct Share {
    std::string Snapshot;
    float Weight;

    bool operator==(const Share&) const = default;
  };

  // The first path that holds the text; empty when none does.
  std::string FindGroup(std::string_view text) const;
  float Gain(std::string_view path) const;
  // Moves to the weighted mean of snapshots. One that is unknown changes no volume.
  void TransitionTo(std::span<const Share> shares, float seconds);

  static void DeclareFields(Framework::Fields<AudioMixer> fields);

 private:
  using Volumes = Framework::OrderedMap<std::string, float>;
  float VolumeNow(const std::string& path, float authored) const;

  Volumes _groups;
  Framework::OrderedMap<std::string, Volumes> _snapshots;
  Volumes _from, _to;
  double _begin = 0, _end = 0;
};

}  // namespace Engine
