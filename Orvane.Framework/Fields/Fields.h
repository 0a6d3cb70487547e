#pragma once

#include <bit>
#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "Orvane.Framework/Text/EnumName.h"

// A class whose members are stored or configured lists them once, in DeclareFields. All code that has to go through the
// fields uses this list: for reading, writing, copying and printing. The objects of such classes are called records.
//
//   struct RecoveryCounter : Counter {
//     int RecoveryMs = 0;
//     std::string Icon;
//
//     static void DeclareFields(Fields<RecoveryCounter> fields) {
//       Counter::DeclareFields(fields);  // the fields of the base class come first
//       fields("recovery_ms", &RecoveryCounter::RecoveryMs, 0);  // 0 is the default: JSON may leave out this field
//       fields("icon", &RecoveryCounter::Icon);
//     }
//   };
//
// There is a shorter way if each field is stored under the name of its member. Here, the names are "NameTerm" and
// "Icon". A member called _icon would also be stored as "Icon":
//
//   struct Biome : DataAsset {
//     std::string NameTerm;
//     AssetReference<Sprite> Icon;
//
//     using Self = Biome;
//     static constexpr Framework::Members<&Self::NameTerm, &Self::Icon> DeclareFields;
//   };
//
// A member can have any type that FieldType.h describes. Include that header where DeclareFields is defined.
namespace Framework {

struct FieldType;
template <class T>
struct FieldTypeOf;

// A member of a class, from the list that DeclareFields makes.
struct Field {
  std::string_view Name;
  std::size_t Offset;  // how many bytes after the start of the record the member lies
  const FieldType* Type;
  std::shared_ptr<const void> Default;  // a value of the member's type; null if the field has no default

  void* In(void* record) const { return static_cast<std::byte*>(record) + Offset; }  // the address of the member
  const void* In(const void* record) const { return static_cast<const std::byte*>(record) + Offset; }
};

using FieldList = std::vector<Field>;

void AddField(FieldList& list, std::string_view name, std::size_t offset, const FieldType& type,
              std::shared_ptr<const void> defaultValue = nullptr);

// Copies the value for Field::Default.
template <class Member>
std::shared_ptr<const void> FieldDefault(Member value) {
  // A null pointer doesn't count as a default: the record may need an object there, so JSON has to name one.
  if constexpr (requires { typename Member::element_type; }) {
    if (!value) return nullptr;
  }
  return std::make_shared<const Member>(std::move(value));
}

// The argument of DeclareFields: fields("icon", &Counter::Icon) adds a member of T to the list.
template <class T>
class Fields {
 public:
  // `base` is the distance in bytes from the start of the whole record to the part that belongs to T.
  explicit Fields(FieldList& list, std::size_t base = 0) : _list(&list), _base(base) {}
  // Lets a derived class call T::DeclareFields(fields) of its base class T.
  template <class Derived>
    requires(std::is_base_of_v<T, Derived> && !std::is_same_v<T, Derived>)
  Fields(const Fields<Derived>& fields) : _list(fields._list), _base(fields._base + BaseOffset<Derived>()) {}

  // The name is not copied, so it must be a literal.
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
    // Our compiler represents a pointer to a member as the member's distance from the start of T.
    static_assert(sizeof member == sizeof(std::size_t));
    return _base + std::bit_cast<std::size_t>(member);
  }
  // Returns the distance from the start of a Derived to the part that belongs to its base class T. No Derived has to
  // exist for this: a cast from one class to the other adds the same distance to any address.
  template <class Derived>
  static std::size_t BaseOffset() {
    static_assert(requires(T* base) { static_cast<Derived*>(base); }, "a virtual base has no fixed place");
    auto* derived = reinterpret_cast<Derived*>(alignof(Derived));
    return reinterpret_cast<std::size_t>(static_cast<T*>(derived)) - alignof(Derived);
  }

  FieldList* _list;
  std::size_t _base;
};

// Returns the name under which a member is stored: "Icon" for &Biome::Icon and for &Biome::_icon.
template <auto Member>
std::string_view StoredName() {
  static const std::string name = [] {
    std::string text(Text::MemberName<Member>());
    if (text.starts_with('_')) text.erase(0, 1);
    const bool isSmallLetter = text[0] >= 'a' && text[0] <= 'z';
    if (isSmallLetter) text[0] += 'A' - 'a';
    return text;
  }();
  return name;
}

// A shorter way to write DeclareFields, which stores each member under its own name.
template <auto... Listed>
struct Members {
  template <class T>
  void operator()(Fields<T> fields) const {
    (fields(StoredName<Listed>(), Listed), ...);
  }
};
// The same, but the fields of the base class come first.
template <class Base, auto... Listed>
struct MembersAfter {
  template <class T>
  void operator()(Fields<T> fields) const {
    Base::DeclareFields(fields);
    Members<Listed...>()(fields);
  }
};

// Returns a list that `declare` has filled. It is never destroyed.
const FieldList& KeepFields(void (*declare)(FieldList& fields));

template <class T>
const FieldList& FieldsOf() {
  static const FieldList& list = KeepFields([](FieldList& fields) { T::DeclareFields(Fields<T>(fields)); });
  return list;
}

}  // namespace Framework
