#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Framework/Results/Either.h"

namespace Zendrik::Game {

struct SocialAccessToken {
  std::string UserId;
  std::string Token;                // a secret
  std::int64_t ExpirationTime = 0;  // milliseconds since 1970-01-01 UTC
};

enum class ShareDialogMode { Automatic, Native };

struct ShareResult {
  bool Cancelled = false;
  std::string Error = {};
};

// Signs the player in at a social network. Left is a failure, or the player's refusal.
class ISocialLoginSdk {
 public:
  using LogInResult = Framework::IEither<std::string, std::optional<SocialAccessToken>>;
  using GraphResult = Framework::IEither<std::string, std::string>;  // JSON

  virtual ~ISocialLoginSdk() = default;

  virtual Framework::Awaiter<> Initialize() = 0;
  // By which the network knows the game.
  virtual std::string AppId() const = 0;
  // Nothing unless the player is logged in. It outlasts the run.
  virtual std::optional<SocialAccessToken> CurrentAccessToken() = 0;
  virtual Framework::Awaiter<LogInResult> LogIn(const std::vector<std::string>& readPermissions) = 0;
  virtual void LogOut() = 0;
  virtual Framework::Awaiter<GraphResult> Get(const std::string& graphPath) = 0;
  virtual Framework::Awaiter<ShareResult> ShareLink(const std::string& link, ShareDialogMode mode) = 0;
};

}  // namespace Zendrik::Game
