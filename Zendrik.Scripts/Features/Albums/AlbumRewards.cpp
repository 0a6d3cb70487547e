#include "Zendrik.Scripts/Features/Albums/AlbumRewards.h"

#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/UniversalRewardsHelper.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/UIViewModelService.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {
namespace {

Awaiter<> Show(EventRewardScreenViewModel& screen, CollectionsCollectService::Collected reward) {
  // The screen takes its name and its banner from the description of an event. There is one for each type of reward, in
  // the order of CollectableRewardType.
  constexpr std::array Events{"collection_complete_event", "album_complete_event", "lunch_box_traded_event"};
  const char* const event = Events.at(static_cast<std::size_t>(reward.Type));

  // Begin to load the icons now, even if the screen still shows another reward.
  const auto stash = std::make_shared<UniversalCompleteRewardStash>();
  const Awaiter<> filled = stash->InitializeStash(*reward.AwardResult, screen.IconSettings());
  co_await screen.WaitUntilHidden();
  co_await filled;

  co_await screen.SetupAsync(event, stash, reward.Title);
  screen.Show();
  co_await screen.WaitUntilHidden();
}

}  // namespace

Awaiter<> ShowAlbumReward(CollectionsCollectService::Collected reward) {
  // Look up the reward screen only now. PackScreen, which calls this function, is created before the reward screen.
  auto* const screen = ScreenContext::Current().ViewModels().Get<EventRewardScreenViewModel>();
  const bool hasSupplyOrEnergy = !UniversalRewardsHelper::GetCollectionUniversalRewards(*reward.AwardResult).empty();
  if (!screen || !hasSupplyOrEnergy) return Framework::ToAsync();  // nothing is shown, so the caller can go on at once
  return Show(*screen, std::move(reward));
}

}  // namespace Zendrik::Game
