#include "Zendrik.Scripts/Features/Albums/AlbumRewards.h"

#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/UniversalRewardsHelper.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/UIViewModelService.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"

namespace Zendrik::Game {
namespace {

// Ends with the screen.
Awaiter<> Show(EventRewardScreenViewModel& screen, CollectionsCollectService::Collected reward) {
  // By CollectableRewardType.
  constexpr std::array Events{"collection_complete_event", "album_complete_event", "lunch_box_traded_event"};
  const auto stash = std::make_shared<UniversalCompleteRewardStash>();
  const Awaiter<> filled = stash->InitializeStash(*reward.AwardResult, screen.IconSettings());
  co_await screen.WaitUntilHidden();
  co_await filled;
  co_await screen.SetupAsync(Events.at(static_cast<std::size_t>(reward.Type)), stash, reward.Title);
  screen.Show();
  co_await screen.WaitUntilHidden();
}

}  // namespace

Awaiter<> ShowAlbumReward(CollectionsCollectService::Collected reward) {
  // Looked up, for it hands packs to the screen that calls this.
  auto* const screen = ScreenContext::Current().ViewModels().Get<EventRewardScreenViewModel>();
  if (!screen || UniversalRewardsHelper::GetCollectionUniversalRewards(*reward.AwardResult).empty()) {
    return Framework::ToAsync();
  }
  return Show(*screen, std::move(reward));
}

}  // namespace Zendrik::Game
