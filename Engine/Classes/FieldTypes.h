#pragma once

#include <nlohmann/json_fwd.hpp>

#include "Engine/Classes/Class.h"
#include "Engine/Geometry/Curve.h"
#include "Engine/Geometry/Placement.h"
#include "Engine/Geometry/Rect.h"
#include "Engine/Objects/Entity.h"
#include "Engine/Objects/Layers.h"
#include "Orvane.Framework/Fields/FieldType.h"

// Lets stored fields, which are those that content can set, hold references, vectors, colours and the like, in addition
// to the framework's own types. Include this header wherever such fields are declared and their classes are registered.
//
//   fields("Target", &Walker::Target);   // Ref<Object>, Ref<Spline>...: {"Target": "#Door"}
//   fields("Look", &Walker::Look);       // Ref<Sprite>: {"Look": "coin"}
//   fields("Offset", &Walker::Offset);   // Vector3: {"Offset": [0, 1.5, 0]}
namespace Engine {

// The type of a field that the framework doesn't know, such as a reference or a rotation.
struct CustomType : Framework::FieldType {
  bool IsReference;
};

// The type of a Ref<T>. The functions below work even where T isn't known.
struct ReferenceType : CustomType {
  const std::type_info* Target;
  // Returns false, and changes nothing, if `target` isn't a T.
  bool (*Set)(void* reference, Entity& target);
  const Entity* (*Get)(const void* reference);
};

// The type of a field that is written in a special way, such as a rotation in degrees.
struct WrittenType : CustomType {
  // Returns false if the JSON doesn't describe a value of this type.
  bool (*Read)(const nlohmann::ordered_json& json, void* value);
  std::string_view Expected;  // says in an error what the JSON should have been
};

// Callers leave out `depth`, which the function only needs when it calls itself.
bool MayHoldReferences(const Framework::FieldType& type, int depth = 0);
// References that are keys of a map are left out.
void ForEachReference(const Framework::FieldType& type, void* value, Framework::FunctionRef<void(AnyRef&)> call);

// For a type that consists only of numbers, such as a Vector3 with its fields X, Y and Z.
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
// In content, a curve is written as a list of its keys: [[0, 0], [1, 1]].
template <>
struct FieldTypeOf<Engine::Curve> : FieldTypeOf<std::vector<Engine::Curve::Key>> {};
// In content, a rotation is written in degrees about X, Y and Z: [0, 90, 0].
template <>
struct FieldTypeOf<Engine::Rotation> {
  static const Engine::WrittenType Type;
};
// In content, Sides are written as one, two or four numbers: [10, 20] is 10 for left and right, and 20 for top and
// bottom.
template <>
struct FieldTypeOf<Engine::Sides> {
  static const Engine::WrittenType Type;
};
// In content, a LayerMask is written as a list of layers, or as "all".
template <>
struct FieldTypeOf<Engine::LayerMask> {
  static const Engine::WrittenType Type;
};

}  // namespace Framework
