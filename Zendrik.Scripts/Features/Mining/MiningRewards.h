#pragma once

#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"

// Gives the player what the mine has produced, and shows it on a reward screen.
namespace Zendrik::Game {

// What the screen shows when the player claims the mine's supplies: a single item with their sum.
class AutominingRewardStash : public BaseRewardStash {
  Awaiter<> InitializeStashInternal(const Shared::IAwardResult& award, IIconSettings icons) override;
};

// What the reward screen shows when the player uses a skip, which brings them several hours' supplies at once.
struct AutominingSkipTimeRewardStash : RaidCompleteRewardStash {};

// Claims the mine's supplies or uses a skip for the player, and shows them what they get.
class AutoRewardSkipTimeRewardController : public Service {
 public:
  AutoRewardSkipTimeRewardController(UniversalAutoRewardScreenViewModel& screen, Shared::IUser& user)
      : _screen(screen), _user(user) {}

  // `TStash` chooses which parts of the reward are shown. If the action isn't allowed now, nothing happens.
  template <class TStash>
  void ExecuteAfkMiningAction(std::string actionId) {
    Forget(MakeAndShow(std::move(actionId), std::make_shared<TStash>()));
  }

 private:
  Awaiter<> MakeAndShow(std::string actionId, std::shared_ptr<IUniversalRewardStash> stash);

  UniversalAutoRewardScreenViewModel& _screen;
  Shared::IUser& _user;
};

}  // namespace Zendrik::Game
