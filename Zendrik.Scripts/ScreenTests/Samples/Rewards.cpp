/*
 * Shows the reward screens and the single items they are made of. A screen is set up with a stash
 * from StashOf, and ShowItems then waits until its last item is out. An item gets its icon and its
 * numbers or texts directly. Loaded icons come from IconOf, which steps the game until the picture
 * is there.
 */
#include "Engine/Content/Assets.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"
#include "Zendrik.Scripts/Features/Rewards/Items/CounterItemViewModel.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Features/Rewards/Tests/FilledStash.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/ScreenTests/Sample.h"

namespace Zendrik::Game {
namespace {

Ref<Engine::Sprite> IconOf(const char* counter, Stage& stage) {
  const auto icon = LoadCounterIcon(counter);
  stage.Player().WaitUntil([&] { return icon.IsCompleted(); }, "the icon");
  return icon.GetResult();
}

// Even places hold supply and odd ones energy, so a stash of one has supply only.
std::shared_ptr<FilledStash> StashOf(int count, Stage& stage) {
  auto stash = std::make_shared<FilledStash>();
  for (int i = 0; i < count; ++i) {
    // Supply grows with the cube of its place: 1250 * (0 + 1) = 1250 at place 0, 1250 * (8 + 1) =
    // 11250 at place 2, and 1250 * (5832 + 1) = 7291250 at place 18, the last even one in a stash
    // of 20. Short and long numbers thus stand side by side.
    stash->Stash.push_back(
        {.Icon = IconOf(i % 2 ? "energy" : "supply", stage), .Value = i % 2 ? 5 : 1250 * (i * i * i + 1)});
  }
  return stash;
}

void ShowItems(BaseUniversalRewardScreenViewModel& screen, Stage& stage) {
  screen.Show();
  const auto& items = screen.RewardItemCounterViewModels();
  // The test for empty keeps back() from being called before the first item exists. The stash
  // needs at least one item, or the wait has nothing to end on.
  stage.Player().WaitUntil([&] { return !items.empty() && items.back()->IsShowed(); }, "the last item");
}

const Sample<UniversalRewardScreenViewModel> universal({.Show = [](auto& screen, Stage& stage) {
  screen.Setup({StashOf(12, stage)});
  ShowItems(screen, stage);
}});

const Sample<EventRewardScreenViewModel> event({.Show = [](auto& screen, Stage& stage) {
  // The banner loads on its own, so it is waited for before the items are shown.
  const Awaiter<> setup = screen.SetupWithBanner({"🎁"}, StashOf(1, stage), "timeline_event_reward", "counter_supply");
  stage.Player().WaitUntil([&] { return setup.IsCompleted(); }, "the banner");
  ShowItems(screen, stage);
  // With the countdown in the picture. The automatic roll that brings it would set the board behind it going.
  screen.Model().CollectStateGroup.SetValue(1);
  screen.Model().AutoCloseProgress.SetValue(0.4f);
}});

const Sample<PvpRewardScreenViewModel> pvp({.Show = [](auto& screen, Stage& stage) {
  Shared::IUser& user = stage.Session().Resolve<Shared::IUser>();
  // The player's name is changed on the session's user and stays changed, while the enemy is a
  // record made only for this screen.
  user.Name().SetValue("Robin");
  Shared::UserInfoData enemy;
  enemy.Name.SetValue("Scrapyard Sam");
  enemy.Avatar.SetValue("avatar_7");
  screen.Setup(enemy, EndPvpType::Lose, StashOf(2, stage), "pvp_result_defeat");
  ShowItems(screen, stage);
}});

const Sample<UniversalAutoRewardScreenViewModel> mining({.Show = [](auto& screen, Stage& stage) {
  screen.Setup({StashOf(20, stage)});
  ShowItems(screen, stage);
}});

const Sample<UniversalUniqueRewardItemCounterViewModel> counterItem({.Show = [](auto& screen, Stage& stage) {
  screen.Setup(IconOf("supply", stage), 1'000'000, 0, std::nullopt);
  screen.Show();
}});

const Sample<UniversalPackRewardItemCounterViewModel> packItem({.Show = [](auto& screen, Stage&) {
  // This load returns the asset itself and no operation, so there is nothing to wait for. The cast
  // gives null if the asset isn't a sprite.
  const auto icon = Engine::Assets::Current().LoadForGood("OrangePackPicture", &Engine::Class::Of<Engine::Sprite>());
  screen.Setup(dynamic_cast<Engine::Sprite*>(icon), 2, 12, 3);
  screen.Show();
}});

const Sample<EventRewardItemCounterViewModel> eventItem({.Show = [](auto& screen, Stage& stage) {
  screen.Model().EventName.SetValue("Resource boost");
  screen.Setup(IconOf("energy", stage), 0, 0, std::nullopt);
  screen.Show();
}});

const Sample<RewardItemCounterViewModel> offerItem({.Show = [](auto& screen, Stage& stage) {
  // This Setup takes finished texts where the items above take numbers, so 25K is shown without
  // any rounding here.
  screen.Setup(IconOf("supply", stage), "25K", "3", 1);
  screen.Show();
}});

void ShowCounter(CounterItemViewModel& item, Stage& stage) {
  item.Setup(IconOf("supply", stage), "12.3K");
  item.Show();
}
const Sample<CounterItemViewModel> counter({.Show = ShowCounter});
// The row binds to ShowCounter's CounterItemViewModel parameter, so both samples get the same icon
// and text.
const Sample<TournamentCounterItemViewModel> counterRow({.Show = [](auto& item, Stage& stage) {
  ShowCounter(item, stage);
}});

}  // namespace
}  // namespace Zendrik::Game
