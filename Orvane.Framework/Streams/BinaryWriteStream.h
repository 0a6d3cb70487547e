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

// Writes the bit-packed format that client, server and configuration share. Numbers take just the bits that their range
// needs. The bits go into 64-bit slots, and the bytes of texts and arrays lie behind the slot that was current when
// they were written. Nothing names or delimits a value: the reader makes the same calls with the same ranges.
//
// A value outside its range throws, and nothing of it is written.
class BinaryWriteStream {
 public:
  explicit BinaryWriteStream(std::int32_t capacity = 2048);

  void WriteBool(bool value) { WriteBits(value ? 1 : 0, 1); }
  // Any of the integers below.
  template <class T>
  void WriteNumber(T value, T minValue, T maxValue) {
    using Unsigned = std::make_unsigned_t<T>;
    if (minValue >= maxValue || value < minValue || value > maxValue) ThrowRange(value, minValue, maxValue);
    WriteBits(static_cast<Unsigned>(static_cast<Unsigned>(value) - static_cast<Unsigned>(minValue)),
              BitSize(static_cast<Unsigned>(static_cast<Unsigned>(maxValue) - static_cast<Unsigned>(minValue))));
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
  // Without a range: the plain bit pattern, for a read without a range.
  void WriteByte(std::uint8_t value) { WriteBits(value, 8); }
  void WriteShort(std::int16_t value) { WriteBits(static_cast<std::uint16_t>(value), 16); }
  void WriteInt(std::int32_t value) { WriteBits(static_cast<std::uint32_t>(value), 32); }
  void WriteLong(std::int64_t value) { WriteBits(static_cast<std::uint64_t>(value), 64); }
  void WriteFloat(float value) { WriteBits(std::bit_cast<std::uint32_t>(value), 32); }
  void WriteDouble(double value) { WriteBits(std::bit_cast<std::uint64_t>(value), 64); }
  void WriteByteArray(std::span<const std::uint8_t> value, std::int32_t maxLength = MaxByteArrayLength);
  // maxLength counts 16-bit units.
  void WriteString(std::string_view value, std::int32_t maxLength = MaxStringLength);

  // What was written so far; writing may go on.
  Bytes ToArray() {
    const auto written = Written();
    return {written.begin(), written.end()};
  }
  // The same in place, until the next write.
  std::span<const std::uint8_t> Written();
  // Starts anew and keeps the memory.
  void Reset();

 private:
  [[noreturn]] static void ThrowRange(std::int64_t value, std::int64_t minValue, std::int64_t maxValue);

  void WriteBits(std::uint64_t value, int count) {
    const int free = 64 - _slotBits;
    if (free >= count) {
      _slot |= value << _slotBits;
      _slotBits += count;
      return;
    }
    if (free > 0) _slot |= value << _slotBits;
    StoreSlot();
    _slot = free > 0 ? value >> free : value;
    _slotBits = count - free;
  }
  void StoreSlot();
  void WriteBlock(const void* bytes, std::size_t size);
  void EnsureSpace(std::size_t size);

  Bytes _buffer;
  std::size_t _slotPosition = 0;   // where the current slot will be stored
  std::size_t _blockPosition = 0;  // where the next block goes, once there is one behind the slot
  std::uint64_t _slot = 0;
  int _slotBits = 0;
};

}  // namespace Framework
