#include "Zendrik.Scripts/Features/Friends/Invitations/InvitationRewards.h"

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Friends/InvitationRewardsDescription.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Session/Running/Presence.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {
namespace {

constexpr const char* FriendLinkTrack = "deep_link";  // the configuration's name for these rewards

// Gives the player the rewards for invited friends while the player is on the board, and shows them.
class DeepLinkInvitationRewardsController final : public IStateTickable<PathState> {
 public:
  DeepLinkInvitationRewardsController(UniversalRewardScreenViewModel& screen, Shared::IUser& user)
      : _screen(screen), _user(user), _steps(InvitationSteps(user)) {
    for (const Shared::ActionDescription* step : _steps)
      _observers.emplace_back(*step, user, [this] { _hasChanged = true; });
  }

  void StateTick() override {
    // _hasChanged is true if the player may have invited another friend since the last time.
    if (!_hasChanged || !IsPlayerHere()) return;
    _hasChanged = false;
    // Each step gives one reward. `Make` fails if the player hasn't invited enough friends for it, or already has it.
    for (const Shared::ActionDescription* step : _steps) {
      const Shared::IMakeResult made = step->Make(_user);
      if (made.IsRight()) {
        Forget(_screen.ShowAward(*made.AsRight().AwardResult, {.TitleKey = "timeline_event_reward"}));
      }
    }
  }

 private:
  UniversalRewardScreenViewModel& _screen;
  Shared::IUser& _user;
  const std::vector<const Shared::ActionDescription*> _steps;
  // _observers only set this, because observers must not carry out actions.
  bool _hasChanged = true;
  std::deque<Shared::SharedDataObserver> _observers;
};

const Services<DeepLinkInvitationRewardsController> services;

}  // namespace

std::vector<const Shared::ActionDescription*> InvitationSteps(const Shared::IUser& user) {
  std::vector<const Shared::ActionDescription*> steps;
  for (const std::string& id : user.Metadata().InvitationRewards.Get(FriendLinkTrack).RewardActions) {
    steps.push_back(&user.Metadata().Actions.Get(id));  // gives the reward for one more invited friend
  }
  return steps;
}

Shared::ICounterData& StepsTakenOf(Shared::IUser& user) {
  return user.GetCounter(Shared::InvitationRewardsDescription::GetCurrentActionCounter(FriendLinkTrack));
}

}  // namespace Zendrik::Game
