/*
 * Builds a screen from inline JSON, moves a simulated pointer over it frame by frame, and checks
 * when tooltip bubbles open, where they lie and what they say. The fixture lends its own player to
 * GameManager::UserData, where reward tooltips look for it. Press and Tap feed the pointer and let
 * frames pass, and then Said and Shown read the result. Loading, opening and closing take frames,
 * so the numbers given to Step are part of what a test claims. The later tests use the same
 * fixture for feature locks, a recycling list and health bars.
 */
#include "Engine/Application/Screen.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Image.h"
#include "Engine/Interface/Text.h"
#include "Engine/Rendering/Camera.h"
#include "Orvane.Local.Shared/Tests/TestPlayer.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Interface/FeatureLocks/FeatureLockView.h"
#include "Zendrik.Scripts/Interface/HealthBars/HealthBars.h"
#include "Zendrik.Scripts/Interface/Lists/RecyclerVerticalScroll.h"
#include "Zendrik.Scripts/Interface/Screens/Tests/ScreenTest.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipRewardUpdater.h"
#include "Zendrik.Scripts/Interface/Tooltips/TooltipView.h"

namespace Zendrik::Game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// First and Second are both made from Hinted, so a change to that template reaches both. Prize has
// AutoShow but no ShowOnInteract, which makes it a neutral spot to tap when another bubble has to
// close.
struct TooltipsTest : ScreenTest {
  TooltipsTest()
      : ScreenTest({{"Test.en.terms", "one = One\nmany = Many\nhint = A hint\nlater = Later"}, {"Test.set.json", R"({
    "FeatureLockViewDescription_shop": { "FeatureLockViewDescription": { "Settings": {
      "CounterFeatureLockSettings": ["later", "supply", 5] } } },
    "Hinted": { "template": "IconButton", "TooltipInstancer": { "Data": { "BigTextTooltipData": {
      "BigTextLocale": "hint", "ShowOnInteract": true, "IgnoreActiveStatusRequirement": true, "ShowTime": 3 } } } },
    "Desk": { "Canvas": {}, "GraphicRaycaster": {}, "children": {
      "First": { "template": "Hinted", "Rectangle": "128x128 at 0,600" },
      "Second": { "template": "Hinted", "Rectangle": "128x128 at 0,300" },
      "Held": { "template": "IconButton", "Rectangle": "128x128 at -300,0", "children": { "Grip": { "Image": { "Color": "Clear" },
        "TooltipInstancer": { "Data": { "SmallTextTooltipData": { "SmallTextLocale": "hint", "ShowOnInteract": true,
          "IgnoreActiveStatusRequirement": true, "InteractType": "LongPointerDown", "ButtonToBlock": "#Held" } } } } } },
      "Prize": { "Rectangle": "128x128", "TooltipInstancer": { "Data": { "RewardBigTooltipData": {
        "HeaderLocale": "one", "HeaderForCompositeReward": "many", "SmallTextLocale": "hint", "AutoShow": true,
        "Mode": "Always", "TooltipSide": "Bottom", "TooltipTaleSide": "Top" } } } },
      "Shop": { "template": "IconButton", "Rectangle": "128x128 at 0,-700",
        "children": { "Lock": { "template": "FeatureLock", "FeatureLockView": { "FeatureLockId": "shop" } } } },
      "Rows": { "Rectangle": "right 200x450", "ScrollView": {}, "children": { "Content": { "Rectangle": {} } } } } } })"}}) {
    // The user comes before the Desk, because RewardTooltipData leaves its rewards empty while
    // UserData is null.
    GameManager::UserData = &Owner.User;
    const auto opening = Application->Assets().Instantiate("Desk", nullptr);
    Step(2);
    Desk = opening.GetResult();
  }
  // This body runs before the members are destroyed, so the Desk goes while Owner is still alive.
  ~TooltipsTest() override {
    DestroyNow(*Desk);
    GameManager::UserData = nullptr;
  }

  TooltipInstancer& Of(std::string_view name) { return *Desk->FindChild(name)->Find<TooltipInstancer>(); }
  void Press(std::string_view name, int frames = 1) {
    Engine::Input::MovePointer(Engine::Rectangle::Of(*Desk->FindChild(name)).ScreenArea().Center());
    Engine::Input::SetPressed(true);
    Step(frames);
  }
  // Takes five frames: one with the pointer down, and four after the release for the bubble to
  // appear.
  void Tap(std::string_view name) {
    Press(name);
    Engine::Input::SetPressed(false);
    Step(4);
  }
  // What all bubbles say.
  std::string Said() {
    // Each text gets a semicolon behind it, which keeps neighbours apart, and the result is empty
    // if no bubble has a text.
    std::string said;
    for (const auto* view : Desk->FindAllInChildren<TooltipView>()) {
      for (const auto* text : view->Owner().FindAllInChildren<Engine::Text>()) said += text->Value() + ";";
    }
    return said;
  }

  Shared::TestPlayer Owner{R"({"counters": {"supply": "default", "energy": "default"}})"};
  Ref<Engine::Object> Desk;
};

TEST_F(TooltipsTest, ATapOpensOneUntilTheNextTouchAndLeavesNothingBehind) {
  Tap("First");
  EXPECT_EQ(Said(), "A hint;");
  Tap("Second");
  EXPECT_FALSE(Of("First").Shown() || Of("Second").Shown()) << "too soon after the first";
  Tap("Second");
  EXPECT_TRUE(Of("Second").Shown());
  Step(100);
  EXPECT_THAT(Desk->FindAllInChildren<TooltipView>(Engine::Search::All), testing::IsEmpty());
}

TEST_F(TooltipsTest, ATapOnWhatHasOpenedOneOnlyClosesIt) {
  for (const auto type : {InteractType::Tap, InteractType::PointerDown}) {
    Of("First").GetActiveData<BaseTooltipData>()->InteractType = type;
    for (int tap = 1; tap <= 6; ++tap) {
      Tap("First");
      EXPECT_EQ(Of("First").Shown() != nullptr, tap % 2 == 1) << tap;
      // With the five frames of Tap, each tap begins 20 frames after the one before. Odd taps open
      // and even taps close, so the sixth leaves the bubble closed for the next type.
      Step(15);
    }
  }
}

TEST_F(TooltipsTest, ASwipeThatBeginsAndEndsOnOneOpensNothing) {
  auto& list = *Desk->FindInChildren<Engine::ScrollView>();
  Engine::Object& row = list.Content()->Owner();
  // The content is 900 high in a view of 450, so there is something to scroll. The copy of First
  // covers all of it, and the press and the release therefore land on the same tooltip.
  row.Rectangle()->SetPlace("200x900");
  row.AddChild(Desk->FindChild("First")->Clone()).Rectangle()->SetPlace("200x900");
  Step(2);
  const float before = list.NormalizedPosition().Y;
  Press("Rows");
  const Engine::Vector2 pressedAt = Engine::Input::Actions().Finger0Position.Value();
  Engine::Input::MovePointer(pressedAt + Engine::Vector2{0, 60});
  Step();
  Engine::Input::SetPressed(false);
  Step(10);
  EXPECT_NE(list.NormalizedPosition().Y, before);
  EXPECT_EQ(Said(), "");
  // A plain tap in the same place does open the bubble, so the silence above was due to the swipe.
  Tap("Rows");
  EXPECT_EQ(Said(), "A hint;");
}

TEST_F(TooltipsTest, OneWithoutRoomAtTheEdgeOpensOnTheOtherSide) {
  Engine::Rectangle& hinted = Engine::Rectangle::Of(*Desk->FindChild("First"));
  // At 600 there is room above the button, and the bubble opens there. At 890 the button, which is
  // 128 high, reaches up to 890 + 64 = 954, and the bubble must open below it.
  for (const float height : {600.0f, 890.0f}) {
    hinted.SetPosition({0, height});
    Step(20);
    Tap("First");
    ASSERT_TRUE(Of("First").Shown());
    Step(20);
    const Engine::Rect bubble = Engine::Rectangle::Of(Of("First").Shown()->Owner()).ScreenArea();
    EXPECT_EQ(bubble.Center().Y > hinted.ScreenArea().Center().Y, height == 600);
    EXPECT_LE(bubble.Max.Y, static_cast<float>(Engine::Screen::Size.Y));
    Tap("Prize");
  }
}

TEST_F(TooltipsTest, AnOpenOneStaysInsideAWindowThatGetsNarrower) {
  const auto bubble = [&] { return Engine::Rectangle::Of(Of("First").Shown()->Owner()).ScreenArea(); };
  Engine::Screen::Size = {3000, 1920};
  Engine::Rectangle::Of(*Desk->FindChild("First")).SetPosition({470, 600});
  Step(2);
  Tap("First");
  ASSERT_TRUE(Of("First").Shown());
  // A window 1080 wide in the middle of one 3000 wide covers x from 960 to 2040, and this formula
  // gives the 2040. A positive result means that the bubble would stick out of the narrower window
  // if it stayed where it is.
  const float beyond = bubble().Max.X - (3000 + 1080) / 2;
  Engine::Screen::Size = Engine::Screen::DefaultSize;
  EXPECT_GT(beyond, 0);
  Step(2);
  EXPECT_LE(bubble().Max.X, 1080);
}

TEST_F(TooltipsTest, OneThatIsClosingGoesWithItsScreen) {
  Tap("First");
  Of("First").SetTooltipActiveStatus(false);
  // Closing takes time, so the text is still there. If it were gone already, switching the Desk
  // off would test nothing.
  ASSERT_EQ(Said(), "A hint;");
  Desk->SetActive(false);
  Step(2);
  Desk->SetActive(true);
  Step(30);
  EXPECT_EQ(Said(), "");
}

TEST_F(TooltipsTest, APressThatIsTooShortClicksTheButton) {
  int clicks = 0;
  auto& button = *Desk->FindChild("Held")->Find<Engine::Button>();
  Bindings bindings;
  bindings.OnClick(button, [&] { ++clicks; });
  Tap("Held");
  EXPECT_EQ(Said(), "");
  EXPECT_EQ(clicks, 1);
  // Twenty frames make a long press, and the single frame of Tap doesn't. The bubble goes with the
  // release, which must not count as a second click.
  Press("Held", 20);
  EXPECT_EQ(Said(), "A hint;");
  Engine::Input::SetPressed(false);
  Step();
  EXPECT_EQ(Said(), "");
  EXPECT_EQ(clicks, 1);
  EXPECT_TRUE(button.IsEnabled());
}

TEST_F(TooltipsTest, ATouchThatOpensOneDoesNotCloseItAndADragEndsALongPress) {
  // With PointerDown the bubble opens while the finger is still down, so neither the rest of that
  // touch nor its release may close it. It takes the later tap on Prize to do so.
  Of("First").GetActiveData<BaseTooltipData>()->InteractType = InteractType::PointerDown;
  // The second time the bubble is loaded already, and there in the frame of the touch.
  for (int round = 0; round < 2; ++round) {
    Press("First", 4);
    EXPECT_EQ(Said(), "A hint;") << round;
    Engine::Input::SetPressed(false);
    Step();
    EXPECT_EQ(Said(), "A hint;") << round;
    Tap("Prize");
    Step();
    EXPECT_EQ(Said(), "") << round;
  }

  Of("Held/Grip").GetActiveData<BaseTooltipData>()->HideOnDrag = true;
  Press("Held", 20);
  const Engine::Vector2 pressedAt = Engine::Input::Actions().Finger0Position.Value();
  // Both distances count from the press, so the pointer moves 14 pixels and then one more. The
  // bubble survives 14 and goes at exactly 15.
  for (const auto& [pixels, said] : {std::pair(14.0f, "A hint;"), {15.0f, ""}}) {
    Engine::Input::MovePointer(pressedAt + Engine::Vector2{pixels, 0});
    Step();
    EXPECT_EQ(Said(), said) << pixels;
  }
  Engine::Input::SetPressed(false);
}

TEST_F(TooltipsTest, ARewardIsShownByItsLeavesAndNoListHangs) {
  // The nested list is flattened to three rewards, which selects the header for several, although
  // the unseen counter has no description and adds no text. The empty list falls back to the
  // header for one. A single 12345 is shortened downwards to 12.3K.
  const struct {
    const char *Reward, *Said;
  } cases[] = {{R"({"counter": ["supply", 12345]})", "One;12.3K;A hint;3 / 8;"},
               {R"([{"counter": ["supply", 1]}, [{"counter": ["energy", 2]}, {"counter": ["unseen", 3]}]])",
                "Many;1;2;A hint;3 / 8;"},
               {"[]", "One;A hint;3 / 8;"}};
  auto& data = *Of("Prize").GetActiveData<RewardBigTooltipData>();
  for (const auto& [json, said] : cases) {
    const auto reward = Shared::FromJson<Shared::RewardPointer>(json);
    data.Initialize(*reward, 3, 8);
    Of("Prize").SetTooltipActiveStatus(true);
    Step();
    EXPECT_EQ(Said(), said);
    EXPECT_LT(Of("Prize").Shown()->Owner().Rectangle()->ScreenArea().Max.Y,
              Of("Prize").Owner().Rectangle()->ScreenArea().Min.Y);
    Of("Prize").SetTooltipActiveStatus(false);
    Step();
  }
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("CounterViewDescription_unseen")));

  // RewardBigTooltipData can't fill a BigText panel, so its CreatePanel returns false, and that is
  // reported as an error.
  data.Entries.push_back(PanelType::BigText);
  Of("Prize").SetTooltipActiveStatus(true);
  Step();
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("RewardBigTooltipData doesn't contain IHasBigText")));
  Tap("First");
  EXPECT_EQ(Said(), "A hint;");
}

TEST_F(TooltipsTest, WhatShowsByItselfIsRemembered) {
  auto& data = *Of("First").GetActiveData<BaseTooltipData>();
  data.AutoShow = true;
  const auto shows = [&](AutoShowMode mode) {
    data.Mode = mode;
    Of("First").SetTooltipActiveStatus(true);
    Step(3);
    const bool isShown = Of("First").Shown();
    Of("First").SetTooltipActiveStatus(false);
    return isShown;
  };
  EXPECT_TRUE(shows(AutoShowMode::GameSingle));
  TooltipInstancer::DeleteSavedKeys();
  EXPECT_FALSE(shows(AutoShowMode::GameSingle));
  EXPECT_TRUE(shows(AutoShowMode::SessionSingle));
  EXPECT_FALSE(shows(AutoShowMode::SessionSingle));
  // Quitting ends the session, and the SessionSingle showing is forgotten with it.
  Application->Quitting.Raise();
  EXPECT_TRUE(shows(AutoShowMode::SessionSingle));
  EXPECT_TRUE(shows(AutoShowMode::Always));
}

TEST_F(TooltipsTest, AnActionIsAdvertisedWhileItCanBeMade) {
  Shared::TestPlayer player(R"({"counters": {"supply": "default"}, "actions": {
    "poor": {"requirement": {"amount": ["greater", "supply", 0]}, "price": "free", "reward": {"counter": ["supply", 7]}}}})");
  TooltipInstancerReactivePropertyAsset tooltip;
  TooltipRewardUpdater updater(tooltip);
  updater.SetRewardObserver(
      std::make_unique<ActionRewardObserver>(player.User, player.Configuration.Actions.Get("poor")));
  updater.SetIsActive(true);
  tooltip.SetValue(Of("Prize"));
  // The action needs more than 0 supply, so the bubble is there at 1, goes at 0 and comes back at
  // 10.
  for (const int supply : {1, 0, 10}) {
    player.User.GetCounter("supply").SetAmount(supply);
    Step();
    // The semicolon before the 7 makes sure that it is a whole text and not the end of a longer
    // number. An empty pattern matches everything, so for 0 the next line does the checking.
    EXPECT_THAT(Said(), HasSubstr(supply == 0 ? "" : ";7;"));
    EXPECT_EQ(Said().empty(), supply == 0);
  }
}

TEST_F(TooltipsTest, ALockedButtonSaysWhyAndWorksOnceItIsUnlocked) {
  int clicks = 0;
  Bindings bindings;
  bindings.OnClick(Desk->FindChild("Shop")->Find<Engine::Button>(), [&] { ++clicks; });
  Desk->FindInChildren<FeatureLockView>()->Initialize(Owner.User);
  Step();
  Tap("Shop");
  EXPECT_EQ(Said(), "Later;");
  EXPECT_EQ(clicks, 0);
  // The lock of the shop asks for 5 supply, and exactly 5 is enough. The next tap then reaches the
  // button and leaves no bubble open.
  Owner.User.GetCounter("supply").SetAmount(5);
  Tap("Shop");
  EXPECT_EQ(Said(), "");
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(FeatureLocksStorage::Find("shop").size(), 1u);
}

TEST_F(TooltipsTest, OnlyTheRowsInSightExist) {
  struct Row : IScrollItem {
    Engine::Rectangle* Root = nullptr;
    std::set<int>* Alive = nullptr;
    Engine::Rectangle& ItemRoot() override { return *Root; }
    void Init(int position) override { Alive->insert(position); }
    void Release(int position) override { Alive->erase(position); }
  };
  std::set<int> alive;
  // A std::map never moves its elements, so the references given to the list stay valid while more
  // rows are added.
  std::map<int, Row> rows;
  auto& scrollView = *Desk->FindInChildren<Engine::ScrollView>();
  std::optional<RecyclerVerticalScroll> list;
  list.emplace(1, scrollView, std::vector(1000, 100.0f), [&](int position) -> Row& {
    rows[position].Root = &Engine::Rectangle::Of(Desk->AddChild("Row"));
    rows[position].Root->SetPlace("100x100");
    rows[position].Alive = &alive;
    return rows[position];
  });
  // The view is 450 high and a row 100, so rows 0 to 4 are in sight, and one more is kept beyond
  // the edge.
  EXPECT_THAT(alive, ElementsAre(0, 1, 2, 3, 4, 5));
  scrollView.Content()->SetPosition({0, 1020});
  Step(1);
  EXPECT_THAT(alive, ElementsAre(9, 10, 11, 12, 13, 14, 15));
  EXPECT_TRUE(rows[10].Root->ScreenArea().Contains(scrollView.Viewport().ScreenArea().Max - Engine::Vector2{5, 5}));
  scrollView.SetNormalizedPosition({0, 0});
  Step(1);
  // All rows together are 100,000 high, so the end shows 99,550 to 100,000. That is rows 995 to
  // 999, with 994 as the spare.
  EXPECT_THAT(alive, ElementsAre(994, 995, 996, 997, 998, 999));
  // The three places needed 6 + 7 + 6 rows and share none, which makes 19.
  EXPECT_EQ(rows.size(), 19u) << "none of those that were passed over";
  list.reset();
  EXPECT_THAT(alive, testing::IsEmpty());
}

TEST_F(TooltipsTest, AHealthBarFollowsItsFighterAndItsDamageCatchesUp) {
  Engine::Scene& scene = Application->World().FirstScene();
  const auto& camera = scene.Add("Eye").Add<Engine::Camera>();
  Engine::Object& head = scene.Add("Head");
  head.SetPosition({1, 0, 10});
  HealthBarUIFactory factory;
  HealthBarManager<PvpState> bars(factory);
  const auto creation = bars.CreateHealthBar(nullptr, head, 0.5f, {0, 2, 0}, "Joe", 7);
  Step();
  HealthBarViewModel& bar = *creation.GetResult();
  bar.SetViewState(true, false);
  bar.Open();
  bar.Health.SetValue(100);
  bar.MaxHealth.SetValue(100);
  bar.Health.SetValue(60.5f);
  // The head moves after its bar was made, so a bar that was placed just once would fail the
  // position check.
  head.SetPosition({-1, 0, 10});
  for (int i = 0; i < 12; ++i) Step(1), bars.StateTick();
  const auto& shown = *Shown("HealthBar")->Find<HealthBarUIComponent>();
  EXPECT_EQ(shown.HealthTitle->Value(), "60/100");
  EXPECT_FLOAT_EQ(shown.HealthImage->FillAmount(), 0.605f);
  // The health image drops at once to 60.5 / 100 = 0.605, while the damage image sinks from 1 and
  // has come to 0.8 after twelve ticks.
  EXPECT_NEAR(shown.DamageImage->FillAmount(), 0.8f, 0.001f);
  const Engine::Vector3 over = camera.WorldToScreenPoint({-1, 2, 10});
  EXPECT_LT(Distance(shown.Owner().Rectangle()->ScreenArea().Center(), {over.X, over.Y}), 1);
  bars.DisposeHealthBar(nullptr);
  EXPECT_FALSE(Shown("HealthBar"));
}

}  // namespace
}  // namespace Zendrik::Game
