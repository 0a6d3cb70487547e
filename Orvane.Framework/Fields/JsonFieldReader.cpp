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

template <class T>
bool TryStore(const Json& json, void* value) {
  if constexpr (std::is_same_v<T, bool>) {
    if (!json.is_boolean()) return false;
  } else if constexpr (std::is_floating_point_v<T>) {
    if (!json.is_number()) return false;
  } else {
    if (!json.is_number_integer()) return false;
    const bool fits = json.is_number_unsigned() ? std::in_range<T>(json.get<std::uint64_t>())
                                                : std::in_range<T>(json.get<std::int64_t>());
    if (!fits) return false;
  }
  StoreValue(value, json.get<T>());
  return true;
}

// An object with only one field can be written in three ways. Returns true if `json` is the last of them:
//
//   {"numbers": [1, 2]}   the field with its name
//   [[1, 2]]              a list of the values of all fields
//   [1, 2]                only the value of the field
bool IsValueOfOnlyField(const Field& field, const Json& json) {
  if (json.is_array()) {
    const bool isListOfFields = json.size() == 1 && json[0].is_array();  // [[1, 2]]
    return field.Type->Kind == FieldKind::List && !isListOfFields;
  }
  if (json.is_object()) {
    // Braces hold the field with its name, or a value that is an object and begins with its class: {"add": {...}}.
    const bool isObjectOfFields = json.empty() || json.contains(field.Name);
    return field.Type->Kind == FieldKind::Object && !isObjectOfFields;
  }
  return true;  // a number or a text
}

}  // namespace

void JsonFieldReader::Report(std::string_view problem) {
  _problems.push_back(fmt::format("{}: {}", _place.empty() ? "/" : _place, problem));
}

void JsonFieldReader::ReadCustom(const Json&, const FieldType&, void*) {
  throw NotSupportedError();
}

void JsonFieldReader::WithErrorPlace(std::string_view step, FunctionRef<void()> call) {
  const std::size_t length = _place.size();
  _place.append("/").append(step);
  call();
  _place.resize(length);
}

void JsonFieldReader::ReadAt(std::string_view step, const Json& json, const FieldType& type, void* value) {
  WithErrorPlace(step, [&] { Read(json, type, value); });
}

void JsonFieldReader::Read(const Json& json, const FieldType& type, void* value) {
  const auto expect = [&](bool wasRead, std::string_view expected) {
    if (wasRead) return;
    const std::string found = json.is_structured() ? json.type_name() : json.dump();
    Report(fmt::format("expected {}, not {}", expected, found));
  };

  const bool isMemberOfEnumeration = type.FromName && json.is_string();
  if (isMemberOfEnumeration) {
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
    case FieldKind::OptionalText: {
      if (!json.is_string() && !json.is_null()) return expect(false, "a text or null");
      auto& text = *static_cast<std::optional<std::string>*>(value);
      text = json.is_null() ? std::nullopt : std::optional(json.get<std::string>());
      return;
    }
    case FieldKind::Item: {
      const void* item = nullptr;
      if (json.is_string()) item = static_cast<const ItemType&>(type).FromId(json.get<std::string>());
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

// Reads {"X": 0, "Y": 1.5}, or [0, 1.5] with the values of the first fields.
void JsonFieldReader::ReadFields(const Json& json, const FieldList& fields, void* record) {
  const bool isList = json.is_array() && json.size() <= fields.size();
  if (!isList && !json.is_object()) return Report(fmt::format("expected fields in braces, not {}", json.type_name()));
  // Gaps::Ignore is for files of another version of the program, which may have other fields.
  if (json.is_object() && _gaps != Gaps::Ignore) ReportUnknownFields(json, fields);

  for (std::size_t i = 0; i < fields.size(); ++i) {
    const Field& field = fields[i];
    const Json* given = nullptr;
    if (isList) {
      if (i < json.size()) given = &json[i];
    } else {
      const auto found = json.find(field.Name);
      if (found != json.end()) given = &*found;
    }

    if (given) {
      ReadAt(field.Name, *given, *field.Type, field.In(record));
    } else {
      FillMissingField(field, record);
    }
  }
}

void JsonFieldReader::ReportUnknownFields(const Json& json, const FieldList& fields) {
  for (const auto& [name, value] : json.items()) {
    const bool isKnown = std::ranges::find(fields, name, &Field::Name) != fields.end();
    if (!isKnown) Report(fmt::format("unknown field \"{}\"", name));
  }
}

void JsonFieldReader::FillMissingField(const Field& field, void* record) {
  if (field.Default) return CopyValue(*field.Type, field.In(record), field.Default.get());
  const bool isCollection = field.Type->Kind == FieldKind::List || field.Type->Kind == FieldKind::Map;
  if (_gaps == Gaps::Report && !isCollection) Report(fmt::format("missing field \"{}\"", field.Name));
}

// Makes a new object, and lets the pointer at the address `value` point to it. If the object can be of several classes,
// JSON names its class: {"add": {...}}.
void JsonFieldReader::ReadObject(const Json& json, const ObjectType& type, void* value) {
  const VariantList& variants = type.Variants();
  const bool mayBeMissing = _gaps != Gaps::Report;               // this reader doesn't report what the JSON leaves out
  if (json.is_null() && mayBeMissing) return type.Clear(value);  // null stands for a missing object
  if (!variants.IsFamily) {                                      // the object can only be of one class
    const Variant& only = variants.Items.at(0);
    return ReadFields(json, only.Fields(), only.Make(value));
  }

  // A derived reader may know a short form, such as 5 for {"long": 5}.
  const Variant* const shortForm = variants.Find(ShortFormTag(json, variants));
  if (shortForm) {
    const Field& onlyField = shortForm->Fields().at(0);
    return Read(json, *onlyField.Type, onlyField.In(shortForm->Make(value)));
  }

  // The name of the class, here called the tag, is enough if no field has to be given: "add".
  const bool isOnlyTag = json.is_string();
  const bool isTagWithBody = json.is_object() && json.size() == 1;
  if (!isOnlyTag && !isTagWithBody) {
    return Report(fmt::format("expected one kind of {}, as {{\"kind\": {{fields}}}}", TypeName(*variants.Base)));
  }
  const std::string tag = isOnlyTag ? json.get<std::string>() : json.begin().key();
  const Variant* const variant = variants.Find(tag);
  if (!variant) return Report(fmt::format("\"{}\" is not a kind of {}", tag, TypeName(*variants.Base)));

  static const Json noFields = Json::object();
  const Json& body = isOnlyTag ? noFields : *json.begin();
  // ReadVariant makes the object and reads its fields. If it has only one, `body` may also be just the field's value.
  WithErrorPlace(tag, [&] { ReadVariant(body, *variant, value); });
}

// If the object has only one field, JSON may give the value of this field in place of the object.
void JsonFieldReader::ReadVariant(const Json& body, const Variant& variant, void* value) {
  void* const object = variant.Make(value);
  const FieldList& fields = variant.Fields();
  if (fields.size() == 1 && IsValueOfOnlyField(fields[0], body)) {
    Read(body, *fields[0].Type, fields[0].In(object));
  } else {
    ReadFields(body, fields, object);
  }
}

void JsonFieldReader::ReadList(const Json& json, const ListType& type, void* value) {
  if (!json.is_array()) return Report(fmt::format("expected a list, not {}", json.type_name()));
  type.Resize(value, 0);  // removes the old elements, so that the new ones begin with their default values
  auto* element = static_cast<std::byte*>(type.Resize(value, json.size()));
  for (std::size_t i = 0; i < json.size(); ++i) {
    ReadAt(std::to_string(i), json[i], type.Element, element);
    element += type.Element.Size;
  }
}

// Reads {"key": value, ...}, or [[key, ...], [value, ...]] if the keys are lists or records.
void JsonFieldReader::ReadMap(const Json& json, const MapType& type, void* value) {
  const bool isPairOfLists = json.is_array() && json.size() == 2 && json[0].is_array() && json[1].is_array();
  if (isPairOfLists) {
    type.Clear(value);
    const Json &keys = json[0], &items = json[1];
    for (std::size_t i = 0; i < std::min(keys.size(), items.size()); ++i) {
      // Error messages tell the place of a mistake: "0/5" is the sixth key, and "1/5" its value.
      const std::string index = std::to_string(i);
      ReadEntry(type, value, "0/" + index, keys[i], "1/" + index, items[i]);
    }
    return;
  }

  if (!json.is_object()) return Report(fmt::format("expected keys in braces, not {}", json.type_name()));
  type.Clear(value);
  // An Item is a pointer to an entry of a registry, and is written as its id.
  const bool hasTextKeys = type.Key.Kind == FieldKind::Text || type.Key.Kind == FieldKind::Item;
  for (const auto& [name, item] : json.items()) {
    Json key = name;
    if (!hasTextKeys) {
      // In JSON, all keys are texts. So if the keys of this map are numbers, the text "7" stands for the number 7.
      Json parsed = Json::parse(name, nullptr, /*allow_exceptions=*/false);
      if (!parsed.is_discarded()) key = std::move(parsed);
    }
    ReadEntry(type, value, name, key, name, item);
  }
}

// `keyPlace` and `itemPlace` say where the key and the item stand in the JSON, because each reported problem begins
// with its place: "/counters/energy: expected ...".
void JsonFieldReader::ReadEntry(const MapType& type, void* map, std::string_view keyPlace, const Json& key,
                                std::string_view itemPlace, const Json& item) {
  // Both always return true: a mistake is reported, and reading goes on.
  const auto readKey = [&](void* newKey) {
    ReadAt(keyPlace, key, type.Key, newKey);
    return true;
  };
  const auto readItem = [&](void* newItem) {
    ReadAt(itemPlace, item, type.Value, newItem);
    return true;
  };
  type.Insert(map, readKey, readItem);
}

}  // namespace Framework
