#include "Orvane.Framework/Values/Value.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <cmath>
#include <concepts>
#include <iterator>
#include <limits>
#include <memory>

#include "Orvane.Framework/Numbers/Convert.h"
#include "Orvane.Framework/Text/Parse.h"
#include "Orvane.Framework/Text/Utf8.h"
#include "Orvane.Framework/Values/ValueStore.h"

namespace Framework {
namespace {

// What IValue::Convert returns if a value of this kind can't become the wanted type.
constexpr auto WrongKind = std::errc::operation_not_supported;

constinit const IValue Null;

template <class T>
std::errc Parse(std::string_view text, T& value) {
  if constexpr (std::same_as<T, bool>) {
    return ParseBool(text, value);
  } else if constexpr (std::same_as<T, double>) {
    return ParseDouble(text, value);
  } else {
    std::int64_t number;
    const std::errc error = ParseLong(text, number);
    if (error != std::errc()) return error;
    if (!std::in_range<T>(number)) return std::errc::result_out_of_range;
    value = static_cast<T>(number);
    return {};
  }
}

// As a bool, a number is false if it differs from 0 by no more than `greatestFalse`.
template <class T>
T FromNumber(double number, double greatestFalse) {
  if constexpr (std::same_as<T, bool>) {
    return std::abs(number) > greatestFalse;
  } else if constexpr (std::same_as<T, double>) {
    return number;
  } else if constexpr (std::same_as<T, std::int64_t>) {
    return ToInteger(number);
  } else {
    return static_cast<T>(ToInteger<std::int32_t>(number));  // a byte or a short gets the lower bits
  }
}

}  // namespace

IValue::IValue(const IValue& other) : _store(other._store), _data(other._data), _size(other._size), _kind(other._kind) {
  if (_store) _store->Retain();
}

IValue::~IValue() {
  if (_store) _store->Release();
}

// T is a number, a bool, a text or bytes. Returns what went wrong, or std::errc() if nothing did.
template <class T>
std::errc IValue::Convert(T& value) const {
  value = {};
  const bool isContainer = _kind >= ValueKind::List;
  if (IsNull() || isContainer) return WrongKind;

  const bool isText = _kind == ValueKind::String || _kind == ValueKind::ByteArray;
  if constexpr (std::same_as<T, std::string>) {
    if (isText) {
      value = DecodeUtf8(Text());  // replaces what is not valid UTF-8
    } else {
      Print(value);
    }
    return {};
  } else if constexpr (std::same_as<T, Bytes>) {
    if (!isText) return WrongKind;
    value.assign(Text().begin(), Text().end());
    return {};
  } else {
    return ConvertToNumber(value);
  }
}

template <class T>
std::errc IValue::ConvertToNumber(T& value) const {
  switch (_kind) {
    case ValueKind::String:
      return Parse(Text(), value);
    case ValueKind::ByteArray:
      return WrongKind;
    // Only a bool needs the second argument: it is `true` if the number, without its sign, is greater than this. So
    // only 0 and the two numbers next to it, which are as good as 0, become `false`.
    case ValueKind::Float:
      value = FromNumber<T>(_data.Number, std::numeric_limits<float>::denorm_min());
      return {};
    case ValueKind::Double:
      value = FromNumber<T>(_data.Number, std::numeric_limits<double>::denorm_min());
      return {};
    default:
      value = static_cast<T>(_data.Integer);
      return {};
  }
}

template std::errc IValue::Convert(bool&) const;
template std::errc IValue::Convert(std::uint8_t&) const;
template std::errc IValue::Convert(std::int16_t&) const;
template std::errc IValue::Convert(std::int32_t&) const;
template std::errc IValue::Convert(std::int64_t&) const;
template std::errc IValue::Convert(double&) const;
template std::errc IValue::Convert(std::string&) const;
template std::errc IValue::Convert(Bytes&) const;

void IValue::Throw(std::errc error) {
  if (error == WrongKind) throw InvalidCastError();
  if (error == std::errc::result_out_of_range) throw OverflowError();
  throw FormatError();
}

std::span<const IValue> IValue::AsList() const {
  if (_kind != ValueKind::List) throw InvalidCastError();
  return Items();
}
bool IValue::TryAsList(std::span<const IValue>& items) const {
  const bool isList = _kind == ValueKind::List;
  items = isList ? Items() : std::span<const IValue>();
  return isList;
}
ValuePairs IValue::AsMap() const {
  if (_kind < ValueKind::List) throw InvalidCastError();
  return TryAsMap();
}
ValuePairs IValue::TryAsMap() const {
  return ValuePairs(_kind < ValueKind::List ? std::span<const IValue>() : Items());
}

const IValue* IValue::Find(std::string_view key) const {
  if (!IsDictionary()) return nullptr;
  const IValue text(ValueKind::String, {.Text = key.data()}, key.size());  // refers to the key, and copies nothing
  return ValueStore::Find(*this, text);
}
const IValue* IValue::Find(const IValue& key) const {
  if (_kind == ValueKind::Dictionary) return Find(key.AsString());
  if (_kind == ValueKind::Map) return ValueStore::Find(*this, key);
  return nullptr;
}

const IValue& IValue::operator[](std::string_view key) const {
  if (!IsDictionary()) throw InvalidCastError();
  const IValue* const value = Find(key);
  if (!value) throw KeyNotFoundError();
  return *value;
}
const IValue& IValue::TryGetNode(std::string_view key) const {
  const IValue* const value = Find(key);
  return value ? *value : Null;
}
const IValue& IValue::TryGetNode(const IValue& key) const {
  const IValue* const value = Find(key);
  return value ? *value : Null;
}
bool IValue::Contains(std::string_view key) const {
  if (!IsDictionary() && !IsNull()) throw InvalidCastError();
  return Find(key) != nullptr;
}
bool IValue::Contains(const IValue& key) const {
  if (!IsDictionary() && !IsNull()) throw InvalidCastError();
  return Find(key) != nullptr;
}
std::size_t IValue::Count() const {
  if (_kind < ValueKind::List && !IsNull()) throw InvalidCastError();
  return _size;
}

// Both values have the same kind and size. Byte arrays, lists and maps can be large, so only their addresses are
// compared: they are equal if one is a copy of the other.
bool IValue::HasDataOf(const IValue& other) const {
  switch (_kind) {
    case ValueKind::Float:
    case ValueKind::Double: {
      const bool areBothNan = std::isnan(_data.Number) && std::isnan(other._data.Number);
      return areBothNan || _data.Number == other._data.Number;
    }
    case ValueKind::String:
      return Text() == other.Text();
    case ValueKind::ByteArray:
      return _data.Text == other._data.Text;
    case ValueKind::List:
    case ValueKind::Map:
    case ValueKind::Dictionary:
      return _data.Items == other._data.Items;
    default:
      return _data.Integer == other._data.Integer;
  }
}

std::string IValue::ToString() const {
  std::string text;
  Print(text);
  return text;
}

// Shows the value to people, for instance in a log: {"name":"Ann","scores":[3,5],"isNew":True}. This isn't always JSON.
void IValue::Print(std::string& text) const {
  const auto to = std::back_inserter(text);
  switch (_kind) {
    case ValueKind::Null:
      text += "null";
      break;
    case ValueKind::Bool:
      text += _data.Integer ? "True" : "False";
      break;
    case ValueKind::Byte:
    case ValueKind::Short:
    case ValueKind::Int:
    case ValueKind::Long:
      fmt::format_to(to, "{}", _data.Integer);
      break;
    case ValueKind::Float:
      fmt::format_to(to, "{}", static_cast<float>(_data.Number));
      break;
    case ValueKind::Double:
      fmt::format_to(to, "{}", _data.Number);
      break;
    case ValueKind::String:
      text.append("\"").append(DecodeUtf8(Text())).append("\"");  // replaces what is not valid UTF-8
      break;
    case ValueKind::ByteArray:
      fmt::format_to(to, "<<{}>>", fmt::join(AsByteArray(), ","));
      break;
    case ValueKind::List:
    case ValueKind::Map:
    case ValueKind::Dictionary:
      PrintItems(text);
      break;
  }
}

// For instance [1,2], or {"a":1,"b":2} for a map.
void IValue::PrintItems(std::string& text) const {
  text += IsDictionary() ? '{' : '[';
  const std::span<const IValue> items = Items();
  for (std::size_t i = 0; i < items.size(); ++i) {
    const bool isValueOfKey = IsDictionary() && i % 2 == 1;  // in a map, keys and values take turns
    if (i > 0) text += isValueOfKey ? ':' : ',';
    items[i].Print(text);
  }
  text += IsDictionary() ? '}' : ']';
}

namespace {

IValue Integer(ValueKind kind, std::int64_t value) {
  IValue result;
  ValueStore::SetInteger(&result, kind, value);
  return result;
}

IValue Number(ValueKind kind, double value) {
  IValue result;
  ValueStore::SetNumber(&result, kind, value);
  return result;
}

IValue Text(ValueKind kind, std::string_view text) {
  ValueStore::Pointer store = ValueStore::Create(text.size());
  IValue result;
  store->SetText(&result, kind, store->Copy(text));
  return ValueStore::LetValueOwn(std::move(store), std::move(result));
}

}  // namespace

IValue BoolValue(bool value) {
  return Integer(ValueKind::Bool, value);
}
IValue ByteValue(std::uint8_t value) {
  return Integer(ValueKind::Byte, value);
}
IValue ShortValue(std::int16_t value) {
  return Integer(ValueKind::Short, value);
}
IValue IntValue(std::int32_t value) {
  return Integer(ValueKind::Int, value);
}
IValue LongValue(std::int64_t value) {
  return Integer(ValueKind::Long, value);
}
IValue FloatValue(float value) {
  return Number(ValueKind::Float, value);
}
IValue DoubleValue(double value) {
  return Number(ValueKind::Double, value);
}
IValue StringValue(std::string_view value) {
  return Text(ValueKind::String, value);
}
IValue ByteArrayValue(std::span<const std::uint8_t> value) {
  return Text(ValueKind::ByteArray, {reinterpret_cast<const char*>(value.data()), value.size()});
}

// The items are moved into a new store, which is the memory of the list.
IValue ListValue(std::vector<IValue> items) {
  ValueStore::Pointer store = ValueStore::Create(items.size() * sizeof(IValue));
  IValue* const moved = store->AddItems(items.size());
  std::ranges::uninitialized_move(items, std::span(moved, items.size()));
  // The content of a moved text or list still lies in the store that it had.
  store->KeepStoresOf({moved, items.size()});

  // SetList lets `list` refer to the items. LetValueOwn keeps the store until `list` and all its copies are destroyed.
  IValue list;
  store->SetList(&list, moved, items.size());
  return ValueStore::LetValueOwn(std::move(store), std::move(list));
}

// Keys and values are moved into a new store, which is the memory of the map. There, they alternate.
IValue MapValue(std::vector<std::pair<IValue, IValue>> pairs) {
  ValueStore::Pointer store = ValueStore::Create(pairs.size() * 2 * sizeof(IValue));
  IValue* const moved = store->AddPairs(pairs.size());
  IValue* next = moved;
  for (auto& [key, value] : pairs) {
    std::construct_at(next++, std::move(key));
    std::construct_at(next++, std::move(value));
  }
  store->KeepStoresOf({moved, next});  // the content of a moved text or list still lies in the store that it had

  // SetMap lets `map` refer to the pairs. LetValueOwn keeps the store until `map` and all its copies are destroyed.
  IValue map;
  store->SetMap(&map, ValueKind::Map, moved, pairs.size());
  return ValueStore::LetValueOwn(std::move(store), std::move(map));
}

// The keys are copied and the values moved into a new store, which is the memory of the map. There, they alternate.
IValue DictionaryValue(std::vector<std::pair<std::string_view, IValue>> pairs) {
  std::size_t bytesNeeded = 0;
  for (const auto& [key, value] : pairs) bytesNeeded += 2 * sizeof(IValue) + key.size();

  ValueStore::Pointer store = ValueStore::Create(bytesNeeded);
  IValue* const moved = store->AddPairs(pairs.size());
  IValue* next = moved;
  for (auto& [key, value] : pairs) {
    store->SetText(next++, ValueKind::String, store->Copy(key));
    std::construct_at(next++, std::move(value));
  }
  store->KeepStoresOf({moved, next});  // the content of a moved text or list still lies in the store that it had

  // LetValueOwn keeps the store until `dictionary` and all its copies are destroyed.
  IValue dictionary;
  store->SetMap(&dictionary, ValueKind::Dictionary, moved, pairs.size());
  return ValueStore::LetValueOwn(std::move(store), std::move(dictionary));
}

}  // namespace Framework
