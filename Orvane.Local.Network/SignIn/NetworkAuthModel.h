#pragma once

#include <memory>
#include <optional>
#include <string>

#include "Orvane.Local.Network/NetworkLogger.h"
#include "Orvane.Local.Network/SignIn/AccountCommands.h"
#include "Orvane.Local.Network/SignIn/TokenCommands.h"
#include "Orvane.Tools/Reactive/Property.h"

namespace Network {

// Why signing in by another service has failed.
struct AuthorizationError {
  enum Case { EmptySocialData, DatabaseConflict, OtherError };
  Case Kind;
  std::string Error = {};

  bool operator==(const AuthorizationError&) const = default;
};

// Keeps the player's token and the grant for the game server (Tokens.h), and the state of a sign-in. The game asks for
// a token here, and the state machine in SignInStateMachine.h gets it:
//
//   Token token = co_await model.RequestLoadToken();                // the one that is stored on this device
//   if (!token) token = co_await model.RequestNewToken();           // the player signs in
//   co_await waiter.Create(model.SaveToken(*token));
//   model.SetToken(*token);
class NetworkAuthModel {
 public:
  // `tokenKey` is the name under which the token is stored. `attemptsMax` says how often signing in as a guest is
  // tried. `deeplinkToken` is set if the game was opened by a link that signs the player in.
  NetworkAuthModel(std::string tokenKey, std::string deviceId, int attemptsMax, INetworkLogger& logger,
                   std::string deeplinkToken = {});

  ExecutingTrigger Executing;

  const Tools::Property<Network::Token>& Token() const { return _token; }
  void SetToken(ValidToken token);
  void ClearToken() { _token.SetValue(std::nullopt); }
  const Tools::Property<std::optional<Network::AuthData>>& AuthData() const { return _authData; }
  void SetAuthReceived(Network::AuthData data);
  const std::string& DeeplinkToken() const { return _deeplinkToken; }

  // If this is called twice before the stored token has been loaded, both calls get the same token.
  Framework::Awaiter<Network::Token> RequestLoadToken();
  // The player has to sign in for a new token. If `type` is empty, the player chooses how. If this is called twice
  // before the player has signed in, both calls get the same token.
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
  // Game and Bind throw an InvalidOperationError if the player has no token yet.
  std::unique_ptr<Commands::GameCommand> Game();
  std::unique_ptr<Commands::BindCommand> Bind(Framework::Http::AuthorizationInfo info, std::string metadata = {});

  // Coroutines that wait for a token never continue.
  void Dispose();

  // The members from here on are for the state machine that signs the player in. The following functions tell it what
  // the game has asked for, and how far the sign-in has come.
  bool LoadTokenRequesting() const { return _loadRequest.has_value(); }
  bool GetNewTokenRequesting() const { return _newTokenRequest.has_value(); }
  bool LoginWithDeeplink() const { return _loginWithDeeplink; }
  const std::optional<SocialType>& SelectedAuth() const { return _selectedAuth; }
  const std::optional<Network::AuthorizationError>& AuthorizationError() const { return _authorizationError; }
  // True once the player has signed in at another service, such as a social network. With this sign-in, the account
  // service can be asked for a token.
  bool IsReadyToRequestTokenFromQv = false;

  // The player has chosen this way to sign in.
  void SetAuthRequest(SocialType type);
  // The sign-in has failed. The player then has to choose again.
  void AuthTokenReceiveError(Network::AuthorizationError error);
  // The code that has asked for the token continues before these functions return.
  void CompleteTokenLoad(Network::Token token);
  void CompleteNewTokenReceiving(ValidToken token);

  // The following functions count how often signing in as a guest has failed.
  void IncrementAttempts() { ++_attempts; }
  void ClearAttempts() { _attempts = 0; }
  bool AttemptsExpired() const { return _attempts >= _attemptsMax; }

 private:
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
  // A new token that nobody has passed to SetToken yet. The code that asked for it may have stopped waiting, for
  // example because the host has failed. When it asks again, it gets this token.
  Network::Token _unclaimedToken;
  bool _loginWithDeeplink = false;
  std::optional<SocialType> _selectedAuth;
  std::optional<Network::AuthorizationError> _authorizationError;
  int _attempts = 0;
};

}  // namespace Network
