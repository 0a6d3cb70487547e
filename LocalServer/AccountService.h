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

// The ways to sign in to an account. Nothing here is a secret: device ids, tokens and credentials are stored as
// digests, by which the service recognises them.
struct Account {
  std::string Device = {};               // of the guest who made the account; empty if it was made by a social network
  std::vector<std::string> Tokens = {};  // a client gets one each time it signs in, and shows it from then on
  std::map<std::string, std::string> Bindings = {};  // the player's id at each social network
};

// Signs players in, and tells their clients where the game server is. Each account is stored in a file of its own, such
// as "player1.account". Older versions had all accounts in one file, "Accounts.json", which can still be read.
class AccountService {
 public:
  struct GameAddress {
    std::string Host;
    std::uint16_t Port;
  };
  // Allows a player to connect to the game server with this token, and returns the game server's address.
  using Grant = std::function<GameAddress(const std::string& uid, const std::string& token)>;

  static constexpr int MostNewInMinute = 100;  // new accounts in one minute

  AccountService(Vault& vault, const Framework::INow& now, Grant grant);

  HttpAnswer Handle(const HttpRequest& request);

  std::vector<std::string> Uids() const;
  std::string UidOfToken(const std::string& token) const;  // empty if no player has this token
  bool IsBound(const std::string& uid) const;              // to a social network

 private:
  HttpAnswer Answer(const HttpRequest& request);
  HttpAnswer Guest(const std::string& deviceId);
  HttpAnswer Register(const std::string& body);
  HttpAnswer Login(const std::string& body);
  HttpAnswer Game(const std::string& uid);
  HttpAnswer GetBindings(const Account& account) const;
  HttpAnswer Bind(const std::string& uid, const std::string& body);

  HttpAnswer SignUp(Account account);
  std::string FindFreeUid();
  HttpAnswer SignIn(const std::string& uid, Account account);
  void Store(const std::string& uid, Account account);
  std::string OwnerOf(const std::string& key) const;

  Vault& _vault;
  const Framework::INow& _now;
  const Grant _grant;
  std::map<std::string, Account> _accounts;              // by uid
  std::unordered_map<std::string, std::string> _owners;  // to whom a device, token or binding belongs: uids, by KeyOf
  std::size_t _nextNumber = 1;                           // for the next new player's uid, if it isn't taken
  std::int64_t _minute = 0;                              // the minute that _newInMinute counts, since 1970
  int _newInMinute = 0;                                  // how many accounts were made in that minute
};

}  // namespace LocalServer
