#include "Zendrik.Scripts/Play/Tour.h"

#include <fmt/format.h>

#include <map>
#include <sstream>

#include "Engine/Application/Screen.h"
#include "Orvane.Framework/Values/Places.h"
#include "Orvane.Framework/Values/Value.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"

namespace Zendrik::Game {
namespace {

constexpr int MostRollsOfAStep = 400;

// Features add steps before main begins. So the list is created when the first step is added.
std::map<std::string_view, TourStep::Call>& TourSteps() {
  static std::map<std::string_view, TourStep::Call> steps;
  return steps;
}

struct TourStart {
  std::string Point;
  std::uint64_t Luck = 7;
};

// A tour is a script that shows a feature. It begins with a step such as "start board 3". The number is the seed of the
// random numbers, and may be missing.
std::optional<TourStart> StartOf(const std::string& script) {
  std::istringstream lines(script);
  std::string line;
  while (std::getline(lines, line)) {
    // Skip empty lines and comments.
    std::istringstream words(line.substr(0, line.find('#')));
    std::string verb;
    if (!(words >> verb)) continue;

    TourStart start;
    if (verb != "start" || !(words >> start.Point)) break;  // this script is no tour
    std::uint64_t luck = 0;
    if (words >> luck) start.Luck = luck;
    return start;
  }
  return std::nullopt;
}

// Returns the number at the end of a step: 50 for "supply 50".
std::int64_t NumberIn(std::string_view words) {
  return std::stoll(std::string(words.substr(words.rfind(' ') + 1)));
}

// The line "start board" starts the game with a player who already has the board, and "start new" with a new one.
void StartTour(SteppedGame& game, std::string_view argument) {
  // In "start board 3", the number is the seed of the random numbers. `game` was already created with it.
  const std::string_view point = argument.substr(0, argument.find(' '));
  const bool isNewPlayer = point == "new";
  game.AsksQuestions = isNewPlayer;  // lets the game show the terms and the sign-in
  if (isNewPlayer) {
    game.StartAt = "";
    game.Launch();  // doesn't wait, because the terms have to be accepted first
  } else {
    game.StartAt = point;
    game.Start();
  }
}

// The line "play NAME" in a script lets a bot play until an object with this name is on the screen.
void PlayCalmly(SteppedGame& game, std::string_view name) {
  Bot bot(game, {.Restarts = false, .OnlyRolls = true});
  // The bot plays until this function returns true.
  bot.StopAt([&] {
    const int rolls = bot.EventCounts()["Roll"];
    if (rolls > MostRollsOfAStep) throw Framework::Error("it has not come up");
    return Engine::Player::Shown(name) != nullptr;
  });
}

// The line "rolls 3" in a script lets a bot roll three times.
void RollCalmly(SteppedGame& game, std::string_view rolls) {
  Bot(game, {.Restarts = false, .OnlyRolls = true}).Play(static_cast<int>(NumberIn(rolls)));
}

// The line "rest" in a script lets a bot answer whatever is shown, without rolling, until the board is at rest.
void ComeToRest(SteppedGame& game, std::string_view) {
  Bot(game, {.Restarts = false, .OnlyRolls = true}).Play(0);
}

// The line "state PLACE" in a script prints a part of the player's state, such as "counters/supply".
void PrintState(SteppedGame& game, std::string_view place) {
  const std::string found = Framework::ListPlaces(game.User().WriteValue(), place);
  game.Player.Print(found.empty() ? fmt::format("{}: nothing, or all at its default\n", place) : found);
}

// The line "give supply 50" in a script gives the player 50 supplies. `argument` is "supply 50".
void Give(SteppedGame& game, std::string_view argument) {
  const std::string_view counter = argument.substr(0, argument.find(' '));
  game.ChangeClientAndServer([&](Shared::IUser& user) { user.GetCounter(counter).Add(NumberIn(argument)); });
}

// The line "award ACTION" in a script gives the player the reward of an action, without its price.
void Award(SteppedGame& game, std::string_view action) {
  game.ChangeClientAndServer([&](Shared::IUser& user) { user.Metadata().Actions.Get(action).Reward->Award(user); });
}

// The line "pass 10" in a script lets ten minutes pass at once, while the game stays open.
void PassMinutes(SteppedGame& game, std::string_view minutes) {
  game.WaitForServer();
  game.Play.Pass(std::chrono::minutes(NumberIn(minutes)));
  game.Player.Frames(1);
}

// The line "away 10" in a script closes the game, and opens it again after ten minutes.
void StayAway(SteppedGame& game, std::string_view minutes) {
  game.Quit();
  game.Play.Pass(std::chrono::minutes(NumberIn(minutes)));
  game.Start();
}

// The line "window 800 600" in a script changes the size of the window, in pixels.
void ResizeWindow(SteppedGame& game, std::string_view size) {
  const auto width = NumberIn(size.substr(0, size.find(' '))), height = NumberIn(size);
  if (width <= 0 || height <= 0) throw Framework::Error("a window has a width and a height");
  Engine::Screen::Size = {static_cast<int>(width), static_cast<int>(height)};
  game.Player.Frames(2);
}

// The line "look-away 70" in a script lets the player use another window for 70 seconds.
void LookAway(SteppedGame& game, std::string_view seconds) {
  game.Application->SetFocus(false);
  game.Play.Pass(std::chrono::seconds(NumberIn(seconds)));
  game.Application->SetFocus(true);
}

// After the line "cut-line", the server refuses every new connection, until the line "mend-line" comes.
void CutLine(SteppedGame& game, std::string_view) {
  game.Player.ExpectsErrors = true;  // the client logs an error whenever it can't reconnect
  game.Play.Services.Game.RefuseWith = "already_connected";
  game.Play.Services.Game.Cut();
}

// The line "mend-line" in a script lets the client connect to the game server again, after "cut-line".
void MendLine(SteppedGame& game, std::string_view) {
  game.Play.Services.Game.RefuseWith.reset();
}

// The line "maintenance 10" in a script announces that the server will be closed for maintenance in ten minutes.
void AnnounceMaintenance(SteppedGame& game, std::string_view minutes) {
  game.Player.ExpectsErrors = true;  // the script goes on even if the client logs errors
  const auto now = static_cast<std::int64_t>(game.Play.Clock().Get());
  game.Play.Services.AnnounceMaintenance(LocalServer::WebService::Window{now + NumberIn(minutes) * 60'000});
}

const TourStep tourSteps[] = {{"start", &StartTour},    {"play", &PlayCalmly},
                              {"rolls", &RollCalmly},   {"rest", &ComeToRest},
                              {"state", &PrintState},   {"give", &Give},
                              {"award", &Award},        {"pass", &PassMinutes},
                              {"away", &StayAway},      {"window", &ResizeWindow},
                              {"look-away", &LookAway}, {"cut-line", &CutLine},
                              {"mend-line", &MendLine}, {"maintenance", &AnnounceMaintenance}};

}  // namespace

TourStep::TourStep(std::string_view verb, Call call) {
  TourSteps().emplace(verb, call);
}

bool Tour::IsOne(const std::filesystem::path& script) {
  return StartOf(Engine::ReadWholeFile(script)).has_value();
}

Tour::Tour(const std::filesystem::path& script, const std::filesystem::path& dataFolder)
    : _script(Engine::ReadWholeFile(script)),
      Pictures(std::filesystem::path("build/tours") / script.stem()),
      Game(dataFolder, StartOf(_script).value().Luck) {}

// `takePicture` and `film` do the steps "picture" and "film".
void Tour::Play(const std::function<void(const std::filesystem::path&)>& takePicture,
                std::function<void(int everyNthFrame)> film) {
  Game.Player.TakePicture = [this, takePicture](std::filesystem::path name) {
    name += ".png";
    takePicture(Pictures / name);
  };

  // Game.Player runs the script. It calls this function for each step that it doesn't know itself.
  Game.Player.OtherStep = [this, film = std::move(film)](std::string_view verb, std::string_view argument) {
    if (verb != "film") return TryOwnStep(verb, argument);
    film(static_cast<int>(NumberIn(argument)));
    return true;
  };
  Game.Player.Run(_script);
}

// A tour is a script that shows a feature. Game.Player runs its steps, and calls this for those that other scripts
// don't have. In the step "give supply 50", `verb` is "give", and `argument` is "supply 50".
bool Tour::TryOwnStep(std::string_view verb, std::string_view argument) {
  const auto step = TourSteps().find(verb);
  if (step == TourSteps().end()) return false;
  OnOwnStep(/*isRunning=*/true);  // tells benchmarks, which leave out the time of such steps
  step->second(Game, argument);
  OnOwnStep(/*isRunning=*/false);
  return true;
}

}  // namespace Zendrik::Game
