#include "Orvane.Local.Network/SignIn/NetworkAuthModel.h"

#include <fmt/format.h>

#include "Orvane.Framework/Errors/Errors.h"

namespace Network {

using namespace Commands;

NetworkAuthModel::NetworkAuthModel(std::string tokenKey, std::string deviceId, int attemptsMax, INetworkLogger& logger,
                                   std::string deeplinkToken)
    : _tokenKey(std::move(tokenKey)),
      _deviceId(std::move(deviceId)),
      _deeplinkToken(std::move(deeplinkToken)),
      _attemptsMax(attemptsMax),
      _logger(logger) {}

void NetworkAuthModel::SetToken(ValidToken token) {
  _selectedAuth.reset();
  _unclaimedToken.reset();
  _logger.Debug("Auth token set");
  _token.SetValue(std::move(token));
}

void NetworkAuthModel::SetAuthReceived(Network::AuthData data) {
  _logger.Debug(fmt::format("Auth received: host = {}, port = {}, uid = {}", data.Host, data.Port, data.Uid));
  _authData.SetValue(std::move(data));
}

Framework::Awaiter<Token> NetworkAuthModel::RequestLoadToken() {
  if (_loadRequest) {
    _logger.Warning("Loading token already in progress");
  } else {
    _loadRequest.emplace();  // the state machine notices this, and loads the token that is stored on this device
  }
  return _loadRequest->GetAwaiter();
}

// The game needs a new token. A state machine notices _newTokenRequest, and then signs the player in.
// Returns false if a token was already asked for: one token then answers both requests.
bool NetworkAuthModel::StartNewTokenRequest() {
  if (_newTokenRequest) {
    _logger.Warning("Receiving new token already in progress");
    return false;
  }
  _newTokenRequest.emplace();
  return true;
}

Framework::Awaiter<ValidToken> NetworkAuthModel::RequestNewToken(std::optional<SocialType> type) {
  // The player may have signed in after the code that asked for the token had stopped waiting. Then return that token,
  // so that the player needn't sign in again. Whoever gets it passes it to SetToken, which forgets _unclaimedToken.
  if (_unclaimedToken && !type) return Framework::ToAsync(*_unclaimedToken);

  const bool isNew = StartNewTokenRequest();
  if (isNew) _selectedAuth = type;  // if it is empty, the player chooses how to sign in
  return _newTokenRequest->GetAwaiter();
}

Framework::Awaiter<ValidToken> NetworkAuthModel::StartLoginWithDeeplink() {
  const bool isNew = StartNewTokenRequest();
  if (isNew) _loginWithDeeplink = true;
  return _newTokenRequest->GetAwaiter();
}

std::unique_ptr<LoadTokenCommand> NetworkAuthModel::LoadToken() {
  return Executing.Run<LoadTokenCommand>(_tokenKey);
}
std::unique_ptr<SaveTokenCommand> NetworkAuthModel::SaveToken(ValidToken token) {
  return Executing.Run<SaveTokenCommand>(_tokenKey, std::move(token));
}
std::unique_ptr<DeleteTokenCommand> NetworkAuthModel::DeleteToken() {
  return Executing.Run<DeleteTokenCommand>(_tokenKey);
}
std::unique_ptr<GuestCommand> NetworkAuthModel::Guest() {
  return Executing.Run<GuestCommand>(_deviceId);
}
std::unique_ptr<RegisterCommand> NetworkAuthModel::Register(Framework::Http::AuthorizationInfo info,
                                                            std::string metadata) {
  return Executing.Run<RegisterCommand>(_deviceId, std::move(info), std::move(metadata));
}
std::unique_ptr<LoginCommand> NetworkAuthModel::Login(Framework::Http::AuthorizationInfo info) {
  return Executing.Run<LoginCommand>(std::move(info));
}
std::unique_ptr<GetBindingsCommand> NetworkAuthModel::GetBindings(std::string token) {
  return Executing.Run<GetBindingsCommand>(std::move(token));
}
std::unique_ptr<GameCommand> NetworkAuthModel::Game() {
  return Executing.Run<GameCommand>(Key());
}
std::unique_ptr<BindCommand> NetworkAuthModel::Bind(Framework::Http::AuthorizationInfo info, std::string metadata) {
  return Executing.Run<BindCommand>(Key(), std::move(info), std::move(metadata));
}

const std::string& NetworkAuthModel::Key() const {
  if (!_token.Value()) throw Framework::InvalidOperationError("The player is not signed in.");
  return _token.Value()->Key;
}

void NetworkAuthModel::Dispose() {
  _loginWithDeeplink = false;
  _unclaimedToken.reset();
  _newTokenRequest.reset();
  _loadRequest.reset();
}

void NetworkAuthModel::SetAuthRequest(SocialType type) {
  _logger.Debug(fmt::format("Auth type selected: {}", IdOf(type)));
  _authorizationError.reset();
  _selectedAuth = type;
}

void NetworkAuthModel::AuthTokenReceiveError(Network::AuthorizationError error) {
  _selectedAuth.reset();
  _logger.Debug("Auth token receive error");
  _authorizationError = std::move(error);
}

void NetworkAuthModel::CompleteTokenLoad(Network::Token token) {
  _logger.Debug("Token load completed");
  // Take the request out first, because the code that gets the token may make another request at once.
  auto request = std::exchange(_loadRequest, std::nullopt);
  if (request) request->Complete(std::move(token));
}

void NetworkAuthModel::CompleteNewTokenReceiving(ValidToken token) {
  _logger.Debug("New token received");
  // Whoever has asked for the token gets it below, and passes it to SetToken, which clears _unclaimedToken. But if they
  // have stopped waiting, the next request gets this token.
  _unclaimedToken = token;
  _loginWithDeeplink = false;  // it was true if the link that opened the game should sign the player in
  auto request = std::exchange(_newTokenRequest, std::nullopt);
  if (request) request->Complete(std::move(token));
}

}  // namespace Network
