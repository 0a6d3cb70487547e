#include "Engine/Classes/FieldTypes.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace Engine {
namespace {

// Lists the members of a type such as Vector3 as its fields: X, Y and Z.
template <class T, class Member>
Framework::FieldList ListOf(std::initializer_list<std::pair<std::string_view, Member T::*>> members) {
  Framework::FieldList list;
  const Framework::Fields<T> fields(list);
  for (const auto& [name, member] : members) fields(name, member);
  return list;
}

}  // namespace

template <>
const Framework::FieldList& NumbersOf<Vector2>() {
  static const auto list = ListOf<Vector2, float>({{"X", &Vector2::X}, {"Y", &Vector2::Y}});
  return list;
}
template <>
const Framework::FieldList& NumbersOf<Vector3>() {
  static const auto list = ListOf<Vector3, float>({{"X", &Vector3::X}, {"Y", &Vector3::Y}, {"Z", &Vector3::Z}});
  return list;
}
template <>
const Framework::FieldList& NumbersOf<Vector4>() {
  static const auto list =
      ListOf<Vector4, float>({{"X", &Vector4::X}, {"Y", &Vector4::Y}, {"Z", &Vector4::Z}, {"W", &Vector4::W}});
  return list;
}
template <>
const Framework::FieldList& NumbersOf<IntVector2>() {
  static const auto list = ListOf<IntVector2, int>({{"X", &IntVector2::X}, {"Y", &IntVector2::Y}});
  return list;
}
template <>
const Framework::FieldList& NumbersOf<Color>() {
  static const auto list =
      ListOf<Color, float>({{"R", &Color::R}, {"G", &Color::G}, {"B", &Color::B}, {"A", &Color::A}});
  return list;
}

template <>
const Framework::FieldList& NumbersOf<Curve::Key>() {
  static const auto list = ListOf<Curve::Key, float>(
      {{"Time", &Curve::Key::Time}, {"Value", &Curve::Key::Value}, {"In", &Curve::Key::In}, {"Out", &Curve::Key::Out}});
  return list;
}

// Returns whether a value of this type can contain a Ref<T>, which refers to an object or an asset. When an object is
// copied, the references inside it have to be changed, so that they refer to the parts of the copy.
bool MayHoldReferences(const Framework::FieldType& type, int depth) {
  using enum Framework::FieldKind;
  switch (type.Kind) {
    case Custom:
      return static_cast<const CustomType&>(type).IsReference;
    case Record: {
      // A record can contain records of its own type, for example in a list, so this search might never end. Below a
      // certain depth, the function just says that there may be references. This does no harm: the caller then looks
      // for references, and finds none.
      constexpr int deepestRecord = 8;
      if (depth > deepestRecord) return true;
      const auto& fields = static_cast<const Framework::RecordType&>(type).Fields();
      return std::ranges::any_of(
          fields, [=](const Framework::Field& field) { return MayHoldReferences(*field.Type, depth + 1); });
    }
    case List:
      return MayHoldReferences(static_cast<const Framework::ListType&>(type).Element, depth + 1);
    case Map: {
      const auto& map = static_cast<const Framework::MapType&>(type);
      return MayHoldReferences(map.Key, depth + 1) || MayHoldReferences(map.Value, depth + 1);
    }
    case Object: {
      // An object that belongs to this field alone, such as a std::unique_ptr<Condition>, is copied too, so its
      // references have to be changed. A shared object isn't copied, and never changes. Only fields of shared objects
      // have an Assign, which copies the pointer.
      const bool isShared = type.Assign != nullptr;
      return !isShared;
    }
    default:
      return false;  // numbers and texts
  }
}

// Calls the function for each Ref<T> inside the value, such as those in the fields of a record.
void ForEachReference(const Framework::FieldType& type, void* value, Framework::FunctionRef<void(AnyRef&)> call) {
  if (!MayHoldReferences(type)) return;  // saves time: most values hold none
  const auto forFields = [&](const Framework::FieldList& fields, void* record) {
    for (const Framework::Field& field : fields) ForEachReference(*field.Type, field.In(record), call);
  };

  // The functions of `type` return const pointers to what a list, a map or an object contains. But the caller may
  // change the `value`, and so also what it contains. That is why the const is cast away below.
  using enum Framework::FieldKind;
  switch (type.Kind) {
    case Custom:
      return call(*static_cast<AnyRef*>(value));  // a Ref<T>: for other custom types, MayHoldReferences returns false
    case Record:
      return forFields(static_cast<const Framework::RecordType&>(type).Fields(), value);
    case Object: {
      const auto& holder = static_cast<const Framework::ObjectType&>(type);
      const std::type_info* heldType = nullptr;
      const void* const held = holder.Get(value, heldType);
      if (held) forFields(holder.Variants().Find(*heldType)->Fields(), const_cast<void*>(held));
      return;
    }
    case List: {
      const auto& list = static_cast<const Framework::ListType&>(type);
      auto* element = static_cast<std::byte*>(const_cast<void*>(list.First(value)));
      for (std::size_t left = list.Count(value); left > 0; --left) {
        ForEachReference(list.Element, element, call);
        element += list.Element.Size;
      }
      return;
    }
    case Map: {
      const auto& map = static_cast<const Framework::MapType&>(type);
      return map.ForEach(value, [&](const void* /*key*/, const void* mapped) {
        ForEachReference(map.Value, const_cast<void*>(mapped), call);
      });
    }
    default:
      return;
  }
}

}  // namespace Engine

// The text at the end of each definition is for errors: it says what the JSON should have been.
namespace Framework {

using Json = nlohmann::ordered_json;

const Engine::WrittenType FieldTypeOf<Engine::Rotation>::Type{
    {PlainFieldType<Engine::Rotation>(FieldKind::Custom), false},
    [](const Json& json, void* value) {
      if (!json.is_array() || json.size() != 3 || !std::ranges::all_of(json, &Json::is_number)) return false;
      *static_cast<Engine::Rotation*>(value) = Engine::Rotation::FromEuler({json[0], json[1], json[2]});
      return true;
    },
    "degrees about X, Y and Z"};

const Engine::WrittenType FieldTypeOf<Engine::Sides>::Type{
    {PlainFieldType<Engine::Sides>(FieldKind::Custom), false},
    [](const Json& json, void* value) {
      const Json list = json.is_array() ? json : Json::array({json});
      const std::size_t count = list.size();
      if ((count != 1 && count != 2 && count != 4) || !std::ranges::all_of(list, &Json::is_number)) return false;
      // If there are fewer than four, they repeat: of [5, 10], 5 is for left and right, and 10 for top and bottom.
      *static_cast<Engine::Sides*>(value) = {
          .Left = list[0], .Top = list[1 % count], .Right = list[2 % count], .Bottom = list[3 % count]};
      return true;
    },
    "one, two or four distances"};

const Engine::WrittenType FieldTypeOf<Engine::LayerMask>::Type{
    {PlainFieldType<Engine::LayerMask>(FieldKind::Custom), false},
    [](const Json& json, void* value) {
      auto& mask = *static_cast<Engine::LayerMask*>(value);
      if (json == "all") {
        mask = {};
        return true;
      }
      if (!json.is_array() || !std::ranges::all_of(json, &Json::is_string)) return false;
      mask.Bits = 0;
      for (const Json& name : json) mask.Bits |= 1u << Engine::LayerNumber(name.get<std::string>());
      return true;
    },
    "a list of layers or \"all\""};

}  // namespace Framework
