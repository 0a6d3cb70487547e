/*
 * Tells the player about loot that was paid but not yet collected. When the scope loads, the
 * amounts kept in the counters are gathered into one award for the universal reward screen, and
 * dismissing that screen makes the action that notes the loot as told.
 */
#include "Zendrik.Scripts/Features/Rewards/UntoldLoot.h"

#include "Engine/Scopes/Scope.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Interface/Feedback/UnseenPrize.h"
#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"

namespace Zendrik::Game {

UntoldLootController::UntoldLootController(Engine::Scope& scope, std::vector<Loot> loot, const char* tellAction)
    : User(scope.Resolve<Shared::IUser>()), _scope(scope), _loot(std::move(loot)), _tellAction(tellAction) {}

Awaiter<> UntoldLootController::ScopeLoadAsync(CancellationToken) {
  // Not awaited, since TellLoot lasts until the award has been shown and would hold up the loading
  // of the scope.
  Forget(TellLoot());
  co_return;
}

Awaiter<> UntoldLootController::TellLoot() {
  Shared::ListAwardResult paid;
  const char* title = nullptr;
  for (const Loot& loot : _loot) {
    const std::int64_t amount = User.GetCounter(loot.Untold).Amount();
    if (amount == 0) continue;
    // With several amounts waiting, one screen shows them all under the title of the last. A title
    // left null means that there were none.
    title = loot.TitleKey;
    const Shared::CounterDescription& counter = User.Metadata().Counters.Get(loot.Counter);
    paid.Results.push_back(std::make_unique<Shared::CounterReward::Result::Long>(counter, 0, amount));
  }
  if (!title) co_return;
  auto unseen = std::make_shared<UnseenPrize>(_scope.Resolve<IUIFeedbackContext>());
  unseen->SetAward(paid);
  // The controller may be gone by the time the screen is dismissed, so the callback checks its
  // reference first.
  const auto onDismissed = [self = ServiceRef(*this)] {
    if (self) self->NoteLootTold();
  };
  co_await _scope.Resolve<UniversalRewardScreenViewModel>().ShowAward(
      paid, {.TitleKey = title, .OnDismissed = onDismissed}, std::move(unseen));
}

void UntoldLootController::NoteLootTold() {
  User.Metadata().Actions.Get(_tellAction).Make(User);
}

}  // namespace Zendrik::Game
