#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "LocalServer/HttpServer.h"
#include "LocalServer/Vault.h"
#include "Orvane.Framework/Time/Now.h"

namespace LocalServer {

struct Account {
  std::string Device;
  std::vector<std::string> Tokens;
  std::map<std::string, std::string> Bindings;  // ids by social network
};

// The account service, for clients on this machine. It keeps each account in a file of its own, "player1.account";
// those of older versions stand together in "Accounts.json". Tokens and credentials are recognised by their digests and
// never stored themselves.
class AccountService {
 public:
  struct GameAddress {
    std::string Host;
    std::uint16_t Port;
  };
  // Tells the game server whom to let in with which token, and learns where it is.
  using Grant = std::function<GameAddress(const std::string& uid, const std::string& token)>;

  static constexpr int MostNewInMinute = 100;

  AccountService(Vault& vault, const Framework::INow& now, Grant grant);

  HttpAnswer Handle(const HttpRequest& request);

  std::vector<std::string> Uids() const;
  // The empty text for a token that nobody was given.
  std::string UidOfToken(const std::string& token) const;
  // To a social network.
  bool IsBound(const std::string& uid) const;

 private:
  HttpAnswer Answer(const HttpRequest& request);
  HttpAnswer Guest(const std::string& deviceId);
  HttpAnswer Register(const std::string& body);
  HttpAnswer Login(const std::string& body);
  HttpAnswer Game(const std::string& uid);
  HttpAnswer GetBindings(const Account& account) const;
  HttpAnswer Bind(const std::string& uid, const std::string& body);

  HttpAnswer SignUp(Account account);
  HttpAnswer SignIn(const std::string& uid, Account account);
  void Store(const std::string& uid, Account account);
  // The empty text when there is none.
  std::string OwnerOf(const std::string& key) const;

  Vault& _vault;
  const Framework::INow& _now;
  const Grant _grant;
  std::map<std::string, Account> _accounts;              // by uid
  std::unordered_map<std::string, std::string> _owners;  // uids, by all that an account is known by
  std::size_t _nextNumber = 1;
  std::int64_t _minute = 0;
  int _newInMinute = 0;
};

}  // namespace LocalServer
