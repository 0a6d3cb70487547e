#include "Orvane.Local.Shared/Replication/OrderedValue.h"

#include <algorithm>

namespace Zendrik::Shared {
namespace {

using Framework::IValue;
using Framework::ValueKind;

// As words are ordered, not as their codes are: marks, digits, letters, and after them all other scripts.
std::size_t OrderOf(char c) {
  constexpr std::string_view order = " _-,;:!?.'\"()[]{}@*/\\&#%`^+<=>|~$0123456789abcdefghijklmnopqrstuvwxyz";
  const char lower = c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
  const std::size_t position = order.find(lower);
  return position == order.npos ? order.size() + static_cast<unsigned char>(c) : position;
}

bool ComesBefore(const IValue& a, const IValue& b) {
  if (a.Kind() != ValueKind::String) return a.AsLong() < b.AsLong();
  const std::string first = a.AsString(), second = b.AsString();
  const auto order =
      std::lexicographical_compare_three_way(first.begin(), first.end(), second.begin(), second.end(),
                                             [](char left, char right) { return OrderOf(left) <=> OrderOf(right); });
  return order != 0 ? order < 0 : first > second;  // of the same word, the one in small letters
}

IValue Order(const IValue& value) {
  if (std::span<const IValue> items; value.TryAsList(items)) {
    std::vector<IValue> ordered;
    for (const IValue& item : items) ordered.push_back(Order(item));
    return ListValue(std::move(ordered));
  }
  if (!value.IsDictionary()) return value;
  std::vector<std::pair<IValue, IValue>> pairs;
  for (const auto& [key, item] : value.TryAsMap()) pairs.emplace_back(key, Order(item));
  // A record keeps the order of its children.
  if (value.Kind() == ValueKind::Map) std::ranges::sort(pairs, ComesBefore, &std::pair<IValue, IValue>::first);
  return MapValue(std::move(pairs));
}

}  // namespace

IValue WriteOrderedValue(const Framework::Replication::IData& data) {
  return Order(data.WriteValue());
}

}  // namespace Zendrik::Shared
