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

// What the screens need to know about the social network: whether the player is signed in there, and which of their
// friends also play this game.
namespace Zendrik::Game {

class CommandManagerModel;
struct IRewardObserver;
class SocialBindingModel;
class SocialServiceData;
class SocialServiceModel;

// Lets the server look up which of the player's friends at the social network also play this game. This happens when
// the player signs in there, and when the player asks for it.
class AuthGrabFriendsController : public IScopeStarter<SessionInstaller>, Bindings {
 public:
  AuthGrabFriendsController(SocialServiceModel& social, SocialBindingModel& bindings, CommandManagerModel& commands,
                            Shared::IUser& user, const Framework::INow& now);
  ~AuthGrabFriendsController() override;

  Awaiter<> ScopeStartAsync(CancellationToken) override;
  // Returns how many seconds the player has to wait until the server may be asked again.
  double GrabFriendsCooldownTimeLeft() const;
  void GrabFriends() { Forget(Attempt()); }

 private:
  // Asks the server which of the player's friends at the social network also play this game. Does nothing if this isn't
  // possible yet.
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
  // Returns true if the player is signed in at the social network.
  bool IsConnected() const;
  // Returns true while the player is signing in.
  bool IsBusy() const;
  // Returns true if a press on the button of the social network would have an effect.
  bool CanBePressed() const;
  // Call this when the player has pressed the button of the social network. Signs the player in. If the player is
  // already signed in, looks for friends who also play this game.
  void FacebookCommandHandler();
  // Signs the player in, if this hasn't been done. Returns true if the player is signed in afterwards. While another
  // sign-in is going on, it returns false at once.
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
