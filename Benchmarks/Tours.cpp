// Every tour at 540 x 960, with each of its frames drawn but for those in which a bot plays. "Frames" is a thirtieth of
// a second over the time of a frame where the game is slowest: of the last half second before each picture, the middle
// frame. "Opening" is 0.3 seconds over the longest frame of all, which opens a screen or a scene; those behind the
// loading screen don't count. The table has all places, and the most memory: that of one game only where one tour is
// named. Run from the project's root.
#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>

#include "Engine.Devices/Drawing/GlDevice.h"
#include "Engine.Devices/Window/Display.h"
#include "Engine/Frames/FrameLoop.h"
#include "Engine/Tests/TemporaryFolder.h"
#include "Zendrik.Scripts/Play/Tour.h"

namespace {

using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

constexpr std::size_t FramesBeforePicture = 15;

double ResidentMegabytes() {
  double pages = 0;
  std::ifstream("/proc/self/statm") >> pages >> pages;
  return pages * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}

struct Slowest {
  Seconds Frame{}, Opening{};
  double Megabytes = 0;
};

void Measure(const std::filesystem::path& script, Slowest& slowest) {
  const Engine::TemporaryFolder folder;
  Zendrik::Game::Tour tour(script, folder);
  std::vector<Seconds> frames;
  Clock::time_point last;
  std::weak_ptr<Engine::Display> screen;
  tour.Game.MakeDevices = [&] {
    const auto made =
        std::make_shared<Engine::Display>(Engine::Display::Kind::Unseen, "", Engine::IntVector2{540, 960});
    made->Device().IsWatched = false;
    made->Device().Drawn = [&] {
      glFinish();
      const Seconds time = Clock::now() - last;
      Engine::Player::Shown("LoadingScreen") ? frames.clear() : frames.push_back(time);
      last = Clock::now();
    };
    screen = made;
    return made;
  };
  tour.OnOwnStep = [&](bool isRunning) {
    if (const auto display = screen.lock()) display->Device().IsWatched = !isRunning;
    last = Clock::now();
  };
  tour.Play([&](const std::filesystem::path& picture) {
    // Where a bot has just come to, no time passes while the rest is drawn. The loading screen has no frames.
    for (std::size_t i = frames.size(); i <= FramesBeforePicture; ++i) Engine::FrameLoop::Current().Step({});
    if (frames.size() <= FramesBeforePicture) return;
    // The first frame without the loading screen began behind it.
    const Seconds opening = *std::max_element(frames.begin() + 1, frames.end());
    const auto middle = frames.end() - FramesBeforePicture / 2 - 1;
    std::nth_element(frames.end() - FramesBeforePicture, middle, frames.end());
    fmt::print(stderr, "{:5.0f} frames a second, longest {:4.0f} ms  {}/{}\n", 1 / middle->count(),
               opening.count() * 1000, script.stem().string(), picture.stem().string());
    slowest.Frame = std::max(slowest.Frame, *middle);
    slowest.Opening = std::max(slowest.Opening, opening);
    slowest.Megabytes = std::max(slowest.Megabytes, ResidentMegabytes());
    frames.clear();
  });
}

}  // namespace

int main(int count, char** names) {
  std::vector<std::filesystem::path> scripts;
  for (int i = 1; i < count; ++i) {
    if (names[i][0] != '-') scripts.push_back(std::filesystem::path("tools/tours") / (std::string(names[i]) + ".play"));
  }
  if (scripts.empty()) {
    for (const auto& file : std::filesystem::directory_iterator("tools/tours")) scripts.push_back(file.path());
    std::ranges::sort(scripts);
  }
  try {
    Slowest slowest;
    for (const auto& script : scripts) Measure(script, slowest);
    fmt::print(stderr, "{:.0f} MB at most\n", slowest.Megabytes);
    fmt::print("ratio Frames {:.2f}\nratio Opening {:.2f}\n", 1 / (30 * slowest.Frame.count()),
               0.3 / slowest.Opening.count());
    return 0;
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
