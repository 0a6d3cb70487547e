#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Framework/Http/AuthorizationInfo.h"

// What the client and the account service send each other as JSON.
namespace Framework::Http {

// Answers "guest", "register" and "login".
struct TokenResponse {
  std::string AuthToken;

  static void DeclareFields(Fields<TokenResponse> fields) { fields("auth_token", &TokenResponse::AuthToken); }
};

// Answers "game": where the game server is, and what to show there.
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

// Answers "binding" with a list of these. Social names the kind as the credentials do.
struct BindingsResponseElement {
  std::string SocialId, Social, Metadata;

  static void DeclareFields(Fields<BindingsResponseElement> fields) {
    fields("social_id", &BindingsResponseElement::SocialId);
    fields("social", &BindingsResponseElement::Social);
    fields("metadata", &BindingsResponseElement::Metadata);
  }
  bool operator==(const BindingsResponseElement&) const = default;
};

// Comes with status 422.
struct ErrorResponse {
  std::string Message;

  static void DeclareFields(Fields<ErrorResponse> fields) { fields("message", &ErrorResponse::Message); }
};

// Asks "register" and "binding"; "login" is asked with the credential alone.
struct FullAuthorizationInfo {
  Http::AuthorizationInfo AuthorizationInfo;
  std::string Metadata;
};

// Both exist for the types above, the credential and the list of bindings.
template <class T>
std::string WriteMessage(const T& message);

// Nothing for anything but the whole message: every member there and of its kind. Unknown members are passed over, and
// a text that is null reads as empty.
template <class T>
std::optional<T> ReadMessage(std::string_view json);

}  // namespace Framework::Http
