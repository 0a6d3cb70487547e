#pragma once

#include <cstdint>
#include <cstring>
#include <string_view>

namespace Framework {

// Returns the first bytes of a text, at most eight, as one number. That makes it fast to compare short texts: if two
// texts have the same length and no more than eight bytes, their numbers are equal only if the texts are.
inline std::uint64_t LoadWord(std::string_view bytes) {
  // `word` only says which type the number has.
  const auto load = [&bytes]<class T>(T word, std::size_t at) {
    std::memcpy(&word, bytes.data() + at, sizeof(word));
    return std::uint64_t{word};
  };
  const std::size_t size = bytes.size();
  if (size >= 8) return load(std::uint64_t{}, 0);

  // A shorter text is read in two or three parts, which may overlap: "abcde" is read as "abcd" and "bcde".
  if (size >= 4) return load(std::uint32_t{}, 0) | load(std::uint32_t{}, size - 4) << 32;
  if (size == 0) return 0;
  return load(std::uint8_t{}, 0) | load(std::uint8_t{}, size / 2) << 8 | load(std::uint8_t{}, size - 1) << 16;
}

}  // namespace Framework
