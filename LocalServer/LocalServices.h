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
  std::uint16_t Port = 0;      // of the web services; 0 takes any that is free
  std::uint16_t GamePort = 0;  // 0 takes the one after Port, or any where that is 0
  bool AllowsDeveloperMessages = false;
  std::optional<std::uint64_t> Seed = std::nullopt;  // gives every new player the same luck
  bool LogsMessages = false;
  const Framework::INow* Now = nullptr;  // in place of the machine's clock
  std::string StartAt = {};              // where new players start: LocalGame/NewPlayer.h
  Framework::Bytes Configuration = {};   // a file in place of the built-in one: LocalGame/GameConfiguration.h
};

// Everything that the client talks to, on this machine, with its files in one folder. All of it runs inside Serve:
//
//   LocalServices services(folder, {.Seed = 7});
//   start the client with services.Url(), and call services.Serve() in each of its frames
//   services.Room.PlayerOf("player1").State()  // of the first who signs in, once they have
class LocalServices {
  const Engine::Files _files;
  const FolderLock _lock;
  Vault _vault;
  const Framework::RealNow _realNow;
  const Framework::Bytes _configuration;
  const std::unique_ptr<Zendrik::Shared::Metadata> _metadata;

 public:
  // Throws where other services are using the folder.
  explicit LocalServices(const std::filesystem::path& folder, const ServicesOptions& options = {});
  ~LocalServices();

  // Below it lie the paths of the WebService and the AccountService.
  std::string Url() const { return Http.Url(); }
  // Does what there is to do, and waits up to that long for more.
  void Serve(int milliseconds = 0);
  // Announces maintenance to everybody who is playing or starts the game later, until it is over. Pass std::nullopt to
  // call it off earlier.
  void AnnounceMaintenance(std::optional<WebService::Window> window);

  std::string StartAt;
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
