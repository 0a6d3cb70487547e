#include "Orvane.Framework/MessagePack/MessagePackDecoder.h"

#include <bit>
#include <limits>
#include <string_view>
#include <utility>

#include "Orvane.Framework/MessagePack/MessagePackFormat.h"
#include "Orvane.Framework/Values/ValueStore.h"

namespace Framework {
namespace {

[[noreturn]] void Refuse() {
  throw Error();
}

// The bytes that were not read yet. Functions take a Cursor by value and return where they have stopped: this is faster
// than a reference, because the compiler can keep it in registers.
struct Cursor {
  const char* Next;
  const char* End;

  std::string_view Take(std::size_t size) {
    const auto bytesLeft = static_cast<std::size_t>(End - Next);
    if (size > bytesLeft) Refuse();
    const char* const taken = Next;
    Next += size;
    return {taken, size};
  }
  // The highest byte of the number comes first.
  template <class T>
  T Take() {
    std::uint64_t bits = 0;
    for (const char byte : Take(sizeof(T))) bits = bits << 8 | static_cast<std::uint8_t>(byte);
    return static_cast<T>(bits);
  }
};

// Puts the values into the store. The bytes themselves lie there already, so texts and byte arrays needn't be copied.
class Reader {
 public:
  Reader(ValueStore& store, std::size_t mostValues) : _store(store), _valuesLeft(mostValues) {}

  // Returns the address of the first byte after the items. `depth` tells in how many lists and maps they lie.
  const char* ReadItems(Cursor from, IValue* items, std::size_t count, int depth) {
    for (std::size_t i = 0; i < count; ++i) from.Next = Read(from, items + i, depth);
    return from.Next;
  }

 private:
  // Returns the address of the first byte after the value. This is inlined for speed: only lists and maps need a call.
  [[gnu::always_inline]] const char* Read(Cursor from, IValue* at, int depth) {
    namespace Format = MessagePackFormat;
    const auto format = from.Take<std::uint8_t>();

    // Most values have one of these short formats, whose byte itself contains the number or the size.
    if (format < Format::ShortMap) {
      ValueStore::SetInteger(at, ValueKind::Byte, format);
      return from.Next;
    }
    if (format < Format::ShortList) return ReadMap(from, at, format & 0x0F, depth);
    if (format < Format::ShortText) return ReadList(from, at, format & 0x0F, depth);
    if (format < Format::Null) {
      _store.SetText(at, ValueKind::String, from.Take(format & 0x1F));
      return from.Next;
    }

    // from.Take(from.Take<std::uint8_t>()) reads the size of a text or byte array, and then takes that many bytes.
    switch (format) {
      case Format::Null:
        ValueStore::SetInteger(at, ValueKind::Null, 0);
        break;
      case Format::False:
        ValueStore::SetInteger(at, ValueKind::Bool, 0);
        break;
      case Format::True:
        ValueStore::SetInteger(at, ValueKind::Bool, 1);
        break;
      case Format::Bytes8:
        _store.SetText(at, ValueKind::ByteArray, from.Take(from.Take<std::uint8_t>()));
        break;
      case Format::Bytes16:
        _store.SetText(at, ValueKind::ByteArray, from.Take(from.Take<std::uint16_t>()));
        break;
      case Format::Bytes32:
        _store.SetText(at, ValueKind::ByteArray, from.Take(from.Take<std::uint32_t>()));
        break;
      case Format::Float32:
        ValueStore::SetNumber(at, ValueKind::Float, std::bit_cast<float>(from.Take<std::uint32_t>()));
        break;
      case Format::Float64:
        ValueStore::SetNumber(at, ValueKind::Double, std::bit_cast<double>(from.Take<std::uint64_t>()));
        break;
      case Format::Unsigned8:
        ValueStore::SetInteger(at, ValueKind::Byte, from.Take<std::uint8_t>());
        break;
      case Format::Unsigned16:
        ValueStore::SetInteger(at, ValueKind::Int, from.Take<std::uint16_t>());
        break;
      case Format::Unsigned32:
        ValueStore::SetInteger(at, ValueKind::Long, from.Take<std::uint32_t>());
        break;
      case Format::Unsigned64:  // numbers from 2^63 on don't fit into a Long, and become negative
      case Format::Signed64:
        ValueStore::SetInteger(at, ValueKind::Long, from.Take<std::int64_t>());
        break;
      case Format::Signed8:
        ValueStore::SetInteger(at, ValueKind::Int, from.Take<std::int8_t>());
        break;
      case Format::Signed16:
        ValueStore::SetInteger(at, ValueKind::Short, from.Take<std::int16_t>());
        break;
      case Format::Signed32:
        ValueStore::SetInteger(at, ValueKind::Int, from.Take<std::int32_t>());
        break;
      case Format::Text8:
        _store.SetText(at, ValueKind::String, from.Take(from.Take<std::uint8_t>()));
        break;
      case Format::Text16:
        _store.SetText(at, ValueKind::String, from.Take(from.Take<std::uint16_t>()));
        break;
      case Format::Text32: {
        const auto size = from.Take<std::uint32_t>();
        if (size > std::numeric_limits<std::int32_t>::max()) throw ArgumentRangeError();
        _store.SetText(at, ValueKind::String, from.Take(size));
        break;
      }
      case Format::List16: {
        const std::size_t count = from.Take<std::uint16_t>();
        return ReadList(from, at, count, depth);
      }
      case Format::List32: {
        const std::size_t count = from.Take<std::uint32_t>();
        return ReadList(from, at, count, depth);
      }
      case Format::Map16: {
        const std::size_t count = from.Take<std::uint16_t>();
        return ReadMap(from, at, count, depth);
      }
      case Format::Map32: {
        const std::size_t count = from.Take<std::uint32_t>();
        return ReadMap(from, at, count, depth);
      }
      default:
        if (format < Format::SmallNegative) Refuse();  // an extension type
        ValueStore::SetInteger(at, ValueKind::Int, static_cast<std::int8_t>(format));
    }
    return from.Next;
  }

  const char* ReadList(Cursor from, IValue* at, std::size_t count, int depth) {
    RefuseTooLargeOrDeep(count, depth);
    IValue* const items = _store.AddItems(count);
    const char* const end = ReadItems(from, items, count, depth + 1);
    _store.SetList(at, items, count);
    return end;
  }

  const char* ReadMap(Cursor from, IValue* at, std::size_t count, int depth) {
    RefuseTooLargeOrDeep(2 * count, depth);
    IValue* const pairs = _store.AddPairs(count);
    const char* const end = ReadItems(from, pairs, 2 * count, depth + 1);
    _store.SetMap(at, ValueKind::Map, pairs, count);
    return end;
  }

  // Refuses damaged lists and maps before memory is taken for them. Every value takes at least one byte, so all of them
  // together can't have more values than there are bytes.
  void RefuseTooLargeOrDeep(std::size_t valueCount, int depth) {
    if (valueCount > _valuesLeft || depth == MessagePackDecoder::MaxDepth) Refuse();
    _valuesLeft -= valueCount;
  }

  ValueStore& _store;
  std::size_t _valuesLeft;  // how many values may still come
};

}  // namespace

// The value keeps a copy of the bytes, because its texts refer to them.
IValue MessagePackDecoder::Decode(std::span<const std::uint8_t> bytes) {
  // Eight times their size is usually enough for the copy and all values, so that memory is taken only once.
  ValueStore::Pointer store = ValueStore::Create(8 * bytes.size());
  const std::string_view copy = store->Copy({reinterpret_cast<const char*>(bytes.data()), bytes.size()});

  IValue value;
  const Cursor all{.Next = copy.data(), .End = copy.data() + copy.size()};
  // Every value takes at least one byte. So the data is damaged if it claims to have more values than bytes.
  Reader(*store, /*mostValues=*/copy.size()).ReadItems(all, &value, /*count=*/1, /*depth=*/0);
  return ValueStore::LetValueOwn(std::move(store), std::move(value));
}

}  // namespace Framework
