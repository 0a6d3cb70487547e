#pragma once

#include <array>
#include <cstdint>
#include <cstring>
#include <memory>
#include <span>

namespace Framework {

// The bytes of one packet on their way from one thread to another. Up to 112 bytes are stored in the object itself: it
// is slow when one thread allocates memory and the other one frees it.
class PacketData {
 public:
  PacketData() = default;
  explicit PacketData(std::span<const std::uint8_t> bytes) : _size(bytes.size()) {
    if (_size > _small.size()) _large = std::make_unique_for_overwrite<std::uint8_t[]>(_size);
    if (_size > 0) std::memcpy(_large ? _large.get() : _small.data(), bytes.data(), _size);
  }

  std::span<const std::uint8_t> Bytes() const { return {_large ? _large.get() : _small.data(), _size}; }

 private:
  std::size_t _size = 0;
  std::unique_ptr<std::uint8_t[]> _large;
  std::array<std::uint8_t, 112> _small;
};

}  // namespace Framework
