/*
 * Runs an application on a temporary folder: the constructor writes the given files below
 * "content", then makes the application from that folder and "data", while a log listener gathers
 * the text of the entries.
 */
#pragma once

#include <gmock/gmock.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Application/Application.h"
#include "Engine/Tests/TemporaryFolder.h"

namespace Engine {

// An application with content of the test's own, whose log is noted.
class ContentTest : public testing::Test {
 protected:
  using Files = std::vector<std::pair<std::string_view, std::string_view>>;

  explicit ContentTest(const Files& files) {
    for (const auto& [name, text] : files) Write(name, text);
    Application.emplace(ApplicationOptions{Folder / "data", Folder / "content"});
  }

  void Write(std::string_view name, std::string_view text) const {
    const std::filesystem::path path = Folder / "content" / name;
    std::filesystem::create_directories(path.parent_path());
    std::ofstream(path) << text;
  }
  void Step() { Application->Frames().Step(std::chrono::milliseconds(10)); }
  Object& AddObject(std::string name) { return Application->World().ActiveScene().Add(std::move(name)); }

  TemporaryFolder Folder;
  std::vector<std::string> Logged;
  // Member initializers run before the constructor's body, so entries written while the
  // application is being made are noted too.
  Framework::Listener<std::function<void(const LogEntry&)>> Entries{
      Log::Written(), [this](const LogEntry& entry) { Logged.push_back(entry.Text); }};
  // Optional, so that the files exist first; as the last member it is destroyed first, before the
  // listener and the folder.
  std::optional<Engine::Application> Application;
};

}  // namespace Engine
