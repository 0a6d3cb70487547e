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

bool BinaryReadStream::TryLoadSlot(std::uint64_t& slot, int& bits) {
  if (_end - _next >= 8) {
    std::memcpy(&slot, _next, 8);
    _next += 8;
    bits = 64;
    return true;
  }
  return TryLoadLastSlot(slot, bits);
}

bool BinaryReadStream::TryLoadLastSlot(std::uint64_t& slot, int& bits) {
  while (_end - _next < 8 && Refill()) {
  }
  const auto size = std::min<std::size_t>(8, static_cast<std::size_t>(_end - _next));
  slot = 0;
  bits = static_cast<int>(8 * size);
  if (size == 0) return false;
  std::memcpy(&slot, _next, size);
  _next += size;
  return true;
}

bool BinaryReadStream::TryReadAcross(std::uint64_t& value, int count) {
  const int held = _slotBits;
  std::uint64_t slot;
  int bits;
  if (held < 0 || !TryLoadSlot(slot, bits)) {
    value = 0;
    return false;
  }
  const int missing = count - held;
  value = (_slot | slot << held) & (~std::uint64_t{0} >> (64 - count));
  _slot = missing < 64 ? slot >> missing : 0;
  _slotBits = bits - missing;
  return true;
}

bool BinaryReadStream::TrySkipZerosAcross(std::size_t& count, std::size_t limit) {
  // What is left of the slot is zeros, and fewer than the limit.
  if (_slotBits < 0) return false;
  const auto held = static_cast<std::size_t>(_slotBits);
  if (!TryLoadSlot(_slot, _slotBits) || !TrySkipZeros(count, limit - held)) return false;
  count += held;
  return true;
}

bool BinaryReadStream::TryReadBlock(std::span<const std::uint8_t>& block, std::uint64_t size) {
  block = {};
  if (static_cast<std::uint64_t>(_end - _next) >= size) {
    block = {_next, static_cast<std::size_t>(size)};
    _next += size;
    return true;
  }
  if (!_source) return false;
  // Grows with what arrives, whatever the length claims.
  _block.clear();
  do {
    const auto part = std::min<std::uint64_t>(size, static_cast<std::uint64_t>(_end - _next));
    _block.insert(_block.end(), _next, _next + part);
    _next += part;
    size -= part;
  } while (size > 0 && Refill());
  if (size > 0) return false;
  block = _block;
  return true;
}

bool BinaryReadStream::TryReadByteArray(std::span<const std::uint8_t>& value, std::int32_t maxLength) {
  if (maxLength < 1) throw ArgumentRangeError(fmt::format("MaxLength ({0}) is zero of negative", maxLength));
  std::uint64_t size;
  value = {};
  return TryReadBits(size, BitSize(static_cast<std::uint32_t>(maxLength))) && TryReadBlock(value, size);
}

bool BinaryReadStream::TryReadString(std::string_view& value, std::int32_t maxLength) {
  if (maxLength < 1 || maxLength > MaxStringLength) {
    throw ArgumentRangeError(fmt::format("MaxLength {0} is out of range [1, {1}]", maxLength, MaxStringLength));
  }
  std::uint64_t size;
  std::span<const std::uint8_t> bytes;
  const bool read = TryReadBits(size, BitSize(4 * static_cast<std::uint32_t>(maxLength))) && TryReadBlock(bytes, size);
  value = {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
  if (!IsValidUtf8(value)) value = _text = DecodeUtf8(value);
  return read;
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
