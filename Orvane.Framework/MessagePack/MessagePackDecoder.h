#pragma once

#include <cstdint>
#include <span>

#include "Orvane.Framework/Values/Value.h"

namespace Framework {

// Reads what the game server answers. The kind of number that each format gives is part of the contract, for numbers of
// different kinds are different keys: 5 arrives as a Byte, -5 as an Int.
struct MessagePackDecoder {
  // The one value at the start of the bytes; what follows is ignored. Throws an Error for bytes that end too early, are
  // no MessagePack, hold extension types or are nested deeper than MaxDepth; a DuplicateKeyError for a map that repeats
  // a key; and an ArgumentRangeError for a text of 2 GiB and more. Takes no more time and memory than the bytes that
  // are there can fill.
  static IValue Decode(std::span<const std::uint8_t> bytes);

  static constexpr int MaxDepth = 512;
};

}  // namespace Framework
