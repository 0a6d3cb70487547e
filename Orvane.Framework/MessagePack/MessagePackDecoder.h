#pragma once

#include <cstdint>
#include <span>

#include "Orvane.Framework/Values/Value.h"

namespace Framework {

// Reads MessagePack, a binary format like JSON, in which the game server answers and in which files are stored.
//
// MessagePack can write the same number in several formats. The format decides which ValueKind the number gets: in the
// shortest format, 5 becomes a Byte, and -5 an Int. Callers rely on this, because the Byte 5 and the Int 5 are
// different keys of a map.
struct MessagePackDecoder {
  // Returns the value at the start of the bytes, and ignores the bytes that follow it. Throws:
  // - an Error if the bytes end too early or are not MessagePack, if they have extension types, or if lists and maps
  //   lie more than MaxDepth deep within each other,
  // - a DuplicateKeyError if a map has the same key twice,
  // - an ArgumentRangeError if a text has 2 GiB or more.
  //
  // Damaged bytes can't cost much: a list that claims to have a billion items is refused if there are fewer bytes.
  static IValue Decode(std::span<const std::uint8_t> bytes);

  static constexpr int MaxDepth = 512;
};

}  // namespace Framework
