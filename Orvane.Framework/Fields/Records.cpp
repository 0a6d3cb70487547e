#include "Orvane.Framework/Fields/Records.h"

#include <fmt/format.h>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/FieldType.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Framework {
namespace {

const std::byte* ElementAt(const ListType& type, const void* list, std::size_t index) {
  return static_cast<const std::byte*>(type.First(list)) + index * type.Element.Size;
}

const Variant& VariantOf(const ObjectType& type, const std::type_info& itsClass) {
  const Variant* const variant = type.Variants().Find(itsClass);
  if (variant) return *variant;
  throw ArgumentError(fmt::format("{} is not a variant of {}", TypeName(itsClass), TypeName(*type.Variants().Base)));
}

std::string PrintValue(const FieldType& type, const void* value);

std::string PrintObject(const ObjectType& type, const void* member) {
  const std::type_info* itsClass = nullptr;
  const void* const object = type.Get(member, itsClass);
  if (!object) return "";
  return PrintRecord(*itsClass, VariantOf(type, *itsClass).Fields(), object);
}

// For instance "[1, 2]".
std::string PrintList(const ListType& type, const void* list) {
  std::string text;
  for (std::size_t i = 0; i < type.Count(list); ++i) {
    if (i > 0) text += ", ";
    text += PrintValue(type.Element, ElementAt(type, list, i));
  }
  return "[" + text + "]";
}

// For instance "{a: 1, b: 2}".
std::string PrintMap(const MapType& type, const void* map) {
  std::string text;
  type.ForEach(map, [&](const void* key, const void* value) {
    if (!text.empty()) text += ", ";
    text += PrintValue(type.Key, key) + ": " + PrintValue(type.Value, value);
  });
  return "{" + text + "}";
}

std::string PrintValue(const FieldType& type, const void* value) {
  const bool isEnumeration = type.ToName != nullptr;
  if (isEnumeration) return type.ToName(value);
  switch (type.Kind) {
    case FieldKind::Bool:
      return LoadValue<bool>(value) ? "True" : "False";
    case FieldKind::Byte:
      return fmt::to_string(LoadValue<std::uint8_t>(value));
    case FieldKind::Short:
      return fmt::to_string(LoadValue<std::int16_t>(value));
    case FieldKind::Int:
      return fmt::to_string(LoadValue<std::int32_t>(value));
    case FieldKind::Long:
      return fmt::to_string(LoadValue<std::int64_t>(value));
    case FieldKind::Float:
      return fmt::to_string(LoadValue<float>(value));
    case FieldKind::Double:
      return fmt::to_string(LoadValue<double>(value));
    case FieldKind::Text:
      return *static_cast<const std::string*>(value);
    case FieldKind::OptionalText:
      return static_cast<const std::optional<std::string>*>(value)->value_or("");
    case FieldKind::Date:
      return fmt::to_string(static_cast<const Date*>(value)->time_since_epoch().count());
    case FieldKind::Item: {
      const void* const item = LoadValue<const void*>(value);
      return item ? static_cast<const ItemType&>(type).Id(item) : "";
    }
    case FieldKind::Record: {
      const auto& record = static_cast<const RecordType&>(type);
      return PrintRecord(*record.Class, record.Fields(), value);
    }
    case FieldKind::Object:
      return PrintObject(static_cast<const ObjectType&>(type), value);
    case FieldKind::List:
      return PrintList(static_cast<const ListType&>(type), value);
    case FieldKind::Map:
      return PrintMap(static_cast<const MapType&>(type), value);
    case FieldKind::Custom:
      break;
  }
  return "…";  // only libraries above this one know what is in there
}

void CopyEachField(const FieldList& fields, void* to, const void* from) {
  for (const Field& field : fields) CopyValue(*field.Type, field.In(to), field.In(from));
}

// Gives `to` a new object of the same class as the object behind `from`.
void CopyObject(const ObjectType& type, void* to, const void* from) {
  const std::type_info* itsClass = nullptr;
  const void* const object = type.Get(from, itsClass);
  if (!object) return type.Clear(to);
  const Variant& variant = VariantOf(type, *itsClass);
  CopyEachField(variant.Fields(), variant.Make(to), object);
}

void CopyList(const ListType& type, void* to, const void* from) {
  const std::size_t count = type.Count(from);
  auto* copy = static_cast<std::byte*>(type.Resize(to, count));
  for (std::size_t i = 0; i < count; ++i) {
    CopyValue(type.Element, copy, ElementAt(type, from, i));
    copy += type.Element.Size;
  }
}

// For each entry, Insert makes an empty key and value, and calls copyKey and copyValue to fill them. If these return
// true, it keeps the entry.
void CopyMap(const MapType& type, void* to, const void* from) {
  type.Clear(to);
  type.ForEach(from, [&](const void* key, const void* value) {
    const auto copyKey = [&](void* newKey) {
      CopyValue(type.Key, newKey, key);
      return true;
    };
    const auto copyValue = [&](void* newValue) {
      CopyValue(type.Value, newValue, value);
      return true;
    };
    type.Insert(to, copyKey, copyValue);
  });
}

}  // namespace

void CopyValue(const FieldType& type, void* to, const void* from) {
  if (type.Assign) return type.Assign(to, from);  // null if the parts have to be copied one by one
  switch (type.Kind) {
    case FieldKind::Record:
      return CopyEachField(static_cast<const RecordType&>(type).Fields(), to, from);
    case FieldKind::Object:
      return CopyObject(static_cast<const ObjectType&>(type), to, from);
    case FieldKind::List:
      return CopyList(static_cast<const ListType&>(type), to, from);
    case FieldKind::Map:
      return CopyMap(static_cast<const MapType&>(type), to, from);
    default:
      throw NotSupportedError();
  }
}

// For instance "Result { Steps = 3, Weight = 0.5 }".
std::string PrintRecord(const std::type_info& type, const FieldList& fields, const void* record) {
  if (fields.empty()) return TypeName(type) + " { }";
  std::string text;
  for (const Field& field : fields) {
    if (!text.empty()) text += ", ";
    text += fmt::format("{} = {}", field.Name, PrintValue(*field.Type, field.In(record)));
  }
  return TypeName(type) + " { " + text + " }";
}

}  // namespace Framework
