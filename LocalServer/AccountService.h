#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "LocalServer/HttpServer.h"
#include "LocalServer/Vault.h"

namespace LocalServer {

// The account service, for clients on this machine. It keeps the accounts in "Accounts.json". Tokens and credentials
// are recognised by their digests and never stored themselves.
class AccountService {
 public:
  struct GameAddress {
    std::string Host;
    std::uint16_t Port;
  };
  // Tells the game server whom to let in with which token, and learns where it is.
  using Grant = std::function<GameAddress(const std::string& uid, const std::string& token)>;

  AccountService(Vault& vault, Grant grant);
  ~AccountService();

  HttpAnswer Handle(const HttpRequest& request);

  std::vector<std::string> Uids() const;
  // The empty text for a token that nobody was given.
  std::string UidOfToken(const std::string& token) const;
  // To a social network.
  bool IsBound(const std::string& uid) const;

 private:
  using Account = nlohmann::json;

  HttpAnswer Answer(const HttpRequest& request);
  HttpAnswer Guest(const std::string& deviceId);
  HttpAnswer Register(const std::string& body);
  HttpAnswer Login(const std::string& body);
  HttpAnswer Game(const std::string& uid);
  HttpAnswer GetBindings(const Account& account) const;
  HttpAnswer Bind(Account& account, const std::string& body);

  std::string NewAccount();
  HttpAnswer SignIn(const std::string& uid);
  // The account for which the condition holds; the empty text when there is none.
  std::string Find(const std::function<bool(const Account& account)>& condition) const;
  std::string OwnerOf(const std::string& social, const std::string& socialId) const;
  void Save();

  Vault& _vault;
  const Grant _grant;
  const std::unique_ptr<nlohmann::json> _stored;
  nlohmann::json& _accounts = *_stored;  // by uid
  std::string _saved;                    // as the file has them
};

}  // namespace LocalServer
