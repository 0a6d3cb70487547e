/*
 * Turns a value into the compact binary form that BinaryDeserializer reads, guided by the
 * FieldType that describes it. Write picks the encoding by the kind of the type, and records,
 * objects, lists and maps call it again for their parts, so the data is written depth first in a
 * single pass. The form carries no names or types, so a change to the order or encoding here needs
 * the same change in the reader. An error thrown midway doesn't undo what was already written.
 */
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
        // The reader takes this number as milliseconds since the epoch.
        return _stream.WriteLong(static_cast<const Date*>(value)->time_since_epoch().count());
      case FieldKind::Text: {
        const auto& text = *static_cast<const std::string*>(value);
        return WriteText(text.empty() ? nullptr : &text);  // an empty text takes less space as a missing one
      }
      case FieldKind::OptionalText: {
        const auto& text = *static_cast<const std::optional<std::string>*>(value);
        // An empty text is written as present here, because std::optional keeps it apart from a
        // missing one.
        return WriteText(text ? &*text : nullptr);
      }
      case FieldKind::Item:
        return WriteItem(static_cast<const ItemType&>(type), value);
      case FieldKind::Record:
        return WriteFields(static_cast<const RecordType&>(type).Fields(), value);
      case FieldKind::Object:
        return WriteObject(static_cast<const ObjectType&>(type), value);
      case FieldKind::List:
        return WriteList(static_cast<const ListType&>(type), value);
      case FieldKind::Map:
        return WriteMap(static_cast<const MapType&>(type), value);
      case FieldKind::Custom:
        // Leaves the switch to reach the throw below, since this kind has no binary form.
        break;
    }
    throw NotSupportedError();
  }

 private:
  void WriteText(const std::string* text) {
    // The pointer becomes a bool, true unless it is null. The reader needs this flag first to know
    // whether a text follows.
    _stream.WriteBool(text);
    if (text) _stream.WriteString(*text);
  }

  void WriteItem(const ItemType& type, const void* value) {
    const auto* const item = LoadValue<const void*>(value);
    _stream.WriteBool(item);
    // The reader passes the same bounds, 0 and Count, to TryReadInt. Both sides therefore need the
    // same list of items, in the same order.
    if (item) _stream.WriteInt(type.Index(item), 0, type.Count());
  }

  void WriteFields(const FieldList& fields, const void* record) {
    for (const Field& field : fields) Write(*field.Type, field.In(record));
  }

  // If the object may be of several classes, such as the kinds of rewards, the position of its class comes first.
  void WriteObject(const ObjectType& type, const void* smartPointer) {
    const VariantList& variants = type.Variants();
    const std::type_info* objectClass = nullptr;
    const void* const object = type.Get(smartPointer, objectClass);
    // A null pointer has no class to look up, so it ends in the error below, like an object whose
    // class isn't among the variants.
    const Variant* const variant = object ? variants.Find(*objectClass) : nullptr;
    if (!variant) {
      throw ArgumentError(
          fmt::format("{} is not a kind of {}", object ? TypeName(*objectClass) : "nothing", TypeName(*variants.Base)));
    }
    // The variant lies inside Items, so the subtraction gives its position: 2 for the third class.
    // The reader uses this as an index into its own Items. Without a family nothing is written,
    // and the reader assumes position 0.
    if (variants.IsFamily) _stream.WriteInt(static_cast<std::int32_t>(variant - variants.Items.data()));
    WriteFields(variant->Fields(), object);
  }

  void WriteList(const ListType& type, const void* list) {
    const std::size_t count = type.Count(list);
    // The count comes first, because no mark shows where the elements end.
    _stream.WriteInt(static_cast<std::int32_t>(count));
    const auto* const first = static_cast<const std::byte*>(type.First(list));
    // The elements lie side by side in memory, so with a Size of 8 the third begins 16 bytes after
    // the first.
    for (std::size_t i = 0; i < count; ++i) Write(type.Element, first + i * type.Element.Size);
  }

  void WriteMap(const MapType& type, const void* map) {
    _stream.WriteInt(static_cast<std::int32_t>(type.Count(map)));
    type.ForEach(map, [&](const void* key, const void* value) {
      if (type.Key.Kind == FieldKind::Text) {
        // This doesn't call Write, which would write an empty text as a missing one. Every entry must have a key.
        WriteText(static_cast<const std::string*>(key));
      } else {
        Write(type.Key, key);
      }
      Write(type.Value, value);
    });
  }

  BinaryWriteStream& _stream;
};

}  // namespace

void Serialize(BinaryWriteStream& stream, const FieldType& type, const void* element) {
  Writer(stream).Write(type, element);
}

}  // namespace Zendrik::Shared::Serialization
