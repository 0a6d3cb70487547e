#pragma once

#include <string>

#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Local.Network/Commands/NetworkCommand.h"
#include "Orvane.Local.Network/SignIn/Tokens.h"

// The commands (Commands/NetworkCommand.h) that store the player's token on this device.
namespace Network {

// Right means success, and Left says what went wrong.
using SaveTokenResult = Framework::IEither<std::string, Framework::Unit>;
using DeleteTokenResult = Framework::IEither<std::string, Framework::Unit>;

namespace Commands {

// The result is empty if no token is stored, or if it can't be read.
class LoadTokenCommand final : public NetworkCommand<Token> {
 public:
  explicit LoadTokenCommand(std::string key) : _key(std::move(key)) {}

 private:
  Tools::AwaitModelTask<> Run(NetworkContext&, NetworkModel&, NetworkComponent&) override;

  std::string _key;
};

class SaveTokenCommand final : public NetworkCommand<SaveTokenResult> {
 public:
  SaveTokenCommand(std::string key, ValidToken token) : _key(std::move(key)), _token(std::move(token)) {}

 private:
  Tools::AwaitModelTask<> Run(NetworkContext&, NetworkModel&, NetworkComponent&) override;

  std::string _key;
  ValidToken _token;
};

class DeleteTokenCommand final : public NetworkCommand<DeleteTokenResult> {
 public:
  explicit DeleteTokenCommand(std::string key) : _key(std::move(key)) {}

 private:
  Tools::AwaitModelTask<> Run(NetworkContext&, NetworkModel&, NetworkComponent&) override;

  std::string _key;
};

}  // namespace Commands
}  // namespace Network
