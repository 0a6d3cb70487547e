#pragma once

#include <cstdlib>
#include <fstream>

#include "Engine.Devices/Window/Photographer.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"

namespace Zendrik::Game {

// A game whose start can go wrong. With START_PICTURES=FOLDER, the tests write pictures of what the player sees.
class Installation : public GameTest {
 protected:
  // Gives this installation content of its own, in which one text of a file is another; an empty one removes the file.
  void ChangeContent(const std::string& file, const std::string& text, const std::string& by = {}) {
    const std::filesystem::path own = DataFolder.parent_path() / "Content";
    if (Content != own)
      std::filesystem::copy(std::exchange(Content, own), own, std::filesystem::copy_options::recursive);
    if (text.empty()) return void(std::filesystem::remove(own / file));
    std::string whole = Engine::ReadWholeFile(own / file);
    std::ofstream(own / file) << whole.replace(whole.find(text), text.size(), by);
  }

  void Look(const std::string& name) {
    const char* const folder = std::getenv("START_PICTURES");
    if (!folder) return;
    Player.Frames(10);
    Engine::Photographer().Take().SaveAsPng(std::filesystem::path(folder) / (name + ".png"));
    Player.Frames(2);  // the screen has its own size again
  }

  void Launch() {
    SteppedGame::Launch();
    _opened = Application->UrlOpened.Listen(Framework::On<&Installation::NoteUrl>(this));
  }
  bool HasQuit() { return Application->Frames().HasToQuit(); }

  std::vector<std::string> OpenedUrls;

 private:
  void NoteUrl(const std::string& url) { OpenedUrls.push_back(url); }

  Framework::Subscription _opened;
};

}  // namespace Zendrik::Game
