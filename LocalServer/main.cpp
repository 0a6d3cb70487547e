#include <fmt/format.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <cstdio>
#include <optional>

#include "Engine/Application/CommandLine.h"
#include "Engine/Log/Crashes.h"
#include "Engine/Log/Log.h"
#include "Engine/Storage/Flushing.h"
#include "LocalGame/GameConfiguration.h"
#include "LocalGame/NewPlayer.h"
#include "LocalServer/BadNetwork.h"
#include "LocalServer/LocalServices.h"

namespace {

using namespace LocalServer;
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr const char* Usage = R"(local-server [OPTION]...
Runs all services that the client talks to, on this machine. It prints the address for the client's --services.
./run passes --port 0, and as --data the folder Services/ of the saved game.
  --data FOLDER           keeps accounts, players and analytics here; "local-server-data" if not given
  --configuration FILE    uses these rules instead of the built-in ones: a .gz file that
                          build/release/tools/compile-configuration has written
  --port N                the port of the web services, 8080 if not given. The game server takes the next one.
                          0 takes free ports for both
  --ipv6                  listens on ::1 instead of 127.0.0.1
  --parent PID            ends when the process that has started it ends; PID is its number
  --developer             accepts developers' messages, with which one can cheat
  --seed N                gives every new player the same luck
  --start-at NAME         new players start further on: board, board+pvp, everything, or a story step's id
  --log-messages          prints each message that was run
  --client-version N      tells clients of other versions to update; 1 if not given
  --maintenance-in S      announces an hour of maintenance that begins in S seconds. The game closes 5 minutes before.
                          While the server runs, SIGUSR1 begins maintenance at once, and SIGUSR2 calls it off
A bad day:
  --bad-line              loses a third of the datagrams that it sends; others arrive twice or late
  --cut-every MS          cuts all connections every MS milliseconds
  --refuse-with TEXT      refuses everybody who signs in to the game server, with this text
  --answer-after MS       delays the game server's answers
  --web-status N          answers every web request with this status and an error page
  --web-answer-after MS   delays the answers to web requests
  --web-half              cuts the connection in the middle of each answer to a web request
)";

struct Arguments {
  std::filesystem::path Data = "local-server-data";
  ServicesOptions Services{.Port = 8080};
  bool IsIPv6 = false, HasBadLine = false, AnswersHalf = false;
  std::optional<std::string> RefuseWith;
  std::optional<int> Port, Parent, Seed, ClientVersion, MaintenanceIn, CutEvery, AnswerAfter, WebStatus, WebAnswerAfter;
};

// Returns nothing if the arguments are wrong.
std::optional<Arguments> Parse(int count, char** words) {
  Arguments parsed;
  std::optional<std::filesystem::path> configuration;
  const bool areKnown = Engine::TryReadOptions(count, words,
                                               {{"--data", parsed.Data},
                                                {"--configuration", configuration},
                                                {"--port", parsed.Port},
                                                {"--ipv6", parsed.IsIPv6},
                                                {"--parent", parsed.Parent},
                                                {"--developer", parsed.Services.AllowsDeveloperMessages},
                                                {"--seed", parsed.Seed},
                                                {"--start-at", parsed.Services.StartAt},
                                                {"--log-messages", parsed.Services.LogsMessages},
                                                {"--client-version", parsed.ClientVersion},
                                                {"--maintenance-in", parsed.MaintenanceIn},
                                                {"--bad-line", parsed.HasBadLine},
                                                {"--cut-every", parsed.CutEvery},
                                                {"--refuse-with", parsed.RefuseWith},
                                                {"--answer-after", parsed.AnswerAfter},
                                                {"--web-status", parsed.WebStatus},
                                                {"--web-answer-after", parsed.WebAnswerAfter},
                                                {"--web-half", parsed.AnswersHalf}});
  constexpr int highestPort = 65535;  // the game server's, which comes after that of the web services
  if (!areKnown || parsed.Port >= highestPort) return std::nullopt;

  if (configuration) {
    const std::string file = Engine::ReadWholeFile(*configuration);
    parsed.Services.Configuration.assign(file.begin(), file.end());
  }
  if (parsed.Port) parsed.Services.Port = static_cast<std::uint16_t>(*parsed.Port);
  if (parsed.IsIPv6) parsed.Services.Family = Framework::AddressFamily::IPv6;
  parsed.Services.Seed = parsed.Seed;
  return parsed;
}

// Announces an hour of maintenance that begins in this many seconds.
void BeginMaintenanceIn(LocalServices& services, std::int64_t seconds) {
  services.AnnounceMaintenance(WebService::Window{.Start = services.Room.Now() + 1000 * seconds});
}

// Applies those of the program's arguments that can only be set once the services exist.
void SetUp(LocalServices& services, const Arguments& arguments) {
  if (arguments.ClientVersion) services.Web.ClientVersion = *arguments.ClientVersion;
  if (arguments.MaintenanceIn) BeginMaintenanceIn(services, *arguments.MaintenanceIn);
  services.Game.RefuseWith = arguments.RefuseWith;
  services.Game.AnswerAfter = 1ms * arguments.AnswerAfter.value_or(0);
  if (arguments.WebStatus) services.Http.AnswerWith = {*arguments.WebStatus, "<html>Something went wrong.</html>"};
  services.Http.AnswerAfter = 1ms * arguments.WebAnswerAfter.value_or(0);
  services.Http.AnswersHalf = arguments.AnswersHalf;  // cuts each answer in the middle
}

// Returns where new players start. Throws if --start-at names a place that the rules don't have.
std::string StartPointOf(const ServicesOptions& options) {
  using namespace Zendrik::LocalGame;
  if (options.StartAt.empty()) return {};
  const auto metadata = options.Configuration.empty() ? LoadConfiguration() : ReadConfiguration(options.Configuration);
  return StartPointToPlayFrom(*metadata, options.StartAt);
}

// Signals set these variables, and Run looks at them.
std::atomic<bool> hasToEnd = false;
std::atomic<int> maintenanceSignal = 0;  // the last SIGUSR1 or SIGUSR2; 0 if it was obeyed

// From now on, Ctrl-C ends the server, and two more signals begin maintenance and call it off (see Usage).
void HandleSignals() {
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { hasToEnd = true; });
  for (const int signal : {SIGUSR1, SIGUSR2}) std::signal(signal, [](int number) { maintenanceSignal = number; });
  // Another program may read the server's address from its output, and then close the pipe. Further output must not end
  // the server.
  std::signal(SIGPIPE, SIG_IGN);
  // When a file reaches the limit of `ulimit -f`, only the writing fails.
  std::signal(SIGXFSZ, SIG_IGN);
}

// Does what the last signal has asked for: SIGUSR1 begins maintenance, and SIGUSR2 calls it off.
void ObeyMaintenanceSignal(LocalServices& services) {
  const int signal = maintenanceSignal.exchange(0);
  if (signal == SIGUSR1) BeginMaintenanceIn(services, 0);
  if (signal == SIGUSR2) services.AnnounceMaintenance(std::nullopt);
}

// Returns whether the process that has started the server has ended (--parent). The server then has another parent
// process.
bool HasParentEnded(const Arguments& arguments) {
  return arguments.Parent && getppid() != *arguments.Parent;
}

// Runs the services until a signal or the end of the parent process ends them.
void Run(const Arguments& arguments) {
  HandleSignals();
  std::optional<BadNetwork> badLine;  // as long as there is one, datagrams get lost
  if (arguments.HasBadLine) badLine.emplace(std::random_device()());

  ServicesOptions options = arguments.Services;
  options.StartAt = StartPointOf(options);  // where in the game new players begin (--start-at)
  LocalServices services(arguments.Data, options);
  SetUp(services, arguments);
  Engine::WhileFilesWait = [&] { services.Game.KeepAlive(); };  // a busy disk may take seconds to write a file

  // Print the address at once, because another program may wait for it.
  fmt::print("{}\n", services.Url());
  std::fflush(stdout);

  auto lastCut = Clock::now();
  while (!hasToEnd && !HasParentEnded(arguments)) {
    // Serve must return soon, because only this loop notices that the parent process has ended (--parent), and cuts the
    // connections (--cut-every). If a signal comes, Serve returns at once.
    const int longestWaitMs = arguments.CutEvery ? 1 : 100;
    services.Serve(longestWaitMs);
    ObeyMaintenanceSignal(services);

    // With --cut-every, all connections are cut again and again, to test what the clients do then.
    const bool isCutDue = arguments.CutEvery && Clock::now() - lastCut >= 1ms * *arguments.CutEvery;
    if (isCutDue) {
      services.Game.Cut();
      lastCut = Clock::now();
    }
  }
  Engine::WhileFilesWait = nullptr;
}

}  // namespace

// Runs the server until it is told to end. Returns 0 then, 1 after an error such as a taken port, and 2 if the
// arguments are wrong.
int main(int count, char** texts) {
  Engine::PrintCrashes();
  try {
    const std::optional<Arguments> arguments = Parse(count, texts);
    if (!arguments) return Engine::ExplainUsage(Usage, count, texts);
    Run(*arguments);
  } catch (const std::exception& error) {
    if (!Engine::IsMessageForUser(error)) throw;  // a mistake in the code counts as a crash
    Engine::Log::Message(fmt::format("local-server: {}", error.what()));
    return 1;
  }
}
