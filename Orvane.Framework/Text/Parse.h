#pragma once

#include <cstdint>
#include <string_view>
#include <system_error>

// Reads numbers and truth values from a text, in the same way in every country. There may be blanks around them.
//
// Each function stores what it has read in `value`, and returns std::errc(). If the text is something else, it returns
// invalid_argument; if the number is too large for its type, result_out_of_range. Then `value` stays as it was.
namespace Framework {

// Reads "true" or "false". Capital letters are allowed too.
std::errc ParseBool(std::string_view text, bool& value);
// Reads a whole number, such as "-12" or "+3".
std::errc ParseLong(std::string_view text, std::int64_t& value);
// Reads a number such as "-1,234.5e2". Commas may stand between the digits before the point.
std::errc ParseDouble(std::string_view text, double& value);

}  // namespace Framework
