#include <fmt/format.h>
#include <fmt/ranges.h>

#include <charconv>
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
    "  --frames N         ends after N frames, run without a clock or a window\n"
    "  --script FILE      plays by the steps of the file, without a clock or a window\n"
    "  --bot ROLLS        a bot plays so many rolls, and fails for whatever goes wrong\n"
    "  --days DAYS        so many rolls a visit for so long, by the rules alone, with a line for each visit\n"
    "  --every HOURS      from one visit to the next; 24 if not given\n"
    "  --seed N           of a new player's luck under a script or the bot, and of how the bot plays; 1 if not given\n"
    "  --start-at NAME    a new player starts further on: board, everything, or a story step's id\n"
    "  --data FOLDER      where files and preferences are kept\n"
    "  --content FOLDER   the authored content, \"Content\" if not given; but not Configuration/, which is built in\n"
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

std::filesystem::path DefaultDataFolder() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return std::filesystem::path(data) / "zendrik";
  if (const char* home = std::getenv("HOME"); home && *home) {
    return std::filesystem::path(home) / ".local" / "share" / "zendrik";
  }
  return std::filesystem::absolute("zendrik-data");
}

bool TryReadCount(std::string_view text, int& count) {
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), count);
  return error == std::errc() && end == text.data() + text.size() && count >= 0;
}

std::optional<Arguments> Parse(int count, char** texts) {
  Arguments arguments{.Data = DefaultDataFolder()};
  for (int i = 1; i < count; ++i) {
    const std::string_view name = texts[i];
    if (name == "--guest") {
      arguments.IsGuest = true;
      continue;
    }
    if (name == "--watch-sdks") {
      arguments.WatchesSdks = true;
      continue;
    }
    if (++i == count) return std::nullopt;
    const std::string_view value = texts[i];
    if (name == "--frames") {
      if (!TryReadCount(value, arguments.Frames.emplace())) return std::nullopt;
    } else if (name == "--bot") {
      if (!TryReadCount(value, arguments.BotRolls.emplace())) return std::nullopt;
    } else if (name == "--days") {
      if (!TryReadCount(value, arguments.BotDays.emplace())) return std::nullopt;
    } else if (name == "--every") {
      if (!TryReadCount(value, arguments.HoursBetween) || arguments.HoursBetween == 0) return std::nullopt;
    } else if (name == "--seed") {
      if (!TryReadCount(value, arguments.Seed)) return std::nullopt;
    } else if (name == "--script") {
      arguments.Script = value;
    } else if (name == "--data") {
      arguments.Data = value;
    } else if (name == "--content") {
      arguments.Content = value;
    } else if (name == "--services") {
      arguments.Services = value.substr(0, value.find_last_not_of('/') + 1);
    } else if (name == "--start-at") {
      arguments.StartAt = value;
    } else if (name == "--link") {
      arguments.Link = value;
    } else {
      return std::nullopt;
    }
  }
  // Other people's services start new players where they like.
  if (arguments.Services && !arguments.StartAt.empty()) return std::nullopt;
  // A bot must not get at a person's own game by default.
  if (arguments.BotRolls && arguments.Data == DefaultDataFolder()) return std::nullopt;
  if (arguments.BotDays && !arguments.BotRolls) return std::nullopt;
  return arguments;
}

// While it lives, a signal ends the frame loop in good order.
struct QuitOnStop {
  QuitOnStop() {
    HandleStops([](int) { Engine::FrameLoop::Current().Quit(); });
  }
  ~QuitOnStop() { HandleStops(SIG_DFL); }

  static void HandleStops(void (*handler)(int)) {
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, handler);
  }
};

bool IsReady() {
  using namespace Zendrik::Game;
  if (!RootScope()) return false;
  const GameLoadStateType state = RootScope()->Resolve<GameLoadingStateProvider>().GameLoadingState.Value();
  return state == GameLoadStateType::GameReady || state == GameLoadStateType::FirstLaunchInitialize;
}

constexpr int RollsToMeetEverything = 2000;

void RunBot(const Arguments& arguments) {
  Zendrik::Game::SteppedGame game(arguments.Data, arguments.Seed);
  game.Content = arguments.Content;
  game.StartAt = arguments.StartAt;
  // Some devices are slow, others uneven.
  game.Player.FrameTime *= 1 + arguments.Seed % 3;
  {
    Zendrik::Game::Bot bot(game,
                           {.Seed = static_cast<unsigned>(arguments.Seed), .HasUnevenFrames = arguments.Seed % 2 == 1});
    bot.Play(*arguments.BotRolls);
    fmt::print("Played for {:.0f} minutes of the game's time, and met:\n{}", bot.SecondsPlayed() / 60,
               bot.Met().ToString());
    const std::vector<std::string> missing = bot.Met().Missing();
    if (*arguments.BotRolls >= RollsToMeetEverything && !missing.empty())
      throw Framework::Error(fmt::format("It has never met {}.", fmt::join(missing, ", ")));
  }
  game.Quit();
  // Throws for an error that was logged meanwhile.
  game.Player.Frames(0);
}

void RunVisits(const Arguments& arguments) {
  using namespace Zendrik::Game;
  Regular player(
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

void RunTour(const Arguments& arguments) {
  Zendrik::Game::Tour tour(*arguments.Script, arguments.Data);
  tour.Game.Content = arguments.Content;
  std::filesystem::remove_all(tour.Pictures);
  std::filesystem::create_directories(tour.Pictures);
  struct Devices {
    explicit Devices(const std::filesystem::path& sound) : Recorder(sound) {}
    Engine::Photographer Photographer;
    Engine::Recorder Recorder;
  };
  std::weak_ptr<Devices> devices;
  int launches = 0, filmed = 0, every = 0;
  const auto film = [&] {
    devices.lock()->Photographer.Film(every, [&](const Engine::Picture& picture) {
      picture.SaveAsPng(tour.Pictures / fmt::format("film-{:05}.png", ++filmed));
    });
  };
  tour.Game.MakeDevices = [&] {
    const auto made = std::make_shared<Devices>(tour.Pictures / fmt::format("sound-{}.flac", ++launches));
    devices = made;
    if (every > 0) film();
    return made;
  };
  const auto takePicture = [&](const std::filesystem::path& file) {
    devices.lock()->Recorder.Label(file.filename().string());
    SavePicture(devices.lock()->Photographer, file);
  };
  tour.Play(takePicture, [&](int interval) {
    every = interval;
    film();
  });
  fmt::print("The pictures and the sound are in {}\n", tour.Pictures.string());
}

void Run(const Arguments& arguments) {
  if (arguments.Script && Zendrik::Game::Tour::IsOne(*arguments.Script)) return RunTour(arguments);
  const LocalServer::FolderLock lock(arguments.Data);
  const auto launched = std::chrono::steady_clock::now();
  using Zendrik::Game::StaticOptions;
  StaticOptions::TestEnvironment = arguments.IsGuest;
  StaticOptions::DeepLink = arguments.Link;
  Zendrik::Game::SdkJournal::IsShown = arguments.WatchesSdks;

  std::optional<Zendrik::Game::LocalPlay> local;
  if (arguments.Services) {
    StaticOptions::ServicesUrl = *arguments.Services;
  } else {
    Zendrik::Game::LocalPlayOptions options{.IsStepped = arguments.Frames || arguments.Script};
    if (arguments.Script) options.Services.Seed = arguments.Seed;
    options.Services.StartAt = arguments.StartAt;
    local.emplace(arguments.Data / "Services", options);
  }

  Engine::Application application({arguments.Data, arguments.Content});
  // What is played by a script plays the same each time.
  if (!arguments.Frames && !arguments.Script) Engine::Random::Seed(std::random_device()());
  std::optional<Engine::LoadHandle<Engine::Scene>> first;
  const auto start = [&] {
    Engine::Log::Message("Started.");
    first = local ? local->Launch(application) : application.Assets().OpenScene("Start");
  };
  bool wasReady = false, wasUncovered = false;
  const auto tellOnce = [&](bool& wasTold, const char* what) {
    if (std::exchange(wasTold, true)) return;
    const auto elapsed = (std::chrono::steady_clock::now() - launched) / std::chrono::milliseconds(1);
    Engine::Log::Message(fmt::format("{} after {} frames, {} ms.", what, Engine::Time::Frame(), elapsed));
  };
  // What would tell the player of an error is in that scene.
  const auto hasNothingToShow = [&] { return first && first->IsDone() && !Zendrik::Game::RootScope(); };
  const Framework::Listener readiness(application.Frames().At(Engine::FramePoint::Cleanup), [&] {
    if (hasNothingToShow()) application.Quit();
    if (wasUncovered || !IsReady()) return;
    tellOnce(wasReady, "Ready");
    if (!Zendrik::Game::RootScope()->Resolve<Zendrik::Game::ILoadingScreen>().IsOnScreen())
      tellOnce(wasUncovered, "Uncovered");
  });
  // Frames that follow no clock must leave other processes the time to answer.
  const std::chrono::milliseconds pause(local ? 0 : 2);

  if (arguments.Script) {
    const std::string steps = Engine::ReadWholeFile(*arguments.Script);
    Engine::Photographer photographer;
    Engine::Player player;
    player.Pause = pause;
    player.WhatHolds = Zendrik::Game::WhatHolds;
    player.TakePicture = [&](const std::filesystem::path& file) { SavePicture(photographer, file); };
    start();
    player.Run(steps);
  } else if (const QuitOnStop stops; arguments.Frames) {
    const Framework::Listener pauses(application.Frames().At(Engine::FramePoint::EndOfFrame),
                                     [&] { std::this_thread::sleep_for(pause); });
    start();
    application.Run(*arguments.Frames);
  } else {
    const Engine::Window window(application, "Zendrik");
    const Engine::Speakers speakers;
    Zendrik::Game::ControllerHaptics haptics;
    start();
    application.Run();
  }
  if (hasNothingToShow()) throw Framework::Error("The game can't start: its first scene is damaged.");
  Engine::Log::Message(fmt::format("Ended after {} frames.", Engine::Time::Frame()));
}

}  // namespace

int main(int count, char** texts) {
  Engine::PrintCrashes();
  std::optional<Arguments> arguments = Parse(count, texts);
  if (!arguments) {
    std::fputs(Usage, stderr);
    return 2;
  }

  if (!std::filesystem::exists(arguments->Content / "Start.json")) {
    fmt::print(stderr, "{} does not hold the game's content.\n", arguments->Content.string());
    return 1;
  }

  try {
    if (!arguments->StartAt.empty()) {
      using namespace Zendrik::LocalGame;
      arguments->StartAt = StartPointToPlayFrom(*LoadConfiguration(), arguments->StartAt);
    }
    arguments->BotDays ? RunVisits(*arguments) : arguments->BotRolls ? RunBot(*arguments) : Run(*arguments);
  } catch (const std::logic_error&) {
    throw;  // a mistake in the code, such as a wrong index, and no message for the player: it counts as a crash
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
