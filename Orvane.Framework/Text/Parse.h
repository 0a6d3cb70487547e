#pragma once

#include <cstdint>
#include <string_view>
#include <system_error>

// Numbers and truth values written as text, the same in every country. White space around them is allowed.
//
// What is no such text gives invalid_argument, and a number beyond its type result_out_of_range; the value is then left
// as it was.
namespace Framework {

// "true" or "false" in any letter case.
std::errc ParseBool(std::string_view text, bool& value);
std::errc ParseLong(std::string_view text, std::int64_t& value);
// "-1,234.5e2": a point before the fraction, commas may group the digits before it.
std::errc ParseDouble(std::string_view text, double& value);

}  // namespace Framework
