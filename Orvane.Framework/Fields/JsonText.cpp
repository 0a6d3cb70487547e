#include "Orvane.Framework/Fields/JsonText.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <nlohmann/json.hpp>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonFieldReader.h"
#include "Orvane.Framework/Fields/JsonFieldWriter.h"

namespace Framework {

std::string WriteJson(const FieldType& type, const void* value) {
  // Replace bytes that aren't valid UTF-8: otherwise, one broken text would throw an error, and nothing be stored.
  constexpr int noIndentation = -1;
  const JsonFieldWriter::Json json = JsonFieldWriter().Write(type, value);
  return json.dump(noIndentation, ' ', /*ensure_ascii=*/false, JsonFieldWriter::Json::error_handler_t::replace);
}

bool ReadJson(std::string_view text, const FieldType& type, void* value) {
  const JsonFieldReader::Json json = ParseJson(text);
  if (json.is_null()) return false;
  JsonFieldReader reader(JsonFieldReader::Gaps::Ignore);  // another version may have written the text
  reader.Read(json, type, value);
  if (!reader.Problems().empty()) throw FormatError(fmt::format("{}", fmt::join(reader.Problems(), "; ")));
  return true;
}

}  // namespace Framework
