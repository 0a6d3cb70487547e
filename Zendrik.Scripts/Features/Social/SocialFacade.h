#pragma once

#include <memory>

#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Framework {
class INow;
}
namespace Zendrik::Shared {
class IUser;
class SharedDataObserver;
}  // namespace Zendrik::Shared

// The social network as the screens see it. Both classes are services of the session.
namespace Zendrik::Game {

class CommandManagerModel;
struct IRewardObserver;
class SocialBindingModel;
class SocialServiceData;
class SocialServiceModel;

// Has the server fetch the player's friends from the network: whenever the account is found bound, and when asked.
class AuthGrabFriendsController : public IScopeStarter<SessionInstaller>, Bindings {
 public:
  AuthGrabFriendsController(SocialServiceModel& social, SocialBindingModel& bindings, CommandManagerModel& commands,
                            Shared::IUser& user, const Framework::INow& now);
  ~AuthGrabFriendsController() override;

  Awaiter<> ScopeStartAsync(CancellationToken) override;
  // In seconds.
  double GrabFriendsCooldownTimeLeft() const;
  void GrabFriends() { Forget(Attempt()); }

 private:
  Awaiter<> Attempt();

  SocialServiceModel& _social;
  SocialBindingModel& _bindings;
  CommandManagerModel& _commands;
  Shared::IUser& _user;
  const Framework::INow& _now;
  double _cooldownEnd = 0;
  std::unique_ptr<Shared::SharedDataObserver> _tutorial;
};

class FacebookSocialFacade : public Service {
 public:
  FacebookSocialFacade(SocialServiceModel& social, const SocialServiceData& data,
                       AuthGrabFriendsController& grabFriends, Shared::IUser& user)
      : _social(social), _data(data), _grabFriends(grabFriends), _user(user) {}

  // On this device.
  bool IsAvailable() const;
  bool IsConnected() const;
  // A sign-in is under way.
  bool IsBusy() const;
  // Whether its button would do anything.
  bool CanBePressed() const;
  // Signs in or, once that is done, fetches the friends.
  void FacebookCommandHandler();
  // Signs in unless that is done; false when it has failed or another is under way.
  Awaiter<bool> LogIn();
  // What connecting pays, for a tooltip; null where no action is named for it.
  std::unique_ptr<IRewardObserver> ObserveConnectionReward() const;

 private:
  SocialServiceModel& _social;
  const SocialServiceData& _data;
  AuthGrabFriendsController& _grabFriends;
  Shared::IUser& _user;
};

}  // namespace Zendrik::Game
