#pragma once

#include <string>
#include <vector>

#include "Orvane.Framework/Http/AccountMessages.h"
#include "Orvane.Framework/Http/HttpTransport.h"
#include "Orvane.Framework/Results/Unit.h"

namespace Framework::Http {

// Sends requests to the account service. Each call returns the answer, or a short text that says what went wrong;
// nothing is tried again. `url` is the service's address.
class HttpProtocol {
 public:
  template <class T>
  using Reply = Awaiter<IEither<std::string, T>>;

  explicit HttpProtocol(IHttpTransport& transport) : _transport(transport) {}

  // Signs in without an account. The service knows a guest by the id of the device.
  Reply<TokenResponse> Guest(const std::string& url, const std::string& deviceId);
  // Asks where the game server is, and how to sign in there.
  Reply<GameResponse> Game(const std::string& url, const std::string& authToken);
  // Creates an account for a player who signs in by Facebook, for example.
  Reply<TokenResponse> Register(const std::string& url, const std::string& deviceId, const AuthorizationInfo& info,
                                const std::string& metadata);
  // Signs in to an account that exists already.
  Reply<TokenResponse> Login(const std::string& url, const AuthorizationInfo& info);
  // Asks for all ways to sign in to the player's account.
  Reply<std::vector<BindingsResponseElement>> GetBindings(const std::string& url, const std::string& authToken);
  // Adds a way to sign in to the player's account.
  Reply<Unit> Bind(const std::string& url, const std::string& authToken, const AuthorizationInfo& info,
                   const std::string& metadata);

 private:
  IHttpTransport& _transport;
};

}  // namespace Framework::Http
