#include "Engine/Animation/Pose.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstring>

#include "Engine/Content/References.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Log/Log.h"

namespace Engine {
namespace {

float& PartOf(Vector4& vector, int part) {
  float* const parts[] = {&vector.X, &vector.Y, &vector.Z, &vector.W};
  return *parts[part];
}

Vector4 Widened(const Vector3& vector) {
  return {vector.X, vector.Y, vector.Z, 0};
}

// Returns the point from which the position of an object in the interface is counted: its anchor, such as the right
// edge of the window. A position that is stored relative to this point stays right when the window is resized. Returns
// zero for everything else.
Vector4 OriginOf(const Ref<Object>& target, bool isPosition) {
  const Rectangle* const rectangle = isPosition && target ? target->Rectangle() : nullptr;
  if (!rectangle) return {};
  const Vector3& position = target->Local().Position;
  return {position.X - rectangle->Position().X, position.Y - rectangle->Position().Y, 0, 0};
}

}  // namespace

// Finds the object that a clip moves, such as "LeftLeg". An empty path means the root itself.
Object* FindAnimated(Object& root, std::string_view path) {
  if (path.empty()) return &root;
  std::vector<Object*> children;
  for (const auto& child : root.Children()) children.push_back(child.get());
  const std::vector<Object*> found = FindNearest(std::move(children), path);
  return found.empty() ? nullptr : found.front();
}

// Says how clips read and write a component's field of this type. Returns nothing if they can't change it.
std::optional<Pose::Kind> Pose::KindOf(const Framework::FieldType& type) {
  using Framework::FieldKind;
  if (type.Kind == FieldKind::Bool) return Kind::Flag;
  if (type.Kind == FieldKind::Int) return Kind::Integer;
  if (type.Kind == FieldKind::Double) return Kind::Double;

  // All these types consist of one to four floats. Each of them is given by an example: 0.0f stands for float.
  const auto isAnyOf = [&]<class... T>(T...) { return ((&type == &Framework::FieldTypeOf<T>::Type) || ...); };
  const bool isFloats = isAnyOf(0.0f, Vector2(), Vector3(), Vector4(), Color());
  return isFloats ? std::optional(Kind::Floats) : std::nullopt;
}

// `what` is, for example, "scale", which is a property of the object, or "Text.Color", a field of its component Text.
bool Pose::FindField(Channel& channel, std::string_view what) {
  for (const auto& [name, kind] : {std::pair("position", Kind::Position),
                                   {"rotation", Kind::Rotation},
                                   {"scale", Kind::Scale},
                                   {"active", Kind::Active}}) {
    if (what != name) continue;
    channel.Kind = kind;
    return true;
  }

  const std::size_t dot = what.find('.');
  const Class* const wanted = Class::Find(what.substr(0, dot));
  if (!wanted || dot == what.npos) return false;
  for (const auto& component : channel.Target->Components()) {
    if (!component->RuntimeClass().IsDerivedFrom(wanted->Type())) continue;
    const Framework::FieldList& fields = component->RuntimeClass().Fields();
    const auto field = std::ranges::find(fields, what.substr(dot + 1), &Framework::Field::Name);
    if (field == fields.end()) return false;
    const std::optional<Kind> kind = KindOf(*field->Type);
    if (!kind) return false;

    channel.Holder = component.get();
    channel.Field = field->In(dynamic_cast<void*>(component.get()));
    channel.Bytes = field->Type->Size;
    channel.Kind = *kind;
    return true;
  }
  return false;
}

// Makes a channel for what a track changes, such as "LeftLeg:rotation.x". `whatBegins` is the place of "rotation" in
// this name.
std::optional<Pose::Channel> Pose::MakeChannel(const std::string& name, std::size_t whatBegins) const {
  const std::string_view path =
      std::string_view(name).substr(0, whatBegins > 0 ? whatBegins - 1 : 0);  // before the ":"
  Channel channel;
  channel.Name = name;
  channel.Target = FindAnimated(_root, path);
  if (!channel.Target) return std::nullopt;

  // The last letter may stand for a single part, as in "rotation.x". A colour's opacity is "a", its fourth number.
  constexpr std::string_view parts = "xyza";
  std::string_view what = std::string_view(name).substr(whatBegins);
  const bool isPart = what.size() > 2 && what[what.size() - 2] == '.' && parts.find(what.back()) != parts.npos;
  if (isPart) {
    channel.Part = static_cast<int>(parts.find(what.back()));
    what.remove_suffix(2);
  }
  if (!FindField(channel, what)) {
    Log::Error(fmt::format("A clip of {} moves \"{}\", which is nothing that can be moved.", _root.Name(), name));
    return std::nullopt;
  }

  // `Rest` is the value from before any clip was played. A position in the interface is stored relative to the object's
  // anchor, so that it stays right when the anchor moves.
  const Vector4 present = Read(channel);
  channel.Rest = present - OriginOf(channel.Target, channel.Kind == Kind::Position);

  // A track such as "rotation.x" changes only one angle (its Part is 0 or more), but an object can only be turned by
  // all three together. So the first channel of this sort keeps all three in its `Angles`, and the others find it by
  // its index, AnglesAt. If there is none yet, this is the new channel, which Bind will add at the end of the list. All
  // other channels don't use AnglesAt.
  if (channel.Kind == Kind::Rotation) channel.Angles = present;
  const auto first = std::ranges::find_if(_channels, [&](const Channel& other) {
    return other.Kind == Kind::Rotation && other.Part >= 0 && other.Target == channel.Target;
  });
  channel.AnglesAt = first - _channels.begin();
  return channel;
}

// The track's name is, for example, "scale", "LeftLeg:rotation.x" or "Body:+position". Each value that tracks change
// has a channel, which is made when the first track needs it.
Pose::Binding Pose::Bind(std::string name) {
  const std::size_t colon = name.find(':');
  const std::size_t whatBegins = colon == name.npos ? 0 : colon + 1;

  // The "+" says that the track's numbers are added to the position that the object had before any clip was played.
  const bool isFromRest = name[whatBegins] == '+';
  if (isFromRest) name.erase(whatBegins, 1);

  const auto known = std::ranges::find(_channels, name, &Channel::Name);
  const auto index = static_cast<int>(known - _channels.begin());
  if (known == _channels.end()) {
    std::optional<Channel> made = MakeChannel(name, whatBegins);
    if (!made) return {};
    _channels.push_back(std::move(*made));
  }
  return {.Channel = index, .IsFromRest = isFromRest};
}

// Returns what each track of the clip changes.
const std::vector<Pose::Binding>& Pose::BindingsOf(const AnimationClip& clip) {
  for (const auto& [id, bindings] : _clips) {
    if (id == clip.InstanceId()) return bindings;
  }
  std::vector<Binding> bindings;
  for (const auto& [name, track] : clip.Tracks) bindings.push_back(Bind(name));
  return _clips.emplace_back(clip.InstanceId(), std::move(bindings)).second;
}

// A single number is returned as X.
Vector4 Pose::Read(const Channel& channel) {
  Vector4 value;
  switch (channel.Kind) {
    case Kind::Position:
      return Widened(channel.Target->Local().Position);
    case Kind::Rotation: {
      // This gives -10 degrees instead of 350. Otherwise, an object at -10 that a clip turns to 10 would go nearly all
      // the way round.
      const auto [x, y, z] = channel.Target->Local().Rotation.ToEuler();
      return {std::remainder(x, 360.0f), std::remainder(y, 360.0f), std::remainder(z, 360.0f), 0};
    }
    case Kind::Scale:
      return Widened(channel.Target->Local().Scale);
    case Kind::Active:
      value.X = channel.Target->IsActive();
      break;
    case Kind::Flag:
      value.X = Framework::LoadValue<bool>(channel.Field);
      break;
    case Kind::Integer:
      value.X = static_cast<float>(Framework::LoadValue<int>(channel.Field));
      break;
    case Kind::Double:
      value.X = static_cast<float>(Framework::LoadValue<double>(channel.Field));
      break;
    case Kind::Floats:
      std::memcpy(&value, channel.Field, channel.Bytes);
      break;
  }
  return value;
}

// Writing may run any code, such as OnEnabled of a component that becomes active. That code may add channels, so don't
// use references to channels after this call.
void Pose::Write(const Channel& channel, Vector4 value) {
  const bool isGone = !channel.Target || (channel.Field && !channel.Holder);
  if (isGone) return;

  // A track such as "scale.x" changes only one part of the value.
  if (channel.Part >= 0) {
    const float part = PartOf(value, channel.Part);
    if (channel.Kind == Kind::Rotation) {
      // The other two angles are those that were written last. They aren't read from the object, because it may
      // describe the same rotation by other angles.
      Vector4& angles = _channels[channel.AnglesAt].Angles;
      PartOf(angles, channel.Part) = part;
      value = angles;
    } else {
      value = Read(channel);
      PartOf(value, channel.Part) = part;
    }
  }

  const Vector3 vector{value.X, value.Y, value.Z};
  switch (channel.Kind) {
    case Kind::Position:
      return channel.Target->SetLocalPosition(vector);
    case Kind::Rotation:
      return channel.Target->SetLocalRotation(Rotation::FromEuler(vector));
    case Kind::Scale:
      return channel.Target->SetLocalScale(vector);
    case Kind::Active:
      return channel.Target->SetActive(value.X > 0.5f);
    case Kind::Flag:
      Framework::StoreValue(channel.Field, value.X > 0.5f);
      break;
    case Kind::Integer:
      Framework::StoreValue(channel.Field, Framework::ToInteger<int>(std::round(value.X)));
      break;
    case Kind::Double:
      Framework::StoreValue<double>(channel.Field, value.X);
      break;
    case Kind::Floats:
      std::memcpy(channel.Field, &value, channel.Bytes);
      break;
  }
  channel.Holder->OnAnimated();
}

// Adds the values that a clip has at this time. The objects are only moved later, by WriteAverage or WriteLayers.
void Pose::Add(const AnimationClip& clip, float time, float weight) {
  if (weight <= 0) return;
  auto binding = BindingsOf(clip).begin();  // there is one for each track, in the same order
  for (const auto& [name, track] : clip.Tracks) {
    const auto [index, isFromRest] = *binding;
    ++binding;
    if (index < 0) continue;  // the track has nothing to change

    Channel& channel = _channels[index];
    Vector4 value;
    const bool isFlag = channel.Kind == Kind::Active || channel.Kind == Kind::Flag;
    if (isFlag) {
      // A flag, such as whether an object is active, can't change gradually. So it has the value of the last key before
      // this time, or that of the first key if there is none before.
      for (const ClipTrack::Key& key : track.Keys) {
        if (key.Time <= time || &key == &track.Keys.front()) value = key.Value;
      }
    } else {
      value = track.At(time);
    }
    // The numbers of a track such as "Body:+position" are added to the value from before any clip was played. In the
    // interface, the `Rest` of a position is only the distance from a point such as the right edge of the window.
    // OriginOf returns this point, and 0 for everything else.
    if (isFromRest) value = value + channel.Rest + OriginOf(channel.Target, channel.Kind == Kind::Position);
    channel.Sum = channel.Sum + value * weight;
    channel.Weight += weight;
  }
}

// Several clips may have changed the same value. Empties the sum for the next layer or frame.
Vector4 Pose::TakeAverage(Channel& channel) {
  const Vector4 average = channel.Sum * (1 / channel.Weight);
  channel.Sum = {};
  channel.Weight = 0;
  return average;
}

// Returns the value from before any clip was played.
Vector4 Pose::RestOf(const Channel& channel) {
  return channel.Rest + OriginOf(channel.Target, channel.Kind == Kind::Position);
}

// Animation uses this, because it has no layers. Animator calls EndLayer and WriteLayers instead.
void Pose::WriteAverage() {
  // Write may run any code, which may even add channels to this list. So all averages are calculated before the first
  // call of Write. The second loop uses an index, because a reference becomes invalid when the list grows.
  for (Channel& channel : _channels) {
    if (channel.Weight <= 0) continue;
    channel.Layered = TakeAverage(channel);
    channel.IsMoved = true;
  }
  for (std::size_t i = 0; i < _channels.size(); ++i) {
    if (!_channels[i].IsMoved) continue;
    _channels[i].IsMoved = false;
    Write(_channels[i], _channels[i].Layered);
  }
}

// Mixes the layer with the earlier ones. Until now, each channel has added up what the layer's clips want.
void Pose::EndLayer(float weight) {
  for (Channel& channel : _channels) {
    const float addedWeight = channel.Weight;
    if (addedWeight <= 0) continue;

    // `below` is the result of the earlier layers. If they haven't changed this value, it is the value from before any
    // clip was played.
    const Vector4 below = channel.IsMoved ? channel.Layered : RestOf(channel);
    channel.IsMoved = true;
    // During a transition, two states play. If only one of them changes this value, its weight is below 1, and the rest
    // comes from `below`. TakeAverage also empties the channel for the next layer.
    channel.Layered = Lerp(below, TakeAverage(channel), std::min(addedWeight, 1.0f) * weight);
  }
}

// Moves the objects to where all layers of an animator have them together. A channel is one value that clips change,
// such as the position of an arm. EndLayer has set IsMoved if a clip has changed it, and `Layered` to the new value.
void Pose::WriteLayers() {
  for (std::size_t i = 0; i < _channels.size(); ++i) {
    Channel& channel = _channels[i];
    const bool isMoved = channel.IsMoved, wasMoved = channel.WasMoved;
    channel.IsMoved = false;
    channel.WasMoved = isMoved;

    // What clips have changed in the last frame, but not in this one, goes back to its value from before any clip.
    if (isMoved) {
      Write(channel, channel.Layered);
    } else if (wasMoved) {
      Write(channel, RestOf(channel));
    }
  }
}

}  // namespace Engine
