#pragma once

#include "Orvane.Framework/Values/Value.h"

namespace Framework {

// MessagePackDecoder reads this back as an equal value, with the same kinds of numbers.
Bytes WriteMessagePack(const IValue& value);
// The values of this dictionary are MessagePack already. So if one of them changes, only this one is written again.
using WrittenPairs = std::vector<std::pair<std::string_view, std::span<const std::uint8_t>>>;
Bytes WriteMessagePack(const WrittenPairs& pairs);

}  // namespace Framework
