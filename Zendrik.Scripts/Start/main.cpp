/*
 * Runs the game from the command line and turns the outcome into an exit status: 0 for a normal
 * end, 1 for an exception, 2 for arguments that can't be read. The parsed arguments choose one of
 * three ways to play: the steps of a script, a fixed number of frames, or a window with sound.
 * Each way opens the first scene only after its own set-up.
 */
#include <fmt/format.h>

#include <charconv>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <optional>
#include <string_view>

#include "Engine.Devices/Sound/Speakers.h"
#include "Engine.Devices/Window/Photographer.h"
#include "Engine.Devices/Window/Window.h"
#include "Engine/Application/Application.h"
#include "Engine/Play/Player.h"

namespace {

constexpr const char* Usage =
    "zendrik [--frames N | --script FILE] [--data FOLDER] [--content FOLDER]\n"
    "  --frames N         ends after N frames, run without a clock or a window\n"
    "  --script FILE      plays by the steps of the file, without a clock or a window\n"
    "  --data FOLDER      where files and preferences are kept\n"
    "  --content FOLDER   the authored content, \"Content\" if not given\n";

struct Arguments {
  std::optional<int> Frames = std::nullopt;
  std::optional<std::filesystem::path> Script = std::nullopt;
  std::filesystem::path Data;
  std::filesystem::path Content = "Content";
};

// An empty variable counts as unset. With only HOME=/home/me, the folder is
// /home/me/.local/share/zendrik.
std::filesystem::path DefaultDataFolder() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return std::filesystem::path(data) / "zendrik";
  if (const char* home = std::getenv("HOME"); home && *home) {
    return std::filesystem::path(home) / ".local" / "share" / "zendrik";
  }
  return std::filesystem::absolute("zendrik-data");
}

std::optional<Arguments> Parse(int count, char** texts) {
  Arguments arguments{.Data = DefaultDataFolder()};
  // Names and values come in pairs, so a name without a value is refused. If an option is
  // repeated, its last value wins.
  for (int i = 1; i < count; i += 2) {
    const std::string_view name = texts[i];
    if (i + 1 == count) return std::nullopt;
    const std::string_view value = texts[i + 1];
    if (name == "--frames") {
      const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), arguments.Frames.emplace());
      // The whole value has to be a number: for "12x", parsing stops at the x, before the end, and
      // the value is refused.
      if (error != std::errc() || end != value.data() + value.size() || *arguments.Frames < 0) return std::nullopt;
    } else if (name == "--script") {
      arguments.Script = value;
    } else if (name == "--data") {
      arguments.Data = value;
    } else if (name == "--content") {
      arguments.Content = value;
    } else {
      return std::nullopt;
    }
  }
  return arguments;
}

void HandleStops(void (*handler)(int)) {
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, handler);
}

void Start(Engine::Application& application) {
  Engine::Log::Message("Started.");
  application.Assets().OpenScene("Start");
}

void Play(Engine::Application& application, const std::filesystem::path& script) {
  const std::string steps = Engine::ReadWholeFile(script);
  Engine::Photographer photographer;
  Engine::Player player;
  player.Pause = std::chrono::milliseconds(1);
  // The callback refers to `photographer`, which is declared before `player` and so outlives it.
  player.TakePicture = [&](const std::filesystem::path& file) { photographer.Take().SaveAsPng(file); };
  Start(application);
  player.Run(steps);
}

void Run(Engine::Application& application, const Arguments& arguments) {
  // A script takes precedence over --frames, and leaves the signals as they are.
  if (arguments.Script) return Play(application, *arguments.Script);
  HandleStops([](int) { Engine::FrameLoop::Current().Quit(); });
  if (arguments.Frames) {
    Start(application);
    return application.Run(*arguments.Frames);
  }
  // Both exist before the first scene opens, and are destroyed before the application.
  const Engine::Window window(application, "Zendrik");
  const Engine::Speakers speakers;
  Start(application);
  application.Run();
}

}  // namespace

int main(int count, char** texts) {
  const std::optional<Arguments> arguments = Parse(count, texts);
  if (!arguments) {
    std::fputs(Usage, stderr);
    return 2;
  }

  Engine::Application application({arguments->Data, arguments->Content});
  int status = 0;
  try {
    Run(application, *arguments);
    Engine::Log::Message(fmt::format("Ended after {} frames.", Engine::Time::Frame()));
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    status = 1;
  }
  // The application is still to be destroyed. From here on, a signal no longer calls into its
  // frame loop.
  HandleStops(SIG_DFL);
  return status;
}
