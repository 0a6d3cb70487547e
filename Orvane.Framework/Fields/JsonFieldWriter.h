#pragma once

#include <nlohmann/json_fwd.hpp>

#include "Orvane.Framework/Fields/FieldType.h"

namespace Framework {

class JsonFieldWriter {
 public:
  using Json = nlohmann::ordered_json;

  Json Write(const FieldType& type, const void* value);
  Json WriteFields(const FieldList& fields, const void* record);

 private:
  Json WriteRecord(const RecordType& type, const void* record);
  Json WriteObject(const ObjectType& type, const void* member);
  Json WriteList(const ListType& type, const void* list);
  Json WriteMap(const MapType& type, const void* map);
};

}  // namespace Framework
