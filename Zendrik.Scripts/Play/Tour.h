#pragma once

#include <filesystem>
#include <functional>
#include <string_view>

#include "Zendrik.Scripts/Play/SteppedGame.h"

// A tour is a script (Engine/Play/Player.h) that shows a feature: it takes pictures and records the sound. Tours are in
// tools/tours/, and tools/play plays them. The first step of a tour must be "start". A tour also knows these steps:
//
//   start POINT [LUCK]    starts the game with a new player at a start point (LocalGame/NewPlayer.h), and waits until it
//                         can be played. "start new" begins with the terms and the sign-in, and doesn't wait
//   picture NAME          saves what is on the screen as build/tours/TOUR/NAME.png
//   film N                from now on, saves every Nth frame as a picture, to find what is seen only for a moment. "film
//                         0" ends this
//   play NAME             lets a bot roll, and answer whatever is shown, until the object NAME is shown
//   rolls NUMBER          lets a bot roll this many times, and go on until the board is at rest
//   rest                  lets a bot answer whatever is shown, without rolling, until the board is at rest. Then checks
//                         the game by a Referee
//   state PLACE           prints a part of the player's state, such as "counters/supply"
//   give COUNTER AMOUNT   adds an amount to one of the player's counters
//   award ACTION          gives the player the reward of an action for free
//   pass MINUTES          lets this much time pass at once
//   away MINUTES          closes the game, and opens it again after this time
//   window WIDTH HEIGHT   changes the size of the window, in pixels, until the game is closed
//   look-away SECONDS     lets the player use another window for this time
//   cut-line, mend-line   cuts the connection to the game server, and allows it again
//   maintenance MINUTES   announces maintenance of the server, which begins after this time
//
// A feature can add steps of its own, in the file of its Habit: const TourStep startHeist("start-heist", &StartHeist);
namespace Zendrik::Game {

struct TourStep {
  // `argument` is what follows the step's name in the script.
  using Call = void (*)(SteppedGame& game, std::string_view argument);
  TourStep(std::string_view verb, Call call);
};

class Tour {
  const std::string _script;

 public:
  // A tour begins with the step "start".
  static bool IsOne(const std::filesystem::path& script);

  Tour(const std::filesystem::path& script, const std::filesystem::path& dataFolder);

  // `takePicture` saves a picture in the given file, and `film` does the step "film".
  void Play(const std::function<void(const std::filesystem::path&)>& takePicture,
            std::function<void(int everyNthFrame)> film = {});

  const std::filesystem::path Pictures;  // the folder for the pictures
  SteppedGame Game;
  // Called when a step such as "give" or "rolls" begins and ends. A benchmark leaves out this time, because a bot may
  // be playing then.
  std::function<void(bool isRunning)> OnOwnStep = [](bool) {};

 private:
  bool TryOwnStep(std::string_view verb, std::string_view argument);
};

}  // namespace Zendrik::Game
