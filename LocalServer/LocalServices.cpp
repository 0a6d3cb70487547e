/*
 * Builds the local services, wires them together and gives them their turns. Accounts grant tokens
 * to the game server, the room handles the game server's messages, and web requests pass through
 * Handle until a service answers. The owner has to call Serve again and again: it ends expired
 * maintenance, serves each service once, and may then sleep until there is work for the next call.
 */
#include "LocalServer/LocalServices.h"

#include <fmt/format.h>
#include <poll.h>

#include <algorithm>

#include "Engine/Log/Log.h"
#include "LocalGame/GameConfiguration.h"
#include "LocalGame/NewPlayer.h"

namespace LocalServer {
namespace {

Framework::Bytes ConfigurationOf(const ServicesOptions& options) {
  if (!options.Configuration.empty()) return options.Configuration;
  const auto builtIn = Zendrik::LocalGame::ConfigurationFile();
  return {builtIn.begin(), builtIn.end()};
}

// With Port 8080 and GamePort 0, the game server gets 8081. Port 65535 wraps to 0, the same value
// as when neither port is given.
std::uint16_t GamePortOf(const ServicesOptions& options) {
  const bool isPortAfterWebPort = options.GamePort == 0 && options.Port != 0;
  return isPortAfterWebPort ? static_cast<std::uint16_t>(options.Port + 1) : options.GamePort;
}

}  // namespace

// Members are initialized in the order of the header. The folder is locked before the vault is
// made. The callback of Accounts uses Game, which is constructed later, so it must not run before
// then. The subscriptions come last and are therefore destroyed before the Room and the Game they
// connect.
LocalServices::LocalServices(const std::filesystem::path& folder, const ServicesOptions& options)
    : _files(folder),
      _lock(folder),
      _vault(_files),
      _configuration(ConfigurationOf(options)),
      _metadata(Zendrik::LocalGame::ReadConfiguration(_configuration)),
      StartAt(options.StartAt),
      Accounts(_vault, options.Now ? *options.Now : _realNow,
               [this, family = options.Family](const std::string& uid, const std::string& token) {
                 // The game server knows the token before the client gets the address.
                 Game.Grant(uid, token);
                 const bool isIPv6 = family == Framework::AddressFamily::IPv6;
                 return AccountService::GameAddress{isIPv6 ? "::1" : "127.0.0.1", Game.Port()};
               }),
      Room({.Vault = _vault,
            .Accounts = Accounts,
            .Metadata = *_metadata,
            .Now = options.Now ? *options.Now : _realNow,
            .StartAt = StartAt,
            .AllowsDeveloperMessages = options.AllowsDeveloperMessages,
            .Seed = options.Seed,
            .LogsMessages = options.LogsMessages}),
      Game([this](const std::string& uid, const std::string& type,
                  Framework::BinaryReadStream& fields) { return Room.Handle(uid, type, fields); },
           options.Family, GamePortOf(options)),
      Http(std::bind_front(&LocalServices::Handle, this), options.Port, options.Family),
      Web(_files, Http, _configuration),
      _pushes(Room.Pushed.Listen(Framework::On<&LocalServices::Push>(this))),
      _disconnections(Game.Disconnected.Listen(Framework::On<&UserRoom::OnDisconnected>(&Room))) {
  Zendrik::LocalGame::CheckStartPoint(*_metadata, StartAt);
}

LocalServices::~LocalServices() = default;

void LocalServices::Serve(int milliseconds) {
  // Nobody can play again until the announcement is taken back.
  const std::optional<WebService::Window>& maintenance = Web.Maintenance;
  const bool isMaintenanceOver = maintenance && Room.Now() >= maintenance->Start + maintenance->Duration;
  if (isMaintenanceOver) AnnounceMaintenance(std::nullopt);

  Http.Serve();
  // Whatever Room pushes here is handed to Game before Game has its turn below.
  Room.Serve();
  Game.Serve();
  if (milliseconds == 0) return;

  // Wait until something arrives, or until a service has to do something by itself (RestTime).
  pollfd sources[] = {{Http.Socket(), POLLIN, 0}, {Game.Socket(), POLLIN, 0}};
  // Between 1 and TickMs: if TickMs were 1000, a time of 12,300 would leave 700.
  const auto untilNextTick = static_cast<int>(UserRoom::TickMs - Room.Now() % UserRoom::TickMs);
  // This only waits. What arrives meanwhile is answered by the next call of Serve.
  poll(sources, 2, std::min({milliseconds, untilNextTick, Http.RestTime(), Game.RestTime()}));
}

// Those who start the game hear of it from the web service, and those who are playing from the game server.
void LocalServices::AnnounceMaintenance(std::optional<WebService::Window> window) {
  Web.Maintenance = window;
  Room.AnnounceRestart(window ? window->Start : 0);  // 0 calls it off
}

// Web and Room return nothing for requests they leave to others, so Accounts has to come last: its
// answer is final.
HttpAnswer LocalServices::Handle(const HttpRequest& request) {
  try {
    std::optional<HttpAnswer> answer = Web.Handle(request);
    if (!answer) answer = Room.Handle(request);
    return answer ? std::move(*answer) : Accounts.Handle(request);
  } catch (const std::exception& error) {
    Engine::Log::Error(fmt::format("A web request can't be served: {}", error.what()));
    return {500, ""};
  }
}

}  // namespace LocalServer
