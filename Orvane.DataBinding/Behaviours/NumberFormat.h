#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Numbers by the patterns that content gives. A pattern is empty (as short as it can be), a letter with a count (N0
// grouped, F2 fixed, D3 padded, P0 percent), or digits ("0.##", "#,0"). One that is none of these throws FormatError.
namespace DataBinding {

struct Separators {
  std::string_view Group = ",", Decimal = ".";
};

std::string FormatNumber(std::int64_t value, std::string_view pattern = {}, const Separators& separators = {});
std::string FormatNumber(float value, std::string_view pattern = {}, const Separators& separators = {});
std::string FormatNumber(double value, std::string_view pattern = {}, const Separators& separators = {});

// "1,250.5" with the separators of the player's language: "1.250,5".
std::string LocalizeNumber(std::string_view number);

// A text with "{0}" or "{0:pattern}" for the number, in the player's language; an empty one is the number alone, as it
// is.
std::string FormatText(std::string_view format, std::int64_t value);
std::string FormatText(std::string_view format, float value);
std::string FormatText(std::string_view format, double value);
std::string FormatText(std::string_view format, std::string_view value);

}  // namespace DataBinding
