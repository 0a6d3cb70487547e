#include "Orvane.Local.Shared/Serialization/JsonCompiler.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <nlohmann/json.hpp>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonFieldReader.h"
#include "Orvane.Local.Shared/Serialization/BinarySerializer.h"

namespace Zendrik::Shared::Serialization {

using namespace Framework;

Bytes CompileJson(std::string_view json, const FieldType& type, void* empty) {
  JsonFieldReader reader(JsonFieldReader::Gaps::Report);
  reader.Read(ParseJson(json), type, empty);
  if (!reader.Problems().empty()) throw FormatError(fmt::format("{}", fmt::join(reader.Problems(), "\n")));
  BinaryWriteStream stream;
  Serialize(stream, type, empty);
  return stream.ToArray();
}

}  // namespace Zendrik::Shared::Serialization
