#include "Zendrik.Scripts/Features/Social/SocialFacade.h"

#include <fmt/format.h>

#include "Engine/Frames/Waits.h"
#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Messages/Cooldowns.h"
#include "Orvane.Local.Shared/Messages/FriendsMessages.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/Settings/StaticOptions.h"
#include "Zendrik.Scripts/Features/Social/SocialBindings.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipRewardUpdater.h"
#include "Zendrik.Scripts/Session/Commands/CommandManagerModel.h"
#include "Zendrik.Scripts/Session/Social/SocialServiceModel.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"

namespace Zendrik::Game {
namespace {

constexpr Network::SocialType SocialNetwork = Network::SocialType::Facebook;

const Services<AuthGrabFriendsController, FacebookSocialFacade> services;

}  // namespace

AuthGrabFriendsController::AuthGrabFriendsController(SocialServiceModel& social, SocialBindingModel& bindings,
                                                     CommandManagerModel& commands, Shared::IUser& user,
                                                     const Framework::INow& now)
    : _social(social), _bindings(bindings), _commands(commands), _user(user), _now(now) {}

AuthGrabFriendsController::~AuthGrabFriendsController() = default;

// GrabFriends asks the server which friends also play this game, unless something is missing, such as the end of the
// tutorial.
Awaiter<> AuthGrabFriendsController::ScopeStartAsync(CancellationToken) {
  Listen(_social.GetAuthorization(SocialNetwork).Changed, [this](const auto&, const auto&) { GrabFriends(); });
  Listen(_bindings.GetBindUserId(SocialNetwork).Changed, [this](const auto&, const auto&) { GrabFriends(); });
  _tutorial =
      std::make_unique<Shared::SharedDataObserver>(_user.GetCounter("tutorial_end_ts"), [this] { GrabFriends(); });
  GrabFriends();
  co_return;
}

double AuthGrabFriendsController::GrabFriendsCooldownTimeLeft() const {
  return std::max((_cooldownEnd - _now.Get()) / 1000, 0.0);
}

// Says why the server can't be asked now which friends also play this game. Returns an empty text if it can.
std::string AuthGrabFriendsController::ReasonNotToAsk() const {
  const double secondsLeft = GrabFriendsCooldownTimeLeft();
  if (secondsLeft > 0) return fmt::format("cooldown is {} left", secondsLeft);
  if (!IsTutorialComplete(_user)) return "tutorial not completed";
  const SocialServiceModel::Authorization& authorization = _social.GetAuthorization(SocialNetwork).Value();
  if (!Network::IsValid(authorization, DeviceNow())) return "social connection not valid";
  const bool isOtherAccount = authorization->SocialUserId != _bindings.GetBindUserId(SocialNetwork).Value();
  return isOtherAccount ? "the signed-in id differs from the bound one" : "";
}

// Asks the server which friends at the social network also play this game.
Awaiter<> AuthGrabFriendsController::Attempt() {
  const std::string reasonNotToAsk = ReasonNotToAsk();
  if (!reasonNotToAsk.empty()) {
    Engine::Logger::Log("AuthGrabFriendsController: " + reasonNotToAsk, "facebook");
    co_return;
  }

  _cooldownEnd = _now.Get() + Shared::CooldownDescription::Enum().GrabFriendsRequest.CooldownTime;
  const SocialServiceModel::Authorization& authorization = _social.GetAuthorization(SocialNetwork).Value();
  const Framework::Reply reply = co_await _commands.Send<Shared::GrabFriendsFromFacebookRequest>(
      std::get<Framework::Http::FacebookAuthorizationInfo>(authorization->AuthInfo).Token);
  if (reply.IsRight()) co_return;  // the server adds the friends to the player's list itself

  double millisecondsLeft = 0;
  const bool isTooEarly = reply.AsLeft().TryGetNode("time_left").TryAsDouble(millisecondsLeft);
  if (isTooEarly) _cooldownEnd = _now.Get() + millisecondsLeft;
}

bool FacebookSocialFacade::IsAvailable() const {
  return _data.TryGetComponent(SocialNetwork) != nullptr;
}

bool FacebookSocialFacade::IsConnected() const {
  return Network::IsValid(_social.GetAuthorization(SocialNetwork).Value(), DeviceNow());
}

bool FacebookSocialFacade::IsBusy() const {
  return _social.State().Value() == Network::SocialServiceState::Process;
}

bool FacebookSocialFacade::CanBePressed() const {
  return IsAvailable() && !IsBusy() && _grabFriends.GrabFriendsCooldownTimeLeft() <= 0;
}

void FacebookSocialFacade::FacebookCommandHandler() {
  if (IsBusy()) return;
  if (IsConnected()) {
    _grabFriends.GrabFriends();  // looks up which friends play this game too
  } else {
    _social.LogIn(SocialNetwork);
  }
}

Awaiter<bool> FacebookSocialFacade::LogIn() {
  if (IsConnected() || IsBusy()) co_return IsConnected();
  Engine::Logger::Log("Fb auth", "facebook");
  _social.LogIn(SocialNetwork);
  while (IsBusy()) co_await Engine::NextFrame();
  co_return IsConnected();
}

// The player gets a reward for connecting the game with their account at Facebook (SocialNetwork). The result tells a
// tooltip what this reward is; it is null if there is none.
std::unique_ptr<IRewardObserver> FacebookSocialFacade::ObserveConnectionReward() const {
  for (const SocialServiceInfo& network : _data.Networks()) {
    if (network.Type != SocialNetwork || !network.HasConnectedAction()) continue;
    return std::make_unique<ActionRewardObserver>(_user, _user.Metadata().Actions.Get(network.ConnectedAction));
  }
  return nullptr;
}

}  // namespace Zendrik::Game
