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

  // A text never has more UTF-16 units than bytes. So the units are counted only if the text has more bytes than
  // `maxLength`.
  const auto limit = static_cast<std::size_t>(maxLength);
  if (value.size() > limit) {
    const std::size_t length = Utf16Length(value);
    if (length > limit) {
      throw ArgumentRangeError(fmt::format("Value length {0} is greater than maxLength {1}", length, maxLength));
    }
  }

  WriteBits(value.size(), BitSize(4 * static_cast<std::uint32_t>(maxLength)));  // a character takes up to 4 bytes
  WriteBlock(value.data(), value.size());
}

void BinaryWriteStream::EnsureSpace(std::size_t size) {
  if (_buffer.size() < size) _buffer.resize(std::max(2 * _buffer.size(), size));
}

void BinaryWriteStream::StoreSlot() {
  EnsureSpace(_slotPosition + sizeof _slot);
  std::memcpy(_buffer.data() + _slotPosition, &_slot, sizeof _slot);
}

// Numbers are packed into slots of 64 bits. The current one is full, so the next one begins.
void BinaryWriteStream::FinishSlot() {
  StoreSlot();
  // Texts and byte arrays that were written since this slot began lie directly behind it, up to _blocksEnd. The next
  // slot comes after them.
  _slotPosition = std::max(_blocksEnd, _slotPosition + sizeof _slot);
  _blocksEnd = _slotPosition;  // no text or array lies behind the new slot yet
}

void BinaryWriteStream::WriteBlock(const void* bytes, std::size_t size) {
  // Numbers are packed into slots of 64 bits. The current slot still collects bits, and is stored later. Its place in
  // the buffer is kept free. So the bytes go behind this place, or behind the last text or array that already lies
  // there.
  const std::size_t position = std::max(_slotPosition + sizeof _slot, _blocksEnd);
  EnsureSpace(position + size);
  if (size > 0) std::memcpy(_buffer.data() + position, bytes, size);
  _blocksEnd = position + size;
}

// Numbers are packed into slots of 64 bits. A text or an array is put behind the current slot, and the numbers after it
// still go into this slot until it is full.
std::span<const std::uint8_t> BinaryWriteStream::Written() {
  StoreSlot();  // as full as it is
  // Texts and arrays behind the current slot end at _blocksEnd. If there are none, it is the same as _slotPosition.
  const bool hasBlocks = _blocksEnd > _slotPosition;
  if (hasBlocks) return std::span(_buffer).first(_blocksEnd);

  // If no text or array follows the current slot, the last bytes of the slot may be unused. They are left out.
  const std::size_t slotBytes = static_cast<std::size_t>(_slotBits + 7) / 8;
  return std::span(_buffer).first(_slotPosition + slotBytes);
}

void BinaryWriteStream::Reset() {
  _slotPosition = _blocksEnd = 0;
  _slot = 0;
  _slotBits = 0;
}

}  // namespace Framework
