#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Http/AuthorizationInfo.h"

// The messages that the client and the account service send each other as JSON. HttpProtocol.h lists the requests.
namespace Framework::Http {

// The answer to the requests "guest", "register" and "login". The token is the client's proof that it has signed in.
struct TokenResponse {
  std::string AuthToken;

  static void DeclareFields(Fields<TokenResponse> fields) { fields("auth_token", &TokenResponse::AuthToken); }
};

// The answer to the request "game": the address of the game server, and the player's id and token to sign in there.
struct GameResponse {
  std::string Uid, Token, Host;
  std::int32_t Port = 0;

  static void DeclareFields(Fields<GameResponse> fields) {
    fields("uid", &GameResponse::Uid);
    fields("token", &GameResponse::Token);
    fields("host", &GameResponse::Host);
    fields("port", &GameResponse::Port);
  }
};

// The answer to "binding" is a list of these: the ways to sign in that the player has added, such as "facebook".
struct BindingsResponseElement {
  std::string SocialId, Social, Metadata;

  static void DeclareFields(Fields<BindingsResponseElement> fields) {
    fields("social_id", &BindingsResponseElement::SocialId);
    fields("social", &BindingsResponseElement::Social);
    fields("metadata", &BindingsResponseElement::Metadata);
  }
  bool operator==(const BindingsResponseElement&) const = default;
};

// The answer to a request that makes no sense to the service. It comes with the HTTP status 422.
struct ErrorResponse {
  std::string Message;

  static void DeclareFields(Fields<ErrorResponse> fields) { fields("message", &ErrorResponse::Message); }
};

// What the client sends with the requests "register" and "binding". With "login", it sends the AuthorizationInfo alone.
struct FullAuthorizationInfo {
  Http::AuthorizationInfo AuthorizationInfo;
  std::string Metadata;
};

// T is one of the structs in this file, an AuthorizationInfo, or a std::vector of BindingsResponseElements.
template <class T>
std::string WriteMessage(const T& message);

// Returns nothing if a member is missing or has the wrong type. Members that the message doesn't have are ignored, and
// null is read as an empty text.
template <class T>
std::optional<T> ReadMessage(std::string_view json);

}  // namespace Framework::Http
