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
  return part == 0 ? vector.X : part == 1 ? vector.Y : part == 2 ? vector.Z : vector.W;
}

Vector4 Widened(const Vector3& vector) {
  return {vector.X, vector.Y, vector.Z, 0};
}

// A rectangle rests at a distance from its anchor, which moves when the window is resized.
Vector4 OriginOf(const Ref<Object>& target, bool isPosition) {
  const Rectangle* const rectangle = isPosition && target ? target->Rectangle() : nullptr;
  if (!rectangle) return {};
  return {target->Local().Position.X - rectangle->Position().X, target->Local().Position.Y - rectangle->Position().Y, 0,
          0};
}

}  // namespace

Object* FindAnimated(Object& root, std::string_view path) {
  if (path.empty()) return &root;
  std::vector<Object*> children;
  for (const auto& child : root.Children()) children.push_back(child.get());
  const std::vector<Object*> found = FindNearest(std::move(children), path);
  return found.empty() ? nullptr : found.front();
}

bool Pose::FindField(Channel& channel, std::string_view what) {
  using Framework::FieldKind;
  for (const auto& [name, kind] : {std::pair("position", Kind::Position),
                                   {"rotation", Kind::Rotation},
                                   {"scale", Kind::Scale},
                                   {"active", Kind::Active}}) {
    channel.Kind = kind;
    if (what == name) return true;
  }
  const std::size_t dot = what.find('.');
  const Class* const wanted = Class::Find(what.substr(0, dot));
  if (!wanted || dot == what.npos) return false;
  for (const auto& component : channel.Target->Components()) {
    if (!component->RuntimeClass().IsDerivedFrom(wanted->Type())) continue;
    const Framework::FieldList& fields = component->RuntimeClass().Fields();
    const auto field = std::ranges::find(fields, what.substr(dot + 1), &Framework::Field::Name);
    if (field == fields.end()) return false;
    channel.Holder = component.get();
    channel.Field = field->In(dynamic_cast<void*>(component.get()));
    channel.Bytes = field->Type->Size;
    const FieldKind kind = field->Type->Kind;
    channel.Kind = kind == FieldKind::Bool     ? Kind::Flag
                   : kind == FieldKind::Int    ? Kind::Integer
                   : kind == FieldKind::Double ? Kind::Double
                                               : Kind::Floats;
    const auto is = [&]<class... T>(T...) { return ((field->Type == &Framework::FieldTypeOf<T>::Type) || ...); };
    return channel.Kind != Kind::Floats || is(0.0f, Vector2(), Vector3(), Vector4(), Color());
  }
  return false;
}

Pose::Binding Pose::Bind(std::string name) {
  const std::size_t whatBegins = name.find(':') + 1;
  const bool isFromRest = name[whatBegins] == '+';
  if (isFromRest) name.erase(whatBegins, 1);
  auto known = std::ranges::find(_channels, name, &Channel::Name);
  if (known == _channels.end()) {
    Channel channel;
    channel.Name = name;
    channel.Target = FindAnimated(_root, std::string_view(name).substr(0, whatBegins ? whatBegins - 1 : 0));
    if (!channel.Target) return {};
    std::string_view what = std::string_view(name).substr(whatBegins);
    if (what.size() > 2 && what[what.size() - 2] == '.' && std::strchr("xyza", what.back())) {
      channel.Part = static_cast<int>(std::string_view("xyza").find(what.back()));
      what.remove_suffix(2);
    }
    if (!FindField(channel, what)) {
      Log::Error(fmt::format("A clip of {} moves \"{}\", which is nothing that can be moved.", _root.Name(), name));
      return {};
    }
    channel.Angles = Read(channel);
    channel.Rest = channel.Angles - OriginOf(channel.Target, channel.Kind == Kind::Position);
    const auto first = std::ranges::find_if(_channels, [&](const Channel& other) {
      return other.Kind == Kind::Rotation && other.Part >= 0 && other.Target == channel.Target;
    });
    channel.AnglesAt = first - _channels.begin();
    known = _channels.insert(known, std::move(channel));
  }
  return {static_cast<int>(known - _channels.begin()), isFromRest};
}

const std::vector<Pose::Binding>& Pose::BindingsOf(const AnimationClip& clip) {
  for (const auto& [id, bindings] : _clips) {
    if (id == clip.InstanceId()) return bindings;
  }
  std::vector<Binding> bindings;
  for (const auto& [name, track] : clip.Tracks) bindings.push_back(Bind(name));
  return _clips.emplace_back(clip.InstanceId(), std::move(bindings)).second;
}

Vector4 Pose::Read(const Channel& channel) {
  Vector4 value;
  switch (channel.Kind) {
    case Kind::Position:
      return Widened(channel.Target->Local().Position);
    case Kind::Rotation: {
      // The shortest way round, so that mixing with a clip's angles does not spin.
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

void Pose::Write(const Channel& channel, Vector4 value) {
  if (!channel.Target || (channel.Field && !channel.Holder)) return;
  if (channel.Part >= 0) {
    const float part = PartOf(value, channel.Part);
    // Angles that are read back may describe the same turn in another way.
    Vector4& whole = channel.Kind == Kind::Rotation ? _channels[channel.AnglesAt].Angles : value = Read(channel);
    PartOf(whole, channel.Part) = part;
    value = whole;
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

void Pose::Add(const AnimationClip& clip, float time, float weight) {
  if (weight <= 0) return;
  auto binding = BindingsOf(clip).begin();
  for (const auto& [name, track] : clip.Tracks) {
    const auto [index, isFromRest] = *binding++;
    if (index < 0) continue;
    Channel& channel = _channels[index];
    Vector4 value;
    if (channel.Kind == Kind::Active || channel.Kind == Kind::Flag) {
      for (const ClipTrack::Key& key : track.Keys) {
        if (key.Time <= time || &key == &track.Keys.front()) value = key.Value;
      }
    } else {
      value = track.At(time);
    }
    if (isFromRest) value = value + channel.Rest + OriginOf(channel.Target, channel.Kind == Kind::Position);
    channel.Sum = channel.Sum + value * weight;
    channel.Weight += weight;
  }
}

// Switching an object runs hooks, which may pose the tree again: all sums are closed before the first is written, and
// the channels are walked by number.
void Pose::WriteAlone() {
  for (Channel& channel : _channels) {
    if (channel.Weight <= 0) continue;
    channel.Layered = std::exchange(channel.Sum, {}) * (1 / std::exchange(channel.Weight, 0));
    channel.IsMoved = true;
  }
  for (std::size_t i = 0; i < _channels.size(); ++i) {
    if (std::exchange(_channels[i].IsMoved, false)) Write(_channels[i], _channels[i].Layered);
  }
}

void Pose::EndLayer(float weight) {
  for (Channel& channel : _channels) {
    const float own = std::exchange(channel.Weight, 0);
    if (own <= 0) continue;
    const Vector4 below = std::exchange(channel.IsMoved, true)
                              ? channel.Layered
                              : channel.Rest + OriginOf(channel.Target, channel.Kind == Kind::Position);
    channel.Layered = Lerp(below, std::exchange(channel.Sum, {}) * (1 / own), std::min(own, 1.0f) * weight);
  }
}

void Pose::WriteLayers() {
  for (std::size_t i = 0; i < _channels.size(); ++i) {
    Channel& channel = _channels[i];
    const bool isMoved = std::exchange(channel.IsMoved, false);
    if (!std::exchange(channel.WasMoved, isMoved) && !isMoved) continue;
    Write(channel, isMoved ? channel.Layered : channel.Rest + OriginOf(channel.Target, channel.Kind == Kind::Position));
  }
}

}  // namespace Engine
