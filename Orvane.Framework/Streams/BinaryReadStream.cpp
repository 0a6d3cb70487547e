#include "Orvane.Framework/Streams/BinaryReadStream.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstring>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Framework {
namespace {

constexpr std::size_t WindowSize = 64 * 1024;

}  // namespace

BinaryReadStream::BinaryReadStream(std::span<const std::uint8_t> bytes)
    : _next(bytes.data()), _end(bytes.data() + bytes.size()) {
  TryLoadSlot(_slot, _slotBits);
}

BinaryReadStream::BinaryReadStream(IByteSource& source) : _source(&source), _window(WindowSize) {
  _next = _end = _window.data();
  TryLoadSlot(_slot, _slotBits);
}

void BinaryReadStream::ThrowRange(std::int64_t minValue, std::int64_t maxValue) {
  throw ArgumentError(fmt::format("Invalid range values: min ({0}) max ({1})", minValue, maxValue));
}

bool BinaryReadStream::Refill() {
  if (!_source) return false;

  const auto left = static_cast<std::size_t>(_end - _next);
  if (left > 0) std::memmove(_window.data(), _next, left);
  const std::size_t read = _source->Read(std::span(_window).subspan(left));
  _next = _window.data();
  _end = _next + left + read;
  return read > 0;
}

// A slot has 64 bits, but the last one may have fewer.
bool BinaryReadStream::TryLoadSlot(std::uint64_t& slot, int& bits) {
  const auto bytesLeft = static_cast<std::size_t>(_end - _next);
  if (bytesLeft < sizeof slot) return TryRefillAndLoadSlot(slot, bits);
  std::memcpy(&slot, _next, sizeof slot);
  _next += sizeof slot;
  bits = 64;
  return true;
}

// Numbers are packed into slots of 64 bits. Fewer than 8 bytes are left in memory, so the next slot needs more of them
// from the source. If the source has no more either, it is the last slot, which may have fewer bits.
bool BinaryReadStream::TryRefillAndLoadSlot(std::uint64_t& slot, int& bits) {
  const auto bytesLeft = [this] { return static_cast<std::size_t>(_end - _next); };
  while (bytesLeft() < sizeof slot) {
    if (!Refill()) break;
  }
  const std::size_t size = std::min(sizeof slot, bytesLeft());
  slot = 0;
  bits = static_cast<int>(8 * size);
  if (size == 0) return false;
  std::memcpy(&slot, _next, size);
  _next += size;
  return true;
}

// Reads a number that begins in the current slot of 64 bits and ends in the next one.
bool BinaryReadStream::TryReadAcross(std::uint64_t& value, int count) {
  const int held = _slotBits;      // how many bits the current slot still has
  const bool hasEnded = held < 0;  // an earlier number was cut off
  std::uint64_t next;
  int nextBits;
  if (hasEnded || !TryLoadSlot(next, nextBits)) {
    value = 0;
    return false;
  }

  // The current slot has the lower bits of the value, and the next slot has the upper ones.
  const std::uint64_t mask = ~std::uint64_t{0} >> (64 - count);
  value = (_slot | next << held) & mask;

  // The next slot becomes the current one. It may be the last, and have too few bits for this number. The missing bits
  // then count as zeros, and this still returns true. But _slotBits becomes negative, by which HasOverrun tells the
  // caller that the number was cut off, and all later reads fail.
  _slot = next;
  _slotBits = nextBits;
  DropBits(count - held);  // the upper bits of this number
  return true;
}

// Counts and skips zeros, but at most `limit`. All bits that are left in the current slot are zeros, and there are too
// few of them. So this goes on in the next slot of 64 bits. Returns false only if the data has ended.
bool BinaryReadStream::TrySkipZerosAcross(std::size_t& count, std::size_t limit) {
  if (_slotBits < 0) return false;  // the data has ended

  // Remember how many zeros the current slot has, because TryLoadSlot replaces _slot and _slotBits by the next slot.
  const auto held = static_cast<std::size_t>(_slotBits);
  if (!TryLoadSlot(_slot, _slotBits)) return false;
  if (!TrySkipZeros(count, limit - held)) return false;  // sets `count` to the zeros in the next slot
  count += held;
  return true;
}

// Takes the bytes of a text or an array, which begin at _next.
bool BinaryReadStream::TryReadBlock(std::span<const std::uint8_t>& block, std::uint64_t size) {
  block = {};
  const bool isInMemory = static_cast<std::uint64_t>(_end - _next) >= size;
  if (isInMemory) {
    block = {_next, static_cast<std::size_t>(size)};
    _next += size;
    return true;
  }
  if (!_source) return false;

  // Collects the block from several reads. Damaged data may claim that the block has billions of bytes, so _block grows
  // only with the bytes that really arrive.
  _block.clear();
  std::uint64_t missing = size;
  do {
    const auto part = std::min<std::uint64_t>(missing, static_cast<std::uint64_t>(_end - _next));
    _block.insert(_block.end(), _next, _next + part);
    _next += part;
    missing -= part;
  } while (missing > 0 && Refill());
  if (missing > 0) return false;
  block = _block;
  return true;
}

bool BinaryReadStream::TryReadByteArray(std::span<const std::uint8_t>& value, std::int32_t maxLength) {
  if (maxLength < 1) throw ArgumentRangeError(fmt::format("MaxLength ({0}) is zero of negative", maxLength));
  value = {};
  std::uint64_t size;
  if (!TryReadBits(size, BitSize(static_cast<std::uint32_t>(maxLength)))) return false;
  return TryReadBlock(value, size);
}

// What is not valid UTF-8 in the text is replaced.
bool BinaryReadStream::TryReadString(std::string_view& value, std::int32_t maxLength) {
  if (maxLength < 1 || maxLength > MaxStringLength) {
    throw ArgumentRangeError(fmt::format("MaxLength {0} is out of range [1, {1}]", maxLength, MaxStringLength));
  }
  value = {};
  std::uint64_t size;  // in bytes: a character takes up to 4
  std::span<const std::uint8_t> bytes;
  if (!TryReadBits(size, BitSize(4 * static_cast<std::uint32_t>(maxLength)))) return false;
  if (!TryReadBlock(bytes, size)) return false;

  value = {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
  if (!IsValidUtf8(value)) {
    _text = DecodeUtf8(value);
    value = _text;
  }
  return true;
}

bool BinaryReadStream::TryReadByteArray(Bytes& value, std::int32_t maxLength) {
  std::span<const std::uint8_t> bytes;
  const bool read = TryReadByteArray(bytes, maxLength);
  value.assign(bytes.begin(), bytes.end());
  return read;
}

bool BinaryReadStream::TryReadString(std::string& value, std::int32_t maxLength) {
  std::string_view text;
  const bool read = TryReadString(text, maxLength);
  value = text;
  return read;
}

}  // namespace Framework
