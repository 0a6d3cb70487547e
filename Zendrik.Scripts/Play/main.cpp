#include <fmt/format.h>
#include <fmt/ranges.h>
#include <stdio_ext.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <optional>
#include <random>
#include <string_view>
#include <thread>

#include "Engine.Devices/Sound/Recorder.h"
#include "Engine.Devices/Sound/Speakers.h"
#include "Engine.Devices/Window/Photographer.h"
#include "Engine.Devices/Window/Window.h"
#include "Engine/Application/Application.h"
#include "Engine/Application/CommandLine.h"
#include "Engine/Geometry/Random.h"
#include "Engine/Log/Crashes.h"
#include "Engine/Play/Player.h"
#include "LocalGame/GameConfiguration.h"
#include "LocalGame/NewPlayer.h"
#include "LocalServer/FolderLock.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"
#include "Zendrik.Scripts/Play/Bot/Visits.h"
#include "Zendrik.Scripts/Play/ControllerHaptics.h"
#include "Zendrik.Scripts/Play/LocalPlay.h"
#include "Zendrik.Scripts/Play/Tour.h"
#include "Zendrik.Scripts/Play/WhatHolds.h"
#include "Zendrik.Scripts/Session/Application/GameLoadingState.h"
#include "Zendrik.Scripts/Session/Sdks/LocalSdks.h"

namespace {

constexpr const char* Usage =
    "zendrik [--frames N | --script FILE] [--data FOLDER] [--content FOLDER] [--services URL] [--link URL] [--guest]\n"
    "        [--watch-sdks] [--start-at NAME]\n"
    "zendrik --bot ROLLS [--days DAYS [--every HOURS]] [--seed N] [--start-at NAME] --data FOLDER [--content FOLDER]\n"
    "  --frames N         runs N frames and ends, without a window and as fast as possible\n"
    "  --script FILE      plays by the steps of the file, without a window and as fast as possible\n"
    "  --bot ROLLS        a bot makes that many rolls, and fails when anything goes wrong\n"
    "  --days DAYS        that many rolls a visit for DAYS days, by the rules alone, with a line for each visit\n"
    "  --every HOURS      the time from one visit to the next; 24 if not given\n"
    "  --seed N           decides a new player's luck in a script or with the bot, and how the bot plays; 1 if not "
    "given\n"
    "  --start-at NAME    a new player starts further on: board, board+pvp, everything, or a story step's id\n"
    "  --data FOLDER      where files and preferences are kept\n"
    "  --content FOLDER   the game's content, \"Content\" if not given; but not Configuration/, which is built in\n"
    "  --services URL     where the services are; without it they run in this process, with their data in the folder\n"
    "  --link URL         as if the game had been opened by this link\n"
    "  --guest            plays as a guest, without the check of the connection, the terms and the sign-in dialog\n"
    "  --watch-sdks       logs what the stand-ins for the outside services are told\n";

struct Arguments {
  std::optional<int> Frames = std::nullopt;
  std::optional<std::filesystem::path> Script = std::nullopt;
  std::optional<int> BotRolls = std::nullopt;
  std::optional<int> BotDays = std::nullopt;
  int HoursBetween = 24;
  int Seed = 1;
  std::filesystem::path Data;
  std::filesystem::path Content = "Content";
  std::optional<std::string> Services = std::nullopt;
  std::string StartAt = {};
  std::string Link = {};
  bool IsGuest = false;
  bool WatchesSdks = false;
};

// Linux programs keep their data in XDG_DATA_HOME or, if that isn't set, in ~/.local/share.
std::filesystem::path DefaultDataFolder() {
  const char* const data = std::getenv("XDG_DATA_HOME");
  // A relative path doesn't count: each folder in which the game is started would have another game.
  if (data && *data == '/') return std::filesystem::path(data) / "zendrik";
  const char* const home = std::getenv("HOME");
  if (home && *home) return std::filesystem::path(home) / ".local" / "share" / "zendrik";
  return std::filesystem::absolute("zendrik-data");
}

// The same folder can be written in several ways, such as "game" and "game/". It needn't exist yet.
bool IsSameFolder(const std::filesystem::path& first, const std::filesystem::path& second) {
  std::error_code ignored;
  const auto placeOf = [&](const std::filesystem::path& folder) {
    return weakly_canonical(absolute(folder / "", ignored), ignored);
  };
  return placeOf(first) == placeOf(second);
}

// Returns nothing if the command line is wrong.
std::optional<Arguments> Parse(int count, char** words) {
  Arguments arguments{.Data = DefaultDataFolder()};
  const bool areKnown = Engine::TryReadOptions(count, words,
                                               {{"--frames", arguments.Frames},
                                                {"--script", arguments.Script},
                                                {"--bot", arguments.BotRolls},
                                                {"--days", arguments.BotDays},
                                                {"--every", arguments.HoursBetween},
                                                {"--seed", arguments.Seed},
                                                {"--start-at", arguments.StartAt},
                                                {"--data", arguments.Data},
                                                {"--content", arguments.Content},
                                                {"--services", arguments.Services},
                                                {"--link", arguments.Link},
                                                {"--guest", arguments.IsGuest},
                                                {"--watch-sdks", arguments.WatchesSdks}});
  if (!areKnown || arguments.HoursBetween == 0) return std::nullopt;
  while (arguments.Services && arguments.Services->ends_with('/')) arguments.Services->pop_back();

  // --start-at only works if the online services run in this process. arguments.Services is the address of others.
  if (arguments.Services && !arguments.StartAt.empty()) return std::nullopt;
  // A bot must not play a person's own game by mistake, so it needs another folder.
  if (arguments.BotRolls && IsSameFolder(arguments.Data, DefaultDataFolder())) return std::nullopt;
  // With --days, --bot says how many rolls the player makes at each visit.
  if (arguments.BotDays && !arguments.BotRolls) return std::nullopt;
  return arguments;
}

// While this object exists, Ctrl-C and `kill` close the game in an orderly way, as if its window was closed. A game
// that hangs can't close itself. So the second Ctrl-C ends the program at once.
struct QuitOnStop {
  QuitOnStop() {
    HandleStops([](int signal) {
      Engine::FrameLoop::Current().Quit();
      // `timeout` sends its signal twice at once, so only a signal that comes later counts as the second.
      static const auto first = std::chrono::steady_clock::now();
      const bool isSecond = std::chrono::steady_clock::now() - first > std::chrono::milliseconds(300);
      if (isSecond) {  // the game seems to hang, so end the program at once
        std::signal(signal, SIG_DFL);
        std::raise(signal);
      }
    });
  }
  ~QuitOnStop() { HandleStops(SIG_DFL); }

  static void HandleStops(void (*handler)(int)) {
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, handler);
  }
};

// Returns true if the player can do something: play, or make their survivor if they are new.
bool IsReady() {
  using namespace Zendrik::Game;
  if (!RootScope()) return false;
  const GameLoadStateType state = RootScope()->Resolve<GameLoadingStateProvider>().GameLoadingState.Value();
  return state == GameLoadStateType::GameReady || state == GameLoadStateType::FirstLaunchInitialize;
}

constexpr int RollsToMeetEverything = 2000;

// Throws an error if the bot has rolled so often that everything must have happened to it, and something hasn't.
void ReportOn(const Zendrik::Game::Bot& bot, int rolls) {
  fmt::print("Played for {:.0f} minutes of the game's time, and met:\n{}", bot.SecondsPlayed() / 60,
             bot.EventCounts().ToString());
  const std::vector<std::string> missing = bot.EventCounts().Missing();
  if (rolls >= RollsToMeetEverything && !missing.empty())
    throw Framework::Error(fmt::format("It has never met {}.", fmt::join(missing, ", ")));
}

// Throws an error if the bot has found a fault.
void RunBot(const Arguments& arguments) {
  Zendrik::Game::SteppedGame game(arguments.Data, arguments.Seed);
  game.Content = arguments.Content;
  game.StartAt = arguments.StartAt;

  // The seed decides on what kind of device the bot plays. Some devices are two or three times as slow as others, and
  // on some, the frames take different times.
  const int slowness = 1 + arguments.Seed % 3;
  game.Player.FrameTime *= slowness;
  const bool hasUnevenFrames = arguments.Seed % 2 == 1;

  // The bot only exists within these braces, because it must be destroyed before the game quits.
  {
    Zendrik::Game::Bot bot(game, {.Seed = static_cast<unsigned>(arguments.Seed), .HasUnevenFrames = hasUnevenFrames});
    bot.Play(*arguments.BotRolls);
    ReportOn(bot, *arguments.BotRolls);
  }
  game.Quit();
  game.Player.Frames(0);  // throws an error if the game has logged one while it was closing
}

// Lets a player come back for many days, and prints what they get at each visit and, at the end, where it came from.
void RunVisits(const Arguments& arguments) {
  using namespace Zendrik::Game;
  SimulatedPlayer player(
      arguments.Data,
      {.Seed = static_cast<std::uint64_t>(arguments.Seed), .Rolls = *arguments.BotRolls, .StartAt = arguments.StartAt});
  std::map<std::string, VisitReport::Gain> gains;
  fmt::print("{}\n", VisitReport::Heading());
  for (int hours = 0; hours < *arguments.BotDays * 24; hours += arguments.HoursBetween) {
    const VisitReport visit = player.Visit();
    fmt::print("{}\n", visit.ToString());
    for (const auto& [source, gain] : visit.Gains) {
      gains[source].Supply += gain.Supply;
      gains[source].Energy += gain.Energy;
    }
    player.StayAway(std::chrono::hours(arguments.HoursBetween));
  }

  fmt::print("\n{:<12} {:>8} {:>8}\n", "from", "supply", "energy");
  for (const auto& [source, gain] : gains) fmt::print("{:<12} {:>8} {:>8}\n", source, gain.Supply, gain.Energy);
}

void SavePicture(Engine::Photographer& photographer, const std::filesystem::path& file) {
  if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
  photographer.Take().SaveAsPng(file);
}

struct TourDevices {
  explicit TourDevices(const std::filesystem::path& sound) : Recorder(sound) {}
  Engine::Photographer Photographer;
  Engine::Recorder Recorder;
};

// Saves the pictures and the sound of a tour, which is a script that shows a feature.
class TourRecording {
 public:
  explicit TourRecording(std::filesystem::path folder) : _folder(std::move(folder)) {}

  // Called whenever the game opens, maybe several times in a tour. The game destroys the devices when it closes.
  std::shared_ptr<TourDevices> MakeCameraAndRecorder() {
    ++_launches;
    const auto devices = std::make_shared<TourDevices>(_folder / fmt::format("sound-{}.flac", _launches));
    _devices = devices;

    // If the tour was filming when the game was closed, go on with the new devices.
    const bool wasFilming = _filmEvery > 0;
    if (wasFilming) Film(_filmEvery);
    return devices;
  }

  void TakePicture(const std::filesystem::path& file) const {
    _devices.lock()->Recorder.Label(file.filename().string());  // so that one finds the place in the sound
    SavePicture(_devices.lock()->Photographer, file);
  }

  // From now on, saves every fifth frame as a picture if `everyNthFrame` is 5. With 0, ends the film.
  void Film(int everyNthFrame) {
    _filmEvery = everyNthFrame;
    _devices.lock()->Photographer.Film(everyNthFrame, [this](const Engine::Picture& picture) {
      ++_filmed;
      picture.SaveAsPng(_folder / fmt::format("film-{:05}.png", _filmed));
    });
  }

 private:
  const std::filesystem::path _folder;
  std::weak_ptr<TourDevices> _devices;  // those of the present launch
  int _launches = 0;
  int _filmEvery = 0;
  int _filmed = 0;  // the number of frames that were saved
};

// Plays a script that shows a feature, and saves its pictures and its sound.
void RunTour(const Arguments& arguments) {
  Zendrik::Game::Tour tour(*arguments.Script, arguments.Data);
  tour.Game.Content = arguments.Content;
  std::filesystem::remove_all(tour.Pictures);
  std::filesystem::create_directories(tour.Pictures);

  TourRecording recording(tour.Pictures);
  // Called whenever the game opens.
  tour.Game.MakeDevices = [&] { return recording.MakeCameraAndRecorder(); };
  tour.Play([&](const std::filesystem::path& file) { recording.TakePicture(file); },
            [&](int everyNthFrame) { recording.Film(everyNthFrame); });
  fmt::print("The pictures and the sound are in {}\n", tour.Pictures.string());
}

// Opens the game's first scene, and logs how long it takes until the player can play.
class Launch {
 public:
  using Time = std::chrono::steady_clock::time_point;

  // If the services run in this process, `local` runs them. Otherwise it is null.
  Launch(Engine::Application& application, Zendrik::Game::LocalPlay* local, Time begin)
      : _application(application), _local(local), _begin(begin) {}

  void Start() {
    Engine::Log::Message("Started.");
    _firstScene = _local ? _local->Launch(_application) : _application.Assets().OpenScene("Start");
  }

  // Returns true if the first scene is damaged. The player can't be told, because the dialog for errors needs it.
  bool HasFailed() const { return _firstScene && _firstScene->IsDone() && !Zendrik::Game::RootScope(); }

  bool WasReady() const { return _wasReady; }

  // Must be called in each frame.
  void Watch() {
    if (HasFailed()) _application.Quit();
    if (_wasUncovered || !IsReady()) return;
    if (!_wasReady) {
      _wasReady = true;
      LogTime("Ready");
    }

    // The game is ready a moment before the loading screen has disappeared.
    const bool isCovered = Zendrik::Game::RootScope()->Resolve<Zendrik::Game::ILoadingScreen>().IsOnScreen();
    if (!isCovered) {
      _wasUncovered = true;
      LogTime("Uncovered");
    }
  }

 private:
  void LogTime(const char* what) const {
    const auto elapsed = (std::chrono::steady_clock::now() - _begin) / std::chrono::milliseconds(1);
    Engine::Log::Message(fmt::format("{} after {} frames, {} ms.", what, Engine::Time::Frame(), elapsed));
  }

  Engine::Application& _application;
  Zendrik::Game::LocalPlay* const _local;
  const Time _begin;
  std::optional<Engine::LoadHandle<Engine::Scene>> _firstScene;
  bool _wasReady = false, _wasUncovered = false;
};

// `pause` is the real time to wait after each frame.
void RunScript(const std::filesystem::path& script, Launch& launch, std::chrono::milliseconds pause) {
  const std::string steps = Engine::ReadWholeFile(script);
  Engine::Photographer photographer;
  Engine::Player player;
  player.Pause = pause;
  player.WhatHolds = Zendrik::Game::WhatHolds;  // describes the game if a step waits for something in vain
  player.TakePicture = [&](const std::filesystem::path& file) { SavePicture(photographer, file); };
  launch.Start();
  player.Run(steps);
}

void RunFrames(int count, Engine::Application& application, Launch& launch, std::chrono::milliseconds pause) {
  const Framework::Listener pauses(application.Frames().At(Engine::FramePoint::EndOfFrame),
                                   [&] { std::this_thread::sleep_for(pause); });
  bool hasErrors = false;
  const Framework::Listener log(Engine::Log::Written(), [&](const Engine::LogEntry& entry) {
    hasErrors |= entry.Kind == Engine::LogKind::Error || entry.Kind == Engine::LogKind::Exception;
  });
  launch.Start();
  application.Run(count);
  if (hasErrors && !launch.WasReady()) throw Framework::Error("The game can't start.");
}

// `speakers` and `haptics` let the player hear the game, and feel it in a game controller.
void RunInWindow(Engine::Application& application, Launch& launch) {
  const Engine::Window window(application, "Zendrik");
  const Engine::Speakers speakers;
  Zendrik::Game::ControllerHaptics haptics;
  launch.Start();
  application.Run();
}

// A script, or a given number of frames, runs without a window.
bool HasWindow(const Arguments& arguments) {
  return !arguments.Frames && !arguments.Script;
}

// Returns null if the command line names online services that run elsewhere.
std::unique_ptr<Zendrik::Game::LocalPlay> StartServices(const Arguments& arguments) {
  if (arguments.Services) {
    Zendrik::Game::StaticOptions::ServicesUrl = *arguments.Services;
    return nullptr;
  }
  // In a stepped game, time passes only with the frames, so a script sees the same each time. A person in front of a
  // window plays by the real time.
  Zendrik::Game::LocalPlayOptions options{.IsStepped = !HasWindow(arguments)};
  if (arguments.Script) options.Services.Seed = arguments.Seed;  // so that new players have the same luck each time
  options.Services.StartAt = arguments.StartAt;
  return std::make_unique<Zendrik::Game::LocalPlay>(arguments.Data / "Services", options);
}

void RunToEnd(const Arguments& arguments, Engine::Application& application, Launch& launch) {
  // Without a window, frames follow each other at once. Services in another process need some time to answer, so wait a
  // little after each frame.
  const std::chrono::milliseconds pause(arguments.Services ? 2 : 0);
  if (arguments.Script) return RunScript(*arguments.Script, launch, pause);

  const QuitOnStop stops;  // from now on, Ctrl-C closes the game in an orderly way
  if (arguments.Frames) {
    RunFrames(*arguments.Frames, application, launch, pause);
  } else {
    RunInWindow(application, launch);
  }
}

// Runs the game itself, and not a bot.
void Run(const Arguments& arguments) {
  if (arguments.Script && Zendrik::Game::Tour::IsOne(*arguments.Script)) return RunTour(arguments);
  // The program that reads the game's log may end, and files may reach the limit of `ulimit -f`. Then only the writing
  // fails: without these handlers, the system would end the game.
  for (const int signal : {SIGPIPE, SIGXFSZ}) std::signal(signal, [](int) {});
  const LocalServer::FolderLock lock(arguments.Data);  // throws an error if another game uses this folder
  const auto startedAt = std::chrono::steady_clock::now();
  Zendrik::Game::StaticOptions::TestEnvironment = arguments.IsGuest;  // if true, signs the player in as a guest
  Zendrik::Game::StaticOptions::DeepLink = arguments.Link;            // as if the player had tapped this link
  Zendrik::Game::SdkJournal::IsShown = arguments.WatchesSdks;

  const std::unique_ptr<Zendrik::Game::LocalPlay> local = StartServices(arguments);
  Engine::Application application({arguments.Data, arguments.Content});
  // A script must see the same game each time, so only a person gets other random numbers.
  if (HasWindow(arguments)) Engine::Random::Seed(std::random_device()());

  // In each frame, Watch looks whether the player can play now, and logs how long this has taken since `startedAt`.
  Launch launch(application, local.get(), startedAt);
  const Framework::Listener watch(application.Frames().At(Engine::FramePoint::Cleanup), [&] { launch.Watch(); });
  RunToEnd(arguments, application, launch);
  if (launch.HasFailed()) throw Framework::Error("The game can't start: its first scene is damaged.");
  Engine::Log::Message(fmt::format("Ended after {} frames.", Engine::Time::Frame()));
}

void RunAsAsked(Arguments arguments) {
  if (!arguments.StartAt.empty()) {
    // "board" is a start point for tests, at which all other features stay closed for ever. StartPointToPlayFrom
    // replaces it by a step of the story, after which they open one by one.
    using namespace Zendrik::LocalGame;
    arguments.StartAt = StartPointToPlayFrom(*LoadConfiguration(), arguments.StartAt);
  }
  if (arguments.BotDays) {
    RunVisits(arguments);
  } else if (arguments.BotRolls) {
    RunBot(arguments);
  } else {
    Run(arguments);
  }
}

}  // namespace

int main(int count, char** texts) {
  Engine::PrintCrashes();
  // At its end, the program flushes stderr. If nobody reads the output, a thread of the sound library may still wait to
  // print an error there, and hold the lock of stderr. So the end must do without this lock.
  std::atexit([] { __fsetlocking(stderr, FSETLOCKING_BYCALLER); });

  const std::optional<Arguments> arguments = Parse(count, texts);
  if (!arguments) return Engine::ExplainUsage(Usage, count, texts);

  if (!std::filesystem::exists(arguments->Content / "Start.json")) {
    Engine::Log::Message(fmt::format("{} does not hold the game's content.", arguments->Content.string()));
    return 1;
  }

  try {
    RunAsAsked(*arguments);
  } catch (const std::exception& error) {
    if (!Engine::IsMessageForUser(error)) throw;  // a mistake in the code counts as a crash
    Engine::Log::Message(error.what());
    return 1;
  }
}
