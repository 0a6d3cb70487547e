#pragma once

#include <nlohmann/json_fwd.hpp>

#include "Orvane.Framework/Fields/FieldType.h"

namespace Framework {

// Writes values as JsonFieldReader reads them.
class JsonFieldWriter {
 public:
  using Json = nlohmann::ordered_json;

  Json Write(const FieldType& type, const void* value);
  Json WriteFields(const FieldList& fields, const void* record);
};

}  // namespace Framework
