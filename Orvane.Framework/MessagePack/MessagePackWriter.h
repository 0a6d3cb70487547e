#pragma once

#include "Orvane.Framework/Values/Value.h"

namespace Framework {

// Returns the value as MessagePack. MessagePackDecoder reads it back as an equal value, with the same kinds of numbers.
Bytes WriteMessagePack(const IValue& value);
// Returns a dictionary as MessagePack. Its values are given as MessagePack already. So if only one of them changes,
// only this one has to be written again.
using WrittenPairs = std::vector<std::pair<std::string_view, std::span<const std::uint8_t>>>;
Bytes WriteMessagePack(const WrittenPairs& pairs);

}  // namespace Framework
