#pragma once

#include <string>
#include <string_view>

namespace Framework {

class IValue;

// For people to read: a line for each text and number, with the keys that lead to it, such as "counters/supply/amount
// 5". With a place, only those that lie there: "counters/supply".
std::string ListPlaces(const IValue& value, std::string_view place = {});

}  // namespace Framework
