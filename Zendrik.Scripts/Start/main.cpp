#include <fmt/format.h>

#include <charconv>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <optional>
#include <string_view>

#include "Engine/Application/Application.h"

namespace {

constexpr const char* Usage =
    "zendrik [--frames N] [--data FOLDER] [--content FOLDER]\n"
    "  --frames N         ends after N frames, run without a clock\n"
    "  --data FOLDER      where files and preferences are kept\n"
    "  --content FOLDER   the authored content, \"Content\" if not given\n";

struct Arguments {
  std::optional<int> Frames = std::nullopt;
  std::filesystem::path Data;
  std::filesystem::path Content = "Content";
};

std::filesystem::path DefaultDataFolder() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return std::filesystem::path(data) / "zendrik";
  if (const char* home = std::getenv("HOME"); home && *home) {
    return std::filesystem::path(home) / ".local" / "share" / "zendrik";
  }
  return std::filesystem::absolute("zendrik-data");
}

std::optional<Arguments> Parse(int count, char** texts) {
  Arguments arguments{.Data = DefaultDataFolder()};
  for (int i = 1; i < count; i += 2) {
    const std::string_view name = texts[i];
    if (i + 1 == count) return std::nullopt;
    const std::string_view value = texts[i + 1];
    if (name == "--frames") {
      const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), arguments.Frames.emplace());
      if (error != std::errc() || end != value.data() + value.size() || *arguments.Frames < 0) return std::nullopt;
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

}  // namespace

int main(int count, char** texts) {
  const std::optional<Arguments> arguments = Parse(count, texts);
  if (!arguments) {
    std::fputs(Usage, stderr);
    return 2;
  }

  Engine::Application application({arguments->Data, arguments->Content});
  HandleStops([](int) { Engine::FrameLoop::Current().Quit(); });
  Engine::Log::Message("Started.");
  application.Assets().OpenScene("Start");
  if (arguments->Frames) {
    application.Run(*arguments->Frames);
  } else {
    application.Run();
  }
  HandleStops(SIG_DFL);
  Engine::Log::Message(fmt::format("Ended after {} frames.", Engine::Time::Frame()));
}
