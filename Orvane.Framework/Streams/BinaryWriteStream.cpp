#include "Orvane.Framework/Streams/BinaryWriteStream.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstring>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/Utf8.h"

static_assert(std::endian::native == std::endian::little, "slots are stored as they lie in memory");

namespace Framework {

BinaryWriteStream::BinaryWriteStream(std::int32_t capacity) {
  if (capacity < 1) throw ArgumentRangeError("capacity");
  _buffer.resize(static_cast<std::size_t>(capacity));
}

void BinaryWriteStream::ThrowRange(std::int64_t value, std::int64_t minValue, std::int64_t maxValue) {
  if (minValue >= maxValue) {
    throw ArgumentError(fmt::format("Invalid range values: min ({0}) max ({1})", minValue, maxValue));
  }
  throw ArgumentRangeError(fmt::format("Value {0} out of range [{1}, {2}]", value, minValue, maxValue));
}

void BinaryWriteStream::WriteByteArray(std::span<const std::uint8_t> value, std::int32_t maxLength) {
  if (maxLength < 1) throw ArgumentRangeError(fmt::format("MaxLength ({0}) is zero of negative", maxLength));
  if (value.size() > static_cast<std::size_t>(maxLength)) {
    throw ArgumentRangeError(
        fmt::format("Value length ({0}) is greater than maxLength ({1})", value.size(), maxLength));
  }
  WriteBits(value.size(), BitSize(static_cast<std::uint32_t>(maxLength)));
  WriteBlock(value.data(), value.size());
}

void BinaryWriteStream::WriteString(std::string_view value, std::int32_t maxLength) {
  if (maxLength < 1 || maxLength > MaxStringLength) {
    throw ArgumentRangeError(fmt::format("MaxLength {0} is out of range [1, {1}]", maxLength, MaxStringLength));
  }
  // A text never has more 16-bit units than bytes.
  if (value.size() > static_cast<std::size_t>(maxLength)) {
    const std::size_t length = Utf16Length(value);
    if (length > static_cast<std::size_t>(maxLength)) {
      throw ArgumentRangeError(fmt::format("Value length {0} is greater than maxLength {1}", length, maxLength));
    }
  }
  WriteBits(value.size(), BitSize(4 * static_cast<std::uint32_t>(maxLength)));
  WriteBlock(value.data(), value.size());
}

void BinaryWriteStream::EnsureSpace(std::size_t size) {
  if (_buffer.size() < size) _buffer.resize(std::max(2 * _buffer.size(), size));
}

void BinaryWriteStream::StoreSlot() {
  EnsureSpace(_slotPosition + 8);
  std::memcpy(_buffer.data() + _slotPosition, &_slot, 8);
  _slotPosition = _blockPosition = std::max(_blockPosition, _slotPosition + 8);
}

void BinaryWriteStream::WriteBlock(const void* bytes, std::size_t size) {
  const std::size_t position = std::max(_slotPosition + 8, _blockPosition);
  EnsureSpace(position + size);
  if (size > 0) std::memcpy(_buffer.data() + position, bytes, size);
  _blockPosition = position + size;
}

std::span<const std::uint8_t> BinaryWriteStream::Written() {
  EnsureSpace(_slotPosition + 8);
  std::memcpy(_buffer.data() + _slotPosition, &_slot, 8);
  const bool hasBlocks = _slotPosition < _blockPosition;
  return std::span(_buffer).first(hasBlocks ? _blockPosition
                                            : _slotPosition + static_cast<std::size_t>(_slotBits + 7) / 8);
}

void BinaryWriteStream::Reset() {
  _slotPosition = _blockPosition = 0;
  _slot = 0;
  _slotBits = 0;
}

}  // namespace Framework
