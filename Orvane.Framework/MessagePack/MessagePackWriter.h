#pragma once

#include "Orvane.Framework/Values/Value.h"

namespace Framework {

// Returns the value as MessagePack. MessagePackDecoder reads it back as an equal value, with the same kinds of numbers.
Bytes WriteMessagePack(const IValue& value);
// Returns a dictionary whose values were turned into MessagePack before. So nobody has to write all values again if
// only one of them has changed.
using WrittenPairs = std::vector<std::pair<std::string_view, std::span<const std::uint8_t>>>;
Bytes WriteMessagePack(const WrittenPairs& pairs);

}  // namespace Framework
