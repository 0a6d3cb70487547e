#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Framework {

// Builds one line of a CSV file: fields with commas between them. A text gets quotes around it, and each quote inside
// the text is doubled: `12,"She said ""hi"""`.
class Csv {
 public:
  void Add(std::int64_t value);
  void Add(float value);
  void Add(std::string_view value);

  const std::string& ToString() const { return _line; }

 private:
  // Adds the comma before a new field, except before the first one.
  void Separate();

  std::string _line;
};

}  // namespace Framework
