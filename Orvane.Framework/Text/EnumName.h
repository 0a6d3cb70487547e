#pragma once

#include <array>
#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

namespace Framework {

namespace Text {

// The compiler puts the member's name into the text __PRETTY_FUNCTION__, which ends with "[Value = Color::Red]" here,
// or with "[Value = (Color)7]" if no member has the value 7.
template <auto Value>
constexpr std::string_view MemberName() {
  std::string_view text = __PRETTY_FUNCTION__;
  text.remove_suffix(1);  // the "]"
  text.remove_prefix(text.find_last_of(":) ") + 1);
  const char first = text.front();
  const bool isNumber = first == '-' || (first >= '0' && first <= '9');
  return isNumber ? std::string_view() : text;
}

// The names of the members with the values -1, 0, 1 and so on.
template <class Enum, int... I>
constexpr std::array<std::string_view, sizeof...(I)> MemberNames(std::integer_sequence<int, I...>) {
  return {MemberName<static_cast<Enum>(I - 1)>()...};
}

}  // namespace Text

// EnumName finds only the names of values from -1 to 63 by itself. Members with other values have to be listed next to
// their enumeration:
//
//   Framework::FarMembers<Layer::ForeLayer, Layer::Top> DeclareFarMembers(Layer);
template <auto... Members>
struct FarMembers {
  static constexpr std::array Named{std::pair(Members, Text::MemberName<Members>())...};
};

// Returns "Red" for Color::Red, or the number if no member has this value.
template <class Enum>
  requires std::is_enum_v<Enum>
std::string EnumName(Enum value) {
  if constexpr (requires { DeclareFarMembers(value); }) {
    for (const auto& [member, name] : decltype(DeclareFarMembers(value))::Named) {
      if (member == value) return std::string(name);
    }
  }

  static constexpr auto names = Text::MemberNames<Enum>(std::make_integer_sequence<int, 65>());
  const auto number = static_cast<long long>(value);
  const bool isNear = number >= -1 && number < 64;
  const std::string_view name =
      isNear ? names[static_cast<std::size_t>(number + 1)] : "";  // the first name is that of -1
  return name.empty() ? std::to_string(number) : std::string(name);
}
template <class Enum>
std::optional<Enum> EnumFromName(std::string_view name) {
  if constexpr (requires { DeclareFarMembers(Enum()); }) {
    for (const auto& [member, itsName] : decltype(DeclareFarMembers(Enum()))::Named) {
      if (itsName == name) return member;
    }
  }
  for (int i = -1; i < 64; ++i) {
    const auto value = static_cast<Enum>(i);
    if (EnumName(value) == name) return value;
  }
  return std::nullopt;
}

}  // namespace Framework
