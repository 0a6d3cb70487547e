#pragma once

#include <cstdint>
#include <string_view>

#include "Orvane.Framework/Text/Words.h"

namespace Framework {

// The hash of keys that come from outside. It depends on two secret numbers, which are new in each run: nobody can
// choose keys that all meet in one place and make a table slow.
class KeyHash {
 public:
  static const KeyHash& Secret() {
    static const KeyHash hash;
    return hash;
  }

  std::uint64_t operator()(std::string_view bytes) const {
    std::uint64_t hash = _start ^ bytes.size();
    for (; bytes.size() > 8; bytes.remove_prefix(8)) hash = Mix(hash ^ LoadWord(bytes));
    return Mix(hash ^ LoadWord(bytes));
  }
  // Mixed twice, for numbers that follow each other would often meet after the first time.
  std::uint64_t operator()(std::uint64_t number) const { return Mix(_start ^ Mix(_start ^ number)); }
  std::uint64_t operator()(const void* object) const { return (*this)(reinterpret_cast<std::uintptr_t>(object)); }

 private:
  KeyHash();

  std::uint64_t Mix(std::uint64_t word) const {
    __extension__ using Wide = unsigned __int128;
    const Wide product = Wide{word} * _factor;
    return static_cast<std::uint64_t>(product) ^ static_cast<std::uint64_t>(product >> 64);
  }

  std::uint64_t _start;
  std::uint64_t _factor;
};

}  // namespace Framework
