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
  // Logs the player in. Left means that it has failed. If an earlier log-in is still under way, it is dropped, and
  // whoever waits for the earlier one never goes on.
  virtual Framework::Awaiter<Result> LogIn() = 0;
  // Logs the player out. LogOut and Dispose also make a log-in fail that is still under way.
  virtual void LogOut() = 0;
  virtual void Dispose() = 0;
};

// A social network for tests, which is never offered to players. It logs in the user whose id is stored in the
// preferences.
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

  // Returns the web address of the picture that the player has at the social network. If they have none, returns the id
  // of an avatar of the game.
  Framework::Awaiter<Avatar> GetAvatarURL(Framework::CancellationToken token);

 private:
  Framework::Awaiter<> Authenticate();
  void Complete(Result result);

  ISocialLoginSdk& _sdk;
  std::optional<Framework::Deferred<Result>> _logIn;  // set while a log-in is under way
  Framework::Tasks _authentication;
};

}  // namespace Zendrik::Game
