#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Framework {

// One line of fields, separated by commas. Texts stand in quotes, with the quotes inside them doubled.
class Csv {
 public:
  void Add(std::int64_t value);
  void Add(float value);
  void Add(std::string_view value);

  const std::string& ToString() const { return _line; }

 private:
  void Separate();

  std::string _line;
};

}  // namespace Framework
