#include "Zendrik.Scripts/Features/Mining/MiningRewards.h"

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Stashes/StashRewards.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/StashExtensions.h"

namespace Zendrik::Game {
namespace {
const Services<AutoRewardSkipTimeRewardController> services;
}  // namespace

// `Stash` is the list of items for the reward screen.
Awaiter<> AutominingRewardStash::InitializeStashInternal(const Shared::IAwardResult& award, IIconSettings icons) {
  // The claimed supplies come from two of the player's stores, `afk_stash` and `supply_stash`, but are shown as one
  // amount.
  std::int64_t supply = 0;
  Shared::ForEach<Shared::ClaimStashReward::Result>(award, [&](auto& claim) { supply += claim.SupplyCounterAmount; });

  // This also loads the icon of the supplies. `Own` stops the load if the list is destroyed meanwhile.
  return Own(StashExtensions::AddCounterToStash(Stash, "supply", supply, icons.CounterIconSize));
}

// Carries out the action, and shows the player what they get. The action either claims what the mine has produced, or
// uses a skip, which brings several hours' supplies at once. `stash` chooses which parts of the reward are shown.
Awaiter<> AutoRewardSkipTimeRewardController::MakeAndShow(std::string actionId,
                                                          std::shared_ptr<IUniversalRewardStash> stash) {
  const Shared::IMakeResult made = _user.Metadata().Actions.Get(actionId).Make(_user);
  if (made.IsLeft()) co_return;  // the action isn't allowed
  co_await stash->InitializeStash(*made.AsRight().AwardResult, _screen.IconSettings());
  co_await _screen.WaitUntilHidden();  // it may still show an earlier reward
  _screen.Setup({.Stash = stash, .TitleKey = "recived_reward_universal", .DescriptionKey = "universal_title_success"});
  _screen.Show();
}

}  // namespace Zendrik::Game
