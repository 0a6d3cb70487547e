/*
 * Checks what survives a restart of the client: save files, the player's settings, preferences and
 * cheats. The fixture runs an application on a temporary folder, and Restart replaces it with a
 * new one on the same folder, so that values have to come from the disk. It also poses as the
 * crash reporter, to collect the lines of the log.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <functional>
#include <string>

#include "Engine/Application/Application.h"
#include "Engine/Log/Logger.h"
#include "Engine/Tests/TemporaryFolder.h"
#include "Zendrik.Scripts/Common/Preferences/StoredCheat.h"
#include "Zendrik.Scripts/Common/Saves/SaveExtension.h"
#include "Zendrik.Scripts/Common/Settings/GameSettings.h"

namespace Zendrik::Game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// What the client keeps between runs.
struct Storage : testing::Test, Engine::ICrashReporter {
  Storage() {
    Engine::Logger::CrashReporter = this;
    // Without this switch the log lines would not reach Log below.
    Engine::Logger::EnableCrashReports = true;
    Restart();
  }
  ~Storage() override {
    // The application closes first, while the reporter it may log to still exists.
    Application.reset();
    Engine::Logger::CrashReporter = nullptr;
    Engine::Logger::EnableCrashReports = false;
  }
  void Restart() {
    Application.reset();
    Application.emplace(Engine::ApplicationOptions{.DataFolder = Folder, .ContentFolder = Folder / "content"});
  }

  void Log(const std::string& line) override { Logged.push_back(line); }
  void RecordException(const std::exception_ptr&) override {}

  // Declared before Application, so that the folder is destroyed after it.
  Engine::TemporaryFolder Folder;
  std::optional<Engine::Application> Application;
  std::vector<std::string> Logged;
};

TEST_F(Storage, SavedFilesAreReadWhole) {
  EXPECT_FALSE(SaveExtension::TryLoadFileText("Quests.json"));
  EXPECT_FALSE(SaveExtension::TryLoadFileBytes("Quests.json"));
  EXPECT_THAT(Logged, ElementsAre("[0][client] Save file not found", "[0][client] Save file not found"));

  // A zero, a byte that is not valid UTF-8 and a line break would show any conversion or early
  // end.
  const std::uint8_t bytes[] = {0, 0xFF, '\n'};
  SaveExtension::SaveToFile("Messages.bin", bytes);
  SaveExtension::SaveToFile("Quests.json", "Zoë");
  SaveExtension::SaveToFile("empty", "");
  EXPECT_THAT(SaveExtension::TryLoadFileBytes("Messages.bin").value(), testing::ElementsAreArray(bytes));
  // A file without content counts as found, unlike a missing one.
  EXPECT_THAT(SaveExtension::TryLoadFileBytes("empty").value(), IsEmpty());
  EXPECT_EQ(SaveExtension::TryLoadFileText("Quests.json"), "Zoë");

  Application->Preferences().SetInt("kept", 1);
  Application->Preferences().Save();
  SaveExtension::RemoveDirectory();
  Restart();
  EXPECT_FALSE(SaveExtension::TryLoadFileText("Quests.json"));
  // Removing the folder of the saves leaves the preferences, which are stored apart from it.
  EXPECT_TRUE(Application->Preferences().HasKey("kept"));
}

TEST_F(Storage, SettingsComeFromTheFileOrElseFromTheDefaults) {
  GameSettings settings;
  // There is no file yet, so this uses the defaults with vibration and also writes them.
  settings.LoadModel(true);
  GameSettingsModel expected;
  expected.Vibration = true;
  EXPECT_EQ(settings.Settings, expected);

  expected.Audio.MusicVolume = settings.Settings.Audio.MusicVolume = 0.3f;
  expected.ResolutionScreen = settings.Settings.ResolutionScreen = {800, 600};
  settings.SaveModel();
  GameSettings next;
  // The file says that vibration is on, and this outweighs the false given here.
  next.LoadModel(false);
  EXPECT_EQ(next.Settings, expected);

  SaveExtension::SaveToFile(SaveExtension::SettingsFileName, R"({"Notify": false, "Theme": "dark", "Audio": {}})");
  next.LoadModel(false);
  expected = {};
  expected.Notify = false;
  // Fields missing from the file get their defaults, also inside Audio, and not the values loaded
  // before: the resolution is 1920 by 1080 again, not 800 by 600. The unknown "Theme" is ignored.
  EXPECT_EQ(next.Settings, expected);

  SaveExtension::SaveToFile(SaveExtension::SettingsFileName, "null");
  next.LoadModel(false);
  EXPECT_EQ(next.Settings, GameSettingsModel());
  // "null" can be read, so it leads to the defaults without a warning and without a new file.
  EXPECT_EQ(SaveExtension::TryLoadFileText(SaveExtension::SettingsFileName), "null");

  Logged.clear();
  SaveExtension::SaveToFile(SaveExtension::SettingsFileName, R"({"Notify": "no"})");
  next.LoadModel(true);
  // One value of the wrong type discards the whole file: Notify is back to true, and vibration
  // follows the argument.
  EXPECT_TRUE(next.Settings.Notify && next.Settings.Vibration);
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("LoadSettingModel failed: /Notify: expected true or false, not \"no\""),
                                  HasSubstr("Create new save data")));
  // The damaged file has been replaced, so the next load will succeed.
  EXPECT_THAT(*SaveExtension::TryLoadFileText(SaveExtension::SettingsFileName), HasSubstr("\"Notify\":true"));
}

TEST_F(Storage, PreferencesKeepEveryKindOfValue) {
  GameSettingsModel record;
  record.LocalizationIndex = 3;
  // The wrapper works in two modes, which must agree except where the text is read as another
  // type.
  for (const bool useDirectly : {true, false}) {
    PlayerPrefsWrapper preferences;
    preferences.Init(useDirectly);
    EXPECT_EQ(preferences.GetInt("int", 5), 5);
    EXPECT_EQ(preferences.GetLong("long", 5), 5);
    EXPECT_TRUE(preferences.GetBool("bool", true));
    EXPECT_EQ(preferences.GetString("text", "none"), "none");
    EXPECT_FALSE(preferences.GetObject<GameSettingsModel>("record"));

    preferences.SetInt("int", -1);
    preferences.SetFloat("float", 0.1f);
    preferences.SetLong("long", INT64_MIN);
    preferences.SetBool("bool", true);
    preferences.SetString("text", "7 apples");
    preferences.SetObject("record", record);
    // In direct mode the values must reach the disk without a call to Save, and the same wrapper
    // must then find them through the new application.
    if (useDirectly) Restart();
    EXPECT_EQ(preferences.GetInt("int"), -1);
    EXPECT_EQ(preferences.GetFloat("float"), 0.1f);
    EXPECT_EQ(preferences.GetLong("long"), INT64_MIN);
    EXPECT_TRUE(preferences.GetBool("bool"));
    EXPECT_EQ(preferences.GetObject<GameSettingsModel>("record"), record);
    // -1 is not a bool, and both modes refuse it, rather than treating it as true.
    EXPECT_THROW(preferences.GetBool("int"), Framework::FormatError);

    if (useDirectly) {
      // "7 apples" is not taken as 7: text that isn't wholly a number gives the default.
      EXPECT_EQ(preferences.GetLong("text", 9), 9);
      EXPECT_FALSE(preferences.GetObject<GameSettingsModel>("text"));
    } else {
      // The other mode remembers the type of a value, so asking for a different one is an error
      // even where a default is given.
      EXPECT_THROW(preferences.GetLong("text", 9), Framework::InvalidCastError);
    }
    preferences.DeleteKey("int");
    EXPECT_FALSE(preferences.HasKey("int"));
    preferences.DeleteAll();
    EXPECT_FALSE(preferences.HasKey("text"));
  }
}

enum class Weather { Sun, Rain };

TEST_F(Storage, CheatsAreStoredOnceTheyChange) {
  const Engine::Preferences& preferences = Application->Preferences();
  const auto changeAndRead = [&](auto defaultValue, auto changed) {
    using Cheat = StoredCheat<decltype(defaultValue)>;
    // The name of the type gives every kind of cheat a key of its own.
    const std::string key = typeid(Cheat).name();
    {
      Cheat cheat(key, defaultValue, "Raid");
      EXPECT_EQ(cheat.Value.Value(), defaultValue);
      // A default is not stored, so the preferences show which cheats have been changed.
      EXPECT_FALSE(preferences.HasKey(cheat.PrefsKey));
      cheat.Value.SetValue(changed);
    }
    // A second cheat with the same key and group starts with the stored value, not with its
    // default.
    EXPECT_EQ(Cheat(key, defaultValue, "Raid").Value.Value(), changed);
    return preferences.GetString("Raid_" + key);
  };
  changeAndRead(true, false);
  changeAndRead(60, 5);
  changeAndRead(0.5f, 2.f);
  changeAndRead(std::string("none"), std::string("all"));
  // 1 << 40 is far beyond an int, so this shows that all 64 bits are stored, as decimal text.
  EXPECT_EQ(changeAndRead(std::int64_t{0}, std::int64_t{1} << 40), "1099511627776");
  // An enum is stored by name, so renaming a value makes its stored cheats unreadable.
  EXPECT_EQ(changeAndRead(Weather::Sun, Weather::Rain), "Rain");

  Application->Preferences().SetString("Damaged", "?");
  // The stored text is neither a number nor a kind of weather, so both cheats fall back to their
  // defaults instead of throwing.
  EXPECT_EQ(StoredCheatLong("Damaged", 7, ""), 7);
  EXPECT_EQ(StoredCheatEnum<Weather>("Damaged", Weather::Rain, ""), Weather::Rain);
}

}  // namespace
}  // namespace Zendrik::Game
