#pragma once

#include <optional>

#include "Engine/Scopes/Service.h"
#include "Orvane.Framework/Promises/Cancellation.h"
#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Framework/Results/Unit.h"
#include "Orvane.Local.Network/SignIn/Tokens.h"

namespace Zendrik::Game {

class ISocialLoginSdk;

// Logs the player in at one social network.
class BaseSocialComponent : public Engine::Service {
 public:
  using Result = Framework::IEither<Framework::Unit, Network::SocialAuthorization>;

  // Returns true if the player is still logged in from before. LogIn then asks them nothing.
  virtual bool AuthorizationExists() = 0;
  // Left means a failure. If an earlier log-in is still under way, whoever waits for it never goes on.
  virtual Framework::Awaiter<Result> LogIn() = 0;
  // LogOut and Dispose also make a log-in fail that is still under way.
  virtual void LogOut() = 0;
  virtual void Dispose() = 0;
};

// A social network for tests, which is never offered to players.
class TestSocialComponent final : public BaseSocialComponent {
 public:
  static std::string LoginId();
  static void SetLoginId(const std::string& id);

  bool AuthorizationExists() override { return !LoginId().empty(); }
  Framework::Awaiter<Result> LogIn() override;
  void LogOut() override {}
  void Dispose() override {}
};

class FacebookComponent final : public BaseSocialComponent {
 public:
  using Avatar = Framework::IEither<Framework::Unit, std::string>;

  explicit FacebookComponent(ISocialLoginSdk& sdk) : _sdk(sdk) {}

  bool AuthorizationExists() override;
  Framework::Awaiter<Result> LogIn() override;
  void LogOut() override;
  void Dispose() override;

  // If the player has no picture at the social network, returns the id of an avatar of the game instead.
  Framework::Awaiter<Avatar> GetAvatarURL(Framework::CancellationToken token);

 private:
  Framework::Awaiter<> Authenticate();
  void Complete(Result result);

  ISocialLoginSdk& _sdk;
  std::optional<Framework::Deferred<Result>> _logIn;  // set while a log-in is under way
  Framework::Tasks _authentication;
};

}  // namespace Zendrik::Game
