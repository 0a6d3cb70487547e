#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>

#include "LocalServer/AccountService.h"
#include "LocalServer/FolderLock.h"
#include "LocalServer/GameServer.h"
#include "LocalServer/Players/UserRoom.h"
#include "LocalServer/WebService.h"

namespace LocalServer {

struct ServicesOptions {
  Framework::AddressFamily Family = Framework::AddressFamily::IPv4;
  std::uint16_t Port = 0;      // the port of the web services; 0 takes any free one
  std::uint16_t GamePort = 0;  // the port of the game server; 0 takes Port + 1, or any free one if Port is 0
  bool AllowsDeveloperMessages = false;
  std::optional<std::uint64_t> Seed = std::nullopt;  // gives every new player the same luck
  bool LogsMessages = false;
  const Framework::INow* Now = nullptr;  // a clock to use instead of the machine's
  std::string StartAt = {};              // where in the game new players start (LocalGame/NewPlayer.h)
  Framework::Bytes Configuration = {};   // a file to use instead of the built-in one (LocalGame/GameConfiguration.h)
};

// All services that the client needs, on this machine: the configuration, the accounts, the game server, and the
// collector of analytics. They keep their files in one folder, and do their work while Serve is called:
//
//   LocalServices services(folder, {.Seed = 7});
//   start the client with services.Url(), and call services.Serve() in each of its frames
//   services.Room.PlayerOf("player1").State()  // the state of the first player who has signed in
class LocalServices {
  const Engine::Files _files;
  const FolderLock _lock;
  Vault _vault;
  const Framework::RealNow _realNow;
  const Framework::Bytes _configuration;
  const std::unique_ptr<Zendrik::Shared::Metadata> _metadata;

 public:
  // Throws if other services are using the folder.
  explicit LocalServices(const std::filesystem::path& folder, const ServicesOptions& options = {});
  ~LocalServices();

  // The client adds the paths in WebService.h to this address.
  std::string Url() const { return Http.Url(); }
  // If there is nothing to do, waits up to this long.
  void Serve(int milliseconds = 0);
  // Nobody can play from five minutes before the maintenance until it is over. Pass std::nullopt to call it off
  // earlier.
  void AnnounceMaintenance(std::optional<WebService::Window> window);

  std::string StartAt;  // where in the game new players start from now on
  AccountService Accounts;
  UserRoom Room;
  GameServer Game;
  HttpServer Http;
  WebService Web;

 private:
  HttpAnswer Handle(const HttpRequest& request);
  void Push(const std::string& uid, const Framework::Bytes& payload) { Game.Push(uid, payload); }

  Framework::Subscription _pushes, _disconnections;
};

}  // namespace LocalServer
