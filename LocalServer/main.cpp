#include <fmt/format.h>

#include <atomic>
#include <charconv>
#include <csignal>
#include <cstdio>
#include <optional>
#include <string_view>

#include "LocalServer/AccountService.h"
#include "LocalServer/GameServer.h"

namespace {

using namespace LocalServer;

constexpr const char* Usage =
    "local-server [--port N] [--data FOLDER]\n"
    "  --port N        where the account service listens, 8080 if not given; the game server takes the next port\n"
    "  --data FOLDER   where the accounts are kept, \"local-server-data\" if not given\n";

struct Arguments {
  std::uint16_t Port = 8080;
  std::filesystem::path Data = "local-server-data";
};

std::optional<Arguments> Parse(int count, char** texts) {
  Arguments arguments;
  for (int i = 1; i < count; i += 2) {
    const std::string_view name = texts[i];
    if (i + 1 == count) return std::nullopt;
    const std::string_view value = texts[i + 1];
    if (name == "--port") {
      const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), arguments.Port);
      if (error != std::errc() || end != value.data() + value.size() || arguments.Port == 65535) return std::nullopt;
    } else if (name == "--data") {
      arguments.Data = value;
    } else {
      return std::nullopt;
    }
  }
  return arguments;
}

std::atomic<bool> hasToEnd = false;

}  // namespace

int main(int count, char** texts) {
  const std::optional<Arguments> arguments = Parse(count, texts);
  if (!arguments) {
    std::fputs(Usage, stderr);
    return 2;
  }

  GameServer game(
      [](const std::string&, const std::string&, Framework::BinaryReadStream&) -> Framework::Reply {
        return Framework::Left(Framework::StringValue("error"));  // it lets players in, and knows no messages yet
      },
      Framework::AddressFamily::IPv4, static_cast<std::uint16_t>(arguments->Port + 1));
  const Engine::Files files(arguments->Data);
  AccountService accounts(files, [&](const std::string& uid, const std::string& token) {
    game.Grant(uid, token);
    return AccountService::GameAddress{"127.0.0.1", game.Port()};
  });
  HttpServer http([&](const HttpRequest& request) { return accounts.Handle(request); }, arguments->Port);

  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { hasToEnd = true; });
  fmt::print("Accounts at {}, game server at port {}\n", http.Url(), game.Port());
  std::fflush(stdout);
  while (!hasToEnd) {
    http.Serve();
    game.Serve(1);
  }
}
