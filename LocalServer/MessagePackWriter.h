#pragma once

#include "Orvane.Framework/Values/Value.h"

namespace LocalServer {

// The value as the client's decoder reads it back, each number of its own kind.
Framework::Bytes WriteMessagePack(const Framework::IValue& value);
// A dictionary of values that are written already.
using WrittenPairs = std::vector<std::pair<std::string_view, std::span<const std::uint8_t>>>;
Framework::Bytes WriteMessagePack(const WrittenPairs& pairs);

}  // namespace LocalServer
