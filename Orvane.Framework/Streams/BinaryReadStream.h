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

// Where a reader takes its bytes from when they are not all in memory.
class IByteSource {
 public:
  virtual ~IByteSource() = default;
  // Fills the start of the buffer and tells how much; 0 only at the end.
  virtual std::size_t Read(std::span<std::uint8_t> buffer) = 0;
};

// Reads what BinaryWriteStream wrote. Data that runs out is no error: the read returns false and the value is zero or
// empty. A number is not checked against its upper bound, for its bits may say more than the range does: whoever uses
// one as an index checks it. No read allocates more than the data can fill.
class BinaryReadStream {
 public:
  // Reads the bytes in place; they outlive the reader.
  explicit BinaryReadStream(std::span<const std::uint8_t> bytes);
  explicit BinaryReadStream(IByteSource& source);
  BinaryReadStream(const BinaryReadStream&) = delete;
  BinaryReadStream& operator=(const BinaryReadStream&) = delete;

  // The last slot gives zeros for the bits that it lacks, once. Tells whether a read has taken such bits: the data was
  // cut off.
  bool HasOverrun() const { return _slotBits < 0; }

  bool TryReadBool(bool& value) {
    std::uint64_t bits;
    const bool read = TryReadBits(bits, 1);
    value = bits != 0;
    return read;
  }
  // Reads zeros until a one, which it reads too, or until the limit.
  bool TrySkipZeros(std::size_t& count, std::size_t limit) {
    const auto zeros = static_cast<std::size_t>(std::countr_zero(_slot));
    count = zeros < limit ? zeros : limit;
    const int taken = static_cast<int>(count + (count < limit));
    if (taken > _slotBits) return TrySkipZerosAcross(count, limit);
    _slot = taken < 64 ? _slot >> taken : 0;
    _slotBits -= taken;
    return true;
  }
  // Any of the integers below.
  template <class T>
  bool TryReadNumber(T& value, T minValue, T maxValue) {
    using Unsigned = std::make_unsigned_t<T>;
    if (minValue >= maxValue) ThrowRange(minValue, maxValue);
    std::uint64_t bits;
    if (!TryReadBits(
            bits, BitSize(static_cast<Unsigned>(static_cast<Unsigned>(maxValue) - static_cast<Unsigned>(minValue))))) {
      value = 0;
      return false;
    }
    value = static_cast<T>(static_cast<Unsigned>(static_cast<Unsigned>(minValue) + bits));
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
  // Without a range: the plain bit pattern, which is not what a write with the full range gives.
  bool TryReadByte(std::uint8_t& value) { return TryReadWhole(value); }
  bool TryReadShort(std::int16_t& value) { return TryReadWhole(value); }
  bool TryReadInt(std::int32_t& value) { return TryReadWhole(value); }
  bool TryReadLong(std::int64_t& value) { return TryReadWhole(value); }
  bool TryReadFloat(float& value) { return TryReadWhole(value); }
  bool TryReadDouble(double& value) { return TryReadWhole(value); }

  bool TryReadByteArray(Bytes& value, std::int32_t maxLength = MaxByteArrayLength);
  bool TryReadString(std::string& value, std::int32_t maxLength = MaxStringLength);
  // Without a copy: the value is there until the next read.
  bool TryReadByteArray(std::span<const std::uint8_t>& value, std::int32_t maxLength = MaxByteArrayLength);
  bool TryReadString(std::string_view& value, std::int32_t maxLength = MaxStringLength);

  // Whether so many bits can still come, as far as the reader can tell.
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

  bool TryReadBits(std::uint64_t& value, int count) {
    if (_slotBits < count) return TryReadAcross(value, count);
    value = _slot & (~std::uint64_t{0} >> (64 - count));
    _slot = count < 64 ? _slot >> count : 0;
    _slotBits -= count;
    return true;
  }
  bool TrySkipZerosAcross(std::size_t& count, std::size_t limit);
  bool TryReadAcross(std::uint64_t& value, int count);
  bool TryLoadSlot(std::uint64_t& slot, int& bits);
  [[gnu::noinline]] bool TryLoadLastSlot(std::uint64_t& slot, int& bits);
  bool TryReadBlock(std::span<const std::uint8_t>& block, std::uint64_t size);
  bool Refill();

  const std::uint8_t* _next;
  const std::uint8_t* _end;
  std::uint64_t _slot = 0;
  int _slotBits = 0;  // falls below zero when the last slot held less than was asked for
  IByteSource* _source = nullptr;
  Bytes _window;
  Bytes _block;       // a block that didn't fit in the window
  std::string _text;  // a text that had to be mended
};

}  // namespace Framework
