#include "Orvane.Framework/Fields/Records.h"

#include <fmt/format.h>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/FieldType.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Framework {
namespace {

const std::byte* Element(const ListType& list, const void* first, std::size_t index) {
  return static_cast<const std::byte*>(first) + index * list.Element.Size;
}

const Variant& VariantOf(const ObjectType& type, const std::type_info& held) {
  if (const Variant* variant = type.Variants().Find(held)) return *variant;
  throw ArgumentError(fmt::format("{} is no variant of {}", TypeName(held), TypeName(*type.Variants().Base)));
}

std::string PrintValue(const FieldType& type, const void* value) {
  if (type.ToName) return type.ToName(value);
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
      const void* item = LoadValue<const void*>(value);
      return item ? static_cast<const ItemType&>(type).Id(item) : "";
    }
    case FieldKind::Record:
      return PrintRecord(*static_cast<const RecordType&>(type).Class, static_cast<const RecordType&>(type).Fields(),
                         value);
    case FieldKind::Object: {
      const std::type_info* held = nullptr;
      const void* object = static_cast<const ObjectType&>(type).Get(value, held);
      return object ? PrintRecord(*held, VariantOf(static_cast<const ObjectType&>(type), *held).Fields(), object) : "";
    }
    case FieldKind::List: {
      const auto& list = static_cast<const ListType&>(type);
      std::string text;
      for (std::size_t i = 0; i < list.Count(value); ++i) {
        text += (i ? ", " : "") + PrintValue(list.Element, Element(list, list.First(value), i));
      }
      return "[" + text + "]";
    }
    case FieldKind::Map: {
      const auto& map = static_cast<const MapType&>(type);
      std::string text;
      map.ForEach(value, [&](const void* key, const void* held) {
        text += (text.empty() ? "" : ", ") + PrintValue(map.Key, key) + ": " + PrintValue(map.Value, held);
      });
      return "{" + text + "}";
    }
    case FieldKind::Custom:
      break;
  }
  return "…";
}

}  // namespace

void CopyValue(const FieldType& type, void* to, const void* from) {
  if (type.Assign) return type.Assign(to, from);
  switch (type.Kind) {
    case FieldKind::Record:
      for (const Field& field : static_cast<const RecordType&>(type).Fields()) {
        CopyValue(*field.Type, field.In(to), field.In(from));
      }
      return;
    case FieldKind::Object: {
      const auto& object = static_cast<const ObjectType&>(type);
      const std::type_info* held = nullptr;
      const void* source = object.Get(from, held);
      if (!source) return object.Clear(to);
      const Variant& variant = VariantOf(object, *held);
      void* copy = variant.Make(to);
      for (const Field& field : variant.Fields()) CopyValue(*field.Type, field.In(copy), field.In(source));
      return;
    }
    case FieldKind::List: {
      const auto& list = static_cast<const ListType&>(type);
      const std::size_t count = list.Count(from);
      auto* element = static_cast<std::byte*>(list.Resize(to, count));
      for (std::size_t i = 0; i < count; ++i, element += list.Element.Size) {
        CopyValue(list.Element, element, Element(list, list.First(from), i));
      }
      return;
    }
    case FieldKind::Map: {
      const auto& map = static_cast<const MapType&>(type);
      map.Clear(to);
      map.ForEach(from, [&](const void* key, const void* value) {
        map.Insert(
            to, [&](void* newKey) { return CopyValue(map.Key, newKey, key), true; },
            [&](void* newValue) { return CopyValue(map.Value, newValue, value), true; });
      });
      return;
    }
    default:
      throw NotSupportedError();
  }
}

std::string PrintRecord(const std::type_info& type, const FieldList& fields, const void* record) {
  std::string text;
  for (const Field& field : fields) {
    text += fmt::format("{}{} = {}", text.empty() ? "" : ", ", field.Name, PrintValue(*field.Type, field.In(record)));
  }
  return TypeName(type) + (text.empty() ? " { }" : " { " + text + " }");
}

}  // namespace Framework
