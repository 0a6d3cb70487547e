#pragma once

#include <memory>
#include <string>

#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Framework {
class INow;
}
namespace Zendrik::Shared {
class IUser;
class SharedDataObserver;
}  // namespace Zendrik::Shared

// Signs the player in at the social network, and lets the server look up which of their friends there also play this
// game.
namespace Zendrik::Game {

class CommandManagerModel;
struct IRewardObserver;
class SocialBindingModel;
class SocialServiceData;
class SocialServiceModel;

// Lets the server look up which of the player's friends at the social network also play this game.
class AuthGrabFriendsController : public IScopeStarter<SessionInstaller>, Bindings {
 public:
  AuthGrabFriendsController(SocialServiceModel& social, SocialBindingModel& bindings, CommandManagerModel& commands,
                            Shared::IUser& user, const Framework::INow& now);
  ~AuthGrabFriendsController() override;

  Awaiter<> ScopeStartAsync(CancellationToken) override;
  double GrabFriendsCooldownTimeLeft() const;
  void GrabFriends() { Forget(Attempt()); }

 private:
  Awaiter<> Attempt();
  std::string ReasonNotToAsk() const;

  SocialServiceModel& _social;
  SocialBindingModel& _bindings;
  CommandManagerModel& _commands;
  Shared::IUser& _user;
  const Framework::INow& _now;
  double _cooldownEnd = 0;  // when the server may be asked again
  std::unique_ptr<Shared::SharedDataObserver> _tutorial;
};

class FacebookSocialFacade : public Service {
 public:
  FacebookSocialFacade(SocialServiceModel& social, const SocialServiceData& data,
                       AuthGrabFriendsController& grabFriends, Shared::IUser& user)
      : _social(social), _data(data), _grabFriends(grabFriends), _user(user) {}

  // Returns true if the social network can be used on this device.
  bool IsAvailable() const;
  bool IsConnected() const;
  bool IsBusy() const;        // while the player is signing in
  bool CanBePressed() const;  // whether the button of the social network has an effect
  // Call this when the player has pressed the button of the social network.
  void FacebookCommandHandler();
  // Returns true if the player is signed in afterwards. While another sign-in is going on, returns false at once.
  Awaiter<bool> LogIn();
  // Returns the reward for connecting the game with the social network, for a tooltip. Returns null if there is none.
  std::unique_ptr<IRewardObserver> ObserveConnectionReward() const;

 private:
  SocialServiceModel& _social;
  const SocialServiceData& _data;
  AuthGrabFriendsController& _grabFriends;
  Shared::IUser& _user;
};

}  // namespace Zendrik::Game
