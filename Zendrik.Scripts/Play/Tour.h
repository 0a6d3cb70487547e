#pragma once

#include <filesystem>
#include <functional>
#include <string_view>

#include "Zendrik.Scripts/Play/SteppedGame.h"

// A script (Engine/Play/Player.h) that shows a feature in pictures and records its sound. Tours lie in tools/tours/,
// and tools/play plays one. Its first step makes the player, and it has some steps more than other scripts:
//
//   start POINT [LUCK]    a start point (LocalGame/NewPlayer.h), and waits for the game; "start new" only launches it,
//                         with the terms and the sign-in
//   picture NAME          build/tours/TOUR/NAME.png
//   film EVERY            from now on a picture of each so many-th frame, to look for what flashes by; 0 ends it
//   play NAME             a calm bot rolls and answers what comes up, until that object is shown
//   rolls NUMBER          so does the bot, at least so many times, until the board is at rest
//   rest                  the same, without rolling, until the board is at rest; then the referee's checks
//   state PLACE           prints what the player's state holds there: "counters/supply"
//   give COUNTER AMOUNT   to the player, at once
//   award ACTION          its reward, without its price
//   pass MINUTES          the clock jumps
//   away MINUTES          the game is closed for so long
//   window WIDTH HEIGHT   in pixels, until the game is closed
//   look-away SECONDS     the player is at another window for so long
//   cut-line, mend-line   no way to the game server, and one again
//   maintenance MINUTES   is announced, to begin after so many
//
// A feature adds a step of its own beside its habit: const TourStep startHeist("start-heist", &StartHeistOfKind);
namespace Zendrik::Game {

struct TourStep {
  using Call = void (*)(SteppedGame& game, std::string_view argument);
  TourStep(std::string_view verb, Call call);
};

class Tour {
  const std::string _script;

 public:
  static bool IsOne(const std::filesystem::path& script);

  Tour(const std::filesystem::path& script, const std::filesystem::path& dataFolder);

  void Play(const std::function<void(const std::filesystem::path&)>& takePicture,
            std::function<void(int every)> film = {});

  const std::filesystem::path Pictures;
  SteppedGame Game;
  // Called as a step that only tours have begins and ends: most of them let a bot play.
  std::function<void(bool isRunning)> OnOwnStep = [](bool) {};
};

}  // namespace Zendrik::Game
