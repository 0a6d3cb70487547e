#pragma once

#include <string>
#include <vector>

#include "Engine/Animation/AnimationClip.h"
#include "Engine/Objects/Object.h"

namespace Engine {

// The nearest object below the root that "Name" or "Name/Child" names; null when there is none.
Object* FindAnimated(Object& root, std::string_view path);

// Mixes clips and writes the result to a tree. What a track leads to is looked up once, and how it is found then is
// its rest.
class Pose {
 public:
  explicit Pose(Object& root) : _root(root) {}

  void Add(const AnimationClip& clip, float time, float weight);
  // Writes what was added and leaves the rest as it is.
  void WriteAlone();

  // Lays what was added over the layers before it, the first of them over the rest.
  void EndLayer(float weight);
  // Writes the layers; what none of them moves any more goes back to its rest.
  void WriteLayers();
  // Everything is looked up anew.
  void Forget() {
    _channels.clear();
    _clips.clear();
  }

 private:
  enum class Kind { Position, Rotation, Scale, Active, Flag, Integer, Double, Floats };
  struct Channel {
    std::string Name;
    Ref<Object> Target;
    Ref<Component> Holder;
    void* Field = nullptr;
    Pose::Kind Kind = Kind::Floats;
    std::size_t Bytes = 0;  // of the floats
    int Part = -1;
    Vector4 Rest, Sum, Layered;
    // The channels for single angles of one object keep all three in the first of them.
    std::size_t AnglesAt = 0;
    Vector4 Angles;
    float Weight = 0;
    bool IsMoved = false, WasMoved = false;
  };
  struct Binding {
    int Channel = -1;
    bool IsFromRest = false;
  };

  const std::vector<Binding>& BindingsOf(const AnimationClip& clip);
  Binding Bind(std::string name);
  static bool FindField(Channel& channel, std::string_view what);
  static Vector4 Read(const Channel& channel);
  void Write(const Channel& channel, Vector4 value);

  Object& _root;
  std::vector<Channel> _channels;
  std::vector<std::pair<std::uint64_t, std::vector<Binding>>> _clips;  // by instance id
};

}  // namespace Engine
