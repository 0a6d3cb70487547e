#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// What the account service is shown to prove who the player is: one record for each way to sign in. On the wire the
// "social" member alone tells them apart.
namespace Framework::Http {

struct AppleSignInAuthorizationInfo {
  static constexpr std::string_view Social = "apple_sign_in";
  std::string Jwt;
  bool operator==(const AppleSignInAuthorizationInfo&) const = default;
};

struct OrvaneIdAuthorizationInfo {
  static constexpr std::string_view Social = "orvane_id";
  std::string Jwt;
  bool operator==(const OrvaneIdAuthorizationInfo&) const = default;
};

struct TestAuthorizationInfo {
  static constexpr std::string_view Social = "test";
  std::optional<std::string> Uid;
  bool operator==(const TestAuthorizationInfo&) const = default;
};

// The test sign-in without a user.
struct ErrorAuthorizationInfo {
  static constexpr std::string_view Social = "test";
  std::monostate Uid = {};
  bool operator==(const ErrorAuthorizationInfo&) const = default;
};

struct FacebookAuthorizationInfo {
  static constexpr std::string_view Social = "facebook";
  std::string Token;
  bool operator==(const FacebookAuthorizationInfo&) const = default;
};

struct SteamAuthorizationInfo {
  static constexpr std::string_view Social = "steam";
  std::string Ticket;
  bool operator==(const SteamAuthorizationInfo&) const = default;
};

struct GpgsAuthorizationInfo {
  static constexpr std::string_view Social = "gpgs_v1";
  std::string Jwt;
  bool operator==(const GpgsAuthorizationInfo&) const = default;
};

struct GameCenterAuthorizationInfo {
  static constexpr std::string_view Social = "game_center";
  std::string PublicKeyUrl, Salt, Signature;
  std::int64_t Timestamp = 0;
  std::string Uid;
  bool operator==(const GameCenterAuthorizationInfo&) const = default;
};

using AuthorizationInfo =
    std::variant<AppleSignInAuthorizationInfo, OrvaneIdAuthorizationInfo, TestAuthorizationInfo, ErrorAuthorizationInfo,
                 FacebookAuthorizationInfo, SteamAuthorizationInfo, GpgsAuthorizationInfo, GameCenterAuthorizationInfo>;

// For logs: the kind of credential and none of its secrets.
std::string Print(const AuthorizationInfo& info);
std::vector<std::string> SecretsOf(const AuthorizationInfo& info);

}  // namespace Framework::Http
