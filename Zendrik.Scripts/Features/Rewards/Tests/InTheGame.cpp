/*
 * Plays the universal reward screen inside a started game: one award of 450 supply is shown,
 * collected and waited out, then a second is left on screen while the session restarts.
 */
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"

namespace Zendrik::Game {
namespace {

TEST_F(GameTest, ARewardIsCollectedAndAnotherDoesNotOutliveTheSession) {
  Start();
  const auto show = [&] {
    auto& screen = Get<UniversalRewardScreenViewModel>();
    Forget(screen.ShowAward(Shared::CounterReward::Result::Long(User().Metadata().Counters.Get("supply"), 0, 450)));
    Player.WaitUntil([&] { return Get<PopupManager>().HasAwaitingPopups(); }, "the popup");
    // The run lasts as long as the popup, so waiting for it here would never get to the click on
    // Collect.
    Forget(Get<PopupManager>().TryExecute(PopupTriggerEvent::PathIdle));
    const auto& items = screen.RewardItemCounterViewModels();
    Player.WaitUntil([&] { return items.size() == 1 && items[0]->Model().Amount.Value() == "450"; }, "the count");
  };
  show();
  EXPECT_TRUE(Get<IUIFeedbackContext>().GlobalWidgetsFlag.Value());
  Player.Click("Collect");
  Player.WaitUntil([&] { return !Get<PopupManager>().IsExecutingPopups(); }, "the popup to end");
  Player.WaitUntil([&] { return !Get<IUIFeedbackContext>().GlobalWidgetsFlag.Value(); }, "the widgets to be let go");

  // Nothing collects this one, so Restart has to end a session whose popup is still open.
  show();
  Restart();
}

}  // namespace
}  // namespace Zendrik::Game
