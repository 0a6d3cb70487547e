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

  // Returns the application that is running. Throws an error if there is none.
  static Application& Current();

  FrameLoop& Frames() { return _frames; }
  // Returns the files that the game stores, which lie in DataFolder/Files. The preferences are stored apart from them,
  // in DataFolder itself.
  const Files& Data() const { return _files; }
  Engine::Preferences& Preferences() { return _preferences; }
  Engine::Assets& Assets() { return _assets; }
  WebRequests& Web() { return _web; }
  Engine::World& World() { return _world; }

  // `FocusChanged` tells whether the player now uses this application (true) or another one. `PauseChanged` tells
  // whether the system has stopped the application (true) or lets it go on. Phones stop applications in the background.
  Signal<bool> FocusChanged;
  Signal<bool> PauseChanged;
  // Raised once, when the application ends. Listeners must save now what the game needs in its next run.
  Signal<> Quitting;

  // Raises TextCopied. If there is a window, it then puts the text into the system's clipboard.
  void CopyToClipboard(const std::string& text) { TextCopied.Raise(text); }
  Signal<const std::string&> TextCopied;
  // Raises UrlOpened. If there is a window, it then opens the address in the system's browser.
  void OpenUrl(const std::string& url) { UrlOpened.Raise(url); }
  Signal<const std::string&> UrlOpened;

  bool HasFocus() const { return _hasFocus; }
  void SetFocus(bool hasFocus);
  bool IsPaused() const { return _isPaused; }
  void SetPaused(bool isPaused);

  // Runs the game until Quit is called, and then ends it.
  void Run();
  // Runs this number of frames and then ends the game. Every frame counts as 1/60 s, however long it really takes. So
  // the same run can be repeated.
  void Run(int frames);
  void Quit() { _frames.Quit(); }
  // Returns true as soon as the application has begun to end. So it is already true while Quitting is raised.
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
  Engine::Assets _assets;  // stands before _world, because objects use assets until they are destroyed
  Engine::World _world;
  Framework::Subscription _passes[5];
  bool _hasFocus = true;
  bool _isPaused = false;
  bool _hasEnded = false;
};

}  // namespace Engine
