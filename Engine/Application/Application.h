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

// The running client. It owns the frame loop, the objects, the content and the stored files, and tells the game what
// the system and the player do with the application.
//
//   Application application({.DataFolder = folder});
//   application.Preferences().SetInt("volume", 7);
//   application.Run();
namespace Engine {

struct ApplicationOptions {
  std::filesystem::path DataFolder;     // where the game stores what it needs in the next run
  std::filesystem::path ContentFolder;  // the folder Content/, which comes with the game
};

class Application {
 public:
  explicit Application(const ApplicationOptions& options);
  ~Application();
  Application(const Application&) = delete;
  Application& operator=(const Application&) = delete;

  // Throws an error if no application is running.
  static Application& Current();

  FrameLoop& Frames() { return _frames; }
  // The files that the game stores, in DataFolder/Files. The preferences are in DataFolder itself.
  const Files& Data() const { return _files; }
  Engine::Preferences& Preferences() { return _preferences; }
  Engine::Assets& Assets() { return _assets; }
  WebRequests& Web() { return _web; }
  Engine::World& World() { return _world; }

  // `FocusChanged` tells whether the player now uses this application (true) or another one. `PauseChanged` tells
  // whether the system has stopped the application (true) or lets it go on. Phones stop applications in the background.
  Signal<bool> FocusChanged;
  Signal<bool> PauseChanged;
  // Listeners must save now what the game needs in its next run.
  Signal<> Quitting;

  // If there is a window, it puts the text into the system's clipboard.
  void CopyToClipboard(const std::string& text) { TextCopied.Raise(text); }
  Signal<const std::string&> TextCopied;
  // If there is a window, it opens the address in the system's browser.
  void OpenUrl(const std::string& url) { UrlOpened.Raise(url); }
  Signal<const std::string&> UrlOpened;

  bool HasFocus() const { return _hasFocus; }
  void SetFocus(bool hasFocus);
  bool IsPaused() const { return _isPaused; }
  void SetPaused(bool isPaused);

  void Run();  // returns after Quit is called
  // Ends the game after these frames. Each counts as 1/60 s, however long it really takes, so that the same run can be
  // repeated.
  void Run(int frames);
  void Quit() { _frames.Quit(); }
  bool HasEnded() const { return _hasEnded; }  // already true while Quitting is raised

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
  Engine::Assets _assets;  // stands before _world, because objects use assets until they are destroyed
  Engine::World _world;
  Framework::Subscription _passes[5];
  bool _hasFocus = true;
  bool _isPaused = false;
  bool _hasEnded = false;
};

}  // namespace Engine
