#pragma once

#include <functional>
#include <initializer_list>
#include <optional>
#include <string_view>

namespace Engine {

// An option of a program, with the variable that gets its value. The value is the next word on the command line. If it
// is a number, it can't be negative. An option for a bool has no value: it makes the variable true.
class Option {
 public:
  Option(std::string_view name, bool& isSet) : Name(name), IsSwitch(true), Read([&](auto) { return isSet = true; }) {}
  template <class T>
  Option(std::string_view name, T& value) : Name(name), Read([&](std::string_view word) { return To(value, word); }) {}

  const std::string_view Name;
  const bool IsSwitch = false;
  const std::function<bool(std::string_view)> Read;  // returns false if the word can't be the value

 private:
  static bool To(int& number, std::string_view word);
  template <class T>
  static bool To(std::optional<T>& value, std::string_view word) {
    return To(value.emplace(), word);
  }
  template <class T>
  static bool To(T& text, std::string_view word) {
    text = word;
    return true;
  }
};

// Reads the words after the program's name. Returns false if there is an unknown option, or one without a proper value.
//
//   const bool isRight = TryReadOptions(count, words, {{"--seed", seed}, {"--data", folder}, {"--guest", isGuest}});
bool TryReadOptions(int count, char** words, std::initializer_list<Option> options);

// Call this if the options are wrong. Prints how the program is used, and returns its exit code: 2, but 0 if somebody
// has asked for this by --help.
int ExplainUsage(const char* usage, int count, char** words);

}  // namespace Engine
