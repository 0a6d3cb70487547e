// The bot plays one session of 2,000 rolls with every feature open at 60 frames a second, with no drawing and the local
// services in the same process. "Play" is the game's own time over the time that this takes; "PlayGrowth" is what a
// second of it costs in the first 200 rolls over what it costs in the last 200, for some rolls take the player further
// than others. Memory has to stay flat and small. Run from the project's root.
#include <fmt/format.h>
#include <unistd.h>

#include <fstream>

#include "Engine/Tests/TemporaryFolder.h"
#include "Zendrik.Scripts/Play/Bot/Bot.h"

namespace {

constexpr int Batches = 10, RollsOfBatch = 200;
constexpr double MostMegabytes = 300;
// Once every area and screen has been loaded.
constexpr int WarmBatch = 2;
constexpr double MostGrowth = 1.1;

double ResidentMegabytes() {
  double pages = 0;
  std::ifstream("/proc/self/statm") >> pages >> pages;
  return pages * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}

int Measure() {
  using namespace Zendrik::Game;
  using Clock = std::chrono::steady_clock;
  const auto secondsSince = [](Clock::time_point start) {
    return std::chrono::duration<double>(Clock::now() - start).count();
  };

  const Engine::TemporaryFolder folder;
  const Clock::time_point launch = Clock::now();
  SteppedGame game(folder);
  game.StartAt = "everything";
  game.Player.FrameTime = std::chrono::nanoseconds(16'666'667);
  // A restart would clear away whatever grows.
  Bot bot(game, {.Restarts = false});

  std::vector<double> costs, megabytes;
  for (int batch = 0; batch < Batches; ++batch) {
    const Clock::time_point start = Clock::now();
    const double played = bot.SecondsPlayed();
    bot.Play(RollsOfBatch);
    const double seconds = secondsSince(start);
    costs.push_back(seconds / (bot.SecondsPlayed() - played));
    megabytes.push_back(ResidentMegabytes());
    fmt::print(stderr, "{} rolls, {:.0f} s played: {:.2f} s, {:.1f} MB\n", bot.EventCounts()["Roll"],
               bot.SecondsPlayed(), seconds, megabytes.back());
  }
  fmt::print("ratio Play {:.2f}\n", bot.SecondsPlayed() / secondsSince(launch));
  fmt::print("ratio PlayGrowth {:.2f}\n", costs.front() / costs.back());
  return std::ranges::max(megabytes) < MostMegabytes && megabytes.back() < MostGrowth * megabytes[WarmBatch] ? 0 : 1;
}

}  // namespace

int main() {
  try {
    return Measure();
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
