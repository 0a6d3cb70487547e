#pragma once

#include <map>
#include <string>
#include <string_view>
#include <variant>

#include "Engine/Log/Log.h"
#include "Engine/Storage/Files.h"

// Small values that outlast the run, by key. The application writes them at the end of each frame that has changed any.
// A key that is missing, or holds a value of another kind, reads as the default.
namespace Engine {

class Preferences {
 public:
  // Reads "Preferences.json" in the folder. A damaged one is put aside, and everything starts at its default.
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

  // Where the disk takes nothing, such as a full one, the values are kept for the next try.
  void Save();
  // Tries to save each change once: the disk may be full for long. The next change, or the end, tries again.
  void SaveNews();
  // The disk takes nothing. It isn't raised again before the disk has taken something. Whoever can't save another file
  // that the game can do without raises it too.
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
  bool _isRefused = false;
};

}  // namespace Engine
