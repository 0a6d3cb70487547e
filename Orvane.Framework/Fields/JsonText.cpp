#include "Orvane.Framework/Fields/JsonText.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <nlohmann/json.hpp>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonFieldReader.h"

namespace Framework {
namespace {

using Json = JsonFieldReader::Json;

Json ToValue(const FieldType& type, const void* value) {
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
      Json record = Json::object();
      for (const Field& field : static_cast<const RecordType&>(type).Fields()) {
        record[std::string(field.Name)] = ToValue(*field.Type, field.In(value));
      }
      return record;
    }
    case FieldKind::List: {
      const auto& list = static_cast<const ListType&>(type);
      Json elements = Json::array();
      const auto* element = static_cast<const std::byte*>(list.First(value));
      for (std::size_t left = list.Count(value); left > 0; --left, element += list.Element.Size) {
        elements.push_back(ToValue(list.Element, element));
      }
      return elements;
    }
    case FieldKind::Map: {
      const auto& map = static_cast<const MapType&>(type);
      Json entries = Json::object();
      map.ForEach(value, [&](const void* key, const void* held) {
        const Json name = ToValue(map.Key, key);
        entries[name.is_string() ? name.get<std::string>() : name.dump()] = ToValue(map.Value, held);
      });
      return entries;
    }
    default:
      throw NotSupportedError();
  }
}

}  // namespace

std::string WriteJson(const FieldType& type, const void* value) {
  return ToValue(type, value).dump(-1, ' ', false, Json::error_handler_t::replace);
}

bool ReadJson(std::string_view text, const FieldType& type, void* value) {
  const Json json = ParseJson(text);
  if (json.is_null()) return false;
  JsonFieldReader reader(JsonFieldReader::Gaps::Ignore);
  reader.Read(json, type, value);
  if (!reader.Problems().empty()) throw FormatError(fmt::format("{}", fmt::join(reader.Problems(), "; ")));
  return true;
}

}  // namespace Framework
