/*
 * Reads the command line in one pass, each matching Option storing its own value, and stops at the
 * first wrong word; variables set before it stay changed.
 */
#include "Engine/Application/CommandLine.h"

#include <algorithm>
#include <charconv>
#include <cstdio>

namespace Engine {

bool Option::TrySet(int& variable, std::string_view value) {
  const char* const valueEnd = value.data() + value.size();
  const auto [end, error] = std::from_chars(value.data(), valueEnd, variable);
  // "12x" stops before valueEnd and fails; "-5" fails too, but has already been stored.
  return error == std::errc() && end == valueEnd && variable >= 0;
}

bool TryReadOptions(int count, char** words, std::initializer_list<Option> options) {
  for (int i = 1; i < count; ++i) {
    const auto* const option = std::ranges::find(options, std::string_view(words[i]), &Option::Name);
    if (option == options.end()) return false;
    if (option->HasValue) ++i;  // the value is the next word
    // A last option without its value makes i equal count, so Read never gets words[count].
    if (i == count || !option->Read(words[i])) return false;
  }
  return true;
}

int ExplainUsage(const char* usage, int count, char** words) {
  std::fputs(usage, stderr);
  // The string_view makes this compare characters, not pointers.
  const bool isAskedFor = std::count(words, words + count, std::string_view("--help")) > 0;
  return isAskedFor ? 0 : 2;
}

}  // namespace Engine
