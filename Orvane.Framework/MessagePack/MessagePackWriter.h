#pragma once

#include "Orvane.Framework/Values/Value.h"

namespace Framework {

// The value as the decoder reads it back, each number of its own kind.
Bytes WriteMessagePack(const IValue& value);
// A dictionary of values that are written already.
using WrittenPairs = std::vector<std::pair<std::string_view, std::span<const std::uint8_t>>>;
Bytes WriteMessagePack(const WrittenPairs& pairs);

}  // namespace Framework
