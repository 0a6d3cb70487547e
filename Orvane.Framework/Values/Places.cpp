#include "Orvane.Framework/Values/Places.h"

#include "Orvane.Framework/Values/Value.h"

namespace Framework {
namespace {

// "a/b/c" lies in "a/b", but "a/bc" doesn't.
bool LiesIn(std::string_view place, std::string_view outer) {
  if (outer.empty() || place == outer) return true;
  return place.starts_with(outer) && place[outer.size()] == '/';
}

// Adds a line such as "counters/supply/amount 5" for each text and number in `value` that lies in `wantedPlace`.
// `place` is the list of keys that lead to `value`, such as "counters/supply".
void AddLines(const IValue& value, const std::string& place, std::string_view wantedPlace, std::string& lines) {
  const auto addItem = [&](const std::string& key, const IValue& item) {
    const std::string itemPlace = place.empty() ? key : place + '/' + key;
    AddLines(item, itemPlace, wantedPlace, lines);
  };

  if (value.IsDictionary()) {
    for (const auto& [key, item] : value.AsMap()) addItem(key.AsString(), item);
  } else if (std::span<const IValue> items; value.TryAsList(items)) {
    for (std::size_t i = 0; i < items.size(); ++i) addItem(std::to_string(i), items[i]);
  } else if (LiesIn(place, wantedPlace)) {
    lines += place + ' ' + value.ToString() + '\n';
  }
}

}  // namespace

std::string ListPlaces(const IValue& value, std::string_view place) {
  const std::string_view withoutSlash = place.substr(0, place.find_last_not_of('/') + 1);  // "counters" for "counters/"
  std::string lines;
  AddLines(value, "", withoutSlash, lines);
  return lines;
}

}  // namespace Framework
