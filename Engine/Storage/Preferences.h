#pragma once

#include <map>
#include <string>
#include <string_view>
#include <variant>

#include "Engine/Log/Log.h"
#include "Engine/Storage/Files.h"

// Keeps small values, such as settings, from one run of the game to the next. If a value has changed in a frame, all
// values are written to a file at the end of that frame. If a value is missing, or isn't of the type that is asked for,
// the default is returned.
namespace Engine {

class Preferences {
 public:
  // Reads "Preferences.json". If this file is damaged, it is renamed, and all values have their defaults.
  explicit Preferences(const Files& files);

  int GetInt(std::string_view key, int defaultValue = 0) const { return Get(key, defaultValue); }
  float GetFloat(std::string_view key, float defaultValue = 0) const { return Get(key, defaultValue); }
  std::string GetString(std::string_view key, std::string_view defaultValue = {}) const {
    return Get(key, std::string(defaultValue));
  }

  void SetInt(std::string_view key, int value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetString(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

  bool HasKey(std::string_view key) const { return _values.contains(key); }
  void DeleteKey(std::string_view key);
  void DeleteAll();

  // If the values can't be written, for example because the disk is full, the next call tries again.
  void Save();
  // Called at the end of each frame. While the disk is full, this tries again only after the next change.
  void SaveNews();
  // Raised when the values could not be saved, so that the player can be told. It isn't raised again before saving has
  // succeeded. Code that stores other small files raises it too when it can't save them.
  Signal<> Refused;

 private:
  using Value = std::variant<int, float, std::string>;

  template <class T>
  T Get(std::string_view key, T defaultValue) const {
    const auto found = _values.find(key);
    const T* value = found == _values.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : defaultValue;
  }
  void Set(std::string_view key, Value value);
  void OnChange() { _hasChanged = _hasNews = true; }

  const Files& _files;
  std::map<std::string, Value, std::less<>> _values;
  bool _hasChanged = false;  // since the last save
  bool _hasNews = false;     // since the last try
  bool _isRefused = false;   // true if the last try has failed
};

}  // namespace Engine
