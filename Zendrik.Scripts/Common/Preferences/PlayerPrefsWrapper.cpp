#include "Zendrik.Scripts/Common/Preferences/PlayerPrefsWrapper.h"

#include <fmt/format.h>

#include "Engine/Application/Application.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Text/Parse.h"

namespace Zendrik::Game {
namespace {

Engine::Preferences& Stored() {
  return Engine::Application::Current().Preferences();
}

}  // namespace

int PlayerPrefsWrapper::GetInt(std::string_view key, int defaultValue) const {
  return _useDirectly ? Stored().GetInt(key, defaultValue) : Find<int>(key).value_or(defaultValue);
}

float PlayerPrefsWrapper::GetFloat(std::string_view key, float defaultValue) const {
  return _useDirectly ? Stored().GetFloat(key, defaultValue) : Find<float>(key).value_or(defaultValue);
}

std::string PlayerPrefsWrapper::GetString(std::string_view key, std::string_view defaultValue) const {
  return _useDirectly ? Stored().GetString(key, defaultValue)
                      : Find<std::string>(key).value_or(std::string(defaultValue));
}

bool PlayerPrefsWrapper::GetBool(std::string_view key, bool defaultValue) const {
  const int value = GetInt(key, defaultValue);
  if (value != 0 && value != 1) throw Framework::FormatError("wrong bool value saves");
  return value == 1;
}

std::int64_t PlayerPrefsWrapper::GetLong(std::string_view key, std::int64_t defaultValue) const {
  const bool isStoredOnDevice = _useDirectly;  // if Init has set this to false, values are kept only in this object
  if (!isStoredOnDevice) return Find<std::int64_t>(key).value_or(defaultValue);

  // The device can't store such large numbers, so SetLong stores them as texts.
  std::int64_t value = defaultValue;
  Framework::ParseLong(Stored().GetString(key), value);  // leaves the default value if the text isn't a number
  return value;
}

// Reads a struct of the class `type` into `value`. SetObject has stored it as JSON.
bool PlayerPrefsWrapper::ReadObject(std::string_view key, const Framework::FieldType& type, void* value) const {
  if (!HasKey(key)) return false;
  try {
    return Framework::ReadJson(Stored().GetString(key), type, value);
  } catch (const Framework::FormatError& error) {
    Engine::Logger::LogError(fmt::format("The preference \"{}\" can't be read: {}", key, error.what()));
    return false;
  }
}

void PlayerPrefsWrapper::SetInt(std::string_view key, int value) {
  if (_useDirectly) {  // on the device, and otherwise only in this object
    Stored().SetInt(key, value);
  } else {
    Keep(key, value);
  }
}

void PlayerPrefsWrapper::SetFloat(std::string_view key, float value) {
  if (_useDirectly) {  // on the device, and otherwise only in this object
    Stored().SetFloat(key, value);
  } else {
    Keep(key, value);
  }
}

void PlayerPrefsWrapper::SetString(std::string_view key, std::string_view value) {
  if (_useDirectly) {  // on the device, and otherwise only in this object
    Stored().SetString(key, value);
  } else {
    Keep(key, std::string(value));
  }
}

void PlayerPrefsWrapper::SetLong(std::string_view key, std::int64_t value) {
  if (_useDirectly) {
    Stored().SetString(key, fmt::to_string(value));  // as a text, because the device can't store such large numbers
  } else {
    Keep(key, value);
  }
}

bool PlayerPrefsWrapper::HasKey(std::string_view key) const {
  return _useDirectly ? Stored().HasKey(key) : _values.contains(key);
}

void PlayerPrefsWrapper::DeleteKey(std::string_view key) {
  if (_useDirectly) return Stored().DeleteKey(key);
  const auto found = _values.find(key);
  if (found != _values.end()) _values.erase(found);
}

void PlayerPrefsWrapper::DeleteAll() {
  if (_useDirectly) {  // on the device, and otherwise only in this object
    Stored().DeleteAll();
  } else {
    _values.clear();
  }
}

void PlayerPrefsWrapper::Save() {
  if (_useDirectly) Stored().Save();
}

}  // namespace Zendrik::Game
