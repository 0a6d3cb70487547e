#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Engine/Animation/AnimationClip.h"
#include "Engine/Objects/Object.h"

namespace Engine {

// Returns the nearest object inside the root with this name or path, such as "Body/Arm", or null. For an empty path,
// this is the root itself.
Object* FindAnimated(Object& root, std::string_view path);

// Moves objects as clips say. If several clips change the same value, such as the position of an arm, their values are
// mixed.
//
// The objects and fields that a track names are looked up when the track is used for the first time. The values that
// they have at this moment are called their rest values.
//
// There are two ways to use this class. Animation calls Add for each of its clips, and then WriteAlone. Animator has
// several layers. For each layer, it calls Add for the clips of this layer, and then EndLayer. After the last layer, it
// calls WriteLayers.
class Pose {
 public:
  explicit Pose(Object& root) : _root(root) {}

  // A clip with twice the weight of another has twice the influence.
  void Add(const AnimationClip& clip, float time, float weight);
  // Moves the objects to where all added clips together have them. What no clip moves stays as it is.
  void WriteAlone();

  // Ends a layer, and mixes it with the earlier layers. With a weight of 1, the new layer replaces them. With 0.5, the
  // objects end up halfway between the two. The first layer is mixed with the values from before any clip was played.
  void EndLayer(float weight);
  // What clips have moved in the last frame, but not in this one, goes back to where it was before any clip was played.
  void WriteLayers();
  // Call this after objects were replaced by others, so that they are looked up again.
  void Forget() {
    _channels.clear();
    _clips.clear();
  }

 private:
  // The first four are properties of an object. The others are the types of a component's fields.
  enum class Kind { Position, Rotation, Scale, Active, Flag, Integer, Double, Floats };
  // One value that clips can change, such as the scale of the object "Body". All tracks with the same name share a
  // channel, even if they belong to different clips.
  struct Channel {
    std::string Name;
    Ref<Object> Target;
    Ref<Component> Holder;  // the component that has the field; empty for a property of the object
    void* Field = nullptr;
    Pose::Kind Kind = Kind::Floats;
    std::size_t Bytes = 0;  // the size of the field
    int Part = -1;          // which part of the value changes: 0 for x to 3 for a, or -1 for all
    // Rest is the value from before any clip was played. Sum adds up what the clips of the present layer say. Layered
    // is the mix of all layers that have ended.
    Vector4 Rest, Sum, Layered;
    // An object can only be turned by all three angles together. The first channel that turns it keeps them in
    // `Angles`, and the others find this channel by its index, `AnglesAt`.
    std::size_t AnglesAt = 0;
    Vector4 Angles;
    float Weight = 0;                        // the sum of the weights of what was added
    bool IsMoved = false, WasMoved = false;  // whether a clip has changed the value in this frame, and in the last one
  };
  struct Binding {
    int Channel = -1;         // its index, or -1 if the track has nothing to change
    bool IsFromRest = false;  // true if the track's values are relative to the rest value
  };

  const std::vector<Binding>& BindingsOf(const AnimationClip& clip);  // one for each track, in the same order
  Binding Bind(std::string name);
  std::optional<Channel> MakeChannel(const std::string& name, std::size_t whatBegins) const;
  static bool FindField(Channel& channel, std::string_view what);
  static std::optional<Kind> KindOf(const Framework::FieldType& type);
  static Vector4 Read(const Channel& channel);
  void Write(const Channel& channel, Vector4 value);
  static Vector4 TakeAverage(Channel& channel);
  static Vector4 RestOf(const Channel& channel);

  Object& _root;
  std::vector<Channel> _channels;
  std::vector<std::pair<std::uint64_t, std::vector<Binding>>> _clips;  // by the instance id of the clip
};

}  // namespace Engine
