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
    case FieldKind::Record: {
      Json record = WriteFields(static_cast<const RecordType&>(type).Fields(), value);
      if (!type.Assign) return record;
      Json values = Json::array();  // a few values that belong together
      for (const Json& field : record) values.push_back(field);
      return values;
    }
    case FieldKind::Object: {
      const auto& holder = static_cast<const ObjectType&>(type);
      const std::type_info* held = nullptr;
      const void* object = holder.Get(value, held);
      if (!object) return {};
      const VariantList& variants = holder.Variants();
      const Variant* variant = variants.Find(*held);
      if (!variant) throw ArgumentError(TypeName(*held) + " is no variant of " + TypeName(*variants.Base));
      Json fields = WriteFields(variant->Fields(), object);
      return variants.IsFamily ? Json::object({{std::string(variant->Name()), std::move(fields)}}) : fields;
    }
    case FieldKind::List: {
      const auto& list = static_cast<const ListType&>(type);
      Json elements = Json::array();
      const auto* element = static_cast<const std::byte*>(list.First(value));
      for (std::size_t left = list.Count(value); left > 0; --left, element += list.Element.Size) {
        elements.push_back(Write(list.Element, element));
      }
      return elements;
    }
    case FieldKind::Map: {
      const auto& map = static_cast<const MapType&>(type);
      Json entries = Json::object(), keys = Json::array(), values = Json::array();
      map.ForEach(value, [&](const void* key, const void* held) {
        keys.push_back(Write(map.Key, key));
        values.push_back(Write(map.Value, held));
        const Json& name = keys.back();
        if (!name.is_structured()) entries[name.is_string() ? name.get<std::string>() : name.dump()] = values.back();
      });
      return entries.size() == keys.size() ? entries : Json::array({std::move(keys), std::move(values)});
    }
    case FieldKind::Custom:
      break;  // only a higher layer knows it
  }
  throw NotSupportedError();
}

}  // namespace Framework
