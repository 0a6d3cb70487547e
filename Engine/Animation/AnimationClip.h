#pragma once

#include <string>
#include <vector>

#include "Engine/Classes/Methods.h"
#include "Engine/Content/DataAsset.h"
#include "Orvane.Framework/Fields/FunctionRef.h"

// An authored movement of a tree of objects:
//
//   { "AnimationClip": { "Length": 0.6, "Loops": true,
//       "Tracks": { "scale": [[0, 0.6], [0.2, 1, "Back"]],              // keys: time, value, and the way there
//                   "LeftLeg:rotation.x": [30, -30, 30],                // numbers alone are spread over the length
//                   "Body:+position": [[0, [0, -40, 0]], [0.3, 0]],     // "+" counts from where the object rests
//                   "Flash:active": [[0, false], [0.1, true]],
//                   "Title:Text.Color": [[0, "Gold"], [0.6, "#FFFFFF"]] },
//       "Events": [[0.25, "OpenChest"], [0.3, "PlayAudio", "coin"]] } }
//
// A track names the nearest object below the animated one (none: that one itself), then position, rotation, scale,
// active or a stored field of a component, and perhaps one part of it: x, y, z or a. Tracks of objects that are not
// there are passed over. Events call methods of the animated object's components; see Methods.h.
namespace Engine {

enum class Easing { Smooth, Linear, In, Out, Back, Step };

// Of a share from 0 to 1.
float Ease(Easing easing, float share);

struct ClipTrack {
  struct Key {
    float Time = 0;
    Vector4 Value;
    Engine::Easing Easing = Engine::Easing::Smooth;
    std::string Color;  // as authored, in place of the value
  };

  std::vector<Key> Keys;
  bool IsSpread = false;  // the times are shares of the clip's length

  // The end key's value beyond the ends.
  Vector4 At(float time) const;
};

struct ClipEvent {
  struct Value {
    double Number = 0;
    std::string Text;
  };

  float Time = 0;
  std::string Method;
  Value Argument;
  Ref<DataAsset> Asset;

  static void DeclareFields(Framework::Fields<ClipEvent> fields);
};

struct AnimationClip : DataAsset {
  float Length = 0;  // in seconds; that of the longest track where it is left out
  bool Loops = false;
  Framework::OrderedMap<std::string, ClipTrack> Tracks;
  std::vector<ClipEvent> Events;  // in the order of their times

  // Poses the tree as it is at that time, without events.
  void Sample(Object& animated, float time) const;

  void OnLoaded() override;
  static void DeclareFields(Framework::Fields<AnimationClip> fields);
};

// The events that clips have passed. They are raised once the frame's pose stands, for a method may do anything to
// the one that plays.
class DueEvents {
 public:
  // Playing backwards passes none, and however far a loop jumps, it passes each event once.
  void Add(const AnimationClip& clip, float from, float to, bool loops);
  void Raise(Object& animated);

 private:
  std::vector<MethodCall> _calls;
};

}  // namespace Engine

namespace Framework {

template <>
struct FieldTypeOf<Engine::ClipTrack> {
  static const Engine::WrittenType Type;
};
template <>
struct FieldTypeOf<Engine::ClipEvent::Value> {
  static const Engine::WrittenType Type;
};

}  // namespace Framework
