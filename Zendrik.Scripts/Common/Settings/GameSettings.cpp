/*
 * Loads and stores the player's settings as JSON text in one save file. LoadModel either takes the
 * stored settings or falls back to the defaults and writes them at once, so that the next start
 * finds a readable file. SaveModel writes whatever Settings holds at that moment.
 */
#include "Zendrik.Scripts/Common/Settings/GameSettings.h"

#include <fmt/format.h>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Errors/Errors.h"
#include "Orvane.Framework/Fields/JsonText.h"
#include "Zendrik.Scripts/Common/Saves/SaveExtension.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<GameSettings> classes;

}  // namespace

void GameSettings::DeclareFields(Framework::Fields<GameSettings> fields) {
  // Settings is not a field of the asset: it holds nothing from the content until LoadModel has
  // filled it.
  fields("DefaultSettings", &GameSettings::_defaultSettings);
}

void GameSettings::LoadModel(bool vibratesByDefault) {
  const std::optional<std::string> text = SaveExtension::TryLoadFileText(SaveExtension::SettingsFileName);
  if (text) {
    try {
      // FromJson returns nothing only for the text "null", which SaveModel never writes.
      Settings = Framework::FromJson<GameSettingsModel>(*text).value_or(_defaultSettings);
      return;
    } catch (const Framework::FormatError& error) {
      // A damaged file doesn't stop the start: after this warning the code goes on to the defaults
      // below, which overwrite the file.
      Engine::Logger::LogWarning(fmt::format("LoadSettingModel failed: {0}", error.what()), this);
    }
  }

  // The file is missing or damaged.
  _defaultSettings.Vibration = vibratesByDefault;
  Settings = _defaultSettings;
  SaveModel();
  Engine::Logger::LogWarning("Create new save data", this);
}

void GameSettings::SaveModel() const {
  SaveExtension::SaveToFile(SaveExtension::SettingsFileName, Framework::ToJson(Settings));
}

void GameSettings::RemoveSave() const {
  SaveExtension::RemoveFile(SaveExtension::SettingsFileName);
}

}  // namespace Zendrik::Game
