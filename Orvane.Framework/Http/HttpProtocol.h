#pragma once

#include <string>
#include <vector>

#include "Orvane.Framework/Http/AccountMessages.h"
#include "Orvane.Framework/Http/HttpTransport.h"
#include "Orvane.Framework/Results/Unit.h"

namespace Framework::Http {

// The account service. Every call ends in the decoded reply or in a short text that says what went wrong; none is
// repeated here. The first argument is the service's address.
class HttpProtocol {
 public:
  template <class T>
  using Reply = Awaiter<IEither<std::string, T>>;

  explicit HttpProtocol(IHttpTransport& transport) : _transport(transport) {}

  Reply<TokenResponse> Guest(const std::string& url, const std::string& deviceId);
  // Asks for the player's place on the game server.
  Reply<GameResponse> Game(const std::string& url, const std::string& authToken);
  Reply<TokenResponse> Register(const std::string& url, const std::string& deviceId, const AuthorizationInfo& info,
                                const std::string& metadata);
  Reply<TokenResponse> Login(const std::string& url, const AuthorizationInfo& info);
  Reply<std::vector<BindingsResponseElement>> GetBindings(const std::string& url, const std::string& authToken);
  Reply<Unit> Bind(const std::string& url, const std::string& authToken, const AuthorizationInfo& info,
                   const std::string& metadata);

 private:
  IHttpTransport& _transport;
};

}  // namespace Framework::Http
