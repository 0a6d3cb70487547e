#include "Orvane.Framework/MessagePack/MessagePackDecoder.h"

#include <bit>
#include <limits>
#include <string_view>
#include <utility>

#include "Orvane.Framework/Values/ValueStore.h"

namespace Framework {
namespace {

[[noreturn]] void Refuse() {
  throw Error();
}

// What is left of the bytes. It is handed on by value, so that it stays in registers.
struct Cursor {
  const char* Next;
  const char* End;

  std::string_view Take(std::size_t size) {
    if (size > static_cast<std::size_t>(End - Next)) Refuse();
    return {std::exchange(Next, Next + size), size};
  }
  // A number, the high byte first.
  template <class T>
  T Take() {
    std::uint64_t bits = 0;
    for (const char byte : Take(sizeof(T))) bits = bits << 8 | static_cast<std::uint8_t>(byte);
    return static_cast<T>(bits);
  }
};

// Reads bytes that lie in the store already: texts and byte arrays stay where they are.
class Reader {
 public:
  Reader(ValueStore& store, std::size_t size) : _store(store), _room(size) {}

  // Sets so many values and returns where the last ended.
  const char* ReadItems(Cursor from, IValue* items, std::size_t count, int depth) {
    for (std::size_t i = 0; i < count; ++i) from.Next = Read(from, items + i, depth);
    return from.Next;
  }

 private:
  // Inlined, so that only containers cost a call.
  [[gnu::always_inline]] const char* Read(Cursor from, IValue* at, int depth) {
    const auto type = from.Take<std::uint8_t>();
    if (type < 0x80) {
      ValueStore::SetInteger(at, ValueKind::Byte, type);
      return from.Next;
    }
    if (type < 0x90) return ReadMap(from, at, type & 0x0F, depth);
    if (type < 0xA0) return ReadList(from, at, type & 0x0F, depth);
    if (type < 0xC0) {
      _store.SetText(at, ValueKind::String, from.Take(type & 0x1F));
      return from.Next;
    }
    switch (type) {
      case 0xC0:
        ValueStore::SetInteger(at, ValueKind::Null, 0);
        break;
      case 0xC2:
      case 0xC3:
        ValueStore::SetInteger(at, ValueKind::Bool, type & 1);
        break;
      case 0xC4:
        _store.SetText(at, ValueKind::ByteArray, from.Take(from.Take<std::uint8_t>()));
        break;
      case 0xC5:
        _store.SetText(at, ValueKind::ByteArray, from.Take(from.Take<std::uint16_t>()));
        break;
      case 0xC6:
        _store.SetText(at, ValueKind::ByteArray, from.Take(from.Take<std::uint32_t>()));
        break;
      case 0xCA:
        ValueStore::SetNumber(at, ValueKind::Float, std::bit_cast<float>(from.Take<std::uint32_t>()));
        break;
      case 0xCB:
        ValueStore::SetNumber(at, ValueKind::Double, std::bit_cast<double>(from.Take<std::uint64_t>()));
        break;
      case 0xCC:
        ValueStore::SetInteger(at, ValueKind::Byte, from.Take<std::uint8_t>());
        break;
      case 0xCD:
        ValueStore::SetInteger(at, ValueKind::Int, from.Take<std::uint16_t>());
        break;
      case 0xCE:
        ValueStore::SetInteger(at, ValueKind::Long, from.Take<std::uint32_t>());
        break;
      case 0xCF:  // 2^63 and more come out negative
      case 0xD3:
        ValueStore::SetInteger(at, ValueKind::Long, from.Take<std::int64_t>());
        break;
      case 0xD0:
        ValueStore::SetInteger(at, ValueKind::Int, from.Take<std::int8_t>());
        break;
      case 0xD1:
        ValueStore::SetInteger(at, ValueKind::Short, from.Take<std::int16_t>());
        break;
      case 0xD2:
        ValueStore::SetInteger(at, ValueKind::Int, from.Take<std::int32_t>());
        break;
      case 0xD9:
        _store.SetText(at, ValueKind::String, from.Take(from.Take<std::uint8_t>()));
        break;
      case 0xDA:
        _store.SetText(at, ValueKind::String, from.Take(from.Take<std::uint16_t>()));
        break;
      case 0xDB: {
        const auto size = from.Take<std::uint32_t>();
        if (size > std::numeric_limits<std::int32_t>::max()) throw ArgumentRangeError();
        _store.SetText(at, ValueKind::String, from.Take(size));
        break;
      }
      case 0xDC: {
        const std::size_t count = from.Take<std::uint16_t>();
        return ReadList(from, at, count, depth);
      }
      case 0xDD: {
        const std::size_t count = from.Take<std::uint32_t>();
        return ReadList(from, at, count, depth);
      }
      case 0xDE: {
        const std::size_t count = from.Take<std::uint16_t>();
        return ReadMap(from, at, count, depth);
      }
      case 0xDF: {
        const std::size_t count = from.Take<std::uint32_t>();
        return ReadMap(from, at, count, depth);
      }
      default:
        if (type < 0xE0) Refuse();
        ValueStore::SetInteger(at, ValueKind::Int, static_cast<std::int8_t>(type));
    }
    return from.Next;
  }

  const char* ReadList(Cursor from, IValue* at, std::size_t count, int depth) {
    Claim(count, depth);
    IValue* const items = _store.AddItems(count);
    const char* const end = ReadItems(from, items, count, depth + 1);
    _store.SetList(at, items, count);
    return end;
  }

  const char* ReadMap(Cursor from, IValue* at, std::size_t count, int depth) {
    Claim(2 * count, depth);
    IValue* const pairs = _store.AddPairs(count);
    const char* const end = ReadItems(from, pairs, 2 * count, depth + 1);
    _store.SetMap(at, ValueKind::Map, pairs, count);
    return end;
  }

  // Every value takes a byte at least, so there can't be more of them in all than there are bytes.
  void Claim(std::size_t valueCount, int depth) {
    if (valueCount > _room || depth == MessagePackDecoder::MaxDepth) Refuse();
    _room -= valueCount;
  }

  ValueStore& _store;
  std::size_t _room;
};

}  // namespace

IValue MessagePackDecoder::Decode(std::span<const std::uint8_t> bytes) {
  ValueStore::Pointer store = ValueStore::Create(8 * bytes.size());
  const std::string_view copy = store->Copy({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  IValue value;
  Reader(*store, copy.size()).ReadItems({copy.data(), copy.data() + copy.size()}, &value, 1, 0);
  return ValueStore::Finish(std::move(store), std::move(value));
}

}  // namespace Framework
