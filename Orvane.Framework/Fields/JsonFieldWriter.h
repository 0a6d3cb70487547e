#pragma once

#include <nlohmann/json_fwd.hpp>

#include "Orvane.Framework/Fields/FieldType.h"

namespace Framework {

// Turns records into the JSON that JsonFieldReader reads.
class JsonFieldWriter {
 public:
  using Json = nlohmann::ordered_json;

  Json Write(const FieldType& type, const void* value);
  Json WriteFields(const FieldList& fields, const void* record);
};

}  // namespace Framework
