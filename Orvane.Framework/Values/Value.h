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

// An IValue holds data whose structure isn't known beforehand, like JSON: null, a bool, a number, a text, bytes, or a
// list or map of such values. It is what the server answers, and what is stored of a player.
//
//   const IValue reply = MessagePackDecoder::Decode(bytes);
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
  Map,         // its keys are values of any kind
  Dictionary,  // a map whose keys are texts
};

// A value never changes, so any thread may read it. Copying it is cheap, because all copies share the same data.
//
// A function that returns a reference, such as TryGetNode, returns a part of this value. The part may only be used as
// long as the value exists. If you need it longer, copy it. But even a copy of a single text keeps all the data of a
// large answer in memory.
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

  // These functions convert the value: AsInt returns 5 for the Int 5, the Double 5.2 and the text "5". They throw:
  // - an InvalidCastError if a value of this kind can't be converted, such as a list,
  // - a FormatError if a text isn't such a number, such as "five",
  // - an OverflowError if the number in a text is too large, such as "300" for AsByte.
  //
  // If the value itself is a number that is too large, it loses its upper bits: AsByte returns 44 for the Int 300.
  bool AsBool() const { return As<bool>(); }
  std::uint8_t AsByte() const { return As<std::uint8_t>(); }
  std::int16_t AsShort() const { return As<std::int16_t>(); }
  std::int32_t AsInt() const { return As<std::int32_t>(); }
  std::int64_t AsLong() const { return As<std::int64_t>(); }
  double AsDouble() const { return As<double>(); }
  std::string AsString() const { return As<std::string>(); }
  Bytes AsByteArray() const { return As<Bytes>(); }

  // Instead of throwing an error, these functions return false, and set `value` to 0, false or an empty one.
  bool TryAsBool(bool& value) const { return Convert(value) == std::errc(); }
  bool TryAsByte(std::uint8_t& value) const { return Convert(value) == std::errc(); }
  bool TryAsShort(std::int16_t& value) const { return Convert(value) == std::errc(); }
  bool TryAsInt(std::int32_t& value) const { return Convert(value) == std::errc(); }
  bool TryAsLong(std::int64_t& value) const { return Convert(value) == std::errc(); }
  bool TryAsDouble(double& value) const { return Convert(value) == std::errc(); }
  bool TryAsString(std::string& value) const { return Convert(value) == std::errc(); }
  bool TryAsByteArray(Bytes& value) const { return Convert(value) == std::errc(); }

  // If the value isn't a list, AsList throws an InvalidCastError, and TryAsList returns false.
  std::span<const IValue> AsList() const [[clang::lifetimebound]];
  bool TryAsList(std::span<const IValue>& items) const;
  // For a list, every two items are a pair: a list with "a", 1, "b", 2 can be read like a map. For any other value,
  // AsMap throws an InvalidCastError, and TryAsMap returns no pairs.
  ValuePairs AsMap() const [[clang::lifetimebound]];
  ValuePairs TryAsMap() const [[clang::lifetimebound]];

  // Throws a KeyNotFoundError if there is no such key, and an InvalidCastError if this isn't a map.
  const IValue& operator[](std::string_view key) const [[clang::lifetimebound]];
  // Return a null value if there is no such key, or if this isn't a map. So you can follow several keys without checks:
  // reply.TryGetNode("player").TryGetNode("level").
  const IValue& TryGetNode(std::string_view key) const [[clang::lifetimebound]];
  const IValue& TryGetNode(const IValue& key) const [[clang::lifetimebound]];
  // A null value has no keys. If the value is neither null nor a map, both functions throw an InvalidCastError.
  bool Contains(std::string_view key) const;
  bool Contains(const IValue& key) const;
  // The items of a list, or the pairs of a map. Null has none. Throws an InvalidCastError for other kinds.
  std::size_t Count() const;

  // Returns a text such as {"name":"Ann","scores":[3,5]}, for logs and comparisons. It looks like JSON, but a quote
  // within a text is not escaped.
  std::string ToString() const;

  // Two values are equal if they have the same kind and content. So Byte 1 and Int 1 differ, also as keys of a map.
  // Byte arrays, lists and maps are not compared by their content: they are equal only if one is a copy of the other.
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

  // The kind of the value decides which of the members is used.
  union Data {
    std::int64_t Integer;  // for Bool, Byte, Short, Int and Long
    double Number;         // for Float and Double
    const char* Text;      // for String and ByteArray
    const IValue* Items;   // for List; and for Map and Dictionary, where keys and values take turns
  };

  IValue(ValueKind kind, Data data, std::size_t size = 0, ValueStore* store = nullptr)
      : _store(store), _data(data), _size(static_cast<std::uint32_t>(size)), _kind(kind) {}

  template <class T>
  std::errc Convert(T& value) const;
  template <class T>
  std::errc ConvertToNumber(T& value) const;
  template <class T>
  T As() const {
    T value;
    const std::errc error = Convert(value);
    if (error != std::errc()) Throw(error);
    return value;
  }
  [[noreturn]] static void Throw(std::errc error);

  const IValue* Find(std::string_view key) const;
  const IValue* Find(const IValue& key) const;
  std::string_view Text() const { return {_data.Text, _size}; }
  // In a map, keys and values alternate: key, value, key, value.
  std::span<const IValue> Items() const { return {_data.Items, IsDictionary() ? std::size_t{2} * _size : _size}; }
  bool HasDataOf(const IValue& other) const;
  void Print(std::string& text) const;
  void PrintItems(std::string& text) const;

  ValueStore* _store = nullptr;  // the memory to which _data points; null if the value needs none
  Data _data = {0};
  std::uint32_t _size = 0;  // how many bytes a text has, items a list, or pairs a map
  ValueKind _kind = ValueKind::Null;
};

// The pairs of a map, for a loop: for (const auto& [key, value] : reply.AsMap()) ...
class ValuePairs {
 public:
  struct Pair {
    const IValue& Key;
    const IValue& Value;
  };
  class Iterator {
   public:
    explicit Iterator(std::span<const IValue> rest) : _rest(rest) {}
    // Throws an IndexError if only one item is left, because a list with an odd number of items was read as a map.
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

// These functions make new values.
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
// The map keeps the order of its pairs. Both functions throw a DuplicateKeyError if a key comes twice.
IValue MapValue(std::vector<std::pair<IValue, IValue>> pairs);
IValue DictionaryValue(std::vector<std::pair<std::string_view, IValue>> pairs);

}  // namespace Framework
