#pragma once

#include <filesystem>

#include "Engine/Content/Assets.h"
#include "Engine/Frames/FrameLoop.h"
#include "Engine/Interface/InterfaceSystem.h"
#include "Engine/Objects/World.h"
#include "Engine/Rendering/Graphics.h"
#include "Engine/Storage/Files.h"
#include "Engine/Storage/Preferences.h"
#include "Engine/Web/WebRequests.h"

// The running client: its frame loop, its objects, its folder and preferences, and what the system tells it.
//
//   Application application({.DataFolder = folder});
//   application.Preferences().SetInt("volume", 7);
//   application.Run();
namespace Engine {

struct ApplicationOptions {
  std::filesystem::path DataFolder;     // what outlasts the run
  std::filesystem::path ContentFolder;  // what was authored
};

class Application {
 public:
  explicit Application(const ApplicationOptions& options);
  ~Application();
  Application(const Application&) = delete;
  Application& operator=(const Application&) = delete;

  // The one there is; throws without one.
  static Application& Current();

  FrameLoop& Frames() { return _frames; }
  // The game's files. The preferences lie beside the folder, not in it.
  const Files& Data() const { return _files; }
  Engine::Preferences& Preferences() { return _preferences; }
  Engine::Assets& Assets() { return _assets; }
  WebRequests& Web() { return _web; }
  Engine::World& World() { return _world; }

  // Two separate things: the player looks at something else, or the system stops the application for a while. Each is
  // raised when it changes.
  Signal<bool> FocusChanged;
  Signal<bool> PauseChanged;
  // The last chance to save; raised once.
  Signal<> Quitting;

  // Hands a text to whoever can put it into the system's clipboard, as a window does.
  void CopyToClipboard(const std::string& text) { TextCopied.Raise(text); }
  Signal<const std::string&> TextCopied;
  // The same for an address, which a window opens in the system's browser.
  void OpenUrl(const std::string& url) { UrlOpened.Raise(url); }
  Signal<const std::string&> UrlOpened;

  bool HasFocus() const { return _hasFocus; }
  void SetFocus(bool hasFocus);
  bool IsPaused() const { return _isPaused; }
  void SetPaused(bool isPaused);

  // Runs the frame loop, then ends.
  void Run();
  // The same for so many frames, without the clock: the same run each time.
  void Run(int frames);
  void Quit() { _frames.Quit(); }
  // From Quitting on.
  bool HasEnded() const { return _hasEnded; }

 private:
  void End();

  FrameLoop _frames;
  Files _folder;
  Files _files;
  Engine::Preferences _preferences;
  WebRequests _web;
  Engine::Graphics _graphics;
  Framework::Subscription _rendering;
  InterfaceSystem _interface;
  Engine::Assets _assets;  // objects use them to their end
  Engine::World _world;
  Framework::Subscription _passes[5];
  bool _hasFocus = true;
  bool _isPaused = false;
  bool _hasEnded = false;
};

}  // namespace Engine
