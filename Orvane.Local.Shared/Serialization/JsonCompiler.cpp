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

// Reads the configuration, and also understands its short forms, such as 5 for a constant amount.
class ConfigurationReader : public JsonFieldReader {
 public:
  ConfigurationReader() : JsonFieldReader(Gaps::Report) {}

 private:
  // Returns the kind of object for which a short form stands: "long" for the amount 5, for example. `family` lists all
  // kinds that are possible here, such as all kinds of amounts. If the JSON isn't a short form, returns an empty text.
  std::string_view ShortFormTag(const Json& json, const VariantList& family) const override {
    // A list stands for an object that consists of all its elements. For requirements, this kind is called "and".
    if (json.is_array()) return family.Find("composite") ? "composite" : "and";

    const bool isAmount = family.Find("long") != nullptr;  // only amounts have this kind
    if (!isAmount) return {};
    if (json.is_number()) return json.is_number_integer() ? "long" : "double";

    // A text is the id of a counter, unless it is the name of a kind of amount, such as "now".
    const bool isCounter = json.is_string() && !family.Find(json.get_ref<const std::string&>());
    return isCounter ? "counter" : "";
  }
};

}  // namespace

Bytes CompileJson(std::string_view json, const FieldType& type, void* record) {
  ConfigurationReader reader;
  reader.Read(ParseJson(json), type, record);  // fills `record`, a new object of this type
  if (!reader.Problems().empty()) throw FormatError(fmt::format("{}", fmt::join(reader.Problems(), "\n")));

  BinaryWriteStream stream;
  Serialize(stream, type, record);
  return stream.ToArray();
}

}  // namespace Zendrik::Shared::Serialization
