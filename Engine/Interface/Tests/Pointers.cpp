/*
 * Plays touches, swipes and keys against small scenes and compares what comes of them: which
 * object is hit, which handlers are called and in what order, and what widgets tell their
 * listeners. A test opens its scene with Show, whose text names components such as PressEar, and
 * drives it with calls such as Press, Move, Release and Step. The ears append to the shared string
 * `heard`, which is compared as a whole, so that a missing or misplaced event fails too. It
 * outlives a single test, so it has to be cleared before the gesture that is checked.
 */
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/GraphicRaycaster.h"
#include "Engine/Interface/InputField.h"
#include "Engine/Interface/ScrollView.h"
#include "Engine/Interface/Tests/InterfaceTest.h"
#include "Engine/Interface/Text.h"
#include "Engine/Interface/ValueWidget.h"
#include "Engine/Rendering/Camera.h"

namespace Engine {
namespace {

using Framework::Listener;
using testing::ElementsAre;
using testing::IsEmpty;

using Pointers = InterfaceTest;
using Widgets = InterfaceTest;

std::string heard;

// Tells a click that follows a drag apart from a plain one, because OnDragClick writes its own
// words.
struct PressEar : Component, IPointerDownHandler, IPointerUpHandler, IPointerClickHandler {
  void OnPointerDown(PointerEvent&) override { heard += Name() + " down, "; }
  void OnPointerUp(PointerEvent&) override { heard += Name() + " up, "; }
  void OnPointerClick(PointerEvent&) override { heard += Name() + " click, "; }
  void OnDragClick(PointerEvent&) override { heard += Name() + " drag click, "; }
};
// Shows when a touch is taken for a press, which may be later than the finger's landing. It
// doesn't override OnDragClick, so a touch that has slipped too far leaves just "up ".
struct HoldEar : Component, IPressHandler, IPointerUpHandler, IPointerClickHandler {
  void OnPress(PointerEvent&) override { heard += "press "; }
  void OnPointerUp(PointerEvent&) override { heard += "up "; }
  void OnPointerClick(PointerEvent&) override { heard += "click "; }
};
struct DragEar : Component, IDragHandler {
  void OnBeginDrag(PointerEvent&) override { heard += Name() + " begin, "; }
  void OnDrag(PointerEvent&) override { heard += Name() + " drag, "; }
  void OnEndDrag(PointerEvent&) override { heard += Name() + " end, "; }
};
struct StayEar : Component, IPointerEnterHandler, IPointerExitHandler, IDropHandler {
  void OnPointerEnter(PointerEvent&) override { heard += Name() + " enter, "; }
  void OnPointerExit(PointerEvent&) override { heard += Name() + " exit, "; }
  void OnDrop(PointerEvent&) override { heard += Name() + " drop, "; }
};
// Refuses the object "Top", so that the search for a hit has to go on to what lies beneath it.
struct PickyRaycaster : GraphicRaycaster {
  bool Accepts(const Object& object) const override { return object.Name() != "Top"; }
};
const Register<PressEar, HoldEar, DragEar, StayEar, PickyRaycaster> classes;

TEST_F(Pointers, HitWhatIsDrawnLast) {
  // Each case holds the components of "Top" and the object that has to be hit. Seen from the
  // tested point, "10x10 at 20,0" reaches from 15 to 25 and misses it, but a padding of 20 widens
  // this to -5 to 45. The 10x100 at 40,0 reaches from -10 to 90 once it is turned on its side. The
  // 99x99 child would cover the point, but its mask cuts it down to 15 to 25.
  const std::pair<std::string_view, std::string_view> cases[] = {
      {R"("Image": {})", "Top"},
      {R"("Text": "not a target")", "Low"},
      {R"("Button": {})", "Top"},
      {R"("Image": {}, "active": false)", "Low"},
      {R"("Image": {}, "Rectangle": "10x10 at 20,0")", "Low"},
      {R"("Image": { "RaycastPadding": 20 }, "Rectangle": "10x10 at 20,0")", "Top"},
      {R"("Image": {}, "Rectangle": "10x100 at 40,0", "rotation": [0, 0, 90])", "Top"},
      {R"("Image": {}, "scale": [0, 0, 0])", "Low"},
      {R"("CanvasGroup": { "BlocksRaycasts": false }, "children": { "In": { "Image": {} } })", "Low"},
      {R"("Mask": {}, "Rectangle": "10x10 at 20,0", "children": { "In": { "Image": {}, "Rectangle": "99x99" } })",
       "Low"},
      {R"("Image": {}, "Canvas": { "SortingOrder": -1, "OverrideSorting": true }, "GraphicRaycaster": {})", "Low"},
      {R"("Image": {}, "Canvas": { "SortingOrder": -1 }, "GraphicRaycaster": {})", "Top"},
      {R"("Image": {}, "Canvas": {}, "PickyRaycaster": {})", "Low"},
  };
  // "Low" comes first in the scene and is drawn first, so "Top" is hit unless its case rules it
  // out.
  for (const auto& [top, hit] : cases) {
    Show(fmt::format(R"("Low": {{ "Image": {{}} }}, "Top": {{ {} }})", top));
    EXPECT_EQ(EventSystem::HitAt({540, 960})->Name(), hit) << top;
  }
  EXPECT_TRUE(EventSystem::IsOverInterface({540, 960}));
  // In the last scene, the raycaster of "Top" already refuses it, so nothing is left to hit once
  // "Low" is in the ignored layer.
  Named("Low").SetLayer(LayerNumber("Ignore Raycast"));
  EXPECT_FALSE(EventSystem::IsOverInterface({540, 960}));

  // Scenes lie as they were opened, whatever had their slots before.
  for (int i = 0; i < 1000; ++i) Object("Gone");
  for (const char* name : {"Older", "Newer"}) {
    Object& canvas = Application->World().OpenScene(name).Add(name);
    canvas.Add<Canvas>();
    canvas.Add<GraphicRaycaster>();
    canvas.Add<Button>();
  }
  EXPECT_EQ(EventSystem::HitAt({540, 960})->Name(), "Newer");
  EXPECT_THAT(Logged, IsEmpty());
}

TEST_F(Pointers, ReachACanvasInTheWorldThroughTheCamera) {
  Show(R"("Cover": { "Image": {}, "Rectangle": "top *x100" })");
  const Camera& camera = AddObject("Camera").Add<Camera>();
  Object& sign = AddObject("Sign");
  Rectangle::Of(sign).SetPlace("2x200");
  sign.Add<Canvas>().Mode = RenderMode::WorldSpace;
  sign.Add<GraphicRaycaster>();
  sign.Add<Button>();
  Step();
  // The sign is 2 wide and now covers x from 0 to 2, so 1.9 hits and -0.1 misses. No Step follows,
  // so hits have to go by where the sign is now, not where it was in the last frame.
  sign.SetLocalPosition({1, 0, 10});
  const auto hitAt = [&](const Vector3& point) {
    const Vector3 place = camera.WorldToScreenPoint(point);
    return EventSystem::HitAt({place.X, place.Y});
  };
  EXPECT_EQ(hitAt({1.9f, 0, 10}), &sign);
  EXPECT_EQ(hitAt({-0.1f, 0, 10}), nullptr);
  // This point is on the sign too, but the cover at the top of the screen lies over everything in
  // the world.
  EXPECT_EQ(hitAt({1, 5.6f, 10}), &Named("Cover"));
  // Behind the camera, the sign must not be hit, although it is in line with the middle of the
  // screen.
  sign.SetLocalPosition({0, 0, -10});
  EXPECT_EQ(EventSystem::HitAt({540, 960}), nullptr);
}

TEST_F(Pointers, EventsGoToTheNearestHandlerOfTheirKind) {
  Show(R"("Strip": { "Rectangle": "bottom-left 400x100", "Image": {}, "DragEar": {}, "children": {
            "Card": { "Rectangle": "left 100x*", "PressEar": {}, "children": { "Icon": { "Image": {} } } } } },
          "Bin": { "Rectangle": "bottom-left 100x100 at 0,200", "Image": {}, "StayEar": {} })");
  // The finger lands on "Icon", which handles nothing, so presses go up to "Card" and drags
  // further up to "Strip". 5 pixels are still a click. 40 pixels start a drag, but the finger is
  // still on "Card", which gets a drag click. Over "Bin" there is a drop instead. The last case
  // begins with "Bin exit" because the finger was last seen there, so the order of the cases
  // matters.
  const std::pair<Vector2, std::string_view> cases[] = {
      {{55, 50}, "Card down, Card up, Card click, "},
      {{90, 50}, "Card down, Strip begin, Strip drag, Card up, Card drag click, Strip end, "},
      {{50, 250}, "Card down, Bin enter, Strip begin, Strip drag, Card up, Bin drop, Strip end, "},
      {{300, 50}, "Bin exit, Card down, Strip begin, Strip drag, Card up, Strip end, "},
  };
  for (const auto& [to, events] : cases) {
    heard.clear();
    Press({50, 50});
    Move(to);
    Release();
    EXPECT_EQ(heard, events);
  }

  heard.clear();
  auto& module = Root->Add<InputModule>();
  Press({50, 50});
  // Switching the module off ends the press with an up but no click, and the click on "Card" in
  // the meantime goes unheard.
  module.SetEnabled(false);
  Release();
  Click("Card");
  module.SetEnabled(true);
  Press({50, 50});
  // Nothing more is expected after the second down, because both the pressed object and the one
  // that would be dragged are gone.
  DestroyNow(Named("Strip"));
  Move({90, 50});
  Release();
  EXPECT_EQ(heard, "Card down, Card up, Card down, ");
}

TEST_F(Pointers, WhatMovesFurtherThanATapPressesNothing) {
  Show(R"("Card": { "Rectangle": "bottom-left 400x400", "Image": {}, "HoldEar": {} },
          "List": { "Rectangle": "bottom-left 400x400 at 0,500", "ScrollView": {}, "children": {
            "Plain": { "Image": {}, "PressEar": {} } } })");
  // Frames before the finger moves, the way that it takes, and what comes of it.
  const struct {
    int Frames;
    std::vector<Vector2> Way;
    std::string_view Heard;
  } cases[] = {
      {0, {}, "press up click "},      {0, {{212, 208}}, "press up click "}, {0, {{240, 200}}, "press up click "},
      {0, {{200, 260}}, "up "},        {0, {{200, 260}, {200, 200}}, "up "}, {0, {{200, 600}}, "up "},
      {12, {{200, 260}}, "press up "},
  };
  // Moves of 14 and 40 pixels still count as a tap, but one of 60 doesn't, even if the finger
  // comes back to where it started. After 12 frames at rest, the press has already been told, so a
  // later move takes away just the click.
  for (const auto& [frames, way, expected] : cases) {
    heard.clear();
    Press({200, 200});
    for (int i = 0; i < frames; ++i) Step();
    for (const Vector2& place : way) Move(place);
    Release();
    EXPECT_EQ(heard, expected) << frames << " frames, " << way.size() << " steps";
  }

  heard.clear();
  Press({200, 200});
  // Each move is 5 pixels, but together they lead 95 away, so the distance has to be measured from
  // where the finger landed.
  for (float x = 205; x < 300; x += 5) Move({x, 200});
  Release();
  EXPECT_EQ(heard, "up ") << "a slow swipe doesn't rest";

  // Where a swipe would do nothing, as in a list that fits, a thumb that slips taps all the same.
  for (const auto& [way, expected] : {std::pair(40.0f, "Plain click, "), {80.0f, "Plain drag click, "}}) {
    heard.clear();
    Press({200, 700});
    Move({200 + way, 700});
    Release();
    EXPECT_EQ(heard, std::string("Plain down, Plain up, ") + expected);
  }
}

TEST_F(Pointers, ALostFingerLeavesAndBringsNothingAbout) {
  Show(R"("Strip": { "Rectangle": "bottom-left 400x100", "Image": {}, "DragEar": {}, "StayEar": {}, "children": {
            "Card": { "Rectangle": "left 100x*", "Image": {}, "PressEar": {} },
            "Held": { "Rectangle": "left 100x* at 100,0", "Image": {}, "HoldEar": {} } } })");
  const struct {
    Vector2 From, To;
    std::string_view Heard;
  } cases[] = {
      {{50, 50}, {50, 50}, "Strip exit, Card up, "},
      {{50, 50}, {90, 50}, "Strip begin, Strip drag, Strip exit, Card up, Strip end, "},
      {{150, 50}, {150, 50}, "Strip exit, up "},
  };
  for (const auto& [from, to, expected] : cases) {
    Press(from);
    // Cleared after the press, so the cases list just what follows from the move and the loss.
    heard.clear();
    Move(to);
    // The loss ends a drag that has begun, but brings no click and no drop, although "Strip" could
    // take one. The Release below adds nothing, because the finger is already gone.
    Input::LoseFingers();
    Step();
    Release();
    EXPECT_EQ(heard, expected);
    EXPECT_FALSE(Input::Actions().Finger0Touch.IsPressed());
  }
  // The next tap has to work as usual. Just the end is compared, because `heard` still holds the
  // events of the last case.
  Click("Card");
  EXPECT_THAT(heard, testing::EndsWith("Card click, "));
}

TEST_F(Pointers, ActionsTellOfFingersAndTheBackKey) {
  Show("");
  InputActions& actions = Input::Actions();
  std::string told;
  const Listener down(actions.Finger0Touch.Performed, [&](const InputAction&) {
    told += fmt::format("down at {}, ", actions.Finger0Position.Value().X);
  });
  const Listener up(actions.Finger0Touch.Cancelled, [&](const InputAction&) { told += "up, "; });
  const Listener back(actions.Back.Performed, [&](const InputAction&) { told += "back, "; });
  Press({10, 10});
  // The finger's landing isn't a movement, wherever it was before. Look is how far it has gone
  // since the last frame: from (10, 10) to (15, 30), that is (5, 20).
  EXPECT_EQ(actions.Look.Value(), Vector2{});
  Input::SetPressed(true, 1);
  Input::PressKey(Key::Escape);
  Move({15, 30});
  EXPECT_EQ(actions.Look.Value(), (Vector2{5, 20}));
  EXPECT_TRUE(actions.Finger1Touch.IsPressed() && Input::WasPressed(Key::Escape));
  Release();
  EXPECT_EQ(actions.Look.Value(), Vector2{});
  EXPECT_FALSE(Input::WasPressed(Key::Escape));
  // There is one "down", because the second finger has an action of its own.
  EXPECT_EQ(told, "down at 10, back, up, ");
}

TEST_F(Widgets, ChangeByFingerAndTellOnlyOfChanges) {
  Show(R"("Group": { "CanvasGroup": {}, "VerticalLayout": {}, "children": {
            "Button": { "Rectangle": "400x100", "Button": {} },
            "Toggle": { "Rectangle": "400x100", "Toggle": {}, "children": { "On": {} } },
            "Slider": { "Rectangle": "400x100", "Slider": { "Max": 10, "WholeNumbers": true },
                        "children": { "Fill": {} } },
            "Choice": { "Rectangle": "400x100", "Dropdown": { "Options": ["a", "b"] },
                        "children": { "Label": { "Text": {} } } } } })");
  std::string told;
  const Listener clicked(The<Button>("Button").Clicked, [&] { told += "click "; });
  const Listener toggled(The<Toggle>("Toggle").Changed, [&](bool value) { told += fmt::format("{} ", value); });
  const Listener slid(The<Slider>("Slider").Changed, [&](float value) { told += fmt::format("{} ", value); });
  const Listener chosen(The<Dropdown>("Choice").Changed, [&](int value) { told += fmt::format("#{} ", value); });
  EXPECT_FALSE(Named("On").IsActive());

  The<CanvasGroup>("Group").Interactable = false;
  // None of these clicks may leave a trace in `told`, because the group above the widgets is not
  // interactable.
  for (const char* name : {"Button", "Toggle", "Slider", "Choice"}) Click(name);
  The<CanvasGroup>("Group").Interactable = true;
  // "Option_1" has to come after "Choice", whose click opens the list that holds it. The click in
  // the middle of the slider sets 5 of 10, so half of its 400 is filled.
  for (const char* name : {"Button", "Toggle", "Slider", "Choice", "Option_1"}) Click(name);
  EXPECT_EQ(AreaOf("Fill").Width(), 200);
  // Pressing the middle again leaves the value at 5 and tells nothing. The move far beyond the
  // right end then gives 10.
  Press(AreaOf("Slider").Center());
  Move({2000, 0});
  Release();
  // 11 is limited to 10 and 7 to the last option, 1. Both widgets have these values already, so no
  // change is told.
  The<Slider>("Slider").SetValue(11);
  The<Dropdown>("Choice").SetValue(7);
  The<Button>("Button").SetInteractable(false);
  Click("Button");
  EXPECT_EQ(told, "click true 5 #1 10 ");
  EXPECT_TRUE(Named("On").IsActive());
  EXPECT_EQ(The<Text>("Label").Value(), "b");
  // The list of options is gone again, and just "Label" is left.
  EXPECT_EQ(Named("Choice").Children().size(), 1u);
  EXPECT_THAT(Logged, IsEmpty());
}

TEST_F(Widgets, ASwipeMovesTheListWhoseCoverItHasSentAway) {
  Show(R"("List": { "ScrollView": {}, "Mask": {}, "children": { "Rows": { "Rectangle": "top *x4000" } } },
          "Cover": { "Image": {}, "Button": {} })");
  // Repeated, because a cover that comes back has to let go of the list each time. The finger
  // moves up, which brings lower rows into view and makes Y smaller.
  for (int time = 0; time < 3; ++time) {
    Named("Cover").SetActive(true);
    const float before = The<ScrollView>("List").NormalizedPosition().Y;
    Press({500, 900});
    Named("Cover").SetActive(false);
    Move({500, 1000});
    Move({500, 1100});
    Release();
    EXPECT_LT(The<ScrollView>("List").NormalizedPosition().Y, before);
  }

  // A cover that can't be tapped, such as a speech bubble, doesn't hold the list back.
  DestroyNow(The<Button>("Cover"));
  Named("Cover").SetActive(true);
  // Stops the glide of the last swipe, which could otherwise lower Y by itself and let the check
  // below pass.
  The<ScrollView>("List").Velocity = {};
  const float before = The<ScrollView>("List").NormalizedPosition().Y;
  Press({500, 900});
  Named("Cover").SetActive(false);
  // 30 pixels would still be a tap on a button. Here they have to move the list at once, which is
  // checked before the finger is lifted.
  Move({500, 930});
  EXPECT_LT(The<ScrollView>("List").NormalizedPosition().Y, before);
  Release();
}

TEST_F(Widgets, ListsScrollGlideAndStopAtTheirEnds) {
  Screen::Size = {540, 960};
  Show(R"("Pages": { "DragEar": {}, "children": {
            "List": { "Rectangle": "bottom *x400", "ScrollView": {}, "Mask": {}, "children": {
              "Rows": { "Rectangle": "top *x0", "VerticalLayout": {}, "SizeFitter": "Height", "children": {
                "First": { "Rectangle": "*x1000", "Button": {} }, "Last": { "Rectangle": "*x400" } } } } } } })");
  auto& list = The<ScrollView>("List");
  int clicks = 0, changes = 0;
  const Listener clicked(The<Button>("First").Clicked, [&] { ++clicks; });
  const Listener changed(list.Changed, [&](Vector2) { ++changes; });
  Step();
  EXPECT_EQ(changes, 0);

  Press({100, 50});
  Move({100, 100});
  // The rows are 1400 high and the list shows 400, so 1000 are left to scroll. On this small
  // screen, 50 pixels are 100 units, a tenth of that.
  EXPECT_FLOAT_EQ(list.NormalizedPosition().Y, 0.9f);
  EXPECT_EQ(changes, 1);
  Release();
  // Leaves the glide enough frames to reach the end, where the velocity has to become exactly
  // zero.
  for (int i = 0; i < 300; ++i) Step();
  EXPECT_NEAR(list.NormalizedPosition().Y, 0, 1e-4);
  EXPECT_EQ(list.Velocity, Vector2{});
  EXPECT_EQ(clicks, 0);

  const auto heardOfSwipe = [&] {
    heard.clear();
    Press({100, 100});
    // Goes 100 to the side and just 10 down, so a list that scrolls up and down leaves the swipe
    // to "Pages" above it.
    Move({200, 90});
    Release();
    return heard;
  };
  EXPECT_EQ(heardOfSwipe(), "Pages begin, Pages drag, Pages end, ");
  // One step of the wheel is 120 units of the 1000, up from the lower end.
  Input::Scroll({0, 1});
  Step();
  EXPECT_NEAR(list.NormalizedPosition().Y, 0.12, 1e-4);
  list.SetNormalizedPosition({0, 1});
  EXPECT_EQ(AreaOf("First").Max.Y, 200);
  list.SetNormalizedPosition({0, 0});
  EXPECT_EQ(AreaOf("Last"), AreaOf("List"));
  // The rows shrink from 1400 to 400, just the height of the list, so the list has to take back
  // its scrolling or "Last" would be out of sight.
  Named("First").SetActive(false);
  Step();
  EXPECT_EQ(AreaOf("Last"), AreaOf("List")) << "the content that has shrunk is still seen";
  EXPECT_EQ(heardOfSwipe(), "Pages begin, Pages drag, Pages end, ") << "a list that fits hands a swipe on too";
}

TEST_F(Widgets, AFieldTakesWhatIsTypedWhileItHasTheFocus) {
  // Refuses "1" by returning 0 and turns "2" into "*". The field keeps a pointer to it, so it has
  // to live as long as the player types.
  struct NoDigits : IInputValidator {
    char32_t Validate(std::string_view, std::size_t, char32_t added) override {
      return added == U'1' ? 0 : added == U'2' ? U'*' : added;
    }
  } validator;
  Show(R"("Else": { "Image": {} }, "Field": { "Rectangle": "top *x100", "InputField": 4,
          "children": { "Label": { "Text": {} }, "Placeholder": {} } })");
  auto& field = The<InputField>("Field");
  field.AddValidator(validator);
  std::vector<std::string> told;
  const Listener changed(field.Changed, [&](const std::string& text) { told.push_back(text); });
  const Listener submitted(field.Submitted, [&](const std::string&) { told.push_back("submit"); });
  const Listener ended(field.EditEnded, [&](const std::string&) { told.push_back("end"); });
  const Listener back(Input::Actions().Back.Performed, [&](const InputAction&) { told.push_back("back"); });

  Input::Type("x");
  Click("Field");
  // "1" is refused, the line break is ignored as a control character, and "2" becomes "*". The
  // emoji counts as two of the four characters allowed, so the field is full and "z" is dropped.
  Input::Type("é1\n2🎲z");
  // Backspace removes the whole emoji. At the start of the text it changes nothing and so tells
  // nothing, and Delete then takes "é".
  for (Key key : {Key::Backspace, Key::Home, Key::Backspace, Key::Delete, Key::Enter}) Input::PressKey(key);
  Click("Field");
  Click("Else");
  Click("Field");
  // The field uses up this key to give up the focus, so "back" must not be among what is told.
  Input::PressKey(Key::Escape);
  Step();
  // The field holds this text already, so Changed isn't raised.
  field.SetText("*");
  EXPECT_THAT(told, ElementsAre("é", "é*", "é*🎲", "é*", "*", "submit", "end", "end", "end"));
  EXPECT_EQ(The<Text>("Label").Value(), "*");
  EXPECT_FALSE(Named("Placeholder").IsActive());

  field.StaysFocused = true;
  Click("Field");
  field.SetText("");
  // Enter neither takes the focus nor empties the field here, so "b" is added behind "a" without
  // another click.
  for (const char* typed : {"a", "b"}) {
    Input::Type(typed);
    Input::PressKey(Key::Enter);
    Step();
  }
  EXPECT_EQ(field.Value(), "ab");
  field.Unfocus();
  EXPECT_THAT(Logged, IsEmpty());
}

}  // namespace
}  // namespace Engine
