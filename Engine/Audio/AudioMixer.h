#pragma once

#include <span>
#include <string>
#include <vector>

#include "Engine/Content/DataAsset.h"

// Sets how loud groups of sounds are. Groups can be inside others, and their volumes multiply: below, music is at 60 %
// of everything. A snapshot gives some groups another volume for a while, such as a quieter one during a speech.
//
//   { "AudioMixer": { "Groups": { "Master": 1, "Master/Music": 0.6 }, "Snapshots": { "Quiet": { "Master": 0.2 } } } }
namespace Engine {

class AudioMixer : public DataAsset {
 public:
  // Says how much a snapshot, such as "Quiet", counts when several are mixed.
  struct Share {
    std::string Snapshot;
    float Weight;

    bool operator==(const Share&) const = default;
  };

  // Returns the first group whose path contains the text, or an empty text if there is none.
  std::string FindGroup(std::string_view text) const;
  // The group's own volume is multiplied by the volumes of the groups around it.
  float Gain(std::string_view path) const;
  // All volumes change gradually to those of the snapshot. If there are several, each group gets the average of its
  // volumes in them. A name that isn't among the snapshots stands for the normal volumes.
  void TransitionTo(std::span<const Share> shares, float seconds);

  static void DeclareFields(Framework::Fields<AudioMixer> fields);

 private:
  using Volumes = Framework::OrderedMap<std::string, float>;
  float VolumeNow(const std::string& path, float authored) const;

  Volumes _groups;
  Framework::OrderedMap<std::string, Volumes> _snapshots;
  Volumes _from, _to;           // the volumes at the beginning and the end of the present change, or of the last one
  double _begin = 0, _end = 0;  // when this change begins and ends, by Time::UnscaledNow
};

}  // namespace Engine
