#pragma once

#include <cstdint>
#include <string_view>

#include "Orvane.Framework/Text/Words.h"

namespace Framework {

// Computes hashes for hash tables whose keys come from files or other players. If somebody chose thousands of keys with
// the same hash, such a table would become very slow. Nobody can find such keys without the two secret numbers, which
// are drawn again each time the program starts.
class KeyHash {
 public:
  static const KeyHash& Secret() {
    static const KeyHash hash;
    return hash;
  }

  std::uint64_t operator()(std::string_view bytes) const {
    std::uint64_t hash = _start ^ bytes.size();
    while (bytes.size() > 8) {
      hash = Mix(hash ^ LoadWord(bytes));  // the first 8 bytes
      bytes.remove_prefix(8);
    }
    return Mix(hash ^ LoadWord(bytes));
  }
  // The number is mixed twice. After one time, numbers such as 1, 2, 3 would too often get the same place in a table.
  std::uint64_t operator()(std::uint64_t number) const { return Mix(_start ^ Mix(_start ^ number)); }
  std::uint64_t operator()(const void* object) const { return (*this)(reinterpret_cast<std::uintptr_t>(object)); }

 private:
  KeyHash();

  // Combines both halves of the product, so that each bit of `word` changes many bits of the result.
  std::uint64_t Mix(std::uint64_t word) const {
    __extension__ using Wide = unsigned __int128;
    const Wide product = Wide{word} * _factor;
    return static_cast<std::uint64_t>(product) ^ static_cast<std::uint64_t>(product >> 64);
  }

  std::uint64_t _start;
  std::uint64_t _factor;
};

}  // namespace Framework
