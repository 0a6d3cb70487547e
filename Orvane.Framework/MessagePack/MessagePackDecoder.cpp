#include "Orvane.Framework/MessagePack/MessagePackDecoder.h"

#include <bit>
#include <limits>

#include "Orvane.Framework/Text/Utf8.h"
#include "Orvane.Framework/Values/ValueStore.h"

namespace Framework {
namespace {

// Reads bytes that lie in the store already: texts and byte arrays stay where they are.
class Reader {
 public:
  Reader(ValueStore& store, std::string_view bytes)
      : _store(store), _next(bytes.data()), _end(_next + bytes.size()), _room(bytes.size()) {}

  void Read(IValue* at, int depth) {
    const auto type = Take<std::uint8_t>();
    if (type < 0x80) return ValueStore::SetInteger(at, ValueKind::Byte, type);
    if (type < 0x90) return ReadMap(at, type & 0x0F, depth);
    if (type < 0xA0) return ReadList(at, type & 0x0F, depth);
    if (type < 0xC0) return ReadString(at, type & 0x1F);
    if (type >= 0xE0) return ValueStore::SetInteger(at, ValueKind::Int, static_cast<std::int8_t>(type));
    switch (type) {
      case 0xC0:
        return ValueStore::SetInteger(at, ValueKind::Null, 0);
      case 0xC2:
      case 0xC3:
        return ValueStore::SetInteger(at, ValueKind::Bool, type & 1);
      case 0xC4:
        return _store.SetText(at, ValueKind::ByteArray, Take(Take<std::uint8_t>()));
      case 0xC5:
        return _store.SetText(at, ValueKind::ByteArray, Take(Take<std::uint16_t>()));
      case 0xC6:
        return _store.SetText(at, ValueKind::ByteArray, Take(Take<std::uint32_t>()));
      case 0xCA:
        return ValueStore::SetNumber(at, ValueKind::Float, std::bit_cast<float>(Take<std::uint32_t>()));
      case 0xCB:
        return ValueStore::SetNumber(at, ValueKind::Double, std::bit_cast<double>(Take<std::uint64_t>()));
      case 0xCC:
        return ValueStore::SetInteger(at, ValueKind::Byte, Take<std::uint8_t>());
      case 0xCD:
        return ValueStore::SetInteger(at, ValueKind::Int, Take<std::uint16_t>());
      case 0xCE:
        return ValueStore::SetInteger(at, ValueKind::Long, Take<std::uint32_t>());
      case 0xCF:  // 2^63 and more come out negative
      case 0xD3:
        return ValueStore::SetInteger(at, ValueKind::Long, Take<std::int64_t>());
      case 0xD0:
        return ValueStore::SetInteger(at, ValueKind::Int, Take<std::int8_t>());
      case 0xD1:
        return ValueStore::SetInteger(at, ValueKind::Short, Take<std::int16_t>());
      case 0xD2:
        return ValueStore::SetInteger(at, ValueKind::Int, Take<std::int32_t>());
      case 0xD9:
        return ReadString(at, Take<std::uint8_t>());
      case 0xDA:
        return ReadString(at, Take<std::uint16_t>());
      case 0xDB:
        return ReadString(at, Take<std::uint32_t>());
      case 0xDC:
        return ReadList(at, Take<std::uint16_t>(), depth);
      case 0xDD:
        return ReadList(at, Take<std::uint32_t>(), depth);
      case 0xDE:
        return ReadMap(at, Take<std::uint16_t>(), depth);
      case 0xDF:
        return ReadMap(at, Take<std::uint32_t>(), depth);
      default:
        throw Error();
    }
  }

 private:
  std::string_view Take(std::size_t size) {
    if (size > static_cast<std::size_t>(_end - _next)) throw Error();
    const std::string_view bytes(_next, size);
    _next += size;
    return bytes;
  }
  // A number, the high byte first.
  template <class T>
  T Take() {
    std::uint64_t bits = 0;
    for (const char byte : Take(sizeof(T))) bits = bits << 8 | static_cast<std::uint8_t>(byte);
    return static_cast<T>(bits);
  }

  void ReadString(IValue* at, std::size_t size) {
    if (size > std::numeric_limits<std::int32_t>::max()) throw ArgumentRangeError();
    const std::string_view text = Take(size);
    _store.SetText(at, ValueKind::String, IsValidUtf8(text) ? text : _store.Copy(DecodeUtf8(text)));
  }

  void ReadList(IValue* at, std::size_t count, int depth) {
    Claim(count, depth);
    IValue* const items = _store.AddItems(count);
    for (std::size_t i = 0; i < count; ++i) Read(items + i, depth + 1);
    _store.SetList(at, items, count);
  }

  void ReadMap(IValue* at, std::size_t count, int depth) {
    Claim(2 * count, depth);
    IValue* const pairs = _store.AddPairs(count);
    for (std::size_t i = 0; i < 2 * count; ++i) Read(pairs + i, depth + 1);
    _store.SetMap(at, ValueKind::Map, pairs, count);
  }

  // Every value takes a byte at least, so there can't be more of them in all than there are bytes.
  void Claim(std::size_t valueCount, int depth) {
    if (valueCount > _room || depth == MessagePackDecoder::MaxDepth) throw Error();
    _room -= valueCount;
  }

  ValueStore& _store;
  const char* _next;
  const char* const _end;
  std::size_t _room;
};

}  // namespace

IValue MessagePackDecoder::Decode(std::span<const std::uint8_t> bytes) {
  ValueStore::Pointer store = ValueStore::Create(8 * bytes.size());
  IValue value;
  Reader(*store, store->Copy({reinterpret_cast<const char*>(bytes.data()), bytes.size()})).Read(&value, 0);
  return ValueStore::Finish(std::move(store), std::move(value));
}

}  // namespace Framework
