#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Framework {

// One line of a CSV file. Texts get quotes around them, and quotes inside a text are doubled: `12,"She said ""hi"""`.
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
