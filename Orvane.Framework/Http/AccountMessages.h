#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Http/AuthorizationInfo.h"

// What the client and the account service send each other as JSON. Member names and order are fixed in the .cpp, once
// for reading and writing.
namespace Framework::Http {

// Answers "guest", "register" and "login".
struct TokenResponse {
  std::string AuthToken;
  bool operator==(const TokenResponse&) const = default;
};

// Answers "game": where the game server is, and what to show there.
struct GameResponse {
  std::string Uid, Token, Host;
  std::uint16_t Port = 0;
  bool operator==(const GameResponse&) const = default;
};

// Answers "binding" with a list of these. Social names the kind as the credentials do.
struct BindingsResponseElement {
  std::string SocialId, Social, Metadata;
  bool operator==(const BindingsResponseElement&) const = default;
};

// Comes with status 422.
struct ErrorResponse {
  std::string Message;
  bool operator==(const ErrorResponse&) const = default;
};

// Asks "register" and "binding"; "login" is asked with the credential alone.
struct FullAuthorizationInfo {
  Http::AuthorizationInfo AuthorizationInfo;
  std::string Metadata;
  bool operator==(const FullAuthorizationInfo&) const = default;
};

// Both exist for the types above, the credential and the list of bindings.
template <class T>
std::string ToJson(const T& message);

// Nothing for anything but the whole message: every member there and of its kind. Unknown members are passed over, and
// a text that is null reads as empty.
template <class T>
std::optional<T> FromJson(std::string_view json);

}  // namespace Framework::Http
