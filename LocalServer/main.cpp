#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <charconv>
#include <csignal>
#include <cstdio>
#include <optional>
#include <string_view>

#include "Engine/Log/Crashes.h"
#include "LocalGame/GameConfiguration.h"
#include "LocalGame/NewPlayer.h"
#include "LocalServer/BadNetwork.h"
#include "LocalServer/LocalServices.h"

namespace {

using namespace LocalServer;
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr const char* Usage = R"(local-server [OPTION]...
All that the client talks to, on this machine. It prints the address for the client's --services.
  --data FOLDER           where accounts, players and analytics are kept, "local-server-data" if not given
  --configuration FILE    other rules than the built-in ones, as build/release/tools/compile-configuration writes them to a .gz
  --port N                of the web services, 8080 if not given; the game server takes the next. 0 takes free ones
  --ipv6                  listens at ::1 instead of 127.0.0.1
  --parent PID            ends when that process, which has started it, has ended
  --developer             accepts developers' messages
  --seed N                gives every new player the same luck
  --start-at NAME         new players start further on: board, everything, or a story step's id
  --log-messages          prints each message that was run
  --client-version N      serves this version instead of 1: other clients are told to update
  --maintenance-in S      announces an hour of maintenance that begins in S seconds.
                          While it runs, SIGUSR1 begins one at once, and SIGUSR2 calls it off
A bad day:
  --bad-line              loses a third of the datagrams that it sends; others go twice or late
  --cut-every MS          ends all connections so often
  --refuse-with TEXT      the game server's answer to everybody who signs in
  --answer-after MS       delays the game server's answers
  --web-status N          answers every web request with this status and an error page
  --web-answer-after MS   delays the web's answers
  --web-half              cuts the line in the middle of each of them
)";

struct Arguments {
  std::filesystem::path Data = "local-server-data";
  ServicesOptions Services{.Port = 8080};
  bool IsIPv6 = false, HasBadLine = false, AnswersHalf = false;
  std::optional<std::string> RefuseWith;
  std::optional<int> Port, Parent, Seed, ClientVersion, MaintenanceIn, CutEvery, AnswerAfter, WebStatus, WebAnswerAfter;
};

template <class Target, std::size_t Count>
Target* FindOption(const std::pair<std::string_view, Target*> (&options)[Count], std::string_view name) {
  const auto found = std::ranges::find(options, name, &std::pair<std::string_view, Target*>::first);
  return found == std::end(options) ? nullptr : found->second;
}

std::optional<Arguments> Parse(int count, char** texts) {
  Arguments parsed;
  const std::pair<std::string_view, bool*> flags[] = {
      {"--ipv6", &parsed.IsIPv6},
      {"--developer", &parsed.Services.AllowsDeveloperMessages},
      {"--log-messages", &parsed.Services.LogsMessages},
      {"--bad-line", &parsed.HasBadLine},
      {"--web-half", &parsed.AnswersHalf},
  };
  const std::pair<std::string_view, std::optional<int>*> numbers[] = {
      {"--port", &parsed.Port},
      {"--parent", &parsed.Parent},
      {"--seed", &parsed.Seed},
      {"--client-version", &parsed.ClientVersion},
      {"--maintenance-in", &parsed.MaintenanceIn},
      {"--cut-every", &parsed.CutEvery},
      {"--answer-after", &parsed.AnswerAfter},
      {"--web-status", &parsed.WebStatus},
      {"--web-answer-after", &parsed.WebAnswerAfter},
  };
  for (int i = 1; i < count; ++i) {
    const std::string_view name = texts[i];
    if (bool* flag = FindOption(flags, name)) {
      *flag = true;
      continue;
    }
    if (++i == count) return std::nullopt;
    const std::string_view value = texts[i];
    if (std::optional<int>* number = FindOption(numbers, name)) {
      const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number->emplace());
      if (error != std::errc() || end != value.data() + value.size() || **number < 0) return std::nullopt;
    } else if (name == "--data") {
      parsed.Data = value;
    } else if (name == "--configuration") {
      const std::string file = Engine::ReadWholeFile(value);
      parsed.Services.Configuration.assign(file.begin(), file.end());
    } else if (name == "--start-at") {
      parsed.Services.StartAt = value;
    } else if (name == "--refuse-with") {
      parsed.RefuseWith = value;
    } else {
      return std::nullopt;
    }
  }
  if (parsed.Port >= 65535) return std::nullopt;
  if (parsed.Port) parsed.Services.Port = static_cast<std::uint16_t>(*parsed.Port);
  if (parsed.IsIPv6) parsed.Services.Family = Framework::AddressFamily::IPv6;
  parsed.Services.Seed = parsed.Seed;
  return parsed;
}

void BeginMaintenanceIn(LocalServices& services, std::int64_t seconds) {
  services.AnnounceMaintenance(WebService::Window{services.Room.Now() + 1000 * seconds});
}

void SetUp(LocalServices& services, const Arguments& arguments) {
  if (arguments.ClientVersion) services.Web.ClientVersion = *arguments.ClientVersion;
  if (arguments.MaintenanceIn) BeginMaintenanceIn(services, *arguments.MaintenanceIn);
  services.Game.RefuseWith = arguments.RefuseWith;
  services.Game.AnswerAfter = 1ms * arguments.AnswerAfter.value_or(0);
  if (arguments.WebStatus) services.Http.AnswerWith = {*arguments.WebStatus, "<html>Something went wrong.</html>"};
  services.Http.AnswerAfter = 1ms * arguments.WebAnswerAfter.value_or(0);
  services.Http.AnswersHalf = arguments.AnswersHalf;
}

std::atomic<bool> hasToEnd = false;
std::atomic<int> maintenanceSignal = 0;

std::string StartPointOf(const ServicesOptions& options) {
  using namespace Zendrik::LocalGame;
  if (options.StartAt.empty()) return {};
  const auto metadata = options.Configuration.empty() ? LoadConfiguration() : ReadConfiguration(options.Configuration);
  return StartPointToPlayFrom(*metadata, options.StartAt);
}

void Run(const Arguments& arguments) {
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { hasToEnd = true; });
  for (const int signal : {SIGUSR1, SIGUSR2}) std::signal(signal, [](int number) { maintenanceSignal = number; });
  std::signal(SIGPIPE, SIG_IGN);  // whoever has read the address may have stopped reading

  std::optional<BadNetwork> badLine;
  if (arguments.HasBadLine) badLine.emplace(std::random_device()());
  ServicesOptions options = arguments.Services;
  options.StartAt = StartPointOf(options);
  LocalServices services(arguments.Data, options);
  SetUp(services, arguments);
  fmt::print("{}\n", services.Url());
  std::fflush(stdout);

  for (auto lastCut = Clock::now(); !hasToEnd && (!arguments.Parent || getppid() == *arguments.Parent);) {
    // A signal ends the wait, but neither the parent's end nor the time for a cut does.
    services.Serve(arguments.CutEvery ? 1 : 100);
    const int signal = maintenanceSignal.exchange(0);
    if (signal == SIGUSR1) BeginMaintenanceIn(services, 0);
    if (signal == SIGUSR2) services.AnnounceMaintenance(std::nullopt);
    if (arguments.CutEvery && Clock::now() - lastCut >= 1ms * *arguments.CutEvery) {
      services.Game.Cut();
      lastCut = Clock::now();
    }
  }
}

}  // namespace

int main(int count, char** texts) {
  Engine::PrintCrashes();
  try {
    const std::optional<Arguments> arguments = Parse(count, texts);
    if (!arguments) {
      std::fputs(Usage, stderr);
      return 2;
    }
    Run(*arguments);
  } catch (const std::logic_error&) {
    throw;  // a mistake in the code, such as a wrong index: it counts as a crash
  } catch (const std::exception& error) {
    fmt::print(stderr, "local-server: {}\n", error.what());
    return 1;
  }
}
