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

// What code that walks fields knows of a member's type: its kind, and how to reach what is inside. A layer that stores
// a type of its own specialises FieldTypeOf for it with the kind Custom and a struct derived from FieldType; that
// layer's walkers know what it is.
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
  Item,    // a reference to an item of a registry: ItemType
  Record,  // a record inside its owner: RecordType
  Object,  // a record behind an owning pointer, perhaps of one of several classes: ObjectType
  List,    // ListType
  Map,     // MapType
  Custom,
};

using Date = std::chrono::sys_time<std::chrono::milliseconds>;

struct FieldType {
  FieldKind Kind;
  std::size_t Size;  // of one value: the step from one element of a list to the next
  // Null where a copy has to go through what is inside.
  void (*Assign)(void* to, const void* from) = nullptr;
  // For enumerations: the member's name, and the member of a name; false when there is none.
  std::string (*ToName)(const void* value) = nullptr;
  bool (*FromName)(void* value, std::string_view name) = nullptr;
};

// Numbers and references are reached by their bytes, for the member may be an enumeration or a pointer to any class.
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
  int (*Count)();
  // Null when the registry has no such item.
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
  const VariantList& (*Variants)();
  // The object as its own class sees it, and which class that is; null when the member holds none.
  const void* (*Get)(const void* member, const std::type_info*& type);
  void (*Clear)(void* member);
};

struct ListType : FieldType {
  const FieldType& Element;
  std::size_t (*Count)(const void* list);
  const void* (*First)(const void* list);
  // Gives the first element. What is new has its default value.
  void* (*Resize)(void* list, std::size_t count);
};

struct MapType : FieldType {
  const FieldType& Key;
  const FieldType& Value;
  std::size_t (*Count)(const void* map);
  void (*ForEach)(const void* map, FunctionRef<void(const void* key, const void* value)> call);
  void (*Clear)(void* map);
  // Has the key filled in, then the new value under it, which replaces an older one. False as soon as either fails.
  bool (*Insert)(void* map, FunctionRef<bool(void* key)> fillKey, FunctionRef<bool(void* value)> fillValue);
};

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

// Enumerations are stored by number; authored text may name the member.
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

// T::Enum() is the registry. Descriptions of the configuration have none that a reader could find: data refers to them
// by id.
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

template <class T>
  requires requires(Fields<T> fields) { T::DeclareFields(fields); }
struct FieldTypeOf<T> {
  static constexpr RecordType Type{{FieldKind::Record, sizeof(T)}, &typeid(T), &FieldsOf<T>};
};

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
template <class T>
struct FieldTypeOf<std::unique_ptr<T>> {
  using Holder = std::unique_ptr<T>;
  static constexpr ObjectType Type{{FieldKind::Object, sizeof(Holder)},
                                   &VariantsOf<Holder, std::remove_cv_t<T>>,
                                   &ObjectFieldType<Holder>::Get,
                                   &ObjectFieldType<Holder>::Clear};
};
// Shared objects never change: a copy shares them. A class derived from the pointer works as well.
template <class Holder>
  requires std::is_base_of_v<std::shared_ptr<const typename Holder::element_type>, Holder> ||
           std::is_same_v<std::shared_ptr<const std::remove_cv_t<typename Holder::element_type>>, Holder>
struct FieldTypeOf<Holder> {
  static constexpr ObjectType Type{PlainFieldType<Holder>(FieldKind::Object),
                                   &VariantsOf<Holder, std::remove_cv_t<typename Holder::element_type>>,
                                   &ObjectFieldType<Holder>::Get, &ObjectFieldType<Holder>::Clear};
};

// A vector, or a class derived from one that adds nothing but operations.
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
