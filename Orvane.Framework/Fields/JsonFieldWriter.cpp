#include "Orvane.Framework/Fields/JsonFieldWriter.h"

#include <nlohmann/json.hpp>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Framework {

JsonFieldWriter::Json JsonFieldWriter::WriteFields(const FieldList& fields, const void* record) {
  Json written = Json::object();
  for (const Field& field : fields) written[std::string(field.Name)] = Write(*field.Type, field.In(record));
  return written;
}

JsonFieldWriter::Json JsonFieldWriter::Write(const FieldType& type, const void* value) {
  switch (type.Kind) {
    case FieldKind::Bool:
      return LoadValue<bool>(value);
    case FieldKind::Byte:
      return LoadValue<std::uint8_t>(value);
    case FieldKind::Short:
      return LoadValue<std::int16_t>(value);
    case FieldKind::Int:
      return LoadValue<std::int32_t>(value);
    case FieldKind::Long:
      return LoadValue<std::int64_t>(value);
    case FieldKind::Float:
      return LoadValue<float>(value);
    case FieldKind::Double:
      return LoadValue<double>(value);
    case FieldKind::Text:
      return *static_cast<const std::string*>(value);
    case FieldKind::OptionalText: {
      const auto& text = *static_cast<const std::optional<std::string>*>(value);
      return text ? Json(*text) : Json();
    }
    case FieldKind::Date:
      return static_cast<const Date*>(value)->time_since_epoch().count();
    case FieldKind::Item: {
      const void* item = LoadValue<const void*>(value);
      return item ? Json(static_cast<const ItemType&>(type).Id(item)) : Json();
    }
    case FieldKind::Record:
      return WriteRecord(static_cast<const RecordType&>(type), value);
    case FieldKind::Object:
      return WriteObject(static_cast<const ObjectType&>(type), value);
    case FieldKind::List:
      return WriteList(static_cast<const ListType&>(type), value);
    case FieldKind::Map:
      return WriteMap(static_cast<const MapType&>(type), value);
    case FieldKind::Custom:
      break;  // only libraries above this one know such types
  }
  throw NotSupportedError();
}

// Small records such as a position, which are copied by a simple assignment, are written without names: [0, 1.5, 0].
JsonFieldWriter::Json JsonFieldWriter::WriteRecord(const RecordType& type, const void* record) {
  Json fields = WriteFields(type.Fields(), record);
  const bool isSmall = type.Assign != nullptr;
  if (!isSmall) return fields;

  Json values = Json::array();
  for (const Json& field : fields) values.push_back(field);
  return values;
}

// If the object could be of several classes, its tag says which one it is: {"add": {"first": 1, "second": 2}}.
JsonFieldWriter::Json JsonFieldWriter::WriteObject(const ObjectType& type, const void* member) {
  const std::type_info* itsClass = nullptr;
  const void* const object = type.Get(member, itsClass);
  if (!object) return {};

  const VariantList& variants = type.Variants();
  const Variant* const variant = variants.Find(*itsClass);
  if (!variant) throw ArgumentError(TypeName(*itsClass) + " is not a variant of " + TypeName(*variants.Base));
  Json fields = WriteFields(variant->Fields(), object);
  if (!variants.IsFamily) return fields;
  return Json::object({{std::string(variant->Name()), std::move(fields)}});
}

JsonFieldWriter::Json JsonFieldWriter::WriteList(const ListType& type, const void* list) {
  Json elements = Json::array();
  const std::size_t count = type.Count(list);
  const auto* element = static_cast<const std::byte*>(type.First(list));
  for (std::size_t i = 0; i < count; ++i) {
    elements.push_back(Write(type.Element, element));
    element += type.Element.Size;
  }
  return elements;
}

// Keys in JSON must be texts, so a number becomes one: {"7": "seven"}. If the keys are lists or records, the result is
// a list of all keys and a list of all values: [[key, ...], [value, ...]].
JsonFieldWriter::Json JsonFieldWriter::WriteMap(const MapType& type, const void* map) {
  Json entries = Json::object(), keys = Json::array(), values = Json::array();
  type.ForEach(map, [&](const void* key, const void* value) {
    keys.push_back(Write(type.Key, key));
    values.push_back(Write(type.Value, value));

    const Json& name = keys.back();
    if (name.is_structured()) return;
    entries[name.is_string() ? name.get<std::string>() : name.dump()] = values.back();
  });
  const bool areAllNamed = entries.size() == keys.size();
  if (areAllNamed) return entries;
  return Json::array({std::move(keys), std::move(values)});
}

}  // namespace Framework
