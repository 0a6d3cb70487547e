#pragma once

#include <optional>

#include "Engine/Scopes/Service.h"
#include "Orvane.Framework/Promises/Cancellation.h"
#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Framework/Results/Unit.h"
#include "Orvane.Local.Network/SignIn/Tokens.h"

namespace Zendrik::Game {

class ISocialLoginSdk;

// The connection to one social network.
class BaseSocialComponent : public Engine::Service {
 public:
  using Result = Framework::IEither<Framework::Unit, Network::SocialAuthorization>;

  // With one, a log-in asks the player nothing.
  virtual bool AuthorizationExists() = 0;
  // It takes the place of one that is under way, whose waiters never resume.
  virtual Framework::Awaiter<Result> LogIn() = 0;
  // Both make a log-in that is under way fail.
  virtual void LogOut() = 0;
  virtual void Dispose() = 0;
};

// Logs in whoever the preferences name, at once. No platform lists it.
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

  // The address of the profile's picture, or the id of our own for a profile without one.
  Framework::Awaiter<Avatar> GetAvatarURL(Framework::CancellationToken token);

 private:
  Framework::Awaiter<> Authenticate();
  void Complete(Result result);

  ISocialLoginSdk& _sdk;
  std::optional<Framework::Deferred<Result>> _logIn;
  Framework::Tasks _authentication;
};

}  // namespace Zendrik::Game
