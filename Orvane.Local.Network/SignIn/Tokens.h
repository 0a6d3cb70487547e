#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "Orvane.Framework/Http/AuthorizationInfo.h"
#include "Orvane.Framework/Time/Now.h"
#include "Orvane.Local.Network/SignIn/SocialType.h"

// What proves who the player is. Each of these leads to the next:
//
//   SocialAuthorization   comes from another service, such as a social network, where the player has signed in
//   ValidToken            comes from the account service; it is stored, so that the player stays signed in
//   AuthData              the grant: comes from the account service too, and is shown to the game server
namespace Network {

// The account service recognises the player by this token.
struct ValidToken {
  std::string Key;
  SocialType Type = SocialType::Unknown;  // how the player has signed in

  bool operator==(const ValidToken&) const = default;
};
using Token = std::optional<ValidToken>;

// The grant, by which the account service lets the client connect to the game server.
struct AuthData {
  std::string Uid;  // the player's id at the game server
  std::string Host;
  std::int32_t Port = 0;
  std::string Token;

  bool operator==(const AuthData&) const = default;
};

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
