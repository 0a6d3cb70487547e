/*
 * Tests stashes, previews, tooltip panels and reward screens with the templates and looks of the
 * Content folder. The fixture makes awards with a test player of its own, fills stashes from them
 * and wraps a stash in an executor that the popup manager runs. Tests step through frames to
 * choose the moment at which they tap, go back or read an amount. ExpectToEnd then checks that the
 * run is complete, the feedback flags are down and the items are gone.
 */
#include "Engine/Interface/Text.h"
#include "Orvane.Local.Shared/LiveEvents/EventDescription.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/PackTooltips.h"
#include "Zendrik.Scripts/Features/Rewards/Previews/RewardUIData.h"
#include "Zendrik.Scripts/Features/Rewards/Previews/SimpleRewardViewData.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/CollectionPackPopupExecutor.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/SortingRewardStashUtility.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/UniversalRewardsHelper.h"
#include "Zendrik.Scripts/Features/Rewards/Tests/FilledStash.h"
#include "Zendrik.Scripts/Features/Rewards/WaitRewardProcess.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Screens/Tests/ScreenTest.h"
#include "Zendrik.Scripts/Interface/Tooltips/RewardPanels.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game::RewardTests {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The path is relative to the working directory. A file that can't be opened gives an empty string
// instead of an error.
std::string ContentOf(const std::string& file) {
  std::ifstream stream("Content/" + file);
  return {std::istreambuf_iterator<char>(stream), {}};
}

// Takes the place of the screen that opens packs. It notes how many packs it was given and keeps
// the callback, so that a test decides when they have all been opened.
struct PackScreen final : ICollectionPackScreen {
  void Init(const PackResults& packs, std::function<void()> onAllOpened) override {
    Packs = packs.size();
    OnAllOpened = std::move(onAllOpened);
  }
  Awaiter<> LoadNextPack() override {
    Shows = true;
    return Framework::ToAsync();
  }
  bool IsOpen() const override { return Shows; }

  std::size_t Packs = 0;
  std::function<void()> OnAllOpened;
  bool Shows = false;
};

class Rewards : public ScreenTest {
 protected:
  // The term for "boost" is added to those of the content. Of the two event looks only "boost" has
  // an icon; "hunt" has an empty view and serves as the case without a picture.
  Rewards()
      : ScreenTest({{"Screens/RewardScreens.json", ContentOf("Screens/RewardScreens.json")},
                    {"RewardScreens.set.json", ContentOf("Rewards/RewardScreens.set.json")},
                    {"RewardItems.set.json", ContentOf("Rewards/RewardItems.set.json")},
                    {"CardPacks.set.json", ContentOf("Rewards/CardPacks.set.json")},
                    {"Rewards.en.terms", ContentOf("Rewards/Rewards.en.terms") + "boost = Boost"},
                    {"CounterRewardPriorityConfig.json", ContentOf("Rewards/CounterRewardPriorityConfig.json")},
                    {"Looks.set.json", R"({
               "EventViewDescription_boost": { "EventViewDescription": {
                 "Type": "Mini", "View": { "MiniEventView": { "Name": "boost", "Icon": "🚀", "Banner": "🎉" } } } },
               "EventViewDescription_hunt": { "EventViewDescription": { "Type": "Pve", "View": { "PveEventView": {} } } } })"}},
                   [](Engine::ScopeBuilder& builder) {
                     // Services are picked by name. The last row is registered as its own type
                     // because a test resolves SimpleRewardViewDataFactory directly.
                     static constexpr Engine::ServiceRow table[] = {
                         {"CounterRewardPriority"},
                         {"AudioReferences"},
                         {"AudioManager"},
                         {"ClientData"},
                         {"PopupManager"},
                         {"UniversalRewardScreenViewModel"},
                         {"EventRewardScreenViewModel"},
                         {"UniversalAutoRewardScreenViewModel"},
                         {"MiniEventSimpleRewardViewDataFactory"},
                         {"CardPackSimpleRewardViewDataFactory"},
                         {"SimpleRewardViewDataFactory", Engine::As::Itself}};
                     builder.Add(table);
                     builder.Add<PackScreen>();
                   }) {}
  // The descriptions are held outside the scope. Without this release a later test could find
  // looks already loaded, and the merging test needs its first pass to start without them.
  ~Rewards() override { ViewDescriptionManager::ReleaseAll(); }

  // Takes a single default step before it reads the result, so it only suits operations that are
  // complete by then.
  template <class T>
  T Await(Awaiter<T> operation) {
    Step();
    return operation.GetResult();
  }
  // The condition is tested before each step, so it can hold without a frame going by. With frames
  // = 2 it is tested, stepped, tested, stepped and tested again, so the effect of the last step
  // counts too.
  bool Within(int frames, const std::function<bool()>& condition) {
    while (!condition() && frames-- > 0) Step(1);
    return condition();
  }

  // Equal rewards twice over, and one of each kind that no screen shows.
  Shared::AwardResult Haul() {
    auto haul = std::make_unique<Shared::ListAwardResult>();
    haul->Results.push_back(Player.Award(HaulJson));
    haul->Results.push_back(Player.Award(R"({"collection_items_pack": ["secret"]})"));
    for (const char* event : {"boost", "hunt", "boost"}) {
      haul->Results.push_back(std::make_unique<Shared::MiniEventReward::Result>(Calendar.Events.Get(event), 1));
    }
    return haul;
  }
  // Keeps the order of the stash, so that comparing with ElementsAre checks the sorting as well as
  // the contents.
  static std::vector<std::string> Lines(BaseRewardStash& stash) {
    std::vector<std::string> lines;
    for (const ItemStashReward& item : stash.GetStash()) {
      lines.push_back(fmt::format("{} {} {}", item.Id(), item.Value, item.Icon ? item.Icon->Name() : ""));
    }
    return lines;
  }

  // The items are all alike. A finished count reads "1,000,000", which tells it from one that is
  // empty or still under way.
  static std::shared_ptr<FilledStash> StashOf(int count) {
    auto stash = std::make_shared<FilledStash>();
    stash->Stash.resize(static_cast<std::size_t>(count), {.Value = 1'000'000});
    return stash;
  }
  // The popup is queued and triggered in one go. The returned operation stays open while the
  // screen is up, and tests take its completion as the end of the showing.
  Awaiter<> Queue(BaseUniversalRewardScreenViewModel& screen, BaseUniversalRewardScreenViewModel::Showing showing) {
    Popups.AddOverPopup(std::make_unique<BaseUniversalRewardScreenViewModel::Executor>(screen, std::move(showing)));
    return Popups.TryExecute(PopupTriggerEvent::PathIdle);
  }
  // Allows up to the given number of frames for the run, and one more step for what is cleared
  // after it. Both flags have to be down, not just one.
  void ExpectToEnd(const Awaiter<>& run, int frames) {
    EXPECT_TRUE(Within(frames, [&] { return run.IsCompleted(); }));
    Step();
    EXPECT_FALSE(Feedback().GlobalCurrencyFlag.Value() || Feedback().GlobalWidgetsFlag.Value());
    EXPECT_EQ(Shown("Items"), nullptr);
  }

  // The equal supplies and the equal packs stand apart in the list, so merging can't pass by
  // comparing neighbours only.
  static constexpr const char* HaulJson = R"([
      {"counter": ["supply", 20000]}, {"collection_items_pack": ["collection_items_pack_t2"]}, {"counter": ["mine", 1]},
      {"counter": ["energy", 5]}, {"counter": ["supply", 5000]}, {"collection_items_pack": ["collection_items_pack_t2"]}])";
  // Both packs have the same contents, so "secret" differs from the other by its id alone.
  Shared::TestPlayer Player{R"({
      "counters": {"supply": "default", "energy": "default", "mine": "default", "afk_rewards_level": "default"},
      "randoms": {"collection_items": {}},
      "collection_items": {"rope": {"count_at_basket": 1}},
      "collections": {"camp": {"items": ["rope"]}},
      "collection_albums": {"summer": {"collections": ["camp"]}},
      "collection_items_packs": {"collection_items_pack_t2": {"guaranteed_items_count": {"Common": 1}},
                                 "secret": {"guaranteed_items_count": {"Common": 1}}}})"};
  // The two events have the same rules; what tells them apart in the tests is their look.
  Shared::TestConfiguration Calendar{R"({
      "events": {"boost": {"mini_event": {"timer": "mine", "requirement": "false", "schedule": "", "duration": 1}},
                 "hunt": {"mini_event": {"timer": "mine", "requirement": "false", "schedule": "", "duration": 1}}}})"};
  PopupManager& Popups = Scope->Resolve<PopupManager>();
  UniversalRewardScreenViewModel& Screen = Scope->Resolve<UniversalRewardScreenViewModel>();
};

TEST_F(Rewards, AStashMergesEqualRewardsWhetherTheirLooksAreLoadedOrNot) {
  // The first pass begins with nothing loaded, and the second finds the looks that the first has
  // brought in.
  for (const bool isLoaded : {false, true}) {
    UniversalCompleteRewardStash stash;
    // The haul is a temporary that is gone after this statement, while the filling still waits for
    // looks. InitializeStash therefore mustn't read it after it has been suspended.
    const Awaiter<> filled = stash.InitializeStash(*Haul(), {});
    EXPECT_TRUE(isLoaded || !filled.IsCompleted());
    Await(filled);
    // The supplies of 20000 and 5000 become 25000, the two equal packs a count of 2, and the two
    // boosts one line. "mine", "secret" and "hunt" get no line.
    EXPECT_THAT(Lines(stash), ElementsAre("boost 0 🚀", "energy 5 BoltPicture", "supply 25000 CratePicture",
                                          "collection_items_pack_t2 2 GreenPackPicture"));
    // The packs to be opened aren't merged, and "secret" is among them although it has no line: 2
    // + 1 = 3.
    EXPECT_EQ(stash.CollectionItemPackResults().size(), 3u);
  }
}

TEST_F(Rewards, PacksAndMiniEventsHaveTooltipPanelsOfTheirOwn) {
  const auto panelOf = [&](const char* json) {
    const auto reward = Shared::FromJson<Shared::RewardPointer>(json);
    return Await(RewardPanelFactory::TryCreate(Player.User, *reward));
  };
  const auto pack = panelOf(R"({"collection_items_pack": ["collection_items_pack_t2"]})");
  ASSERT_TRUE(pack && pack->Pack);
  EXPECT_EQ(pack->CounterIcon->Name(), "GreenPackPicture");
  EXPECT_EQ(pack->Pack->CardsAmount, "1");
  EXPECT_EQ(pack->Pack->CounterText, "card_pack_t2");
  EXPECT_EQ(Await(FindCardPackLook(pack->CounterIcon, "3")).RarityText, "card_pack_uncommon");

  const auto boost = panelOf(R"({"mini_event_prolong": ["boost", 600000]})");
  ASSERT_TRUE(boost);
  EXPECT_EQ(boost->CounterIcon->Name(), "🚀");
  EXPECT_THAT(boost->CounterText, HasSubstr("10"));
  EXPECT_FALSE(panelOf(R"({"mini_event_prolong": ["hunt", 1]})")) << "its look has no icon";
}

TEST_F(Rewards, EachStashTakesItsOwnKinds) {
  // One that is dropped takes its loads with it.
  Forget(std::make_unique<PveRewardStash>()->InitializeStash(*Haul(), {}));

  PvpRewardStash pvp, none;
  // There is no Await for this one, as its filling has to be complete when the call returns.
  EXPECT_TRUE(pvp.InitializeStash(*Haul(), {}).IsCompleted());
  EXPECT_TRUE(pvp.IsValidAward());
  // A counter that this stash doesn't take leaves it without a valid award, although something was
  // awarded.
  Await(none.InitializeStash(*Player.Award(R"({"counter": ["mine", 1]})"), {}));
  EXPECT_FALSE(none.IsValidAward());
  RaidCompleteRewardStash raid;
  Await(raid.InitializeStash(*Haul(), {}));
  // Packs and mini events are left out here, so just the two counters of the haul remain, with the
  // supplies merged.
  EXPECT_THAT(Lines(raid), ElementsAre("energy 5 BoltPicture", "supply 25000 CratePicture"));
  EXPECT_EQ(Lines(pvp), Lines(raid));

  EXPECT_FALSE(UniversalRewardsHelper::HaveAfkLevelUpRewardCounter(*Haul()));
  EXPECT_TRUE(
      UniversalRewardsHelper::HaveAfkLevelUpRewardCounter(*Player.Award(R"([{"counter": ["afk_rewards_level", 1]}])")));
}

TEST(RewardRows, FollowTheKindsThatAStashHas) {
  const std::map<char, RewardViewType> kinds{
      {'e', RewardViewType::Event}, {'c', RewardViewType::Counter}, {'p', RewardViewType::Pack}};
  // A letter on the left is the kind of an item, and the character at the same place on the right
  // is its row. In "ccppp" the counters take U and C and the packs P, while "pppp" has no counters
  // and its first two packs take those rows. In "pcc" the pack gets C, the first counter U and the
  // second P. With an event among them, no item gets a row.
  const std::pair<std::string, std::string> cases[] = {{"", ""},           {"c", "U"},     {"pppp", "UCPP"},
                                                       {"ccppp", "UCPPP"}, {"pcc", "CUP"}, {"ecp", "---"}};
  for (const auto& [items, expected] : cases) {
    StashItems stash;
    for (const char kind : items) stash.push_back({.ViewType = kinds.at(kind)});
    std::string rows;
    // The value of the row is used as an index: 0 gives '-', 1 'U', 2 'C' and 3 'P'. The string
    // has to follow the order of the enum.
    for (const auto row : SortingRewardStashUtility::GetParentForItems(stash)) rows += "-UCP"[static_cast<int>(row)];
    EXPECT_EQ(rows, expected);
  }
}

TEST_F(Rewards, ARewardIsShownBeforeItIsAwarded) {
  // The player keeps the parsed reward, so the reference stays valid after the lambda has
  // returned.
  const auto reward = [&](const char* json) -> const Shared::Reward& {
    return Player.Keep<Shared::RewardPointer>(json);
  };
  // Adds two parts that depend on luck to the haul. The preview must leave them out: energy stays
  // at 5 below.
  const std::string withLuck =
      fmt::format(R"([{}, {}, {}])", HaulJson, R"({"weight": ["collection_items", [[1, {"counter": ["supply", 1]}]]]})",
                  R"({"counter": ["energy", {"range": ["collection_items", 1, 9, true]}]})");
  std::vector<std::string> lines;
  for (const auto& data : Await(RewardUIDataFactory::Create(reward(withLuck.c_str()), Player.User))) {
    lines.push_back(data->Icon->Name() + data->FormattedValue() + "/" + data->CardsAmountFormattedValue);
  }
  // Counters are merged, 20000 + 5000 giving 25K, but unlike in a stash the two equal packs stay
  // apart, with one card shown on each.
  EXPECT_THAT(lines, ElementsAre("CratePicture25K/", "BombPicture1/", "BoltPicture5/", "GreenPackPicture/1",
                                 "GreenPackPicture/1"));
  // A preview mustn't draw from the player's random, or the award that follows could differ from
  // what was shown.
  EXPECT_EQ(Player.User.GetRandom("collection_items").Seed(), 0);
  const auto& secret = reward(R"({"collection_items_pack": ["secret"]})");
  // A pack without a look drops out of the preview, and an error names it.
  EXPECT_THAT(Await(RewardUIDataFactory::Create(secret, Player.User)), testing::IsEmpty());
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("secret")));

  const auto& simple = Scope->Resolve<SimpleRewardViewDataFactory>();
  for (const auto& [json, icon] :
       {std::pair(R"({"collection_items_pack": ["collection_items_pack_t2"]})", "GreenPackPicture"),
        {R"({"mini_event_prolong": ["boost", 1]})", "🚀"},
        {R"({"mini_event_prolong": ["hunt", 1]})", ""}}) {
    EXPECT_EQ(Await(simple.Create(reward(json))->GetIconReference()).Key, icon);
  }
  // The factory has nothing for counters, which have views of their own. "hunt" above does get
  // data, only with an empty icon key.
  EXPECT_EQ(simple.TryCreate(reward(R"({"counter": ["supply", 1]})")), nullptr);
}

TEST_F(Rewards, TheScreenShowsAnyNumberOfRewardsAndEnds) {
  BaseUniversalRewardScreenViewModel& mining = Scope->Resolve<UniversalAutoRewardScreenViewModel>();
  // The cast gives both pointers the same type, which the braced list needs.
  for (BaseUniversalRewardScreenViewModel* screen : {&mining, static_cast<decltype(&mining)>(&Screen)}) {
    // The same screen is used again for each count. The 0 after the 12 would show items left
    // behind, and has to end without a tap on Collect.
    for (const int count : {1, 12, 0, 15}) {
      SCOPED_TRACE(count);
      const Awaiter<> run = Queue(*screen, {StashOf(count)});
      // The flag is up as soon as the popup is triggered, even when there is nothing to show.
      EXPECT_TRUE(Feedback().GlobalCurrencyFlag.Value());
      if (count > 0) {
        Step(130);
        ASSERT_EQ(std::ssize(screen->RewardItemCounterViewModels()), count);
        for (const auto& item : screen->RewardItemCounterViewModels()) {
          EXPECT_EQ(item->Model().Amount.Value(), "1,000,000");
          EXPECT_EQ(item->TemplateInstance()->Find<Engine::CanvasGroup>()->Alpha, 1);
        }
        EXPECT_FALSE(run.IsCompleted());
        Click("Collect");
      }
      ExpectToEnd(run, 100);
      EXPECT_TRUE(screen->RewardItemCounterViewModels().empty());
    }
  }
}

TEST_F(Rewards, WildTapsCollectOnceAndThePacksFollow) {
  auto& packs = Scope->Resolve<PackScreen>();
  for (const bool animates : {true, false}) {
    const auto stash = std::make_shared<UniversalCompleteRewardStash>();
    Await(stash->InitializeStash(*Haul(), Screen.IconSettings()));
    const Awaiter<> run = Queue(Screen, {.Stash = stash, .AnimateCollect = animates});
    for (int tap = 0; tap < 100 && !packs.Shows; ++tap) {
      // One tap goes out per frame, and taps 3, 7, 11 and so on hit SkipAnimation instead. Collect
      // isn't there in the earliest frames, so nothing is tapped until it is.
      if (Shown("Collect")) Click(tap % 4 == 3 ? "SkipAnimation" : "Collect");
      Step(1);
    }
    EXPECT_FALSE(Screen.IsShowed());
    EXPECT_TRUE(packs.Shows && Screen.IsOpeningPacks);
    // The haul has three packs, counting "secret". They must come once, however often Collect was
    // tapped, so no popup may be waiting afterwards.
    EXPECT_EQ(packs.Packs, 3u);
    EXPECT_FALSE(Popups.HasAwaitingPopups());
    // Here the test acts for the pack screen: the callback reports that all packs are open, and
    // clearing Shows makes IsOpen false again.
    packs.OnAllOpened();
    packs.Shows = false;
    EXPECT_FALSE(Screen.IsOpeningPacks);
    ExpectToEnd(run, 5);
  }
}

TEST_F(Rewards, TheCountdownCollectsItsOwnShowingAlone) {
  Tools::Property<bool>& isAuto = Scope->Resolve<ClientData>().IsAutoDiceRoll;
  const auto isCounting = [&] { return Screen.Model().AutoCloseProgress.Value() > 0.1; };
  isAuto.SetValue(true);
  Awaiter<> run = Queue(Screen, {StashOf(2)});
  ASSERT_TRUE(Within(60, isCounting));
  // Going back closes the screen in the middle of its countdown, which mustn't live on into the
  // next showing.
  PressBack();
  ExpectToEnd(run, 2);

  isAuto.SetValue(false);
  run = Queue(Screen, {StashOf(2)});
  // With the automatic roll off nothing may collect, so a screen gone after these frames would
  // point to the countdown of the showing before.
  Step(150);
  EXPECT_TRUE(Screen.IsShowed());
  // Releasing the instance has to end the run too, though nobody has collected.
  Screen.ReleaseInstanceIfRequired();
  ExpectToEnd(run, 3);

  isAuto.SetValue(true);
  // With the countdown on, the showing has to end without a tap.
  ExpectToEnd(Queue(Screen, {StashOf(2)}), 300);
}

TEST_F(Rewards, ATapBesideTheItemsOnlyHurriesThem) {
  const Awaiter<> run = Queue(Screen, {StashOf(4)});
  // An item that hasn't been added yet reads as empty, like one whose count hasn't begun.
  const auto amountOf = [&](std::size_t index) {
    const auto& items = Screen.RewardItemCounterViewModels();
    return index < items.size() ? items[index]->Model().Amount.Value() : "";
  };
  ASSERT_TRUE(Within(60, [&] { return !amountOf(0).empty(); }));
  EXPECT_EQ(amountOf(3), "");
  // The first tap completes all the amounts while the fourth item is still empty. The second finds
  // nothing to hurry and must not count as collecting.
  for (int tap = 0; tap < 2; ++tap) {
    Click("SkipAnimation");
    EXPECT_EQ(amountOf(3), "1,000,000");
  }
  Step(60);
  EXPECT_TRUE(Screen.IsShowed());
  Screen.Hide();
  ExpectToEnd(run, 30);
}

TEST_F(Rewards, AnEarlyCollectTakesWholeAmountsAwayInABandThatKeepsItsHeight) {
  // The pairs are a plain collect, one hurried by a second tap, and one without the collect
  // animation.
  for (const auto [animates, isHurried] : {std::pair(true, false), {true, true}, {false, false}}) {
    const Awaiter<> run = Queue(Screen, {.Stash = StashOf(3), .AnimateCollect = animates});
    const auto heightOfBand = [] { return Engine::Rectangle::Of(*Shown("Band")).ScreenArea().Size().Y; };
    // heightOfBand dereferences the band, so it may only be called while the band is shown.
    ASSERT_TRUE(Within(10, [] { return Shown("Band") != nullptr; }));
    Step(2);
    const float height = heightOfBand();
    const auto& items = Screen.RewardItemCounterViewModels();
    // The last amount has begun but isn't whole yet, which makes the coming tap an early one.
    ASSERT_TRUE(Within(60, [&] { return items.size() == 3 && !items.back()->Model().Amount.Value().empty(); }));
    Click("Collect");
    EXPECT_NE(items.back()->Model().Amount.Value(), "1,000,000");
    Step(1);
    for (const auto& item : items) EXPECT_EQ(item->Model().Amount.Value(), "1,000,000");
    if (isHurried) {
      const auto& first = Engine::Rectangle::Of(*items.front()->TemplateInstance());
      const float place = first.ScreenArea().Min.X;
      Click("Collect");
      Step(2);
      // Two frames after the second tap the second item is already invisible, and the first
      // mustn't have moved into the gap.
      EXPECT_EQ(items[1]->TemplateInstance()->Find<Engine::CanvasGroup>()->Alpha, 0);
      EXPECT_EQ(first.ScreenArea().Min.X, place);
    }
    // The height is compared in each frame until the band is gone, so a collapse halfway would be
    // caught.
    for (; Shown("Band"); Step(1)) EXPECT_EQ(heightOfBand(), height);
    ExpectToEnd(run, 5);
  }
}

TEST_F(Rewards, APrizeThatLeavesEarlyFadesWithItsWholeAmount) {
  for (const bool isCollected : {false, true}) {
    SCOPED_TRACE(isCollected);
    const Awaiter<> run = Queue(Screen, {.Stash = StashOf(8), .AnimateCollect = false});
    const auto& items = Screen.RewardItemCounterViewModels();
    const auto amountOfSixth = [&] { return items[5]->Model().Amount.Value(); };
    ASSERT_TRUE(Within(100, [&] { return !items.empty() && items[5]->IsShowed(); }));
    // The sixth of eight items is caught in one of two states: still popping up without an amount,
    // or in the middle of its count. Both ways of leaving must show the whole amount at once.
    if (isCollected) {
      ASSERT_EQ(amountOfSixth(), "") << "it still pops up";
      Click("SkipAnimation");
      Click("Collect");
      Step(2);
    } else {
      ASSERT_TRUE(Within(20, [&] { return !amountOfSixth().empty(); }));
      ASSERT_NE(amountOfSixth(), "1,000,000");
      PressBack();
    }
    int frames = 0;
    // The limit of 60 keeps a band that never goes away from hanging the test.
    for (; frames < 60 && Shown("Band"); ++frames, Step(1)) EXPECT_EQ(amountOfSixth(), "1,000,000");
    // Without this the loop could pass with hardly a frame checked, if the band vanished at once
    // instead of fading.
    EXPECT_GT(frames, 3);
    ExpectToEnd(run, 5);
  }
}

TEST_F(Rewards, ASecondTapOnCollectHurriesThePrizesAway) {
  // Counts the frames from just before the taps to the end of the run. The 130 steps come first,
  // so that the items are all up and only their leaving is measured.
  const auto framesAfter = [&](int taps) {
    const Awaiter<> run = Queue(Screen, {StashOf(12)});
    Step(130);
    const std::int64_t first = Engine::Time::Frame();
    while (taps-- > 0) Click("Collect");
    EXPECT_TRUE(Within(100, [&] { return run.IsCompleted(); }));
    return Engine::Time::Frame() - first;
  };
  const std::int64_t unhurried = framesAfter(1);
  // The division drops the remainder: if one tap took 41 frames, two taps would have to take fewer
  // than 20.
  EXPECT_LT(framesAfter(2), unhurried / 2);
}

TEST_F(Rewards, AnEventBringsItsBannerAndAPackItsTooltip) {
  auto& screen = Scope->Resolve<EventRewardScreenViewModel>();
  // Showing the screen before it has been set up, or setting it up for an unknown event, must only
  // log an error. The same screen is used properly afterwards.
  screen.Show();
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("IEventBanner")));
  Await(screen.SetupAsync("unknown", StashOf(1), ""));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("unknown")));

  const auto stash = std::make_shared<PveRewardStash>();
  Await(stash->InitializeStash(*Haul(), screen.IconSettings()));
  Await(screen.SetupTournamentAsync("boost", stash, UniversalRewardScreenViewModel::UNIVERSAL_SUCCESS_LANGUAGE_KEY));
  screen.Show();
  Step(80);
  const auto textOf = [](const char* name) { return Shown(name) ? Shown(name)->Find<Engine::Text>()->Value() : ""; };
  EXPECT_EQ(textOf("Title"), "It's yours!");
  EXPECT_EQ(textOf("Description"), "Boost");
  EXPECT_EQ(textOf("EventName"), "Boost");
  EXPECT_NE(Shown("Banner"), nullptr);
  Click("TooltipInstancer");
  Step();
  EXPECT_EQ(textOf("Name"), "Green card pack");
}

TEST_F(Rewards, AnAwardCanWaitToBeShown) {
  ClientAwardData held;
  EXPECT_TRUE(held.IsEmpty());
  held.SetAward(Haul());
  EXPECT_FALSE(held.IsEmpty());
  // An award can be there and still count as empty when its reward gives nothing.
  held.SetAward(Player.Award(R"("empty")"));
  EXPECT_TRUE(held.IsEmpty());

  WaitRewardProcess process;
  int starts = 0;
  const Framework::Listener<std::function<void()>> listener(process.StartProcess, [&] { ++starts; });
  EXPECT_FALSE(process.IsCurrentProcess());
  process.WaitProcessSources.push_back("chest");
  // Asking twice while a source is waiting must raise StartProcess just once, as the count of 1
  // below shows.
  EXPECT_TRUE(process.IsCurrentProcess() && process.IsCurrentProcess());
  EXPECT_EQ(starts, 1);
}

}  // namespace
}  // namespace Zendrik::Game::RewardTests
