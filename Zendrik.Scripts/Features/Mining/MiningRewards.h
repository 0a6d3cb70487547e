#pragma once

#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"

// Claiming what was mined and skipping time, with the screen that shows what they bring.
namespace Zendrik::Game {

// All supply that was taken out of the stashes, as one item.
class AutominingRewardStash : public BaseRewardStash {
  Awaiter<> InitializeStashInternal(const Shared::IAwardResult& award, IIconSettings icons) override;
};

struct AutominingSkipTimeRewardStash : RaidCompleteRewardStash {};

// A service of the session.
class AutoRewardSkipTimeRewardController : public Service {
 public:
  AutoRewardSkipTimeRewardController(UniversalAutoRewardScreenViewModel& screen, Shared::IUser& user)
      : _screen(screen), _user(user) {}

  // Shows nothing for an action that is refused.
  template <class TStash>
  void ExecuteAfkMiningAction(std::string actionId) {
    Forget(ShowReward(std::move(actionId), std::make_shared<TStash>()));
  }

 private:
  Awaiter<> ShowReward(std::string actionId, std::shared_ptr<IUniversalRewardStash> stash);

  UniversalAutoRewardScreenViewModel& _screen;
  Shared::IUser& _user;
};

}  // namespace Zendrik::Game
