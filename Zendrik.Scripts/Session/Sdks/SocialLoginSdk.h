#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Framework/Results/Either.h"

namespace Zendrik::Game {

// Proves to other services who the player is at the social network.
struct SocialAccessToken {
  std::string UserId;
  std::string Token;                // secret
  std::int64_t ExpirationTime = 0;  // milliseconds since 1970-01-01 UTC
};

// Native is the dialog of the social network's own application, and Automatic any that works.
enum class ShareDialogMode { Automatic, Native };

struct ShareResult {
  bool Cancelled = false;
  std::string Error = {};
};

// If a result is Left, something has failed or the player has refused.
class ISocialLoginSdk {
 public:
  using LogInResult = Framework::IEither<std::string, std::optional<SocialAccessToken>>;
  using GraphResult = Framework::IEither<std::string, std::string>;  // JSON

  virtual ~ISocialLoginSdk() = default;

  virtual Framework::Awaiter<> Initialize() = 0;
  // Returns the id by which the social network knows the game.
  virtual std::string AppId() const = 0;
  // Returns std::nullopt if the player isn't logged in. They stay logged in when the game ends.
  virtual std::optional<SocialAccessToken> CurrentAccessToken() = 0;
  virtual Framework::Awaiter<LogInResult> LogIn(const std::vector<std::string>& readPermissions) = 0;
  virtual void LogOut() = 0;
  // Returns what the social network stores under this path, such as "/me/picture".
  virtual Framework::Awaiter<GraphResult> Get(const std::string& graphPath) = 0;
  virtual Framework::Awaiter<ShareResult> ShareLink(const std::string& link, ShareDialogMode mode) = 0;
};

}  // namespace Zendrik::Game
