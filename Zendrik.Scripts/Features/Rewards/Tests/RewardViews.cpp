/*
 * Tests reward views made from their templates in a started game: the row that previews a reward,
 * the counter that counts up and the panel of items. A test spawns a template, hands it data and
 * lets frames pass until the awaited operation is done. It then reads the texts and objects that
 * are in the scene.
 */
#include "Zendrik.Scripts/Features/Rewards/Views/RewardViews.h"

#include "Engine/Content/Assets.h"
#include "Orvane.DataBinding/Binding/UIBindingBrain.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardItemsPanel.h"
#include "Zendrik.Scripts/Features/Rewards/Views/RewardContainer.h"
#include "Zendrik.Scripts/Interface/Screens/ScreenContext.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"

namespace Zendrik::Game {

namespace {

class RewardViewsTest : public GameTest {
 protected:
  RewardViewsTest() { Start(); }

  // The new object hangs under the fore layer of the current screen context, so the game must have
  // started, which the fixture's constructor sees to.
  Engine::Object& Spawn(std::string_view address) {
    const auto made =
        Engine::Assets::Current().Instantiate(address, &ScreenContext::Current().Layers()[UILayerStackType::ForeLayer]);
    return *Await(made);
  }
  // Operations complete as frames go by, so this keeps the player running until the result is
  // there to be read.
  template <class T>
  T Await(const Awaiter<T>& operation) {
    Player.WaitUntil([&] { return operation.IsCompleted(); }, "an operation");
    return operation.GetResult();
  }
};

TEST_F(RewardViewsTest, AContainerShowsWhatWouldBeGivenAndReusesItsViews) {
  const auto reward = Shared::FromJson<Shared::RewardPointer>(R"([
    {"counter": ["supply", 12345]}, {"collection_items_pack": ["collection_items_pack_t2"]},
    {"counter": ["launch_box_trade_points_by_collect", 1]}, {"counter_set": ["mine", 2]}, {"counter": ["rolls_made", 3]},
    {"requirement": ["false", {"counter": ["energy", 1]}, {"counter": ["energy", 7]}]}])");
  Player.ExpectsErrors = true;  // the counter "rolls_made" has no look
  Engine::Object& row = Spawn("RewardContainer");
  const auto container = Scope().Make<RewardContainerUIPresenter>();
  container->SetView(row.Find<UIView>());
  for (int time = 0; time < 2; ++time) {
    container->Set(*reward);
    // Icons load after Set has returned, and the view of "rolls_made" stays active until its load
    // comes back with nothing. Names read at once would include it.
    Player.Frames(5);
    std::vector<std::string> shown;
    for (const auto& item : row.Children()) {
      if (item->IsActiveInScene()) shown.push_back(item->Name());
    }
    EXPECT_THAT(shown, testing::ElementsAre("CounterReward", "SimpleReward", "CounterReward"));
    EXPECT_THAT(Player.TextOf("RewardContainer"), testing::MatchesRegex("12.3K +7"));
    // Three counter views (supply, the hidden "rolls_made" and energy) and one simple view are in
    // use each time. An equal count in both rounds means that the second round made no new ones.
    EXPECT_EQ(row.Children().size(), 6u);
  }
  EXPECT_TRUE(ScreenContext::Current().Popups.IsAvailableForPopup());
}

TEST_F(RewardViewsTest, AnAwardsCountersCountUpAndItsOtherResultsArePassedOver) {
  RewardViewModels rewards;
  const auto reward = Shared::FromJson<Shared::RewardPointer>(
      R"([{"counter_set": ["mine", 2]}, ["empty", {"counter": ["supply", 12345]}]])");
  Get<RewardViewModelFactory>().Create(*reward->Award(User()), rewards);
  // Only the 12345 supply from the nested list gets a view model; the result of "counter_set" adds
  // none.
  ASSERT_EQ(rewards.size(), 1u);
  rewards[0]->Open();

  Engine::Object& root = Spawn("Row");
  const auto& provider = root.Add<RewardsComponentProvider>();
  RewardUIComponent* const component = Await(Get<RewardComponentFactory>().Create(*rewards[0], root, provider));
  const auto animated = MakeView<AnimatedCounterRewardUIView>(
      dynamic_cast<ICounterRewardViewModel&>(*rewards[0]), dynamic_cast<AnimatedCounterRewardUIComponent&>(*component));
  Await(animated->Show());
  // Show ends before the count does, so the text is still short of the whole amount here.
  EXPECT_NE(Player.TextOf("AnimatedCounterRewardView/Amount"), "12,345");
  Player.Wait("AnimatedCounterRewardView/Amount=12,345");
}

TEST_F(RewardViewsTest, APanelEndsItsShowAndItsHideWithAnyNumberOfItems) {
  for (const std::size_t count : {0u, 3u, 20u}) {
    SCOPED_TRACE(count);
    RewardItemsPanelModelViewModel panel(*Spawn("RewardItemsPanel").Find<UIBindingBrain>(), Get<AudioManager>());
    Await(panel.CreateRewardsViews(StashItems(count, {.Value = 5})));
    // A second creation must change nothing: the size below stays at the first count, even where
    // that was 0.
    Await(panel.CreateRewardsViews(StashItems(2)));
    const auto& items = panel.RewardItemViews();
    ASSERT_EQ(items.size(), count);
    // The comparison turns into 1 or 0: one item counts as shown when there are some, and none in
    // an empty panel.
    EXPECT_EQ(std::ranges::count_if(items, [](const auto& item) { return item->IsShowed(); }), count > 0);

    bool isHidden = false;
    Await(panel.HideRewardViews([&] { isHidden = true; }));
    EXPECT_TRUE(isHidden);
    // Hiding also has to bring up the items that weren't shown yet. With no items all_of is true,
    // so the empty panel passes.
    EXPECT_TRUE(std::ranges::all_of(items, [](const auto& item) { return item->IsShowed(); }));
  }
}

}  // namespace

}  // namespace Zendrik::Game
