#pragma once

#include <bit>
#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "Orvane.Framework/Streams/BinaryWriteStream.h"
#include "Orvane.Framework/Streams/BitSize.h"

namespace Framework {

// Gives bytes that are not all in memory yet, such as those of a file that is being decompressed (GZipSource).
class IByteSource {
 public:
  virtual ~IByteSource() = default;
  // Returns how many bytes it has put into the buffer. They may be fewer than fit into it, but are 0 only at the end.
  virtual std::size_t Read(std::span<std::uint8_t> buffer) = 0;
};

// Reads what BinaryWriteStream has written. BinaryWriteStream.h has an example. If the data ends too early, a function
// returns false, and sets the value to 0 or makes it empty.
//
// Damaged data does no harm, but a number may be greater than its upper bound: one from 0 to 5 takes 3 bits, and these
// can also say 7. So check a number before you use it as an index. If the data claims that a text has a billion bytes,
// no more memory is taken than there are bytes.
class BinaryReadStream {
 public:
  // The bytes must exist as long as the stream is used.
  explicit BinaryReadStream(std::span<const std::uint8_t> bytes);
  explicit BinaryReadStream(IByteSource& source);
  BinaryReadStream(const BinaryReadStream&) = delete;
  BinaryReadStream& operator=(const BinaryReadStream&) = delete;

  // Returns true if the data has ended in the middle of a number. The missing bits of this number count as zeros, and
  // the function that has read it may have returned true. All later reads return false.
  bool HasOverrun() const { return _slotBits < 0; }

  bool TryReadBool(bool& value) {
    std::uint64_t bits;
    const bool read = TryReadBits(bits, 1);
    value = bits != 0;
    return read;
  }
  // Skips the next bits that are 0, but not more than `limit`, and sets `count` to their number. Then also skips the 1
  // that ends them, unless the limit was reached. In a delta, each 0 stands for a child that hasn't changed, and a 1
  // for the next one that has.
  bool TrySkipZeros(std::size_t& count, std::size_t limit) {
    const auto zeros = static_cast<std::size_t>(std::countr_zero(_slot));
    count = zeros < limit ? zeros : limit;
    const bool skipsOne = count < limit;
    const int skipped = static_cast<int>(count) + (skipsOne ? 1 : 0);
    if (skipped > _slotBits) return TrySkipZerosAcross(count, limit);
    DropBits(skipped);
    return true;
  }
  // Reads a whole number that was written with the same range.
  template <class T>
  bool TryReadNumber(T& value, T minValue, T maxValue) {
    if (minValue >= maxValue) ThrowRange(minValue, maxValue);

    // The data says by how much the number is greater than minValue. From -20000 to 20000, this can be 40000, which is
    // too much for a signed number of 16 bits. So all is computed with unsigned numbers.
    using Unsigned = std::make_unsigned_t<T>;
    const auto lowest = static_cast<Unsigned>(minValue);
    const auto range = static_cast<Unsigned>(static_cast<Unsigned>(maxValue) - lowest);
    std::uint64_t difference;
    if (!TryReadBits(difference, BitSize(range))) {
      value = 0;
      return false;
    }
    value = static_cast<T>(static_cast<Unsigned>(lowest + difference));
    return true;
  }
  bool TryReadByte(std::uint8_t& value, std::uint8_t minValue, std::uint8_t maxValue) {
    return TryReadNumber(value, minValue, maxValue);
  }
  bool TryReadShort(std::int16_t& value, std::int16_t minValue, std::int16_t maxValue) {
    return TryReadNumber(value, minValue, maxValue);
  }
  bool TryReadInt(std::int32_t& value, std::int32_t minValue, std::int32_t maxValue) {
    return TryReadNumber(value, minValue, maxValue);
  }
  bool TryReadLong(std::int64_t& value, std::int64_t minValue, std::int64_t maxValue) {
    return TryReadNumber(value, minValue, maxValue);
  }
  // Read a number that was written without a range.
  bool TryReadByte(std::uint8_t& value) { return TryReadWhole(value); }
  bool TryReadShort(std::int16_t& value) { return TryReadWhole(value); }
  bool TryReadInt(std::int32_t& value) { return TryReadWhole(value); }
  bool TryReadLong(std::int64_t& value) { return TryReadWhole(value); }
  bool TryReadFloat(float& value) { return TryReadWhole(value); }
  bool TryReadDouble(double& value) { return TryReadWhole(value); }

  bool TryReadByteArray(Bytes& value, std::int32_t maxLength = MaxByteArrayLength);
  bool TryReadString(std::string& value, std::int32_t maxLength = MaxStringLength);
  // These functions copy nothing, so the result must not be used after the next read.
  bool TryReadByteArray(std::span<const std::uint8_t>& value, std::int32_t maxLength = MaxByteArrayLength);
  bool TryReadString(std::string_view& value, std::int32_t maxLength = MaxStringLength);

  // If the bytes come from an IByteSource, nobody knows how many will follow.
  bool CanHold(std::uint64_t bits) const {
    return _source || bits <= static_cast<std::uint64_t>(_slotBits > 0 ? _slotBits : 0) +
                                  8 * static_cast<std::uint64_t>(_end - _next);
  }

 private:
  template <class T>
  bool TryReadWhole(T& value) {
    std::uint64_t bits;
    const bool read = TryReadBits(bits, 8 * sizeof(T));
    if constexpr (std::same_as<T, float>) {
      value = std::bit_cast<float>(static_cast<std::uint32_t>(bits));
    } else if constexpr (std::same_as<T, double>) {
      value = std::bit_cast<double>(bits);
    } else {
      value = static_cast<T>(bits);
    }
    return read;
  }
  [[noreturn]] static void ThrowRange(std::int64_t minValue, std::int64_t maxValue);

  // Reads 1 to 64 bits. The lowest bits of _slot are those that come next.
  bool TryReadBits(std::uint64_t& value, int count) {
    if (_slotBits < count) return TryReadAcross(value, count);
    const std::uint64_t mask = ~std::uint64_t{0} >> (64 - count);
    value = _slot & mask;
    DropBits(count);
    return true;
  }
  void DropBits(int count) {
    _slot = count < 64 ? _slot >> count : 0;  // C++ has no shift by 64
    _slotBits -= count;
  }
  // TrySkipZeros and TryReadBits call these functions if the current slot has too few bits.
  bool TrySkipZerosAcross(std::size_t& count, std::size_t limit);
  bool TryReadAcross(std::uint64_t& value, int count);
  bool TryLoadSlot(std::uint64_t& slot, int& bits);
  [[gnu::noinline]] bool TryRefillAndLoadSlot(std::uint64_t& slot, int& bits);
  bool TryReadBlock(std::span<const std::uint8_t>& block, std::uint64_t size);
  bool Refill();

  // The bytes that were not taken yet.
  const std::uint8_t* _next;
  const std::uint8_t* _end;
  std::uint64_t _slot = 0;         // the bits of the current slot that were not read yet
  int _slotBits = 0;               // how many these are; negative if the last slot had fewer bits than were read
  IByteSource* _source = nullptr;  // null if all bytes are in memory
  Bytes _window;                   // the bytes that were read from the source last
  Bytes _block;                    // holds the last block if it was too large for the window
  std::string _text;               // holds the last text if it was no valid UTF-8 and had to be repaired
};

}  // namespace Framework
