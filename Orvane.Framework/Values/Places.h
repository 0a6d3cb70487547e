#pragma once

#include <string>
#include <string_view>

namespace Framework {

class IValue;

// Lists everything that is in the value, for people to read. Each text and number is one line, which begins with the
// keys that lead there: "counters/supply/amount 5". If a place such as "counters/supply" is given, lists only what is
// in there.
std::string ListPlaces(const IValue& value, std::string_view place = {});

}  // namespace Framework
