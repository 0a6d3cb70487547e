#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Local.Network/Commands/NetworkCommand.h"
#include "Orvane.Local.Network/SignIn/Tokens.h"

// The calls of the account service. Each ends with one of its results, whatever the service answers; none is repeated
// here. Errors are texts without tokens.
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

// The token, or the error.
using LoginResult = Framework::IEither<std::string, std::string>;

struct GameRequestResult {
  enum Case { Success, DatabaseNotFound, InvalidData, OtherError };
  Case Kind;
  AuthData Grant = {};
  std::string Error = {};
};

// The kinds of sign-in that belong to the account, with the user's id there; or the error.
using GetBindingsResult = Framework::IEither<std::string, std::vector<std::pair<SocialType, std::string>>>;

struct BindResult {
  enum Case { Success, DatabaseConflict, OtherError };
  Case Kind;
  std::string Error = {};
};

namespace Commands {

class GuestCommand final : public NetworkCommand<GuestResult> {
 public:
  explicit GuestCommand(std::string deviceId) : _deviceId(std::move(deviceId)) {}

 private:
  Tools::AwaitModelTask<> Run(NetworkContext&, NetworkModel&, NetworkComponent&) override;

  std::string _deviceId;
};

// Makes an account for the credential; a conflict when there is one already.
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

// Asks for the grant with which the player may enter the game server.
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

// Adds the credential to the account; a conflict when it belongs to another.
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
