#pragma once

#include <typeinfo>
#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/EnumName.h"

namespace DataBinding {

// Holds a value of any enumeration, or none. So one type of property (Properties.h) serves for all enumerations:
//
//   Model().Rarity.SetValue(Rarity::Epic);
//   const Rarity rarity = Model().Rarity.Value().As<Rarity>();
class EnumValue {
 public:
  EnumValue() = default;
  template <class Enum>
    requires std::is_enum_v<Enum>
  EnumValue(Enum member) : _type(&typeid(Enum)), _members(&MembersOf<Enum>), _number(static_cast<int>(member)) {}

  bool has_value() const { return _type != nullptr; }
  explicit operator bool() const { return has_value(); }
  int Number() const { return _number; }
  // Throws an InvalidCastError if this is a value of another enumeration, or none.
  template <class Enum>
  Enum As() const {
    if (!_type || *_type != typeid(Enum)) throw Framework::InvalidCastError();
    return static_cast<Enum>(_number);
  }
  // All members of the enumeration to which this value belongs, as far as their numbers are from -1 to 63.
  std::vector<EnumValue> Members() const { return _members ? _members() : std::vector<EnumValue>(); }

  friend bool operator==(const EnumValue& a, const EnumValue& b) {
    if (!a || !b) return !a && !b;
    return a._number == b._number && *a._type == *b._type;
  }

 private:
  template <class Enum>
  static std::vector<EnumValue> MembersOf() {
    std::vector<EnumValue> members;
    const auto addIfExists = [&](int number) {
      const auto member = static_cast<Enum>(number);
      // If no member has this number, EnumName returns the number itself, such as "12".
      const bool exists = Framework::EnumName(member).front() > '9';
      if (exists) members.emplace_back(member);
    };
    for (int number = 0; number < 64; ++number) addIfExists(number);
    addIfExists(-1);
    return members;
  }

  const std::type_info* _type = nullptr;           // the enumeration; null if there is no value
  std::vector<EnumValue> (*_members)() = nullptr;  // MembersOf for this enumeration
  int _number = 0;
};

}  // namespace DataBinding
