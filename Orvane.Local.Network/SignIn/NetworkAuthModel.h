#pragma once

#include <memory>
#include <optional>
#include <string>

#include "Orvane.Local.Network/NetworkLogger.h"
#include "Orvane.Local.Network/SignIn/AccountCommands.h"
#include "Orvane.Local.Network/SignIn/TokenCommands.h"
#include "Orvane.Tools/Reactive/Property.h"

namespace Network {

struct AuthorizationError {
  enum Case { EmptySocialData, DatabaseConflict, OtherError };
  Case Kind;
  std::string Error = {};

  bool operator==(const AuthorizationError&) const = default;
};

// The player's token, the grant for the game server, and a sign-in under way. The game asks for tokens here; the
// sign-in machine gets them:
//
//   Token token = co_await model.RequestLoadToken();
//   if (!token) token = co_await model.RequestNewToken();
//   co_await waiter.Create(model.SaveToken(*token));
//   model.SetToken(*token);
class NetworkAuthModel {
 public:
  // An account link that led into the game brings a token of its own.
  NetworkAuthModel(std::string tokenKey, std::string deviceId, int attemptsMax, INetworkLogger& logger,
                   std::string deeplinkToken = {});

  ExecutingTrigger Executing;

  const Tools::Property<Network::Token>& Token() const { return _token; }
  void SetToken(ValidToken token);
  void ClearToken() { _token.SetValue(std::nullopt); }
  const Tools::Property<std::optional<Network::AuthData>>& AuthData() const { return _authData; }
  void SetAuthReceived(Network::AuthData data);
  const std::string& DeeplinkToken() const { return _deeplinkToken; }

  // What is asked for again while it is under way comes with the first answer.
  Framework::Awaiter<Network::Token> RequestLoadToken();
  // Without a kind, the player chooses one.
  Framework::Awaiter<ValidToken> RequestNewToken(std::optional<SocialType> type = {});
  Framework::Awaiter<ValidToken> StartLoginWithDeeplink();

  std::unique_ptr<Commands::LoadTokenCommand> LoadToken();
  std::unique_ptr<Commands::SaveTokenCommand> SaveToken(ValidToken token);
  std::unique_ptr<Commands::DeleteTokenCommand> DeleteToken();
  std::unique_ptr<Commands::GuestCommand> Guest();
  std::unique_ptr<Commands::RegisterCommand> Register(Framework::Http::AuthorizationInfo info,
                                                      std::string metadata = {});
  std::unique_ptr<Commands::LoginCommand> Login(Framework::Http::AuthorizationInfo info);
  std::unique_ptr<Commands::GetBindingsCommand> GetBindings(std::string token);
  // Both show the current token and fail without one.
  std::unique_ptr<Commands::GameCommand> Game();
  std::unique_ptr<Commands::BindCommand> Bind(Framework::Http::AuthorizationInfo info, std::string metadata = {});

  // Calls off what is asked for.
  void Dispose();

  // How the sign-in goes, for its machine.
  bool LoadTokenRequesting() const { return _loadRequest.has_value(); }
  bool GetNewTokenRequesting() const { return _newTokenRequest.has_value(); }
  bool LoginWithDeeplink() const { return _loginWithDeeplink; }
  const std::optional<SocialType>& SelectedAuth() const { return _selectedAuth; }
  const std::optional<Network::AuthorizationError>& AuthorizationError() const { return _authorizationError; }
  // A social sign-in has succeeded, and the account service can be asked for a token.
  bool IsReadyToRequestTokenFromQv = false;

  void SetAuthRequest(SocialType type);
  void AuthTokenReceiveError(Network::AuthorizationError error);
  // Whoever asked goes on in here.
  void CompleteTokenLoad(Network::Token token);
  void CompleteNewTokenReceiving(ValidToken token);

  // Guest sign-ins that failed.
  void IncrementAttempts() { ++_attempts; }
  void ClearAttempts() { _attempts = 0; }
  bool AttemptsExpired() const { return _attempts >= _attemptsMax; }

 private:
  // False when there is a request already.
  bool StartNewTokenRequest();
  const std::string& Key() const;

  const std::string _tokenKey;
  const std::string _deviceId;
  const std::string _deeplinkToken;
  const int _attemptsMax;
  INetworkLogger& _logger;

  Tools::Property<Network::Token> _token;
  Tools::Property<std::optional<Network::AuthData>> _authData;
  std::optional<Framework::Deferred<Network::Token>> _loadRequest;
  std::optional<Framework::Deferred<ValidToken>> _newTokenRequest;
  // From its arrival until it is set. Whoever asked may have stopped waiting, as when the host has failed, and asks
  // again.
  Network::Token _unclaimedToken;
  bool _loginWithDeeplink = false;
  std::optional<SocialType> _selectedAuth;
  std::optional<Network::AuthorizationError> _authorizationError;
  int _attempts = 0;
};

}  // namespace Network
