#include "Engine/Animation/Pose.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstring>

#include "Engine/Content/References.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Log/Log.h"

namespace Engine {
namespace {

// Returns one of the vector's numbers: 0 is X, and 3 is W.
float& PartOf(Vector4& vector, int part) {
  float* const parts[] = {&vector.X, &vector.Y, &vector.Z, &vector.W};
  return *parts[part];
}

Vector4 Widened(const Vector3& vector) {
  return {vector.X, vector.Y, vector.Z, 0};
}

// Returns the point from which the position of an object in the interface is counted: its anchor, such as the right
// edge of the window. Rest positions are stored relative to this point, so that they stay right when the window is
// resized. Returns zero for values that aren't such a position.
Vector4 OriginOf(const Ref<Object>& target, bool isPosition) {
  const Rectangle* const rectangle = isPosition && target ? target->Rectangle() : nullptr;
  if (!rectangle) return {};
  const Vector3& position = target->Local().Position;
  return {position.X - rectangle->Position().X, position.Y - rectangle->Position().Y, 0, 0};
}

}  // namespace

// Returns the object that a track names, such as "Body/Arm". This is the nearest one with this name inside the root, or
// the root itself if the path is empty.
Object* FindAnimated(Object& root, std::string_view path) {
  if (path.empty()) return &root;
  std::vector<Object*> children;
  for (const auto& child : root.Children()) children.push_back(child.get());
  const std::vector<Object*> found = FindNearest(std::move(children), path);
  return found.empty() ? nullptr : found.front();
}

// Returns the kind of value that a field of this type has. Returns nothing if clips can't change such a field.
std::optional<Pose::Kind> Pose::KindOf(const Framework::FieldType& type) {
  using Framework::FieldKind;
  if (type.Kind == FieldKind::Bool) return Kind::Flag;
  if (type.Kind == FieldKind::Int) return Kind::Integer;
  if (type.Kind == FieldKind::Double) return Kind::Double;

  // All these types consist of one to four floats. Only the types of the arguments matter here, not their values.
  const auto isAnyOf = [&]<class... T>(T...) { return ((&type == &Framework::FieldTypeOf<T>::Type) || ...); };
  const bool isFloats = isAnyOf(0.0f, Vector2(), Vector3(), Vector4(), Color());
  return isFloats ? std::optional(Kind::Floats) : std::nullopt;
}

// Finds out what a track changes: "scale" is a property of the object, and "Text.Color" a stored field of its component
// Text. Returns false if there is no such thing.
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

// Makes a channel for a track such as "LeftLeg:rotation.x". `whatBegins` is the place of "rotation" in its name.
// Returns nothing if there is no such object or nothing that can be changed.
std::optional<Pose::Channel> Pose::MakeChannel(const std::string& name, std::size_t whatBegins) const {
  const std::string_view path =
      std::string_view(name).substr(0, whatBegins > 0 ? whatBegins - 1 : 0);  // before the ":"
  Channel channel;
  channel.Name = name;
  channel.Target = FindAnimated(_root, path);
  if (!channel.Target) return std::nullopt;

  // The last letter may stand for a single part, as in "rotation.x".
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

  // Read returns the present value, of whatever kind it is. Only rotations use Angles later.
  channel.Angles = Read(channel);
  // No clip has changed the object yet, so this is its rest value. A position in the interface is stored relative to
  // the object's anchor, because the anchor may move.
  channel.Rest = channel.Angles - OriginOf(channel.Target, channel.Kind == Kind::Position);

  // Channels such as "rotation.x" and "rotation.y" each change one angle, but an object can only be turned by all
  // three. So the first of these channels remembers all angles of the object. If there is no such channel yet, this new
  // one is the first, and Bind will add it at the end of the list.
  const auto first = std::ranges::find_if(_channels, [&](const Channel& other) {
    return other.Kind == Kind::Rotation && other.Part >= 0 && other.Target == channel.Target;
  });
  channel.AnglesAt = first - _channels.begin();
  return channel;
}

// Finds the channel for a track, or makes one. Its name can be "scale", "LeftLeg:rotation.x" or "Body:+position".
Pose::Binding Pose::Bind(std::string name) {
  const std::size_t colon = name.find(':');
  const std::size_t whatBegins = colon == name.npos ? 0 : colon + 1;

  // "Body:+position" changes the same value as "Body:position", so both use the same channel. The "+" only says that
  // the track's numbers are relative to where the object was before.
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

// Returns the channels that the clip's tracks change. They are looked up when the clip is used for the first time.
const std::vector<Pose::Binding>& Pose::BindingsOf(const AnimationClip& clip) {
  for (const auto& [id, bindings] : _clips) {
    if (id == clip.InstanceId()) return bindings;
  }
  std::vector<Binding> bindings;
  for (const auto& [name, track] : clip.Tracks) bindings.push_back(Bind(name));
  return _clips.emplace_back(clip.InstanceId(), std::move(bindings)).second;
}

// Returns the value that the object or the component has now. A single number is returned as X.
Vector4 Pose::Read(const Channel& channel) {
  Vector4 value;
  switch (channel.Kind) {
    case Kind::Position:
      return Widened(channel.Target->Local().Position);
    case Kind::Rotation: {
      // Returns -10 degrees instead of 350. Otherwise, an object at -10 that a clip turns to 10 would go nearly all the
      // way round.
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

// Writes a value to the object or to the component's field. This may run any code, such as OnEnabled of a component
// that becomes active. That code may add channels, so don't use references to channels after this call.
void Pose::Write(const Channel& channel, Vector4 value) {
  const bool isGone = !channel.Target || (channel.Field && !channel.Holder);
  if (isGone) return;

  // If only one part changes, the others keep their values.
  if (channel.Part >= 0) {
    const float part = PartOf(value, channel.Part);
    if (channel.Kind == Kind::Rotation) {
      // Only one angle changes. The other two are as they were written last. They aren't read from the object, because
      // different angles can describe the same rotation, and the object may return others.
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

// Adds the values of a clip at this time to the channels of its tracks.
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
    // In a track such as "Body:+position", the numbers are added to the rest value.
    if (isFromRest) value = value + channel.Rest + OriginOf(channel.Target, channel.Kind == Kind::Position);
    channel.Sum = channel.Sum + value * weight;
    channel.Weight += weight;
  }
}

// Returns the average of all values that clips have added to the channel, and empties the channel for the next layer or
// frame.
Vector4 Pose::TakeAverage(Channel& channel) {
  const Vector4 average = channel.Sum * (1 / channel.Weight);
  channel.Sum = {};
  channel.Weight = 0;
  return average;
}

// Returns the value that the channel had before any clip has changed it.
Vector4 Pose::RestOf(const Channel& channel) {
  return channel.Rest + OriginOf(channel.Target, channel.Kind == Kind::Position);
}

// Writes the average of the values that clips have added to each channel. If nothing was added to a channel, its value
// stays as it is.
void Pose::WriteAlone() {
  // Writing a value may run code that uses this pose again and adds channels. So all averages are calculated before the
  // first one is written. For the same reason, the second loop uses an index: a reference into the list could become
  // invalid.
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

// Mixes the clips that were added since the last layer, and lays the result over that of the earlier layers.
void Pose::EndLayer(float weight) {
  for (Channel& channel : _channels) {
    const float addedWeight = channel.Weight;
    if (addedWeight <= 0) continue;

    // If no earlier layer has changed this value, the layer is laid over the rest value.
    const Vector4 below = channel.IsMoved ? channel.Layered : RestOf(channel);
    channel.IsMoved = true;
    // During a transition, perhaps only one of the two states changes this value. Its weight is then below 1, so
    // `below` still counts a little.
    channel.Layered = Lerp(below, TakeAverage(channel), std::min(addedWeight, 1.0f) * weight);
  }
}

// Writes the result of all layers to the objects.
void Pose::WriteLayers() {
  for (std::size_t i = 0; i < _channels.size(); ++i) {
    Channel& channel = _channels[i];
    const bool isMoved = channel.IsMoved, wasMoved = channel.WasMoved;
    channel.IsMoved = false;
    channel.WasMoved = isMoved;

    // If clips have changed the value in the last frame, but not in this one, it goes back to its rest value.
    if (isMoved) {
      Write(channel, channel.Layered);
    } else if (wasMoved) {
      Write(channel, RestOf(channel));
    }
  }
}

}  // namespace Engine
