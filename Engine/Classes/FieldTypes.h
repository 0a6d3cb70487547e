#pragma once

#include <nlohmann/json_fwd.hpp>

#include "Engine/Classes/Class.h"
#include "Engine/Geometry/Curve.h"
#include "Engine/Geometry/Placement.h"
#include "Engine/Geometry/Rect.h"
#include "Engine/Objects/Entity.h"
#include "Engine/Objects/Layers.h"
#include "Orvane.Framework/Fields/FieldType.h"

// What authored fields of the engine may hold beyond the framework's own types. Include it where such fields are
// declared and their classes registered.
//
//   fields("Target", &Walker::Target);   // Ref<Object>, Ref<Spline>...: {"Target": "#Door"}
//   fields("Look", &Walker::Look);       // Ref<Sprite>: {"Look": "coin"}
//   fields("Offset", &Walker::Offset);   // Vector3: {"Offset": [0, 1.5, 0]}
namespace Engine {

struct CustomType : Framework::FieldType {
  bool IsReference;
};

struct ReferenceType : CustomType {
  const std::type_info* Target;
  // False when the entity is no such target.
  bool (*Set)(void* reference, Entity& target);
  // Null when there is none.
  const Entity* (*Get)(const void* reference);
};

// A value that is written in a way of its own.
struct WrittenType : CustomType {
  // False when the text doesn't fit.
  bool (*Read)(const nlohmann::ordered_json& json, void* value);
  std::string_view Expected;  // what does fit
};

bool MayHoldReferences(const Framework::FieldType& type, int depth = 0);
// Calls for each reference inside a value, save those that are keys of a map.
void ForEachReference(const Framework::FieldType& type, void* value, Framework::FunctionRef<void(AnyRef&)> call);

// A few numbers that belong together; copied as a whole.
template <class T>
const Framework::FieldList& NumbersOf();
template <class T>
struct NumbersTypeOf {
  static constexpr Framework::RecordType Type{Framework::PlainFieldType<T>(Framework::FieldKind::Record), &typeid(T),
                                              &NumbersOf<T>};
};

}  // namespace Engine

namespace Framework {

template <class T>
struct FieldTypeOf<Engine::Ref<T>> {
  using Reference = Engine::Ref<T>;
  static constexpr Engine::ReferenceType Type{{PlainFieldType<Reference>(FieldKind::Custom), true},
                                              &typeid(T),
                                              [](void* reference, Engine::Entity& target) {
                                                T* const found = dynamic_cast<T*>(&target);
                                                if (found) *static_cast<Reference*>(reference) = found;
                                                return found != nullptr;
                                              },
                                              [](const void* reference) {
                                                T* const target = static_cast<const Reference*>(reference)->Get();
                                                return dynamic_cast<const Engine::Entity*>(target);
                                              }};
};

template <>
struct FieldTypeOf<Engine::Vector2> : Engine::NumbersTypeOf<Engine::Vector2> {};
template <>
struct FieldTypeOf<Engine::Vector3> : Engine::NumbersTypeOf<Engine::Vector3> {};
template <>
struct FieldTypeOf<Engine::Vector4> : Engine::NumbersTypeOf<Engine::Vector4> {};
template <>
struct FieldTypeOf<Engine::IntVector2> : Engine::NumbersTypeOf<Engine::IntVector2> {};
template <>
struct FieldTypeOf<Engine::Color> : Engine::NumbersTypeOf<Engine::Color> {};
template <>
struct FieldTypeOf<Engine::Curve::Key> : Engine::NumbersTypeOf<Engine::Curve::Key> {};
// Stored like its only member: [[0, 0], [1, 1]].
template <>
struct FieldTypeOf<Engine::Curve> : FieldTypeOf<std::vector<Engine::Curve::Key>> {};
// Degrees about X, Y and Z.
template <>
struct FieldTypeOf<Engine::Rotation> {
  static const Engine::WrittenType Type;
};
template <>
struct FieldTypeOf<Engine::Sides> {
  static const Engine::WrittenType Type;
};
// A list of names, or "all".
template <>
struct FieldTypeOf<Engine::LayerMask> {
  static const Engine::WrittenType Type;
};

}  // namespace Framework
