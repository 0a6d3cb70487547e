#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>
#include <span>
#include <string>
#include <string_view>
#include <system_error>
#include <utility>
#include <vector>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Streams/Bytes.h"

// A value whose type is known only when it is there: what the server answers, and the open form of the player's state.
//
//   IValue reply = MessagePackDecoder::Decode(bytes);
//   std::int32_t level;
//   if (reply.TryGetNode("player").TryGetNode("level").TryAsInt(level)) ...
//   for (const IValue& item : reply["items"].AsList()) ...
//   for (const auto& [key, value] : reply["counters"].TryAsMap()) ...
//
//   DictionaryValue({{"name", StringValue("Ann")}, {"scores", ListValue({IntValue(3), IntValue(5)})}})
namespace Framework {

class ValuePairs;
class ValueStore;

enum class ValueKind : std::uint32_t {
  Null,
  Bool,
  Byte,
  Short,
  Int,
  Long,
  Float,
  Double,
  String,
  ByteArray,
  List,
  Map,         // keyed by values
  Dictionary,  // keyed by texts
};

// A handle, cheap to copy, onto data that never changes; any thread may read it. What it hands out by reference (nodes,
// lists, pairs) lives as long as the value it came from. A copy of a node lives on its own and keeps the whole reply.
class IValue {
 public:
  IValue() = default;  // null
  IValue(const IValue& other);
  IValue(IValue&& other) noexcept : IValue() { Swap(other); }
  IValue& operator=(IValue other) noexcept {
    Swap(other);
    return *this;
  }
  ~IValue();

  ValueKind Kind() const { return _kind; }
  bool IsNull() const { return _kind == ValueKind::Null; }
  bool IsDictionary() const { return _kind >= ValueKind::Map; }

  // These throw an InvalidCastError when the kind can't give the type, a FormatError or an OverflowError when a text
  // doesn't hold it. Numbers narrow without a check: Int 300 is the byte 44.
  bool AsBool() const { return As<bool>(); }
  std::uint8_t AsByte() const { return As<std::uint8_t>(); }
  std::int16_t AsShort() const { return As<std::int16_t>(); }
  std::int32_t AsInt() const { return As<std::int32_t>(); }
  std::int64_t AsLong() const { return As<std::int64_t>(); }
  double AsDouble() const { return As<double>(); }
  std::string AsString() const { return As<std::string>(); }
  Bytes AsByteArray() const { return As<Bytes>(); }

  // These return false instead, and leave 0, false or nothing in the value.
  bool TryAsBool(bool& value) const { return Convert(value) == std::errc(); }
  bool TryAsByte(std::uint8_t& value) const { return Convert(value) == std::errc(); }
  bool TryAsShort(std::int16_t& value) const { return Convert(value) == std::errc(); }
  bool TryAsInt(std::int32_t& value) const { return Convert(value) == std::errc(); }
  bool TryAsLong(std::int64_t& value) const { return Convert(value) == std::errc(); }
  bool TryAsDouble(double& value) const { return Convert(value) == std::errc(); }
  bool TryAsString(std::string& value) const { return Convert(value) == std::errc(); }
  bool TryAsByteArray(Bytes& value) const { return Convert(value) == std::errc(); }

  std::span<const IValue> AsList() const [[clang::lifetimebound]];
  bool TryAsList(std::span<const IValue>& items) const;
  // The pairs of a map in their order, or the items of a list taken two by two. What has no pairs throws in the first
  // and gives none in the second.
  ValuePairs AsMap() const [[clang::lifetimebound]];
  ValuePairs TryAsMap() const [[clang::lifetimebound]];

  // The value under a key. A missing one throws here ...
  const IValue& operator[](std::string_view key) const [[clang::lifetimebound]];
  // ... and is null here, as is any node of what is no map; so a path can be followed to its end without checks.
  const IValue& TryGetNode(std::string_view key) const [[clang::lifetimebound]];
  const IValue& TryGetNode(const IValue& key) const [[clang::lifetimebound]];
  bool Contains(std::string_view key) const;
  bool Contains(const IValue& key) const;
  std::size_t Count() const;

  // Like {"name":"Ann","scores":[3,5]}, nothing escaped. Replies are compared by it, and the server gets it.
  std::string ToString() const;

  // Scalars and texts are equal when kind and value are: Byte 1 and Int 1 are different keys. Byte arrays, lists and
  // maps equal only their own copies.
  bool operator==(const IValue& other) const {
    return _kind == other._kind && _size == other._size && HasDataOf(other);
  }

 private:
  friend class ValueStore;

  void Swap(IValue& other) noexcept {
    std::swap(_store, other._store);
    std::swap(_data, other._data);
    std::swap(_size, other._size);
    std::swap(_kind, other._kind);
  }

  union Data {
    std::int64_t Integer;  // Bool to Long
    double Number;         // Float and Double
    const char* Text;      // String and ByteArray
    const IValue* Items;   // the containers; a map's keys and values take turns
  };

  IValue(ValueKind kind, Data data, std::size_t size = 0, ValueStore* store = nullptr)
      : _store(store), _data(data), _size(static_cast<std::uint32_t>(size)), _kind(kind) {}

  template <class T>
  std::errc Convert(T& value) const;
  template <class T>
  T As() const {
    T value;
    if (const std::errc error = Convert(value); error != std::errc()) Throw(error);
    return value;
  }
  [[noreturn]] static void Throw(std::errc error);

  const IValue* Find(std::string_view key) const;
  const IValue* Find(const IValue& key) const;
  std::string_view Text() const { return {_data.Text, _size}; }
  std::span<const IValue> Items() const { return {_data.Items, IsDictionary() ? std::size_t{2} * _size : _size}; }
  bool HasDataOf(const IValue& other) const;
  void Print(std::string& text) const;

  ValueStore* _store = nullptr;  // holds what _data points to
  Data _data = {0};
  std::uint32_t _size = 0;
  ValueKind _kind = ValueKind::Null;
};

class ValuePairs {
 public:
  struct Pair {
    const IValue& Key;
    const IValue& Value;
  };
  class Iterator {
   public:
    explicit Iterator(std::span<const IValue> rest) : _rest(rest) {}
    // The last item of an odd list has no partner.
    Pair operator*() const {
      if (_rest.size() < 2) throw IndexError();
      return {_rest[0], _rest[1]};
    }
    Iterator& operator++() {
      _rest = _rest.subspan(_rest.size() < 2 ? _rest.size() : 2);
      return *this;
    }
    bool operator==(std::default_sentinel_t) const { return _rest.empty(); }

   private:
    std::span<const IValue> _rest;
  };

  explicit ValuePairs(std::span<const IValue> items) : _items(items) {}
  Iterator begin() const { return Iterator(_items); }
  std::default_sentinel_t end() const { return {}; }

 private:
  std::span<const IValue> _items;  // key, value, key, value ...
};

inline IValue NullValue() {
  return {};
}
IValue BoolValue(bool value);
IValue ByteValue(std::uint8_t value);
IValue ShortValue(std::int16_t value);
IValue IntValue(std::int32_t value);
IValue LongValue(std::int64_t value);
IValue FloatValue(float value);
IValue DoubleValue(double value);
IValue StringValue(std::string_view value);
IValue ByteArrayValue(std::span<const std::uint8_t> value);
IValue ListValue(std::vector<IValue> items);
// Both keep the order given and throw a DuplicateKeyError for a key that comes twice.
IValue MapValue(std::vector<std::pair<IValue, IValue>> pairs);
IValue DictionaryValue(std::vector<std::pair<std::string_view, IValue>> pairs);

}  // namespace Framework
