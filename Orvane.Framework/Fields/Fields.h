#pragma once

#include <bit>
#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "Orvane.Framework/Text/EnumName.h"

// Every record with stored fields lists them once, and whatever walks fields (reading, writing, copying, comparing,
// printing) walks that list:
//
//   struct RecoveryCounter : Counter {
//     int RecoveryMs = 0;
//     std::string Icon;
//
//     static void DeclareFields(Fields<RecoveryCounter> fields) {
//       Counter::DeclareFields(fields);  // the base type's come first
//       fields("recovery_ms", &RecoveryCounter::RecoveryMs, 0);
//       fields("icon", &RecoveryCounter::Icon);
//     }
//   };
//
// The body may stand in the .cpp. Authored text may leave out a field that has a default. Where fields are stored under
// their members' own names ("Icon" for Icon and for _icon), naming them is enough:
//
//   struct Biome : DataAsset {
//     std::string NameTerm;
//     AssetReference<Sprite> Icon;
//
//     using Self = Biome;
//     static constexpr Framework::Members<&Self::NameTerm, &Self::Icon> DeclareFields;
//   };
//
// A member is anything that FieldType.h has a type for; that header is needed where the list is first used.
namespace Framework {

struct FieldType;
template <class T>
struct FieldTypeOf;

struct Field {
  std::string_view Name;
  std::size_t Offset;  // of the member in its record
  const FieldType* Type;
  std::shared_ptr<const void> Default;  // of the member's type, or none

  void* In(void* record) const { return static_cast<std::byte*>(record) + Offset; }
  const void* In(const void* record) const { return static_cast<const std::byte*>(record) + Offset; }
};

using FieldList = std::vector<Field>;

void AddField(FieldList& list, std::string_view name, std::size_t offset, const FieldType& type,
              std::shared_ptr<const void> defaultValue = nullptr);

template <class Member>
std::shared_ptr<const void> FieldDefault(Member value) {
  // A record that isn't there is no default for one that has to be.
  if constexpr (requires { typename Member::element_type; }) {
    if (!value) return nullptr;
  }
  return std::make_shared<const Member>(std::move(value));
}

// Declares the fields of T. Made from the Fields of a derived type, it puts T's fields where they lie in that type.
template <class T>
class Fields {
 public:
  explicit Fields(FieldList& list, std::size_t base = 0) : _list(&list), _base(base) {}
  template <class Derived>
    requires(std::is_base_of_v<T, Derived> && !std::is_same_v<T, Derived>)
  Fields(const Fields<Derived>& fields) : _list(fields._list), _base(fields._base + BaseOffset<Derived>()) {}

  // The name is a literal.
  template <class Owner, class Member>
  void operator()(std::string_view name, Member Owner::* member) const {
    AddField(*_list, name, OffsetOf<Member>(member), FieldTypeOf<Member>::Type);
  }
  template <class Owner, class Member>
  void operator()(std::string_view name, Member Owner::* member, std::type_identity_t<Member> defaultValue) const {
    AddField(*_list, name, OffsetOf<Member>(member), FieldTypeOf<Member>::Type,
             FieldDefault<Member>(std::move(defaultValue)));
  }

 private:
  template <class>
  friend class Fields;

  template <class Member>
  std::size_t OffsetOf(Member T::* member) const {
    // A pointer to a member is the member's offset.
    static_assert(sizeof member == sizeof(std::size_t));
    return _base + std::bit_cast<std::size_t>(member);
  }
  template <class Derived>
  static std::size_t BaseOffset() {
    static_assert(requires(T* base) { static_cast<Derived*>(base); }, "a virtual base has no fixed place");
    auto* derived = reinterpret_cast<Derived*>(alignof(Derived));
    return reinterpret_cast<std::size_t>(static_cast<T*>(derived)) - alignof(Derived);
  }

  FieldList* _list;
  std::size_t _base;
};

template <auto Member>
std::string_view StoredName() {
  static const std::string name = [] {
    std::string text(Text::MemberName<Member>());
    if (text.starts_with('_')) text.erase(0, 1);
    if (text[0] >= 'a' && text[0] <= 'z') text[0] += 'A' - 'a';
    return text;
  }();
  return name;
}

template <auto... Listed>
struct Members {
  template <class T>
  void operator()(Fields<T> fields) const {
    (fields(StoredName<Listed>(), Listed), ...);
  }
};
// The same after the fields of a base type.
template <class Base, auto... Listed>
struct MembersAfter {
  template <class T>
  void operator()(Fields<T> fields) const {
    Base::DeclareFields(fields);
    Members<Listed...>()(fields);
  }
};

// The list that the call fills; it is there until the end of the program.
const FieldList& KeepFields(void (*declare)(FieldList& fields));

// The fields of T, listed at the first call.
template <class T>
const FieldList& FieldsOf() {
  static const FieldList& list = KeepFields([](FieldList& fields) { T::DeclareFields(Fields<T>(fields)); });
  return list;
}

}  // namespace Framework
