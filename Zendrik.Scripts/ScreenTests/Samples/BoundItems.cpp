/*
 * Fills an item cell and a cost line with fixed amounts of one counter. The cost line is tried on
 * both sides of its price before it is shown.
 */
#include "Zendrik.Scripts/Features/Inventory/BoundItems/BoundItems.h"

#include <gmock/gmock.h>

#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"

namespace Zendrik::Game {
namespace {

const Sample<BindingInventoryItemViewModel> item({.Show = [](BindingInventoryItemViewModel& cell, Stage&) {
  cell.ShowCounter("supply", 250).SetLevel(3);
  cell.CreateInstanceIfRequired();
}});

const Sample<ItemCostsCounterOverrideViewModel> cost({.Show = [](ItemCostsCounterOverrideViewModel& line,
                                                                 Stage& stage) {
  Shared::IUser& user = stage.Session().Resolve<Shared::IUser>();
  const auto price = Shared::FromJson<Shared::AmountPointer>("12000");
  // The price is 12000, so owning 12000 just covers it and must leave the state false, while 11999
  // is one short and must make it true. The short case comes last, so it is the one left in the
  // picture.
  for (const int owned : {12000, 11999}) {
    user.GetCounter("supply").SetAmount(owned);
    const Awaiter<> update = line.SetupOrUpdate("supply", *price, user);
    stage.Player().WaitUntil([&] { return update.IsCompleted(); }, "the icon");
    update.GetResult();
    EXPECT_EQ(line.Model().CounterEnoughtState.Value(), owned < 12000);
  }
  line.Show();
}});

}  // namespace
}  // namespace Zendrik::Game
