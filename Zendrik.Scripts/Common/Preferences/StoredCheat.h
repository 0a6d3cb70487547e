#pragma once

#include <fmt/format.h>

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

#include "Orvane.Framework/Text/EnumName.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Common/Preferences/PlayerPrefsWrapper.h"

// A setting for testers. They can change it while the game runs, and it still has the new value after a restart:
//
//   StoredCheatInt ReloadAfkTimeout{"Reload Afk Timeout", 60, "Administration"};
//   if (seconds > ReloadAfkTimeout) ...
//
// A StoredCheat reads the preferences of the running application, so it can't be a global variable. A static one must
// be inside a function.
namespace Zendrik::Game {

template <class T>
class StoredCheat {
 public:
  StoredCheat(std::string_view key, T defaultValue, std::string_view category)
      : PrefsKey(category.empty() ? std::string(key) : fmt::format("{}_{}", category, key)),
        Value(Read(std::move(defaultValue))),
        _changed(Value.Changed.Listen(Framework::On<&StoredCheat::Store>(this))) {}

  operator const T&() const { return Value.Value(); }

  const std::string PrefsKey;
  Tools::Property<T> Value;

 private:
  T Read(T defaultValue) const {
    const PlayerPrefsWrapper preferences;
    if constexpr (std::is_same_v<T, bool>) {
      return preferences.GetInt(PrefsKey, defaultValue) == 1;
    } else if constexpr (std::is_same_v<T, int>) {
      return preferences.GetInt(PrefsKey, defaultValue);
    } else if constexpr (std::is_same_v<T, float>) {
      return preferences.GetFloat(PrefsKey, defaultValue);
    } else if constexpr (std::is_same_v<T, std::int64_t>) {
      return preferences.GetLong(PrefsKey, defaultValue);
    } else if constexpr (std::is_enum_v<T>) {
      return Framework::EnumFromName<T>(preferences.GetString(PrefsKey)).value_or(defaultValue);
    } else {
      return preferences.GetString(PrefsKey, defaultValue);
    }
  }
  void Store(const T& /*oldValue*/, const T& value) {
    PlayerPrefsWrapper preferences;
    if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, int>) {
      preferences.SetInt(PrefsKey, value);
    } else if constexpr (std::is_same_v<T, float>) {
      preferences.SetFloat(PrefsKey, value);
    } else if constexpr (std::is_same_v<T, std::int64_t>) {
      preferences.SetLong(PrefsKey, value);
    } else if constexpr (std::is_enum_v<T>) {
      preferences.SetString(PrefsKey, Framework::EnumName(value));
    } else {
      preferences.SetString(PrefsKey, value);
    }
  }

  Framework::Subscription _changed;
};

using StoredCheatBool = StoredCheat<bool>;
using StoredCheatInt = StoredCheat<int>;
using StoredCheatFloat = StoredCheat<float>;
using StoredCheatLong = StoredCheat<std::int64_t>;
using StoredCheatString = StoredCheat<std::string>;
template <class T>
using StoredCheatEnum = StoredCheat<T>;

}  // namespace Zendrik::Game
