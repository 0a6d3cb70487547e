/*
 * Builds a CSV line by appending each value straight to one string.
 */
#include "Orvane.Framework/Analytics/Csv.h"

#include <fmt/format.h>

#include <iterator>

namespace Framework {

void Csv::Separate() {
  // Even an empty text leaves two quotes in the line, so only the first field goes without a
  // comma.
  if (!_line.empty()) _line += ',';
}

void Csv::Add(std::int64_t value) {
  Separate();
  fmt::format_to(std::back_inserter(_line), "{}", value);
}

void Csv::Add(float value) {
  Separate();
  fmt::format_to(std::back_inserter(_line), "{}", value);
}

void Csv::Add(std::string_view value) {
  Separate();
  _line += '"';
  for (const char character : value) {
    if (character == '"') _line += '"';  // a quote inside the text is doubled
    _line += character;
  }
  _line += '"';
}

}  // namespace Framework
