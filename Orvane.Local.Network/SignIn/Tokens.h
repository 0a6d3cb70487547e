#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Orvane.Framework/Http/AuthorizationInfo.h"
#include "Orvane.Framework/Time/Now.h"
#include "Orvane.Local.Network/SignIn/SocialType.h"

// What the player shows, and to whom.
namespace Network {

// Shown to the account service, and stored between runs.
struct ValidToken {
  std::string Key;
  SocialType Type = SocialType::Unknown;  // the sign-in that it came from

  bool operator==(const ValidToken&) const = default;
};
using Token = std::optional<ValidToken>;

// The grant for the game server.
struct AuthData {
  std::string Uid;
  std::string Host;
  std::int32_t Port = 0;
  std::string Token;

  bool operator==(const AuthData&) const = default;
};

// What a social sign-in ended with.
struct SocialAuthorization {
  std::string SocialUserId;
  Framework::Http::AuthorizationInfo AuthInfo;
  std::optional<std::int64_t> ExpirationTime = {};  // milliseconds since 1970-01-01 UTC

  bool operator==(const SocialAuthorization&) const = default;
};

inline bool IsValid(const std::optional<SocialAuthorization>& authorization,
                    const Framework::INow& now = Framework::RealNow()) {
  return authorization &&
         (!authorization->ExpirationTime || static_cast<double>(*authorization->ExpirationTime) > now.Get());
}

}  // namespace Network
