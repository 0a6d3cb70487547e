#include "Orvane.Local.Shared/Serialization/BinarySerializer.h"

#include <fmt/format.h>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Zendrik::Shared::Serialization {
namespace {

using namespace Framework;

class Writer {
 public:
  explicit Writer(BinaryWriteStream& stream) : _stream(stream) {}

  void Write(const FieldType& type, const void* value) {
    switch (type.Kind) {
      case FieldKind::Bool:
        return _stream.WriteBool(LoadValue<bool>(value));
      case FieldKind::Byte:
        return _stream.WriteByte(LoadValue<std::uint8_t>(value));
      case FieldKind::Short:
        return _stream.WriteShort(LoadValue<std::int16_t>(value));
      case FieldKind::Int:
        return _stream.WriteInt(LoadValue<std::int32_t>(value));
      case FieldKind::Long:
        return _stream.WriteLong(LoadValue<std::int64_t>(value));
      case FieldKind::Float:
        return _stream.WriteFloat(LoadValue<float>(value));
      case FieldKind::Double:
        return _stream.WriteDouble(LoadValue<double>(value));
      case FieldKind::Date:
        return _stream.WriteLong(static_cast<const Date*>(value)->time_since_epoch().count());
      case FieldKind::Text: {
        const auto& text = *static_cast<const std::string*>(value);
        return WriteText(text.empty() ? nullptr : &text);
      }
      case FieldKind::OptionalText: {
        const auto& text = *static_cast<const std::optional<std::string>*>(value);
        return WriteText(text ? &*text : nullptr);
      }
      case FieldKind::Item: {
        const auto& item = static_cast<const ItemType&>(type);
        const auto* held = LoadValue<const void*>(value);
        _stream.WriteBool(held);
        if (held) _stream.WriteInt(item.Index(held), 0, item.Count());
        return;
      }
      case FieldKind::Record:
        return WriteFields(static_cast<const RecordType&>(type).Fields(), value);
      case FieldKind::Object:
        return WriteObject(static_cast<const ObjectType&>(type), value);
      case FieldKind::List: {
        const auto& list = static_cast<const ListType&>(type);
        const std::size_t count = list.Count(value);
        _stream.WriteInt(static_cast<std::int32_t>(count));
        const auto* element = static_cast<const std::byte*>(list.First(value));
        for (std::size_t i = 0; i < count; ++i) Write(list.Element, element + i * list.Element.Size);
        return;
      }
      case FieldKind::Map: {
        const auto& map = static_cast<const MapType&>(type);
        _stream.WriteInt(static_cast<std::int32_t>(map.Count(value)));
        return map.ForEach(value, [&](const void* key, const void* held) {
          if (map.Key.Kind == FieldKind::Text) {
            WriteText(static_cast<const std::string*>(key));
          } else {
            Write(map.Key, key);
          }
          Write(map.Value, held);
        });
      }
      case FieldKind::Custom:
        break;
    }
    throw NotSupportedError();
  }

 private:
  void WriteText(const std::string* text) {
    _stream.WriteBool(text);
    if (text) _stream.WriteString(*text);
  }

  void WriteFields(const FieldList& fields, const void* record) {
    for (const Field& field : fields) Write(*field.Type, field.In(record));
  }

  void WriteObject(const ObjectType& type, const void* value) {
    const VariantList& variants = type.Variants();
    const std::type_info* held = nullptr;
    const void* object = type.Get(value, held);
    const Variant* variant = object ? variants.Find(*held) : nullptr;
    if (!variant) {
      throw ArgumentError(
          fmt::format("{} is no kind of {}", object ? TypeName(*held) : "nothing", TypeName(*variants.Base)));
    }
    if (variants.IsFamily) _stream.WriteInt(static_cast<std::int32_t>(variant - variants.Items.data()));
    WriteFields(variant->Fields(), object);
  }

  BinaryWriteStream& _stream;
};

}  // namespace

void Serialize(BinaryWriteStream& stream, const FieldType& type, const void* element) {
  Writer(stream).Write(type, element);
}

}  // namespace Zendrik::Shared::Serialization
