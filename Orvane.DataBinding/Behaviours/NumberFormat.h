#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Turns numbers into texts, by patterns that JSON files give. The number behind a letter says how many digits there
// are:
//
//   ""       1234.5  -> 1234.5       as short as possible
//   "N1"     1234.56 -> 1,234.6      with separators between thousands
//   "F2"     1234.5  -> 1234.50      without separators
//   "D3"     7       -> 007          at least that many digits
//   "P0"     0.25    -> 25%          in percent
//   "0.##"   0.5     -> 0.5          0 is a digit that is always shown, # one that is shown only if needed
//   "#,0"    1234    -> 1,234
//
// Any other pattern throws a FormatError.
namespace DataBinding {

struct Separators {
  std::string_view Group = ",", Decimal = ".";
};

std::string FormatNumber(std::int64_t value, std::string_view pattern = {}, const Separators& separators = {});
std::string FormatNumber(float value, std::string_view pattern = {}, const Separators& separators = {});
std::string FormatNumber(double value, std::string_view pattern = {}, const Separators& separators = {});

// In German, "1,250.5" becomes "1.250,5".
std::string LocalizeNumber(std::string_view number);

// Each FormatText replaces "{0}" or "{0:pattern}" in a text by the value: "{0:N0} pts" gives "1,250 pts". Numbers get
// the separators of the player's language. If `format` is empty, the value alone is returned, always with a point
// before the decimals.
std::string FormatText(std::string_view format, std::int64_t value);
std::string FormatText(std::string_view format, float value);
std::string FormatText(std::string_view format, double value);
std::string FormatText(std::string_view format, std::string_view value);

}  // namespace DataBinding
