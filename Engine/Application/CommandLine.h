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
  Option(std::string_view name, bool& isGiven)
      : Name(name), HasValue(false), Read([&](std::string_view) {
          isGiven = true;
          return true;
        }) {}
  template <class T>
  Option(std::string_view name, T& variable)
      : Name(name), HasValue(true), Read([&](std::string_view value) { return TrySet(variable, value); }) {}

  const std::string_view Name;
  const bool HasValue;
  const std::function<bool(std::string_view value)> Read;  // returns false if the variable can't have this value

 private:
  static bool TrySet(int& variable, std::string_view value);
  template <class T>
  static bool TrySet(std::optional<T>& variable, std::string_view value) {
    return TrySet(variable.emplace(), value);
  }
  template <class T>
  static bool TrySet(T& variable, std::string_view value) {
    variable = value;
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
