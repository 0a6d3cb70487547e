#include "Orvane.Framework/Fields/JsonFieldReader.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <utility>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/FieldType.h"
#include "Orvane.Framework/Fields/Records.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Framework {
namespace {

using Json = JsonFieldReader::Json;

// False unless the text holds a T.
template <class T>
bool TryStore(const Json& json, void* value) {
  T number;
  if constexpr (std::is_same_v<T, bool>) {
    if (!json.is_boolean()) return false;
    number = json.get<bool>();
  } else if constexpr (std::is_floating_point_v<T>) {
    if (!json.is_number()) return false;
    number = json.get<T>();
  } else {
    if (!json.is_number_integer()) return false;
    const bool fits = json.is_number_unsigned() ? std::in_range<T>(json.get<std::uint64_t>())
                                                : std::in_range<T>(json.get<std::int64_t>());
    if (!fits) return false;
    number = json.get<T>();
  }
  StoreValue(value, number);
  return true;
}

// Whether the text under a tag is the value of the kind's only field, and not the fields themselves.
bool IsValueOf(const Field& field, const Json& json) {
  // A list around one list is the fields by position.
  if (json.is_array()) return field.Type->Kind == FieldKind::List && !(json.size() == 1 && json[0].is_array());
  if (json.is_object()) return field.Type->Kind == FieldKind::Object && !json.empty() && !json.contains(field.Name);
  return true;
}

}  // namespace

void JsonFieldReader::Report(std::string_view problem) {
  _problems.push_back(fmt::format("{}: {}", _place.empty() ? "/" : _place, problem));
}

void JsonFieldReader::ReadCustom(const Json&, const FieldType&, void*) {
  throw NotSupportedError();
}

void JsonFieldReader::At(std::string_view step, FunctionRef<void()> call) {
  const std::size_t length = _place.size();
  _place.append("/").append(step);
  call();
  _place.resize(length);
}

void JsonFieldReader::ReadAt(std::string_view step, const Json& json, const FieldType& type, void* value) {
  At(step, [&] { Read(json, type, value); });
}

void JsonFieldReader::Read(const Json& json, const FieldType& type, void* value) {
  const auto expect = [&](bool read, std::string_view expected) {
    if (!read)
      Report(fmt::format("expected {}, not {}", expected, json.is_structured() ? json.type_name() : json.dump()));
  };
  if (type.FromName && json.is_string()) {
    return expect(type.FromName(value, json.get_ref<const std::string&>()), "a member of the enumeration");
  }
  switch (type.Kind) {
    case FieldKind::Bool:
      return expect(TryStore<bool>(json, value), "true or false");
    case FieldKind::Byte:
      return expect(TryStore<std::uint8_t>(json, value), "a whole number of 8 bits");
    case FieldKind::Short:
      return expect(TryStore<std::int16_t>(json, value), "a whole number of 16 bits");
    case FieldKind::Int:
      return expect(TryStore<std::int32_t>(json, value), "a whole number of 32 bits");
    case FieldKind::Long:
      return expect(TryStore<std::int64_t>(json, value), "a whole number of 64 bits");
    case FieldKind::Float:
      return expect(TryStore<float>(json, value), "a number");
    case FieldKind::Double:
      return expect(TryStore<double>(json, value), "a number");
    case FieldKind::Date: {
      std::int64_t milliseconds = 0;
      expect(TryStore<std::int64_t>(json, &milliseconds), "a time in milliseconds since 1970");
      *static_cast<Date*>(value) = Date(std::chrono::milliseconds(milliseconds));
      return;
    }
    case FieldKind::Text:
      if (!json.is_string()) return expect(false, "a text");
      *static_cast<std::string*>(value) = json.get<std::string>();
      return;
    case FieldKind::OptionalText:
      if (!json.is_string() && !json.is_null()) return expect(false, "a text or null");
      *static_cast<std::optional<std::string>*>(value) =
          json.is_null() ? std::nullopt : std::optional(json.get<std::string>());
      return;
    case FieldKind::Item: {
      const void* item =
          json.is_string() ? static_cast<const ItemType&>(type).FromId(json.get<std::string>()) : nullptr;
      if (!item && !json.is_null()) return expect(false, "the id of an item or null");
      return StoreValue(value, item);
    }
    case FieldKind::Record:
      return ReadFields(json, static_cast<const RecordType&>(type).Fields(), value);
    case FieldKind::Object:
      return ReadObject(json, static_cast<const ObjectType&>(type), value);
    case FieldKind::List:
      return ReadList(json, static_cast<const ListType&>(type), value);
    case FieldKind::Map:
      return ReadMap(json, static_cast<const MapType&>(type), value);
    case FieldKind::Custom:
      return ReadCustom(json, type, value);
  }
}

void JsonFieldReader::ReadFields(const Json& json, const FieldList& fields, void* record) {
  const bool isList = json.is_array() && json.size() <= fields.size();
  if (!isList && !json.is_object()) return Report(fmt::format("expected fields in braces, not {}", json.type_name()));
  for (const auto& [key, value] : json.items()) {
    const bool isKnown = isList || std::ranges::find(fields, key, &Field::Name) != fields.end();
    if (!isKnown && _gaps != Gaps::Ignore) Report(fmt::format("unknown field \"{}\"", key));
  }
  for (std::size_t i = 0; i < fields.size(); ++i) {
    const Field& field = fields[i];
    const auto found =
        isList ? json.begin() + static_cast<std::ptrdiff_t>(std::min(i, json.size())) : json.find(field.Name);
    if (found != json.end()) {
      ReadAt(field.Name, *found, *field.Type, field.In(record));
    } else if (field.Default) {
      CopyValue(*field.Type, field.In(record), field.Default.get());
    } else if (_gaps == Gaps::Report && field.Type->Kind != FieldKind::List && field.Type->Kind != FieldKind::Map) {
      Report(fmt::format("missing field \"{}\"", field.Name));
    }
  }
}

void JsonFieldReader::ReadObject(const Json& json, const ObjectType& type, void* value) {
  const VariantList& variants = type.Variants();
  if (json.is_null() && _gaps != Gaps::Report) return type.Clear(value);
  if (!variants.IsFamily) return ReadFields(json, variants.Items.at(0).Fields(), variants.Items.at(0).Make(value));

  if (const Variant* variant = variants.Find(ShortFormTag(json, variants))) {
    const Field& field = variant->Fields().at(0);
    return Read(json, *field.Type, field.In(variant->Make(value)));
  }
  const bool tagAlone = json.is_string();
  if (!tagAlone && !(json.is_object() && json.size() == 1)) {
    return Report(fmt::format("expected one kind of {}, as {{\"kind\": {{fields}}}}", TypeName(*variants.Base)));
  }
  const std::string tag = tagAlone ? json.get<std::string>() : json.begin().key();
  const Variant* variant = variants.Find(tag);
  if (!variant) return Report(fmt::format("\"{}\" is no kind of {}", tag, TypeName(*variants.Base)));
  static const Json none = Json::object();
  const Json& body = tagAlone ? none : *json.begin();
  const FieldList& fields = variant->Fields();
  At(tag, [&] {
    void* record = variant->Make(value);
    if (fields.size() != 1 || !IsValueOf(fields[0], body)) return ReadFields(body, fields, record);
    Read(body, *fields[0].Type, fields[0].In(record));
  });
}

void JsonFieldReader::ReadList(const Json& json, const ListType& type, void* value) {
  if (!json.is_array()) return Report(fmt::format("expected a list, not {}", json.type_name()));
  type.Resize(value, 0);  // nothing of an older element stays
  auto* element = static_cast<std::byte*>(type.Resize(value, json.size()));
  for (std::size_t i = 0; i < json.size(); ++i, element += type.Element.Size) {
    ReadAt(std::to_string(i), json[i], type.Element, element);
  }
}

void JsonFieldReader::ReadMap(const Json& json, const MapType& type, void* value) {
  if (json.is_array() && json.size() == 2 && json[0].is_array() && json[1].is_array()) {
    type.Clear(value);
    for (std::size_t i = 0; i < std::min(json[0].size(), json[1].size()); ++i) {
      const std::string place = std::to_string(i);
      type.Insert(
          value, [&](void* key) { return ReadAt("0/" + place, json[0][i], type.Key, key), true; },
          [&](void* held) { return ReadAt("1/" + place, json[1][i], type.Value, held), true; });
    }
    return;
  }
  if (!json.is_object()) return Report(fmt::format("expected keys in braces, not {}", json.type_name()));
  const bool textKeys = type.Key.Kind == FieldKind::Text || type.Key.Kind == FieldKind::Item;
  type.Clear(value);
  for (const auto& [key, held] : json.items()) {
    Json keyValue = textKeys ? Json(key) : Json::parse(key, nullptr, false);
    if (keyValue.is_discarded()) keyValue = key;
    type.Insert(
        value, [&](void* newKey) { return ReadAt(key, keyValue, type.Key, newKey), true; },
        [&](void* newValue) { return ReadAt(key, held, type.Value, newValue), true; });
  }
}

}  // namespace Framework
