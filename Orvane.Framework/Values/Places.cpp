#include "Orvane.Framework/Values/Places.h"

#include "Orvane.Framework/Values/Value.h"

namespace Framework {
namespace {

bool LiesIn(std::string_view place, std::string_view outer) {
  return outer.empty() || (place.starts_with(outer) && (place.size() == outer.size() || place[outer.size()] == '/'));
}

void List(const IValue& value, const std::string& place, std::string_view wanted, std::string& lines) {
  const auto listItem = [&](const std::string& key, const IValue& item) {
    List(item, place.empty() ? key : place + '/' + key, wanted, lines);
  };
  if (value.IsDictionary()) {
    for (const auto& [key, item] : value.AsMap()) listItem(key.AsString(), item);
  } else if (std::span<const IValue> items; value.TryAsList(items)) {
    for (std::size_t i = 0; i < items.size(); ++i) listItem(std::to_string(i), items[i]);
  } else if (LiesIn(place, wanted)) {
    lines += place + ' ' + value.ToString() + '\n';
  }
}

}  // namespace

std::string ListPlaces(const IValue& value, std::string_view place) {
  std::string lines;
  List(value, "", place.substr(0, place.find_last_not_of('/') + 1), lines);
  return lines;
}

}  // namespace Framework
