/*
 * Runs file storage and preferences against a real temporary folder, including a killed writer,
 * damaged files and the end of an application. Saved values are read back through a new
 * `Preferences` or `Application`, so that they come from the disk and not from memory. Where the
 * end of an application has to do the saving, the application stands in a scope of its own, which
 * closes before the check.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>

#include "Engine/Application/Application.h"
#include "Engine/Tests/TemporaryFolder.h"

namespace Engine {
namespace {

// `Data` is built from `Folder` and so must be declared after it. It is also destroyed first,
// before the folder is removed.
struct Storage : testing::Test {
  TemporaryFolder Folder;
  Files Data{Folder};
};

TEST_F(Storage, FilesHoldWhatWasWrittenLast) {
  EXPECT_EQ(Data.Read("Messages.bin"), std::nullopt);
  // The length is given because the text begins with a zero byte, where a plain C string would
  // end.
  const std::string binary("\0\r\n\xff", 4);
  Data.Write("Messages.bin", "something longer");
  // This content is shorter than the one before, so a write that didn't cut the file would leave a
  // tail of the old one.
  Data.Write("Messages.bin", binary);
  Data.Write("empty", "");
  EXPECT_EQ(Data.Read("Messages.bin"), binary);
  EXPECT_EQ(Data.Read("empty"), "");
  Data.Remove("Messages.bin");
  // Removing a file that is already gone must not fail.
  Data.Remove("Messages.bin");
  EXPECT_FALSE(Data.Has("Messages.bin"));
  Data.RemoveAll();
  EXPECT_FALSE(std::filesystem::exists(Folder));
}

TEST_F(Storage, NamesStayInTheFolder) {
  using namespace std::string_view_literals;
  for (const std::string_view name : {""sv, "."sv, ".."sv, "../a"sv, "/etc/passwd"sv, "a/b"sv, "..\\a"sv, "a\0b"sv}) {
    EXPECT_THROW(Data.Write(name, "x"), Framework::ArgumentError) << name;
    EXPECT_THROW(Data.Read(name), Framework::ArgumentError) << name;
    EXPECT_THROW(Data.Remove(name), Framework::ArgumentError) << name;
  }
}

TEST_F(Storage, AKilledWriterLeavesTheOldFileOrTheNewOne) {
  // Both the length and the letter differ, so a file that is cut off or mixed equals neither.
  const std::string contents[] = {std::string(3'000'000, 'a'), std::string(2'000'000, 'b')};
  Data.Write("save", contents[0]);
  for (int i = 0; i < 15; ++i) {
    const pid_t child = ::fork();
    if (child == 0) {
      // The loop has no exit of its own, so that the child doesn't go on with the tests as its
      // parent does. The signal ends it.
      for (int turn = 0;; ++turn) Data.Write("save", contents[turn % 2]);
    }
    // The pause grows from 3 ms to 26.8 ms, so that the kill meets the writer at different stages.
    std::this_thread::sleep_for(std::chrono::microseconds(3000 + 1700 * i));
    ::kill(child, SIGKILL);
    ::waitpid(child, nullptr, 0);
    const std::string found = Data.Read("save").value();
    ASSERT_TRUE(found == contents[0] || found == contents[1]) << found.size() << " bytes";
  }
}

TEST_F(Storage, WhatIsPutAsideIsNeverOverwritten) {
  for (const char* const content : {"first", "second", "third"}) {
    Data.Write("player", content);
    Data.PutAside("player", "it is of a later version");
    EXPECT_FALSE(Data.Has("player"));
    // The newest content gets the plain name, and the one before it moves to a number. After three
    // turns, `.damaged` holds "third", `.damaged.1` "first" and `.damaged.2` "second".
    EXPECT_EQ(Data.Read("player.damaged"), content);
  }
  EXPECT_EQ(Data.Read("player.damaged.1"), "first");
  EXPECT_EQ(Data.Read("player.damaged.2"), "second");
}

TEST_F(Storage, PreferencesOutlastTheRun) {
  {
    // Nobody calls `Save` here. The end of the scope has to write the values before the second
    // application reads them.
    Application application({Folder, Folder});
    Preferences& preferences = application.Preferences();
    preferences.SetInt("count", -7);
    preferences.SetFloat("volume", 1);
    preferences.SetFloat("third", 1 / 3.f);
    preferences.SetString("name", "Zoë \"\n");
    preferences.SetInt("gone", 1);
    preferences.DeleteKey("gone");
  }
  Application application({Folder, Folder});
  Preferences& preferences = application.Preferences();
  EXPECT_EQ(preferences.GetInt("count"), -7);
  EXPECT_EQ(preferences.GetFloat("volume"), 1);
  EXPECT_EQ(preferences.GetFloat("third"), 1 / 3.f);
  EXPECT_EQ(preferences.GetString("name"), "Zoë \"\n");
  EXPECT_FALSE(preferences.HasKey("gone"));
  EXPECT_EQ(preferences.GetInt("name", 5), 5) << "a value of another kind";

  preferences.DeleteAll();
  preferences.Save();
  EXPECT_FALSE(Preferences(Data).HasKey("count"));
}

TEST_F(Storage, PreferencesAreOnTheDiskAfterTheFrameThatChangesThem) {
  Application application({Folder, Folder});
  for (int quality = 1; quality <= 3; ++quality) {
    application.Preferences().SetInt("quality", quality);
    application.Frames().Step(std::chrono::milliseconds(16));
    // The application still lives here, so its destructor can't be what saved the value.
    EXPECT_EQ(Preferences(Data).GetInt("quality"), quality) << "a run that is killed now forgets it";
  }
}

TEST_F(Storage, ObjectsStillReachTheApplicationInTheirLastHooks) {
  struct Part : Component {
    // This runs while the application is being destroyed, so `Current()` must still work then, and
    // the preferences must be saved after this hook.
    void OnDestroyed() override { Application::Current().Preferences().SetInt("last", 1); }
  };
  {
    Application application({Folder, Folder});
    application.World().FirstScene().Add("part").Add<Part>();
  }
  EXPECT_EQ(Preferences(Data).GetInt("last"), 1);
}

TEST_F(Storage, DamagedPreferencesArePutAside) {
  // This is well-formed JSON, but 100,000 levels deep, where a parser that calls itself for each
  // level could use up the stack.
  const std::string deep = "{\"a\": " + std::string(100'000, '[') + std::string(100'000, ']') + "}";
  for (const std::string& damaged : std::vector<std::string>{"", "{\"count\": 1", "[1]", "\xff", deep}) {
    Data.Write("Preferences.json", damaged);
    std::string logged;
    // Listens before the constructor below runs, because that is where the message is logged.
    Framework::Listener entries(Log::Written(), [&](const LogEntry& entry) { logged += entry.Text; });
    Preferences preferences(Data);
    EXPECT_FALSE(preferences.HasKey("count"));
    EXPECT_THAT(logged, testing::HasSubstr("Preferences.json was put aside"));
    EXPECT_EQ(Data.Read("Preferences.json.damaged"), damaged);

    preferences.SetInt("count", 2);
    preferences.Save();
    EXPECT_EQ(Preferences(Data).GetInt("count"), 2);
  }
}

TEST_F(Storage, PreferencesThatCannotBeReadNowAreKept) {
  const std::filesystem::path file = Data.Path("Preferences.json");
  std::filesystem::create_symlink("/sys/kernel/uevent_seqnum", file);  // shorter than the system says
  EXPECT_THROW(Preferences preferences(Data), std::system_error);
  // A failed read doesn't show that the content is damaged, so the file must be neither moved nor
  // replaced.
  EXPECT_TRUE(std::filesystem::is_symlink(file));
}

TEST_F(Storage, TheEndIsToldOnceAndSavesWhatItsListenersStore) {
  std::string told;
  {
    Application application({Folder, Folder});
    Framework::Listener focus(application.FocusChanged, [&](bool has) { told += has ? "focus " : "no focus "; });
    Framework::Listener pause(application.PauseChanged, [&](bool is) { told += is ? "paused " : "resumed "; });
    // Its exception must not keep `quit` from hearing of the end.
    Framework::Listener failing(application.Quitting, [] { throw Framework::Error("a failing listener"); });
    Framework::Listener quit(application.Quitting, [&] {
      told += "quit";
      application.Preferences().SetInt("quits", 1);
    });
    Framework::Listener frames(application.Frames().At(FramePoint::Update), [&] {
      // The second loss of focus changes nothing and must not be told. Frame 3 has to come
      // although the application is paused, since only there does it resume and quit.
      if (Time::Frame() == 2) application.SetFocus(false), application.SetFocus(false), application.SetPaused(true);
      if (Time::Frame() == 3) application.SetPaused(false), application.SetFocus(true), application.Quit();
    });
    application.Run();
    EXPECT_EQ(Time::Frame(), 3);
  }
  EXPECT_EQ(told, "no focus paused resumed focus quit");
  EXPECT_EQ(Preferences(Data).GetInt("quits"), 1);
}

}  // namespace
}  // namespace Engine
