#pragma once

#include <chrono>
#include <cstdint>
#include <cstring>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "Orvane.Framework/Collections/OrderedMap.h"
#include "Orvane.Framework/Fields/Fields.h"
#include "Orvane.Framework/Fields/FunctionRef.h"
#include "Orvane.Framework/Fields/Variants.h"
#include "Orvane.Framework/Text/EnumName.h"

// A FieldType describes the type of a field while the program runs: whether it is a number, a text, a list and so on,
// and how to reach what is inside. So one function can read, write or copy all fields, whatever their types are:
//
//   void Write(const FieldType& type, const void* value) {
//     if (type.Kind == FieldKind::Int) WriteInt(LoadValue<std::int32_t>(value));
//     if (type.Kind == FieldKind::List) {
//       const auto& list = static_cast<const ListType&>(type);
//       ...  // calls Write(list.Element, ...) for each of its list.Count(value) elements
//
// FieldTypeOf<T>::Type is the description of T. Libraries above this one can add types of their own, such as references
// to objects of the game. Such a type has the kind Custom, and a struct that derives from FieldType.
namespace Framework {

enum class FieldKind : std::uint8_t {
  Bool,
  Byte,
  Short,
  Int,
  Long,
  Float,
  Double,
  Text,          // std::string
  OptionalText,  // std::optional<std::string>
  Date,
  Item,    // a pointer to an item of a registry (Replication/Enum.h); described by an ItemType
  Record,  // an object that has fields and is itself the member; described by a RecordType
  Object,  // the same behind a pointer, so that it can be of one of several classes; described by an ObjectType
  List,    // described by a ListType
  Map,     // described by a MapType
  Custom,
};

using Date = std::chrono::sys_time<std::chrono::milliseconds>;

struct FieldType {
  FieldKind Kind;
  std::size_t Size;  // how many bytes a value takes, and so how far the elements of a list are apart
  // Null if the parts of the value have to be copied one by one, as CopyValue does.
  void (*Assign)(void* to, const void* from) = nullptr;
  // The members of enumerations have names, such as "Red" for Color::Red. For other types, both functions are null.
  std::string (*ToName)(const void* value) = nullptr;
  bool (*FromName)(void* value, std::string_view name) = nullptr;
};

// These copy the bytes of a number or pointer. C++ forbids a simple cast, because the member may have another type than
// T: it may be an enumeration, or a pointer to some class.
template <class T>
T LoadValue(const void* member) {
  T value;
  std::memcpy(&value, member, sizeof value);
  return value;
}
template <class T>
void StoreValue(void* member, T value) {
  std::memcpy(member, &value, sizeof value);
}

struct ItemType : FieldType {
  int (*Count)();  // the number of items in the registry
  // Both functions return null if the registry has no such item.
  const void* (*FromIndex)(int index);
  const void* (*FromId)(std::string_view id);
  int (*Index)(const void* item);
  const std::string& (*Id)(const void* item);
};

struct RecordType : FieldType {
  const std::type_info* Class;
  const FieldList& (*Fields)();
};

struct ObjectType : FieldType {
  const VariantList& (*Variants)();  // the classes that the object can have
  // Returns the object to which the member points, or null. Cast the result to the class that `type` is set to, and not
  // to its base class.
  const void* (*Get)(const void* member, const std::type_info*& type);
  void (*Clear)(void* member);
};

struct ListType : FieldType {
  const FieldType& Element;
  std::size_t (*Count)(const void* list);
  const void* (*First)(const void* list);
  // Returns the first element. New elements have the default value of their type.
  void* (*Resize)(void* list, std::size_t count);
};

struct MapType : FieldType {
  const FieldType& Key;
  const FieldType& Value;
  std::size_t (*Count)(const void* map);
  void (*ForEach)(const void* map, FunctionRef<void(const void* key, const void* value)> call);
  void (*Clear)(void* map);
  // Makes an empty key and an empty value, and calls the two functions to fill them. If one of these returns false,
  // nothing is added. If the key exists already, its value is replaced.
  bool (*Insert)(void* map, FunctionRef<bool(void* key)> fillKey, FunctionRef<bool(void* value)> fillValue);
};

// Describes a type whose values are copied by a simple assignment.
template <class T>
constexpr FieldType PlainFieldType(FieldKind kind) {
  return {kind, sizeof(T), [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); }};
}

template <FieldKind Kind, class T>
struct PlainFieldTypeOf {
  static constexpr FieldType Type = PlainFieldType<T>(Kind);
};
template <>
struct FieldTypeOf<bool> : PlainFieldTypeOf<FieldKind::Bool, bool> {};
template <>
struct FieldTypeOf<std::uint8_t> : PlainFieldTypeOf<FieldKind::Byte, std::uint8_t> {};
template <>
struct FieldTypeOf<std::int16_t> : PlainFieldTypeOf<FieldKind::Short, std::int16_t> {};
template <>
struct FieldTypeOf<std::int32_t> : PlainFieldTypeOf<FieldKind::Int, std::int32_t> {};
template <>
struct FieldTypeOf<std::int64_t> : PlainFieldTypeOf<FieldKind::Long, std::int64_t> {};
template <>
struct FieldTypeOf<float> : PlainFieldTypeOf<FieldKind::Float, float> {};
template <>
struct FieldTypeOf<double> : PlainFieldTypeOf<FieldKind::Double, double> {};
template <>
struct FieldTypeOf<std::string> : PlainFieldTypeOf<FieldKind::Text, std::string> {};
template <>
struct FieldTypeOf<std::optional<std::string>> : PlainFieldTypeOf<FieldKind::OptionalText, std::optional<std::string>> {
};
template <>
struct FieldTypeOf<Date> : PlainFieldTypeOf<FieldKind::Date, Date> {};

// An enumeration has the kind of its numbers, such as Int.
template <class T>
  requires std::is_enum_v<T>
struct FieldTypeOf<T> {
  static constexpr FieldType Type = [] {
    FieldType type = PlainFieldType<T>(FieldTypeOf<std::underlying_type_t<T>>::Type.Kind);
    type.ToName = [](const void* value) { return EnumName(*static_cast<const T*>(value)); };
    type.FromName = [](void* value, std::string_view name) {
      const std::optional<T> member = EnumFromName<T>(name);
      if (member) *static_cast<T*>(value) = *member;
      return member.has_value();
    };
    return type;
  }();
};

// Describes a pointer to an item of a registry (Replication/Enum.h), such as a rank in a clan. Items of the
// configuration, such as buildings, have no T::Enum(), because there can be several configurations. So a field that
// refers to a building stores its id instead.
template <class T>
struct FieldTypeOf<const T*> {
  static_assert(requires { T::Enum(); }, "store the id of an item whose class has no registry");

  static constexpr ItemType Type{
      PlainFieldType<const T*>(FieldKind::Item),
      [] { return T::Enum().Count(); },
      [](int index) -> const void* { return T::Enum().TryFromIndex(index); },
      [](std::string_view id) -> const void* { return T::Enum().TryFromId(id); },
      [](const void* item) { return static_cast<const T*>(item)->Index(); },
      [](const void* item) -> const std::string& { return static_cast<const T*>(item)->Id(); }};
};

// Describes a member that is a record itself, and not a pointer to one.
template <class T>
  requires requires(Fields<T> fields) { T::DeclareFields(fields); }
struct FieldTypeOf<T> {
  static constexpr RecordType Type{{FieldKind::Record, sizeof(T)}, &typeid(T), &FieldsOf<T>};
};

// Holder is a smart pointer, such as std::unique_ptr<T>.
template <class Holder>
struct ObjectFieldType {
  using T = std::remove_cv_t<typename Holder::element_type>;

  static const void* Get(const void* member, const std::type_info*& type) {
    const T* object = static_cast<const Holder*>(member)->get();
    if (!object) return nullptr;
    type = &typeid(*object);
    if constexpr (std::is_polymorphic_v<T>) {
      return dynamic_cast<const void*>(object);
    } else {
      return object;
    }
  }
  static void Clear(void* member) { *static_cast<Holder*>(member) = nullptr; }
};
// CopyValue also copies the record to which the std::unique_ptr points.
template <class T>
struct FieldTypeOf<std::unique_ptr<T>> {
  using Holder = std::unique_ptr<T>;
  static constexpr ObjectType Type{{FieldKind::Object, sizeof(Holder)},
                                   &VariantsOf<Holder, std::remove_cv_t<T>>,
                                   &ObjectFieldType<Holder>::Get,
                                   &ObjectFieldType<Holder>::Clear};
};
// Describes a std::shared_ptr<const T> to a record, or a class that derives from such a pointer. CopyValue copies only
// the pointer, because the record never changes.
template <class Holder>
  requires std::is_base_of_v<std::shared_ptr<const typename Holder::element_type>, Holder> ||
           std::is_same_v<std::shared_ptr<const std::remove_cv_t<typename Holder::element_type>>, Holder>
struct FieldTypeOf<Holder> {
  static constexpr ObjectType Type{PlainFieldType<Holder>(FieldKind::Object),
                                   &VariantsOf<Holder, std::remove_cv_t<typename Holder::element_type>>,
                                   &ObjectFieldType<Holder>::Get, &ObjectFieldType<Holder>::Clear};
};

// Describes a std::vector, or a class that derives from one and adds no members.
template <class List>
  requires std::is_base_of_v<std::vector<typename List::value_type>, List>
struct FieldTypeOf<List> {
  static constexpr ListType Type{{FieldKind::List, sizeof(List)},
                                 FieldTypeOf<typename List::value_type>::Type,
                                 [](const void* list) { return static_cast<const List*>(list)->size(); },
                                 [](const void* list) -> const void* { return static_cast<const List*>(list)->data(); },
                                 [](void* list, std::size_t count) -> void* {
                                   static_cast<List*>(list)->resize(count);
                                   return static_cast<List*>(list)->data();
                                 }};
};

template <class K, class V>
struct FieldTypeOf<OrderedMap<K, V>> {
  using Map = OrderedMap<K, V>;
  static constexpr MapType Type{{FieldKind::Map, sizeof(Map)},
                                FieldTypeOf<K>::Type,
                                FieldTypeOf<V>::Type,
                                [](const void* map) { return static_cast<const Map*>(map)->Count(); },
                                [](const void* map, FunctionRef<void(const void*, const void*)> call) {
                                  for (const auto& [key, value] : *static_cast<const Map*>(map)) call(&key, &value);
                                },
                                [](void* map) { static_cast<Map*>(map)->Clear(); },
                                [](void* map, FunctionRef<bool(void*)> fillKey, FunctionRef<bool(void*)> fillValue) {
                                  K key{};
                                  V value{};
                                  if (!fillKey(&key) || !fillValue(&value)) return false;
                                  static_cast<Map*>(map)->Set(std::move(key), std::move(value));
                                  return true;
                                }};
};

}  // namespace Framework
