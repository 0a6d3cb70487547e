#pragma once

#include <any>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonText.h"

// Stores small values under keys, so that features find them again when the game is started next time:
//
//   preferences.SetInt("opened_packs", 3);
//   preferences.GetInt("opened_packs")
//
// Reading gives the default value if the key is missing, or if what is stored can't be read.
//
// After Init(false), the values are kept in this object alone, and are lost with it. A value that was stored by SetInt
// can then only be read by GetInt, and so on. Any other function throws an InvalidCastError.
namespace Zendrik::Game {

class PlayerPrefsWrapper {
 public:
  void Init(bool useDirectly) { _useDirectly = useDirectly; }

  int GetInt(std::string_view key, int defaultValue = 0) const;
  float GetFloat(std::string_view key, float defaultValue = 0) const;
  std::string GetString(std::string_view key, std::string_view defaultValue = {}) const;
  // Throws a FormatError if the stored number is neither 0 nor 1.
  bool GetBool(std::string_view key, bool defaultValue = false) const;
  std::int64_t GetLong(std::string_view key, std::int64_t defaultValue = 0) const;
  // T is a record that has DeclareFields, or a list of such records.
  template <class T>
  std::optional<T> GetObject(std::string_view key) const {
    if (!_useDirectly) return Find<T>(key);
    std::optional<T> value(std::in_place);
    if (!ReadObject(key, Framework::FieldTypeOf<T>::Type, &*value)) value.reset();
    return value;
  }

  void SetInt(std::string_view key, int value);
  void SetFloat(std::string_view key, float value);
  void SetString(std::string_view key, std::string_view value);
  void SetBool(std::string_view key, bool value) { SetInt(key, value); }
  void SetLong(std::string_view key, std::int64_t value);
  template <class T>
  void SetObject(std::string_view key, const T& value) {
    if (_useDirectly) {
      SetString(key, Framework::ToJson(value));
    } else {
      Keep(key, value);
    }
  }

  bool HasKey(std::string_view key) const;
  void DeleteKey(std::string_view key);
  void DeleteAll();
  void Save();

 private:
  template <class T>
  std::optional<T> Find(std::string_view key) const {
    const auto found = _values.find(key);
    if (found == _values.end()) return std::nullopt;
    const T* value = std::any_cast<T>(&found->second);
    if (!value) throw Framework::InvalidCastError();
    return *value;
  }
  void Keep(std::string_view key, std::any value) { _values.insert_or_assign(std::string(key), std::move(value)); }
  bool ReadObject(std::string_view key, const Framework::FieldType& type, void* value) const;

  std::map<std::string, std::any, std::less<>> _values;
  bool _useDirectly = true;  // true if values are stored on the device, and false if only `_values` has them
};

}  // namespace Zendrik::Game
