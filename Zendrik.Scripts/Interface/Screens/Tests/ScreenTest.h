#pragma once

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <optional>
#include <string>
#include <vector>

#include "Engine/Application/Application.h"
#include "Engine/Input/Input.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Scopes/Scope.h"
#include "Engine/Tests/TemporaryFolder.h"
#include "Zendrik.Scripts/Interface/Blur/BlurController.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {

// The game's content in a scope with just what screens need. A test fails for every error that it does not take.
class ScreenTest : public testing::Test {
 protected:
  using Files = std::vector<std::pair<std::string_view, std::string_view>>;

  // With files of its own, the content is those and the kit.
  explicit ScreenTest(const Files& files = {}, const Engine::Scope::Installer& more = {}) {
    std::filesystem::path content = "Content";
    if (!files.empty()) {
      content = Folder / "content";
      std::filesystem::create_directories(content / "Screens");
      for (const char* kept : {"Audio", "Interface", "Pictures", "Rendering", "Screens/InterfaceScreens.json"}) {
        std::filesystem::copy(std::filesystem::path("Content") / kept, content / kept,
                              std::filesystem::copy_options::recursive);
      }
      for (const auto& [name, text] : files) std::ofstream(content / name) << text;
    }
    Application.emplace(Engine::ApplicationOptions{Folder / "data", content});
    Scope.emplace("Screens", [&](Engine::ScopeBuilder& builder) {
      static constexpr Engine::ServiceRow table[] = {
          {"ScreenContext"}, {"BlurServices"}, {"UniversalConfirmPopup"}, {"MultiplePresenters"}};
      builder.Add(table);
      if (more) more(builder);
    });
  }
  ~ScreenTest() override {
    Scope.reset();
    Application.reset();
    EXPECT_THAT(Errors, testing::IsEmpty());
  }

  // Half a second, unless told otherwise: enough for a screen to load and come in.
  void Step(int frames = 15) {
    while (frames-- > 0) Application->Frames().Step(std::chrono::microseconds(33'334));
  }
  // The first object of the name that is active on the layers; null without one.
  static Engine::Object* Shown(std::string_view name) {
    Engine::Object* found = nullptr;
    ScreenContext::Current().Layers().Owner().ForTree([&](Engine::Object& object) {
      if (!found && object.Name() == name && object.IsActiveInScene() && !object.IsDestroyed()) found = &object;
    });
    return found;
  }
  // With a finger, at its middle.
  void Click(std::string_view name) {
    Engine::Object* const object = Shown(name);
    ASSERT_NE(object, nullptr) << name;
    Engine::Input::MovePointer(Engine::Rectangle::Of(*object).ScreenArea().Center());
    for (const bool isPressed : {true, false}) {
      Engine::Input::SetPressed(isPressed);
      Step(1);
    }
  }
  void PressBack() {
    Engine::Input::PressKey(Engine::Key::Escape);
    Step(2);
  }
  std::vector<std::string> TakeErrors() { return std::exchange(Errors, {}); }

  BlurController& Blur() { return Scope->Resolve<BlurController>(); }
  IUIFeedbackContext& Feedback() { return Scope->Resolve<IUIFeedbackContext>(); }

  Engine::TemporaryFolder Folder;
  std::vector<std::string> Errors;
  Framework::Listener<std::function<void(const Engine::LogEntry&)>> Entries{Engine::Log::Written(),
                                                                            [this](const Engine::LogEntry& entry) {
                                                                              if (entry.Kind >= Engine::LogKind::Error)
                                                                                Errors.push_back(entry.Text);
                                                                            }};
  std::optional<Engine::Application> Application;
  std::optional<Engine::Scope> Scope;
};

}  // namespace Zendrik::Game
