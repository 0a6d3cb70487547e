#include "Orvane.Local.Shared/Serialization/BinaryDeserializer.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Zendrik::Shared::Serialization {
namespace {

using namespace Framework;

// Nobody authors records nested deeper; hostile data would exhaust the stack.
constexpr int MaxDepth = 500;
// A list makes room for so many elements at first, and then for twice as many as it has read.
constexpr std::size_t FirstElements = 64;
// All that is read may take so many bytes, as a text that is left out takes one bit of the data and many bytes of a
// list.
constexpr std::size_t MaxMemory = 256 << 20;
constexpr std::size_t ObjectSize = 128;  // about

constexpr Date FirstDate = std::chrono::sys_days(std::chrono::year(1) / 1 / 1);
constexpr Date EndOfDates = std::chrono::sys_days(std::chrono::year(10000) / 1 / 1);

bool TakesNoData(const FieldType& type) {
  return type.Kind == FieldKind::Record &&
         std::ranges::all_of(static_cast<const RecordType&>(type).Fields(),
                             [](const Field& field) { return TakesNoData(*field.Type); });
}

class Reader {
 public:
  explicit Reader(BinaryReadStream& stream) : _stream(stream) {}

  bool Read(const FieldType& type, void* value) {
    switch (type.Kind) {
      case FieldKind::Bool:
        return ReadPlain<bool, &BinaryReadStream::TryReadBool>(value);
      case FieldKind::Byte:
        return ReadPlain<std::uint8_t, &BinaryReadStream::TryReadByte>(value);
      case FieldKind::Short:
        return ReadPlain<std::int16_t, &BinaryReadStream::TryReadShort>(value);
      case FieldKind::Int:
        return ReadPlain<std::int32_t, &BinaryReadStream::TryReadInt>(value);
      case FieldKind::Long:
        return ReadPlain<std::int64_t, &BinaryReadStream::TryReadLong>(value);
      case FieldKind::Float:
        return ReadPlain<float, &BinaryReadStream::TryReadFloat>(value);
      case FieldKind::Double:
        return ReadPlain<double, &BinaryReadStream::TryReadDouble>(value);
      case FieldKind::Date:
        return ReadDate(*static_cast<Date*>(value));
      case FieldKind::Text:
        return ReadText(*static_cast<std::string*>(value));
      case FieldKind::OptionalText:
        return ReadText(*static_cast<std::optional<std::string>*>(value));
      case FieldKind::Item:
        return ReadItem(static_cast<const ItemType&>(type), value);
      case FieldKind::Record:
        return ReadFields(static_cast<const RecordType&>(type).Fields(), value);
      case FieldKind::Object:
        return ReadObject(static_cast<const ObjectType&>(type), value);
      case FieldKind::List:
        return ReadList(static_cast<const ListType&>(type), value);
      case FieldKind::Map:
        return ReadMap(static_cast<const MapType&>(type), value);
      default:
        throw NotSupportedError();
    }
  }

 private:
  template <class T, bool (BinaryReadStream::*TryRead)(T&)>
  bool ReadPlain(void* value) {
    T plain;
    if (!(_stream.*TryRead)(plain)) return false;
    StoreValue(value, plain);
    return true;
  }

  template <class Text>
  bool ReadText(Text& text) {
    bool present;
    std::string_view read;
    if (!_stream.TryReadBool(present) || (present && !_stream.TryReadString(read))) return false;
    if (!Claim(read.size())) return false;
    if (present) {
      text = read;
    } else {
      text = Text();
    }
    return true;
  }

  bool ReadDate(Date& date) {
    std::int64_t milliseconds;
    if (!_stream.TryReadLong(milliseconds)) return false;
    const Date read{std::chrono::milliseconds(milliseconds)};
    if (read < FirstDate || read >= EndOfDates) {
      throw ArgumentRangeError(fmt::format("{0} milliseconds are outside the years 1 to 9999", milliseconds));
    }
    date = read;
    return true;
  }

  bool ReadItem(const ItemType& type, void* value) {
    bool present;
    if (!_stream.TryReadBool(present)) return false;
    const void* item = nullptr;
    if (present) {
      std::int32_t index;
      if (!_stream.TryReadInt(index, 0, type.Count())) return false;
      item = type.FromIndex(index);
      if (!item) return false;
    }
    StoreValue(value, item);
    return true;
  }

  bool ReadFields(const FieldList& fields, void* record) {
    if (_depth == MaxDepth) return false;
    ++_depth;
    const bool read =
        std::ranges::all_of(fields, [&](const Field& field) { return Read(*field.Type, field.In(record)); });
    --_depth;
    return read;
  }

  bool ReadObject(const ObjectType& type, void* value) {
    const VariantList& variants = type.Variants();
    std::int32_t index = 0;
    if (variants.IsFamily) {
      if (!_stream.TryReadInt(index)) return false;
      if (index < 0 || static_cast<std::size_t>(index) >= variants.Items.size()) {
        throw ArgumentRangeError(
            fmt::format("must be less than {0} for {1}", variants.Items.size(), TypeName(*variants.Base)));
      }
    }
    const Variant& variant = variants.Items[static_cast<std::size_t>(index)];
    return Claim(ObjectSize) && ReadFields(variant.Fields(), variant.Make(value));
  }

  bool Claim(std::size_t bytes) {
    if (bytes > _room) return false;
    _room -= bytes;
    return true;
  }

  bool ReadCount(std::size_t& count) {
    std::int32_t read;
    if (!_stream.TryReadInt(read) || read < 0) return false;
    count = static_cast<std::size_t>(read);
    return true;
  }

  bool ReadList(const ListType& type, void* list) {
    std::size_t count;
    if (!ReadCount(count) || (count > FirstElements && TakesNoData(type.Element))) return false;
    std::size_t read = 0;
    do {
      const std::size_t room = std::min(count, std::max(FirstElements, 2 * read));
      if (!Claim((room - read) * type.Element.Size)) return false;
      auto* element = static_cast<std::byte*>(type.Resize(list, room)) + read * type.Element.Size;
      for (; read < room; ++read, element += type.Element.Size) {
        if (!Read(type.Element, element)) return false;
      }
    } while (read < count);
    return true;
  }

  bool ReadMap(const MapType& type, void* map) {
    std::size_t count;
    if (!ReadCount(count)) return false;
    type.Clear(map);
    for (; count > 0; --count) {
      if (!Claim(type.Key.Size + type.Value.Size)) return false;
      if (!type.Insert(
              map, [&](void* key) { return ReadKey(type.Key, key); },
              [&](void* value) { return Read(type.Value, value); })) {
        return false;
      }
    }
    return true;
  }

  // A key says that it is there, as every text and item does; one that is not there is no key.
  bool ReadKey(const FieldType& type, void* key) {
    if (type.Kind == FieldKind::Text) {
      std::optional<std::string> text;
      if (!Read(FieldTypeOf<std::optional<std::string>>::Type, &text)) return false;
      if (!text) throw NullArgumentError("key");
      *static_cast<std::string*>(key) = std::move(*text);
      return true;
    }
    if (!Read(type, key)) return false;
    if (type.Kind == FieldKind::Item && !LoadValue<const void*>(key)) throw NullArgumentError("key");
    return true;
  }

  BinaryReadStream& _stream;
  int _depth = 0;
  std::size_t _room = MaxMemory;
};

}  // namespace

bool TryDeserialize(BinaryReadStream& stream, const FieldType& type, void* element) {
  return Reader(stream).Read(type, element) && !stream.HasOverrun();
}

}  // namespace Zendrik::Shared::Serialization
