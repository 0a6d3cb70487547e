#include "Orvane.Local.Shared/Replication/OrderedValue.h"

#include <algorithm>

namespace Zendrik::Shared {
namespace {

using Framework::IValue;
using Framework::ValueKind;

// Dictionaries are sorted by their keys, so that equal data gives equal texts. The order of the characters is the usual
// one of word lists: marks, digits, letters, and then all other scripts.
std::size_t OrderOf(char c) {
  constexpr std::string_view order = " _-,;:!?.'\"()[]{}@*/\\&#%`^+<=>|~$0123456789abcdefghijklmnopqrstuvwxyz";
  const bool isCapital = c >= 'A' && c <= 'Z';
  const char lower = isCapital ? static_cast<char>(c - 'A' + 'a') : c;
  const std::size_t position = order.find(lower);
  if (position != order.npos) return position;
  return order.size() + static_cast<unsigned char>(c);
}

// Keys are texts or whole numbers.
bool ComesBefore(const IValue& a, const IValue& b) {
  if (a.Kind() != ValueKind::String) return a.AsLong() < b.AsLong();

  const std::string first = a.AsString(), second = b.AsString();
  const auto compare = [](char left, char right) { return OrderOf(left) <=> OrderOf(right); };
  const auto order =
      std::lexicographical_compare_three_way(first.begin(), first.end(), second.begin(), second.end(), compare);
  if (order != 0) return order < 0;
  return first > second;  // they only differ in capital letters: "name" comes before "Name"
}

// Sorts all dictionaries by their keys, so that equal data always gives the same text.
IValue Order(const IValue& value) {
  if (std::span<const IValue> items; value.TryAsList(items)) {
    std::vector<IValue> ordered;
    for (const IValue& item : items) ordered.push_back(Order(item));
    return ListValue(std::move(ordered));
  }
  if (!value.IsDictionary()) return value;

  std::vector<std::pair<IValue, IValue>> pairs;
  for (const auto& [key, item] : value.TryAsMap()) pairs.emplace_back(key, Order(item));
  // IsDictionary is also true for records. Their fields always have the same order, so they aren't sorted.
  const bool isRecord = value.Kind() != ValueKind::Map;
  if (!isRecord) std::ranges::sort(pairs, ComesBefore, &std::pair<IValue, IValue>::first);
  return MapValue(std::move(pairs));
}

}  // namespace

IValue WriteOrderedValue(const Framework::Replication::IData& data) {
  return Order(data.WriteValue());
}

}  // namespace Zendrik::Shared
