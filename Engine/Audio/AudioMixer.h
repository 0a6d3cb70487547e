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
  // Says how much a snapshot counts when several are mixed: one with the weight 2 counts twice as much as one with the
  // weight 1. A snapshot is a set of volumes with a name, such as "Quiet" in the example above.
  struct Share {
    std::string Snapshot;
    float Weight;

    bool operator==(const Share&) const = default;
  };

  // Returns the first group whose path contains the text, or an empty text if there is none.
  std::string FindGroup(std::string_view text) const;
  // Returns how loud sounds of this group are: its own volume, multiplied by the volumes of the groups around it.
  float Gain(std::string_view path) const;
  // Changes the volumes of all groups gradually, within this many seconds, to those of a snapshot such as "Quiet". If
  // there are several snapshots, each group gets the average of its volumes in them. A name that isn't among the
  // Snapshots stands for the normal volumes.
  void TransitionTo(std::span<const Share> shares, float seconds);

  static void DeclareFields(Framework::Fields<AudioMixer> fields);

 private:
  using Volumes = Framework::OrderedMap<std::string, float>;
  // Returns the volume that this group has now, without those of the groups around it. `authored` is its volume in the
  // content.
  float VolumeNow(const std::string& path, float authored) const;

  Volumes _groups;
  Framework::OrderedMap<std::string, Volumes> _snapshots;
  Volumes _from, _to;           // the volumes at the beginning and the end of the present change, or of the last one
  double _begin = 0, _end = 0;  // when this change begins and ends, by Time::UnscaledNow
};

}  // namespace Engine
