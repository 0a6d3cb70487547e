#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "Orvane.Framework/Fields/FieldType.h"

// Shows the account service who the player is. There is one record for each way to sign in, such as by Facebook. In
// JSON, the last member says which way it is: {"access_token": "...", "social": "facebook"}.
namespace Framework::Http {

struct AppleSignInAuthorizationInfo {
  static constexpr std::string_view Social = "apple_sign_in";
  std::string Jwt;

  static void DeclareFields(Fields<AppleSignInAuthorizationInfo> fields) {
    fields("jwt", &AppleSignInAuthorizationInfo::Jwt);
  }
  bool operator==(const AppleSignInAuthorizationInfo&) const = default;
};

struct OrvaneIdAuthorizationInfo {
  static constexpr std::string_view Social = "orvane_id";
  std::string Jwt;

  static void DeclareFields(Fields<OrvaneIdAuthorizationInfo> fields) {
    fields("jwt", &OrvaneIdAuthorizationInfo::Jwt);
  }
  bool operator==(const OrvaneIdAuthorizationInfo&) const = default;
};

struct TestAuthorizationInfo {
  static constexpr std::string_view Social = "test";
  std::optional<std::string> Uid;

  static void DeclareFields(Fields<TestAuthorizationInfo> fields) { fields("uid", &TestAuthorizationInfo::Uid); }
  bool operator==(const TestAuthorizationInfo&) const = default;
};

// The same as TestAuthorizationInfo, but without a user: in JSON, "uid" is null.
struct ErrorAuthorizationInfo {
  static constexpr std::string_view Social = "test";
  std::optional<std::string> Uid = std::nullopt;

  static void DeclareFields(Fields<ErrorAuthorizationInfo> fields) { fields("uid", &ErrorAuthorizationInfo::Uid); }
  bool operator==(const ErrorAuthorizationInfo&) const = default;
};

struct FacebookAuthorizationInfo {
  static constexpr std::string_view Social = "facebook";
  std::string Token;

  static void DeclareFields(Fields<FacebookAuthorizationInfo> fields) {
    fields("access_token", &FacebookAuthorizationInfo::Token);
  }
  bool operator==(const FacebookAuthorizationInfo&) const = default;
};

struct SteamAuthorizationInfo {
  static constexpr std::string_view Social = "steam";
  std::string Ticket;

  static void DeclareFields(Fields<SteamAuthorizationInfo> fields) {
    fields("ticket", &SteamAuthorizationInfo::Ticket);
  }
  bool operator==(const SteamAuthorizationInfo&) const = default;
};

struct GpgsAuthorizationInfo {
  static constexpr std::string_view Social = "gpgs_v1";
  std::string Jwt;

  static void DeclareFields(Fields<GpgsAuthorizationInfo> fields) { fields("jwt", &GpgsAuthorizationInfo::Jwt); }
  bool operator==(const GpgsAuthorizationInfo&) const = default;
};

struct GameCenterAuthorizationInfo {
  static constexpr std::string_view Social = "game_center";
  std::string PublicKeyUrl, Salt, Signature;
  std::int64_t Timestamp = 0;
  std::string Uid;

  static void DeclareFields(Fields<GameCenterAuthorizationInfo> fields) {
    fields("public_key_url", &GameCenterAuthorizationInfo::PublicKeyUrl);
    fields("salt", &GameCenterAuthorizationInfo::Salt);
    fields("signature", &GameCenterAuthorizationInfo::Signature);
    fields("timestamp", &GameCenterAuthorizationInfo::Timestamp);
    fields("uid", &GameCenterAuthorizationInfo::Uid);
  }
  bool operator==(const GameCenterAuthorizationInfo&) const = default;
};

using AuthorizationInfo =
    std::variant<AppleSignInAuthorizationInfo, OrvaneIdAuthorizationInfo, TestAuthorizationInfo, ErrorAuthorizationInfo,
                 FacebookAuthorizationInfo, SteamAuthorizationInfo, GpgsAuthorizationInfo, GameCenterAuthorizationInfo>;

// For logs. Names the way to sign in, and none of the secrets.
std::string Print(const AuthorizationInfo& info);
// The texts that must not appear in logs and errors, such as the token.
std::vector<std::string> SecretsOf(const AuthorizationInfo& info);

}  // namespace Framework::Http
