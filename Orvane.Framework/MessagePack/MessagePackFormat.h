#pragma once

#include <cstdint>

namespace Framework {

// In MessagePack, every value begins with a byte that says what follows. These are the meanings of that byte.
namespace MessagePackFormat {

enum : std::uint8_t {
  // These formats leave some bits free for a small number, or for the size of a short map, list or text: 0x93 begins a
  // list of 3 items.
  SmallNumber = 0x00,  // up to 0x7F, for the numbers 0 to 127
  ShortMap = 0x80,     // up to 0x8F, for 0 to 15 pairs
  ShortList = 0x90,    // up to 0x9F, for 0 to 15 items
  ShortText = 0xA0,    // up to 0xBF, for 0 to 31 bytes

  Null = 0xC0,
  False = 0xC2,
  True = 0xC3,

  // The number in these names is a number of bits. For example, Float32 is followed by a number of 32 bits. Text8 is
  // followed by the text's size, which has 8 bits, and then by the text.
  Bytes8 = 0xC4,
  Bytes16 = 0xC5,
  Bytes32 = 0xC6,
  Float32 = 0xCA,
  Float64 = 0xCB,
  Unsigned8 = 0xCC,
  Unsigned16 = 0xCD,
  Unsigned32 = 0xCE,
  Unsigned64 = 0xCF,
  Signed8 = 0xD0,
  Signed16 = 0xD1,
  Signed32 = 0xD2,
  Signed64 = 0xD3,
  Text8 = 0xD9,
  Text16 = 0xDA,
  Text32 = 0xDB,
  List16 = 0xDC,
  List32 = 0xDD,
  Map16 = 0xDE,
  Map32 = 0xDF,

  SmallNegative = 0xE0,  // up to 0xFF, for the numbers -32 to -1
};

}  // namespace MessagePackFormat

}  // namespace Framework
