#pragma once

#include <string>
#include <vector>

#include "Orvane.Framework/Http/AccountMessages.h"
#include "Orvane.Framework/Http/HttpTransport.h"
#include "Orvane.Framework/Results/Unit.h"

namespace Framework::Http {

// Each call returns the account service's answer, or a short text that says what went wrong. Nothing is tried again.
class HttpProtocol {
 public:
  template <class T>
  using Reply = Awaiter<IEither<std::string, T>>;

  explicit HttpProtocol(IHttpTransport& transport) : _transport(transport) {}

  // Signs in a guest, whom the service knows by the id of the device. It makes an account for a new one.
  Reply<TokenResponse> Guest(const std::string& url, const std::string& deviceId);
  // Asks where the game server is, and how to sign in there.
  Reply<GameResponse> Game(const std::string& url, const std::string& authToken);
  // Creates an account for a player who signs in by Facebook, for example.
  Reply<TokenResponse> Register(const std::string& url, const std::string& deviceId, const AuthorizationInfo& info,
                                const std::string& metadata);
  Reply<TokenResponse> Login(const std::string& url, const AuthorizationInfo& info);
  // Bindings are the ways to sign in to the player's account.
  Reply<std::vector<BindingsResponseElement>> GetBindings(const std::string& url, const std::string& authToken);
  Reply<Unit> Bind(const std::string& url, const std::string& authToken, const AuthorizationInfo& info,
                   const std::string& metadata);

 private:
  IHttpTransport& _transport;
};

}  // namespace Framework::Http
