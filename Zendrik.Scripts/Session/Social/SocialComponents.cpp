#include "Zendrik.Scripts/Session/Social/SocialComponents.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "Engine/Application/Application.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Framework/Promises/Cancellation.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Session/Sdks/AnswerOf.h"
#include "Zendrik.Scripts/Session/Sdks/SocialLoginSdk.h"

namespace Zendrik::Game {
namespace {

void LogOfComponent(std::string_view line) {
  Engine::Logger::Log(line, "facebook");
}

// The caller returns this as its own result, which means a failure.
Framework::Left<Framework::Unit> LoggedFailure(std::string_view line) {
  LogOfComponent(line);
  return Framework::Left(Framework::Unit());
}

// An authorization is what the account service needs to sign the player in.
BaseSocialComponent::Result ToAuthorization(const SocialAccessToken& token) {
  LogOfComponent(
      fmt::format("FacebookComponent: authorized user {}, expiration {}", token.UserId, token.ExpirationTime));
  return Framework::Right(Network::SocialAuthorization{
      token.UserId, Framework::Http::FacebookAuthorizationInfo{token.Token}, token.ExpirationTime});
}

BaseSocialComponent::Result ToAuthorization(const ISocialLoginSdk::LogInResult& result) {
  if (result.IsLeft()) return LoggedFailure("FacebookComponent.OnAuthenticated: error");
  const std::optional<SocialAccessToken>& token = result.AsRight();
  if (!token) return LoggedFailure("FacebookComponent.OnAuthenticated: no token");
  if (token->UserId.empty() || token->Token.empty()) {
    return LoggedFailure("FacebookComponent.OnAuthenticated: invalid access token");
  }
  return ToAuthorization(*token);
}

}  // namespace

std::string TestSocialComponent::LoginId() {
  return Engine::Application::Current().Preferences().GetString("TestSocial.LoginId");
}

void TestSocialComponent::SetLoginId(const std::string& id) {
  Engine::Application::Current().Preferences().SetString("TestSocial.LoginId", id);
}

Framework::Awaiter<BaseSocialComponent::Result> TestSocialComponent::LogIn() {
  co_return Framework::Right(
      Network::SocialAuthorization{LoginId(), Framework::Http::TestAuthorizationInfo{LoginId()}});
}

bool FacebookComponent::AuthorizationExists() {
  constexpr double oneMinute = 60'000;  // in milliseconds
  const std::optional<SocialAccessToken> token = _sdk.CurrentAccessToken();
  return token && static_cast<double>(token->ExpirationTime) > DeviceNow().Get() + oneMinute;
}

Framework::Awaiter<BaseSocialComponent::Result> FacebookComponent::LogIn() {
  _authentication.Stop();  // drops a log-in that is under way

  // The caller waits for this result, until the function Complete is called.
  const Framework::Awaiter<Result> result = _logIn.emplace().GetAwaiter();
  if (AuthorizationExists()) {
    Complete(ToAuthorization(*_sdk.CurrentAccessToken()));
  } else {
    _authentication.Start(Authenticate());  // asks the player, and then calls Complete
  }
  return result;
}

Framework::Awaiter<> FacebookComponent::Authenticate() {
  static const std::vector<std::string> permissions{"public_profile", "user_friends"};
  LogOfComponent("FacebookComponent: LogIn");
  Complete(ToAuthorization(co_await AnswerOf(_sdk.LogIn(permissions), Framework::Left("no answer"))));
}

void FacebookComponent::Complete(Result result) {
  std::optional<Framework::Deferred<Result>> logIn = std::exchange(_logIn, std::nullopt);
  if (logIn) logIn->Complete(std::move(result));
}

void FacebookComponent::LogOut() {
  LogOfComponent("FacebookComponent: log out");
  Dispose();
  _sdk.LogOut();
}

void FacebookComponent::Dispose() {
  _authentication.Stop();
  Complete(Framework::Left(Framework::Unit()));
}

Framework::Awaiter<FacebookComponent::Avatar> FacebookComponent::GetAvatarURL(Framework::CancellationToken token) {
  auto request = AnswerOf(_sdk.Get("/me/picture?redirect=false&type=large"), Framework::Left("no answer"));
  const ISocialLoginSdk::GraphResult answer = co_await Framework::OrCancelled(std::move(request), token);
  if (token.IsCancelled()) co_return LoggedFailure("FacebookComponent.GetAvatarURL: cancelled");
  if (answer.IsLeft()) co_return LoggedFailure("FacebookComponent.GetAvatarURL: error");

  // The answer is JSON: {"data": {"url": "https://...", "is_silhouette": false}}
  auto picture = nlohmann::json::parse(answer.AsRight(), /*cb=*/nullptr, /*allow_exceptions=*/false);
  const bool isValid = picture.is_object() && picture["data"].is_object() && picture["data"]["url"].is_string();
  if (!isValid) co_return LoggedFailure("FacebookComponent.GetAvatarURL: invalid data");

  // A silhouette means that the player has no picture of their own.
  if (picture["data"]["is_silhouette"] == true) co_return Framework::Right("avatar_facebook_default");

  // What follows the "?" isn't logged, because it may be a key that gives access to the picture.
  const auto url = picture["data"]["url"].get<std::string>();
  LogOfComponent("FacebookComponent.GetAvatarURL: avatar url " + url.substr(0, url.find('?')));
  co_return Framework::Right(url);
}

}  // namespace Zendrik::Game
