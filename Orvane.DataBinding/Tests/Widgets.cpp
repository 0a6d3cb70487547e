/*
 * Runs the widgets and tweens of the library on small templates and checks their state frame by
 * frame. Most tests make an object, start something on it, let a number of frames pass and compare
 * positions, meshes or recorded events. Time moves in eighths of a second unless a test says
 * otherwise, so the expected step counts follow from the durations in the templates. Listeners end
 * with the fixture, which also requires an empty log.
 */
#include "Engine/Application/Device.h"
#include "Engine/Application/Screen.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/Graphics/Gradient.h"
#include "Orvane.DataBinding/Models/CompositeDisposable.h"
#include "Orvane.DataBinding/Pointer/PointerHandlers.h"
#include "Orvane.DataBinding/SafeArea/SafeArea.h"
#include "Orvane.DataBinding/States/StateKinds.h"
#include "Orvane.DataBinding/Tests/BindingTest.h"
#include "Orvane.DataBinding/Tweens/CounterTweens.h"
#include "Orvane.DataBinding/Tweens/TransformTweens.h"

namespace DataBinding {
namespace {

using Engine::Object;
using Engine::Vector2;
using Engine::Vector3;
using testing::ElementsAre;
using testing::IsEmpty;

struct WidgetsTest : BindingTest {
  WidgetsTest()
      : BindingTest({{"Things.set.json", R"({
    "Mover": { "LineAnimation": { "To": [8, 0, 0], "Duration": 1, "Curve": [[0, 0, 1, 1], [1, 1, 1, 1]] } },
    "Arc": { "CubicSplineAnimation": { "To": [8, 0, 0], "Point": [0, 9, 0], "Point2": [8, 1, 0], "Duration": 1 } },
    "Counter": { "Text": {}, "LongCounterAnimation": { "To": 100, "Duration": 1, "Format": "x{0}" } },
    "Badge": { "StateGroup": { "Elements": ["#Badge", "#Pips"] }, "Image": "box", "StateGraphicColor": ["#FF0000", "#00FF00"],
      "children": { "Pips": { "Rectangle": "300x50", "RepeatedImage": { "Sprite": "circle", "SpriteSize": 10 },
        "StateRepeatedImage": { "States": [{}, { "Repeats": [2, 1], "Name": "Two" }, { "Repeats": [3, 0] }, { "Enable": false }] } } } },
    "Shade": { "Rectangle": "100x50", "Image": { "Color": "#FF00FF80" }, "GradientComponent": ["#FFFF00", "#00FFFF"] },
    "Door": { "Animation": { "Clip": { "Length": 1, "Tracks": { "position.x": [0, 8] } } } },
    "Phone": { "Canvas": {},
      "SafeAreaUtility": { "DeviceOverrides": [{ "ModelNames": ["tested"], "Width": 1080, "Height": 2340, "UnsafeAreaTop": 120,
        "UnsafeAreaBottom": 90, "Cutouts": [[340, 2260, 400, 80], [0, 50, 100, 100]] }] },
      "children": { "Body": { "SafeAreaAdjuster": [["TightTopArea", "Plus", "TopAnchor"], ["BottomArea", "Plus", "BottomAnchor"]] } } }
  })"}}) {}
  // Makes an unexpected log entry fail whichever test caused it. The base class, which holds the
  // log, still exists at this point.
  ~WidgetsTest() override { EXPECT_THAT(Logged, IsEmpty()); }

  CompositeDisposable Listeners;
};

TEST_F(WidgetsTest, TweensStepThroughTheirPhases) {
  // One second is eight steps, and completion follows one step after the end value. A delay shares
  // a step with the phase beside it: 0.5 s is four frames but adds three steps (8 to 11), and 0.25
  // s at the end adds one (9 to 10). PinPong adds eight steps for the way back and rests at 0.
  const struct {
    float Delay, EndDelay;
    bool PinPong;
    int AtEnd, Completes;  // the steps in which the end value is first written, and in which it completes
    float Rests;
  } cases[] = {
      {0, 0, false, 8, 9, 8}, {0.5f, 0, false, 11, 12, 8}, {0, 0.25f, false, 8, 10, 8}, {0, 0, true, 8, 17, 0}};
  Steps(1);
  for (const auto& each : cases) {
    Object& mover = Make("Mover");
    auto& tween = *mover.Find<LineAnimation>();
    tween.Delay = each.Delay;
    tween.EndDelay = each.EndDelay;
    tween.PinPong = each.PinPong;
    int step = 1, atEnd = 0;
    // Step 1 is what Play itself does, before another frame passes. The limit of 99 ends the loop
    // if a tween never completes.
    for (tween.Play(); !tween.IsComplete() && step < 99; ++step, Steps(1)) {
      if (!atEnd && mover.Local().Position.X == 8) atEnd = step;
    }
    EXPECT_EQ(atEnd, each.AtEnd);
    EXPECT_EQ(step, each.Completes);
    EXPECT_EQ(mover.Local().Position.X, each.Rests);
  }
}

TEST_F(WidgetsTest, FinishCallbacksRunOnceUnlessTheTweenIsStoppedOrLoops) {
  Object& mover = Make("Mover");
  auto& tween = *mover.Find<LineAnimation>();
  std::string heard;
  Listeners.Listen(tween.Complete, [&] { heard += "complete "; });
  tween.Loop = true;
  tween.AddOnFinish([&] { heard += "dropped "; });
  tween.PlayInvert();
  Steps(30);
  // Stopping discards the waiting callback for good: "dropped" isn't heard in the later plays
  // either.
  tween.StopAndReset();
  EXPECT_EQ(mover.Local().Position.X, 0);
  // A finish callback may add another one while it runs. Each is used once, so "later" appears a
  // single time in two plays.
  tween.AddOnFinish([&] { tween.AddOnFinish([&] { heard += "later "; }); });
  // Loop is still on, yet an immediate play goes straight to the end, completes and doesn't start
  // another round.
  tween.Play(true);
  tween.Play(true);
  EXPECT_EQ(heard, "complete later complete ");
  EXPECT_FALSE(tween.IsPlaying());
}

// The control points are uneven, at heights 9 and 1, so the way back only meets the same point if
// it passes them in reverse. A quarter of the way there is three quarters of the way back.
TEST_F(WidgetsTest, ACubicSplineTakesTheSameWayBack) {
  Object& arc = Make("Arc");
  auto& tween = *arc.Find<CubicSplineAnimation>();
  tween.Play();
  tween.SetCurrentTime(0.25f);
  const Vector3 there = arc.Local().Position;
  tween.PlayInvert();
  tween.SetCurrentTime(0.75f);
  // The straight line from start to end would stay at 0.
  EXPECT_GT(there.Y, 2);
  EXPECT_NEAR(Distance(arc.Local().Position, there), 0, 1e-4);
}

TEST_F(WidgetsTest, CountersGoOnFromJustPastTheirLastEnd) {
  Object& label = Make("Counter");
  auto& counter = *label.Find<LongCounterAnimation>();
  // The template's To is 100, so the way is 100 long. The skipped share is slightly above a tenth,
  // and rounding up makes it 11: the count begins at 111.
  counter.SetDataAndPlay(200, false);
  EXPECT_EQ(label.Find<Engine::Text>()->Value(), "x111");
  counter.SetDataAndPlay(100, false);
  // Going down, the skipped part is slightly below -10 and rounds up to -10, so From is 200 - 10 =
  // 190.
  EXPECT_EQ(counter.From, 190);
  counter.To = 2 * MaxPrecisionLong;
  // A counter runs towards To even when inverted, otherwise this would end at 190. The value stops
  // at MaxPrecisionLong, half of what To asks for.
  counter.PlayInvert(true);
  EXPECT_EQ(counter.CurrentValue(), MaxPrecisionLong);
}

TEST_F(WidgetsTest, AGroupSwitchesItsElementsEachWithinItsOwnStates) {
  Object& badge = Make("Badge");
  auto& group = *badge.Find<StateGroup>();
  auto& pips = At<RepeatedImage>(badge, "Pips");
  std::vector<int> heard;
  // Adding 10 tells the group's events apart from those of the colour element in the shared list.
  Listeners.Listen(group.StateChanged, [&](int state) { heard.push_back(state + 10); });
  Listeners.Listen(badge.Find<StateGraphicColor>()->StateChanged, [&](int state) { heard.push_back(state); });
  group.SetState(7);
  group.SetState(3);
  // The two calls cause a single change. The group ends at 3, the last of the four states of Pips,
  // while the colour has only two states and takes its last, 1. The element is told before the
  // group.
  EXPECT_THAT(heard, ElementsAre(1, 13));
  EXPECT_EQ(badge.Find<Engine::Image>()->Color(), (Engine::Color{0, 1, 0, 1}));
  EXPECT_FALSE(pips.IsEnabled());

  // The name belongs to a state of Pips, so that element changes while the group's own number
  // stays 3.
  group.SetState("Two");
  EXPECT_EQ(group.State(), 3);
  ASSERT_EQ(pips.Mesh().Vertices.size(), 8u);
  // Two sprites with four corners each. The first one's centre is at -50, a third of the 300 in
  // from the left edge at -150, and half its size of 10 leads to -55.
  EXPECT_NEAR(pips.Mesh().Vertices[0].Position.X, -55, 1e-3);
  group.SetState(2);
  // State 2 asks for three columns but no rows, so nothing is drawn.
  EXPECT_THAT(pips.Mesh().Vertices, IsEmpty());
}

TEST_F(WidgetsTest, AGradientMultipliesTheGraphic) {
  const auto& vertices = Make("Shade").Find<Engine::Image>()->Mesh().Vertices;
  ASSERT_EQ(vertices.size(), 4u);
  // Each channel is multiplied: magenta times cyan leaves blue, and magenta times yellow leaves
  // red at the next corner. The alpha of 128 comes from the image, as the gradient is opaque.
  EXPECT_EQ(vertices[0].Color, (Engine::Color32{0, 0, 255, 128}));
  EXPECT_EQ(vertices[1].Color, (Engine::Color32{255, 0, 0, 128}));
}

TEST_F(WidgetsTest, ClipsArePlayedBackwardsAwaitedAndSkipped) {
  using namespace AnimationExtension;
  Object& door = Make("Door");
  auto& animation = *door.Find<Animation>();
  SetLastFrame(animation);
  EXPECT_EQ(door.Local().Position.X, 8);
  // At double speed the clip of one second takes four frames, so it is still running after three
  // and done after six.
  const auto closing = PlayInvertAsync(animation, {}, false, 2);
  Steps(3);
  EXPECT_FALSE(closing.IsCompleted());
  Steps(3);
  EXPECT_TRUE(closing.IsCompleted());
  EXPECT_EQ(door.Local().Position.X, 0);

  // The result is the playing time in seconds: a length of 1 at half speed.
  EXPECT_EQ(PlayFromStart(animation, {}, false, 0.5f), 2);
  const auto skipping = Complete(animation);
  // Twenty milliseconds are far too short for the remaining two seconds, so the clip was skipped
  // to its end. The speed reads 0.5 again afterwards.
  Steps(2, 10);
  EXPECT_TRUE(skipping.IsCompleted());
  EXPECT_EQ(door.Local().Position.X, 8);
  EXPECT_EQ(animation.State()->Speed, 0.5f);
  // A clip that doesn't exist gives a finished task, so a caller waiting for it isn't held up.
  EXPECT_TRUE(PlayFromStartAsync(animation, "Missing").IsCompleted());
}

TEST_F(WidgetsTest, GesturesAreToldApartByTime) {
  // d and u are down and up, x leaves the object, and a dot is an eighth of a second.
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"d.u..", "click single "},
      {"du.du...", "click click double "},
      {"dududu...", "click click double click triple single "},
      {"d.....u", "single hold off "},
      {"d.xu", "off "}};
  // A single click is told only after a pause, since a second one might follow. After a triple
  // click, the double-click handler counts the third click as a new single one. Leaving the object
  // ends the press, so the later release is no click.
  for (const auto& [script, expected] : cases) {
    Object& object = AddObject("Pin");
    auto& holds = object.Add<EventSystemClickOrHoldHandlerComponent>();
    auto& doubles = object.Add<EventSystemDoubleClickHandlerComponent>();
    std::string heard;
    const auto note = [&](auto& event, const char* word) {
      Listeners.Listen(event, [&heard, word](const auto&...) { heard += word; });
    };
    note(holds.PointerClick, "click ");
    note(holds.PointerHoldOn, "hold ");
    note(holds.PointerHoldOff, "off ");
    note(doubles.SingleClick, "single ");
    note(doubles.DoubleClick, "double ");
    note(object.Add<EventSystemTripleClickHandlerComponent>().TripleClick, "triple ");
    PointerEvent finger;
    holds.OnPointerEnter(finger);
    for (const char step : script) {
      if (step == '.') Steps(1);
      // The three handlers share this base class, so one finger drives them together and their
      // reports mix in `heard`.
      for (TimedGesture* gesture : object.FindAll<TimedGesture>()) {
        if (step == 'd') gesture->OnPointerDown(finger);
        if (step == 'u') gesture->OnPointerUp(finger);
        if (step == 'x') gesture->OnPointerExit(finger);
      }
    }
    EXPECT_EQ(heard, expected) << script;
    // The callbacks stay in Listeners but refer to this round's `heard`, so the object that raises
    // them has to go before the round ends.
    DestroyNow(object);
  }
}

TEST_F(WidgetsTest, OnlyAQuickMovementIsASwipe) {
  auto& swipes = AddObject("Strip").Add<EventSystemVelocityBasedSwipeHandlerComponent>();
  std::vector<SwipeDirection> heard;
  Listeners.Listen(swipes.Swipe, [&](SwipeDirection direction) { heard.push_back(direction); });
  // Distances are shares of the screen. Moving 0.4 in two frames is 1.6 screens a second and
  // counts, but the same way in eight frames is 0.4 a second and doesn't, so three of the four are
  // heard.
  for (const auto& [way, frames] :
       {std::pair{Vector2{0, 0.4f}, 2}, {{0, 0.4f}, 8}, {{0.2f, -0.2f}, 1}, {{-0.3f, 0}, 1}}) {
    PointerEvent finger;
    swipes.OnPointerDown(finger);
    Steps(frames);
    finger.Position = way * Engine::Screen::Extent();
    swipes.OnPointerUp(finger);
  }
  EXPECT_THAT(heard, ElementsAre(SwipeDirection::Up, SwipeDirection::DownRight, SwipeDirection::Left));
}

TEST_F(WidgetsTest, TheSafeAreaIsKeptClearWithoutAddingUp) {
  // The model name and the screen size are shared by the whole process, so both are put back at
  // the end for the tests that follow.
  const std::string model = std::exchange(Engine::DeviceInfo::Current().Model, "tested");
  Engine::Screen::Size = {1080, 2340};
  auto& adjuster = At<SafeAreaAdjuster>(Make("Phone"), "Body");
  Steps(2);
  // Applying the area again must start from the original placement. Otherwise the margins would be
  // subtracted twice.
  SafeAreaUtility::ResetSafeArea();
  EXPECT_EQ(SafeAreaUtility::UnsafeSize(UnsafeArea::TopArea), 120);
  EXPECT_EQ(SafeAreaUtility::UnsafeSize(UnsafeArea::TightBottomArea), 0);
  // The top uses the tight area, the 80 covered by the cutout from 2260 to 2340, and not the 120
  // of the full one. The bottom takes its full 90, which leaves 2170.
  EXPECT_EQ(adjuster.Rectangle().Area().Height(), 2340 - 80 - 90);
  // Switching the adjuster off gives the rectangle its original placement back.
  adjuster.SetEnabled(false);
  EXPECT_EQ(adjuster.Rectangle().Place(), Engine::Anchoring::Fill());
  Engine::Screen::Size = Engine::Screen::DefaultSize;
  Engine::DeviceInfo::Current().Model = model;
}

}  // namespace
}  // namespace DataBinding
