#pragma once

#include <string>
#include <vector>

#include "Engine/Classes/Methods.h"
#include "Engine/Content/DataAsset.h"
#include "Orvane.Framework/Fields/FunctionRef.h"

// A movement of an object and of the objects inside it:
//
//   { "AnimationClip": { "Length": 0.6, "Loops": true,
//       "Tracks": { "scale": [[0, 0.6], [0.2, 1, "Back"]],              // keys: time, value, and how it gets there
//                   "LeftLeg:rotation.x": [30, -30, 30],                // only values: spread evenly over the length
//                   "Body:+position": [[0, [0, -40, 0]], [0.3, 0]],     // "+" is relative to where the object was
//                   "Flash:active": [[0, false], [0.1, true]],
//                   "Title:Text.Color": [[0, "Gold"], [0.6, "#FFFFFF"]] },
//       "Events": [[0.25, "OpenChest"], [0.3, "PlayAudio", "coin"]] } }
//
// A track changes one value. In front of the ":", its name says which object: the nearest one with this name inside the
// animated object. Without this part, it is the animated object itself. Then the name says what changes: position,
// rotation, scale, active, or a field of a component, such as "Text.Color". At the end, ".x", ".y", ".z" or ".a" means
// that only this part changes. A track whose object doesn't exist does nothing.
//
// Events call methods of the animated object's components; see Methods.h.
namespace Engine {

// How a value gets from one key to the next. Smooth begins and ends slowly, In begins slowly, and Out ends slowly. Back
// goes a little too far and then returns, and Step jumps at the end.
enum class Easing { Smooth, Linear, In, Out, Back, Step };

// Returns how much of the change has happened after this share of the time: with In, 0.25 after 0.5.
float Ease(Easing easing, float share);

// Says how one value changes during a clip, such as the rotation of a leg.
struct ClipTrack {
  struct Key {
    float Time = 0;
    Vector4 Value;
    Engine::Easing Easing = Engine::Easing::Smooth;  // how the value gets here from the key before
    std::string Color;  // a colour as it is written in the content; OnLoaded turns it into the value
  };

  std::vector<Key> Keys;
  bool IsSpread = false;  // true if the times are shares of the clip's length, until OnLoaded turns them into seconds

  // Before the first key, this is the value of the first key, and after the last key, that of the last key.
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
  float Length = 0;  // in seconds; if it is left out, the clip ends with its last key
  bool Loops = false;
  Framework::OrderedMap<std::string, ClipTrack> Tracks;
  std::vector<ClipEvent> Events;  // ordered by time

  // Moves the objects to where the clip has them at this time, without calling its events.
  void Sample(Object& animated, float time) const;

  void OnLoaded() override;
  static void DeclareFields(Framework::Fields<AnimationClip> fields);
};

// Collects the events of a frame. Their methods are called after everything has moved, because they can do anything,
// even destroy the object that plays the clip.
class DueEvents {
 public:
  // If the clip plays backwards, no events are added. If it has played several times between `from` and `to`, each
  // event is added only once.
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
