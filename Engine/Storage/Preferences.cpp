/*
 * Holds settings in a map that is filled once from a JSON file and written back as a whole.
 * Setting or deleting a value changes just the map and raises two flags. One lasts until a save
 * succeeds, the other until the next try, so that a full disk isn't tried again frame after frame.
 */
#include "Engine/Storage/Preferences.h"

#include <nlohmann/json.hpp>
#include <system_error>
#include <utility>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonFieldReader.h"

namespace Engine {
namespace {

constexpr std::string_view FileName = "Preferences.json";

}  // namespace

Preferences::Preferences(const Files& files) : _files(files) {
  if (!files.Has(FileName)) return;
  try {
    const nlohmann::ordered_json stored = Framework::ParseJson(files.Read(FileName).value());
    if (!stored.is_object()) throw Framework::FormatError("expected keys in braces");
    for (const auto& [key, value] : stored.items()) {
      // Integers count as numbers too, so they must be asked for first: 3 becomes an int, 3.0 a
      // float. Values of other kinds, such as null or a list, are skipped.
      if (value.is_number_integer()) {
        _values.emplace(key, value.get<int>());
      } else if (value.is_number()) {
        _values.emplace(key, value.get<float>());
      } else if (value.is_string()) {
        _values.emplace(key, value.get<std::string>());
      }
    }
  } catch (const Framework::FormatError& error) {
    files.PutAside(FileName, error.what());
  }
}

// Setting the same value again is no change, so nothing is saved because of it.
void Preferences::Set(std::string_view key, Value value) {
  const auto found = _values.find(key);
  if (found == _values.end()) {
    _values.emplace(key, std::move(value));
  } else {
    // The type counts as well: a float 1 in place of an int 1 is a change.
    if (found->second == value) return;
    found->second = std::move(value);
  }
  OnChange();
}

void Preferences::DeleteKey(std::string_view key) {
  const auto found = _values.find(key);
  if (found == _values.end()) return;
  _values.erase(found);
  OnChange();
}

void Preferences::DeleteAll() {
  if (!_values.empty()) OnChange();
  _values.clear();
}

void Preferences::Save() {
  if (!_hasChanged) return;

  nlohmann::json all = nlohmann::json::object();
  for (const auto& [key, value] : _values) {
    std::visit([&](const auto& plain) { all[key] = plain; }, value);
  }
  // Without this, text that isn't valid UTF-8 would make dump throw an error that the handler
  // below doesn't catch.
  constexpr auto replaceInvalidText = nlohmann::json::error_handler_t::replace;
  try {
    _files.Write(FileName, all.dump(/*indent=*/1, ' ', /*ensure_ascii=*/false, replaceInvalidText));
    _hasChanged = _isRefused = false;
  } catch (const std::system_error& error) {
    // The disk may stay full for a long time, but this is logged only once.
    if (_isRefused) return;
    _isRefused = true;
    Log::Error(std::string("The preferences can't be saved: ") + error.what());
    Refused.Raise();
  }
}

void Preferences::SaveNews() {
  if (!_hasNews) return;  // no value has changed since the last try
  // Cleared before the try, so that a failed save leaves it cleared until OnChange.
  _hasNews = false;
  Save();
}

}  // namespace Engine
