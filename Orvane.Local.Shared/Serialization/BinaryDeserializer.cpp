#include "Orvane.Local.Shared/Serialization/BinaryDeserializer.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Text/TypeName.h"

namespace Zendrik::Shared::Serialization {
namespace {

using namespace Framework;

// No real configuration nests records deeper than this. Otherwise, data from an attacker could use up the stack.
constexpr int MaxDepth = 500;
// A list first makes room for this many elements. Whenever it is full, it makes room for twice as many.
constexpr std::size_t FirstElements = 64;
// The size of the data isn't enough of a limit, because a missing text takes one bit there, but many bytes in a list.
constexpr std::size_t MaxMemory = 256 << 20;
constexpr std::size_t ObjectSize = 128;  // roughly what an object takes in memory

constexpr Date FirstDate = std::chrono::sys_days(std::chrono::year(1) / 1 / 1);
constexpr Date EndOfDates = std::chrono::sys_days(std::chrono::year(10000) / 1 / 1);

// A record without any fields takes no space in the data.
bool TakesNoData(const FieldType& type) {
  return type.Kind == FieldKind::Record &&
         std::ranges::all_of(static_cast<const RecordType&>(type).Fields(),
                             [](const Field& field) { return TakesNoData(*field.Type); });
}

// All functions return false if the data is damaged.
class Reader {
 public:
  explicit Reader(BinaryReadStream& stream) : _stream(stream) {}

  // An object of the type already exists at `value`.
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
  // Reads a bool or a number. `value` points to the T that gets it.
  template <class T, bool (BinaryReadStream::*TryRead)(T&)>
  bool ReadPlain(void* value) {
    T plain;
    if (!(_stream.*TryRead)(plain)) return false;
    StoreValue(value, plain);
    return true;
  }

  // A text that is missing in the data becomes an empty std::string, or an empty std::optional.
  template <class Text>
  bool ReadText(Text& text) {
    bool isPresent;
    if (!_stream.TryReadBool(isPresent)) return false;
    if (!isPresent) {
      text = Text();
      return true;
    }

    std::string_view read;
    if (!_stream.TryReadString(read) || !TryCountMemory(read.size())) return false;
    text = read;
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

  // Items are the objects of a fixed list, such as the chests that can be raided. The data holds their position there.
  bool ReadItem(const ItemType& type, void* value) {
    bool isPresent;
    if (!_stream.TryReadBool(isPresent)) return false;
    const void* item = nullptr;
    if (isPresent) {
      std::int32_t index;
      if (!_stream.TryReadInt(index, 0, type.Count())) return false;
      item = type.FromIndex(index);
      if (!item) return false;
    }
    StoreValue(value, item);
    return true;
  }

  bool ReadFields(const FieldList& fields, void* record) {
    if (_depth == MaxDepth) return false;  // an attacker's data could use up the stack
    ++_depth;
    const bool areRead =
        std::ranges::all_of(fields, [&](const Field& field) { return Read(*field.Type, field.In(record)); });
    --_depth;
    return areRead;
  }

  // If the object may be of several classes, such as the different kinds of rewards, the data first says of which one.
  bool ReadObject(const ObjectType& type, void* value) {
    const VariantList& variants = type.Variants();
    std::int32_t index = 0;
    if (variants.IsFamily) {
      if (!_stream.TryReadInt(index)) return false;
      const bool isKnown = index >= 0 && static_cast<std::size_t>(index) < variants.Items.size();
      if (!isKnown) {
        throw ArgumentRangeError(
            fmt::format("must be less than {0} for {1}", variants.Items.size(), TypeName(*variants.Base)));
      }
    }
    const Variant& variant = variants.Items[static_cast<std::size_t>(index)];
    // TryCountMemory fails if all that was read takes too much memory. An attacker's data could otherwise fill it.
    return TryCountMemory(ObjectSize) && ReadFields(variant.Fields(), variant.Make(value));
  }

  // Call this before taking memory for what is read. Returns false if that would be too much in total.
  bool TryCountMemory(std::size_t bytes) {
    if (bytes > _bytesLeft) return false;
    _bytesLeft -= bytes;
    return true;
  }

  bool ReadCount(std::size_t& count) {
    std::int32_t read;
    if (!_stream.TryReadInt(read) || read < 0) return false;
    count = static_cast<std::size_t>(read);
    return true;
  }

  // The number of elements in the data may be a lie. So the list only grows while there really are elements.
  bool ReadList(const ListType& type, void* list) {
    std::size_t count;
    if (!ReadCount(count)) return false;
    // Elements that take no space in the data could be read without an end, so only a few of them are accepted.
    if (count > FirstElements && TakesNoData(type.Element)) return false;

    std::size_t elementsRead = 0;
    do {
      const std::size_t room = std::min(count, std::max(FirstElements, 2 * elementsRead));
      if (!TryCountMemory((room - elementsRead) * type.Element.Size)) return false;
      auto* const first = static_cast<std::byte*>(type.Resize(list, room));
      for (; elementsRead < room; ++elementsRead) {
        if (!Read(type.Element, first + elementsRead * type.Element.Size)) return false;
      }
    } while (elementsRead < count);
    return true;
  }

  bool ReadMap(const MapType& type, void* map) {
    std::size_t count;
    if (!ReadCount(count)) return false;
    type.Clear(map);
    const auto readKey = [&](void* key) { return ReadKey(type.Key, key); };
    const auto readValue = [&](void* value) { return Read(type.Value, value); };
    for (; count > 0; --count) {
      if (!TryCountMemory(type.Key.Size + type.Value.Size)) return false;  // an attacker's data could fill the memory
      if (!type.Insert(map, readKey, readValue)) return false;
    }
    return true;
  }

  // In the data, every text and item may be missing, but an entry must have a key.
  bool ReadKey(const FieldType& type, void* key) {
    if (type.Kind == FieldKind::Text) {
      // An empty text is a valid key, and a missing one isn't. Only a std::optional can tell them apart.
      std::optional<std::string> text;
      if (!Read(FieldTypeOf<std::optional<std::string>>::Type, &text)) return false;
      if (!text) throw NullArgumentError("key");
      *static_cast<std::string*>(key) = std::move(*text);
      return true;
    }

    if (!Read(type, key)) return false;
    const bool isMissing = type.Kind == FieldKind::Item && !LoadValue<const void*>(key);
    if (isMissing) throw NullArgumentError("key");
    return true;
  }

  BinaryReadStream& _stream;
  int _depth = 0;                      // how many records are being read, one inside the other
  std::size_t _bytesLeft = MaxMemory;  // how much memory may still be taken
};

}  // namespace

bool TryDeserialize(BinaryReadStream& stream, const FieldType& type, void* element) {
  return Reader(stream).Read(type, element) && !stream.HasOverrun();
}

}  // namespace Zendrik::Shared::Serialization
