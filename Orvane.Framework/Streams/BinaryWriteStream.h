#pragma once

#include <cstdint>
#include <limits>
#include <span>
#include <string_view>

#include "Orvane.Framework/Streams/BitSize.h"
#include "Orvane.Framework/Streams/Bytes.h"

namespace Framework {

inline constexpr std::int32_t MaxByteArrayLength = std::numeric_limits<std::int32_t>::max();
inline constexpr std::int32_t MaxStringLength = 0x1FFFFFFF;

// Writes values in as few bits as possible. This format is used for what client and server send to each other, and for
// the configuration:
//
//   BinaryWriteStream out;
//   out.WriteInt(5, 0, 7);  // takes 3 bits, because there are only eight possible values
//   out.WriteString("hi");
//
//   BinaryReadStream in(out.Written());
//   in.TryReadInt(level, 0, 7);
//   in.TryReadString(name);
//
// The data doesn't say what it contains. So the reader must make the same calls with the same bounds, in the same
// order. A value that is out of its bounds throws an error, and then nothing of it is written.
//
// The bits are collected in slots of 64 bits. Texts and byte arrays are blocks: their length goes into the current slot
// like any number, and their bytes lie behind that slot, in front of the next one.
class BinaryWriteStream {
 public:
  explicit BinaryWriteStream(std::int32_t capacity = 2048);

  void WriteBool(bool value) { WriteBits(value ? 1 : 0, 1); }
  // Writes only as many bits as the range needs.
  template <class T>
  void WriteNumber(T value, T minValue, T maxValue) {
    if (minValue >= maxValue || value < minValue || value > maxValue) ThrowRange(value, minValue, maxValue);

    // Writes by how much the number is greater than minValue. From -20000 to 20000, this can be 40000, which is too
    // much for a signed number of 16 bits. So all is computed with unsigned numbers.
    using Unsigned = std::make_unsigned_t<T>;
    const auto lowest = static_cast<Unsigned>(minValue);
    const auto difference = static_cast<Unsigned>(static_cast<Unsigned>(value) - lowest);
    const auto range = static_cast<Unsigned>(static_cast<Unsigned>(maxValue) - lowest);
    WriteBits(difference, BitSize(range));
  }
  void WriteByte(std::uint8_t value, std::uint8_t minValue, std::uint8_t maxValue) {
    WriteNumber(value, minValue, maxValue);
  }
  void WriteShort(std::int16_t value, std::int16_t minValue, std::int16_t maxValue) {
    WriteNumber(value, minValue, maxValue);
  }
  void WriteInt(std::int32_t value, std::int32_t minValue, std::int32_t maxValue) {
    WriteNumber(value, minValue, maxValue);
  }
  void WriteLong(std::int64_t value, std::int64_t minValue, std::int64_t maxValue) {
    WriteNumber(value, minValue, maxValue);
  }
  // These write all bits of the number. Read it by the function without a range, such as TryReadInt(value).
  void WriteByte(std::uint8_t value) { WriteBits(value, 8); }
  void WriteShort(std::int16_t value) { WriteBits(static_cast<std::uint16_t>(value), 16); }
  void WriteInt(std::int32_t value) { WriteBits(static_cast<std::uint32_t>(value), 32); }
  void WriteLong(std::int64_t value) { WriteBits(static_cast<std::uint64_t>(value), 64); }
  void WriteFloat(float value) { WriteBits(std::bit_cast<std::uint32_t>(value), 32); }
  void WriteDouble(double value) { WriteBits(std::bit_cast<std::uint64_t>(value), 64); }
  void WriteByteArray(std::span<const std::uint8_t> value, std::int32_t maxLength = MaxByteArrayLength);
  // `maxLength` counts UTF-16 units: most characters are one, and an emoji is two.
  void WriteString(std::string_view value, std::int32_t maxLength = MaxStringLength);

  Bytes ToArray() {
    const auto written = Written();
    return {written.begin(), written.end()};
  }
  // The returned bytes must not be used after the next write.
  std::span<const std::uint8_t> Written();
  // Empties the stream, but keeps its memory for what is written next.
  void Reset();

 private:
  [[noreturn]] static void ThrowRange(std::int64_t value, std::int64_t minValue, std::int64_t maxValue);

  // Appends the lowest `count` bits of the value, whose other bits must be 0.
  void WriteBits(std::uint64_t value, int count) {
    const int free = 64 - _slotBits;
    if (count <= free) {
      _slot |= value << _slotBits;
      _slotBits += count;
      return;
    }

    // The lower bits of the value fill the current slot of 64 bits, and the others begin the next one.
    if (free > 0) _slot |= value << _slotBits;  // C++ has no shift by 64
    FinishSlot();
    _slot = value >> free;
    _slotBits = count - free;
  }
  void StoreSlot();
  void FinishSlot();
  void WriteBlock(const void* bytes, std::size_t size);
  void EnsureSpace(std::size_t size);

  Bytes _buffer;
  std::size_t _slotPosition = 0;  // where in the buffer the current slot will be stored
  std::size_t _blocksEnd = 0;     // the end of the last block behind this slot; equals _slotPosition if there is none
  std::uint64_t _slot = 0;        // the current slot
  int _slotBits = 0;              // how many of its bits are used
};

}  // namespace Framework
