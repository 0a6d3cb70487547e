#include "Orvane.Framework/Fields/JsonText.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <nlohmann/json.hpp>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonFieldReader.h"
#include "Orvane.Framework/Fields/JsonFieldWriter.h"

namespace Framework {

// Returns a value of any type as the text of a JSON file.
std::string WriteJson(const FieldType& type, const void* value) {
  // The JSON is written on one line. Bytes that are not valid UTF-8 are replaced. Otherwise, one broken text would
  // throw an error, and nothing could be stored.
  constexpr int noIndentation = -1;
  const JsonFieldWriter::Json json = JsonFieldWriter().Write(type, value);
  return json.dump(noIndentation, ' ', /*ensure_ascii=*/false, JsonFieldWriter::Json::error_handler_t::replace);
}

// Reads a value of any type from the text of a JSON file. Returns false if the text is "null".
bool ReadJson(std::string_view text, const FieldType& type, void* value) {
  const JsonFieldReader::Json json = ParseJson(text);
  if (json.is_null()) return false;
  JsonFieldReader reader(JsonFieldReader::Gaps::Ignore);
  reader.Read(json, type, value);
  if (!reader.Problems().empty()) throw FormatError(fmt::format("{}", fmt::join(reader.Problems(), "; ")));
  return true;
}

}  // namespace Framework
