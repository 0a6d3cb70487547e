#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Local.Network/Commands/NetworkCommand.h"
#include "Orvane.Local.Network/SignIn/Tokens.h"

// The commands (Commands/NetworkCommand.h) that call the account service. Each command calls the service once, and
// always completes with a result, even if the call has failed. The texts of errors never contain tokens.
namespace Network {

struct GuestResult {
  enum Case { Success, Empty, OtherError };
  Case Kind;
  std::string Token = {};
  std::string Error = {};
};

struct RegisterResult {
  enum Case { Success, DatabaseConflict, OtherError };
  Case Kind;
  std::string Token = {};
  std::string Error = {};
};

// Right has the token, and Left has the error.
using LoginResult = Framework::IEither<std::string, std::string>;

struct GameRequestResult {
  enum Case { Success, DatabaseNotFound, InvalidData, OtherError };
  Case Kind;
  AuthData Grant = {};
  std::string Error = {};
};

// Right lists the ways in which the player can sign in to this account, each with the player's id at that service.
using GetBindingsResult = Framework::IEither<std::string, std::vector<std::pair<SocialType, std::string>>>;

struct BindResult {
  enum Case { Success, DatabaseConflict, OtherError };
  Case Kind;
  std::string Error = {};
};

namespace Commands {

// The account service recognises a guest by the id of the device.
class GuestCommand final : public NetworkCommand<GuestResult> {
 public:
  explicit GuestCommand(std::string deviceId) : _deviceId(std::move(deviceId)) {}

 private:
  Tools::AwaitModelTask<> Run(NetworkContext&, NetworkModel&, NetworkComponent&) override;

  std::string _deviceId;
};

// Makes an account for somebody who has signed in at another service. `info` proves this sign-in. If there is such an
// account already, the result is DatabaseConflict, and LoginCommand can get the token of the account.
class RegisterCommand final : public NetworkCommand<RegisterResult> {
 public:
  RegisterCommand(std::string deviceId, Framework::Http::AuthorizationInfo info, std::string metadata)
      : _deviceId(std::move(deviceId)), _info(std::move(info)), _metadata(std::move(metadata)) {}

 private:
  Tools::AwaitModelTask<> Run(NetworkContext&, NetworkModel&, NetworkComponent&) override;

  std::string _deviceId;
  Framework::Http::AuthorizationInfo _info;
  std::string _metadata;
};

class LoginCommand final : public NetworkCommand<LoginResult> {
 public:
  explicit LoginCommand(Framework::Http::AuthorizationInfo info) : _info(std::move(info)) {}

 private:
  Tools::AwaitModelTask<> Run(NetworkContext&, NetworkModel&, NetworkComponent&) override;

  Framework::Http::AuthorizationInfo _info;
};

// Gets the grant: the game server's address, and the token with which the player may connect there.
class GameCommand final : public NetworkCommand<GameRequestResult> {
 public:
  explicit GameCommand(std::string token) : _token(std::move(token)) {}

 private:
  Tools::AwaitModelTask<> Run(NetworkContext&, NetworkModel&, NetworkComponent&) override;

  std::string _token;
};

class GetBindingsCommand final : public NetworkCommand<GetBindingsResult> {
 public:
  explicit GetBindingsCommand(std::string token) : _token(std::move(token)) {}

 private:
  Tools::AwaitModelTask<> Run(NetworkContext&, NetworkModel&, NetworkComponent&) override;

  std::string _token;
};

// Connects another service to the present account, so that the player can also sign in by this service. `info` proves
// that the player has signed in there. The result is DatabaseConflict if that sign-in belongs to another account.
class BindCommand final : public NetworkCommand<BindResult> {
 public:
  BindCommand(std::string token, Framework::Http::AuthorizationInfo info, std::string metadata)
      : _token(std::move(token)), _info(std::move(info)), _metadata(std::move(metadata)) {}

 private:
  Tools::AwaitModelTask<> Run(NetworkContext&, NetworkModel&, NetworkComponent&) override;

  std::string _token;
  Framework::Http::AuthorizationInfo _info;
  std::string _metadata;
};

}  // namespace Commands
}  // namespace Network
