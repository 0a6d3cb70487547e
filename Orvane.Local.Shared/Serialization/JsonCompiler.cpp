#include "Orvane.Local.Shared/Serialization/JsonCompiler.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <nlohmann/json.hpp>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonFieldReader.h"
#include "Orvane.Local.Shared/Serialization/BinarySerializer.h"

namespace Zendrik::Shared::Serialization {

using namespace Framework;

namespace {

class ConfigurationReader : public JsonFieldReader {
 public:
  ConfigurationReader() : JsonFieldReader(Gaps::Report) {}

 private:
  std::string_view ShortFormTag(const Json& json, const VariantList& family) const override {
    if (json.is_array()) return family.Find("composite") ? "composite" : "and";
    const bool isAmount = family.Find("long") != nullptr;
    if (!isAmount) return {};
    if (json.is_number()) return json.is_number_integer() ? "long" : "double";
    return json.is_string() && !family.Find(json.get_ref<const std::string&>()) ? "counter" : "";
  }
};

}  // namespace

Bytes CompileJson(std::string_view json, const FieldType& type, void* empty) {
  ConfigurationReader reader;
  reader.Read(ParseJson(json), type, empty);
  if (!reader.Problems().empty()) throw FormatError(fmt::format("{}", fmt::join(reader.Problems(), "\n")));
  BinaryWriteStream stream;
  Serialize(stream, type, empty);
  return stream.ToArray();
}

}  // namespace Zendrik::Shared::Serialization
