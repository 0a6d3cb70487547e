/*
 * Runs scripts and direct calls of the player against a small scene of overlapping buttons, which
 * the fixture opens for each test. Listeners on the buttons count presses or close the popup, and
 * so prove where a press landed. The last test runs scripts that must fail and checks their
 * messages.
 */
#include "Engine/Play/Player.h"

#include <gmock/gmock.h>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Button.h"
#include "Engine/Interface/Text.h"
#include "Engine/Tests/ContentTest.h"

namespace Engine {
namespace {

using testing::HasSubstr;

class Playing : public ContentTest {
 protected:
  // Popup comes after Under, so it covers Under/Ok and Shop. Faded counts as not shown because its
  // alpha is 0.
  Playing()
      : ContentTest({{"Hall.json", R"([{ "name": "Canvas", "Canvas": {}, "GraphicRaycaster": {}, "children": {
      "Under": { "children": { "Ok": { "Rectangle": "200x100", "Image": "box", "Button": {} },
                               "Shop": { "Rectangle": "200x100 at 0,200", "Image": "box", "Button": {} },
                               "Away": { "Rectangle": "200x100 at 0,2000", "Image": "box", "Button": {} } } },
      "Faded": { "CanvasGroup": { "Alpha": 0, "BlocksRaycasts": false }, "Text": "unseen" },
      "Popup": { "Image": "box", "children": {
        "Ok": { "Rectangle": "200x100 at 0,-300", "Image": "box", "Button": {},
                "children": { "Label": { "Text": "Fine" } } } } } } }])"}}) {
    Application->Assets().OpenScene("Hall");
    Me.Patience = 1;
  }

  Player Me;
};

TEST_F(Playing, AScriptClicksWhatCanBeReachedAndTellsWhatIsShown) {
  Object& popup = Me.Wait("Popup");
  const Framework::Listener close(Me.Wait("Popup/Ok").Find<Button>()->Clicked, [&] { popup.SetActive(false); });
  EXPECT_EQ(Me.TextOf("Canvas"), "Fine");
  std::string printed;
  Me.Print = [&](const std::string& text) { printed += text; };

  Me.Run("# the one on top\ntree\n\n  click Ok  # closes it\ngone Popup\nclick Shop\nframes 2");
  // The tree was printed before the click, so Popup is still in it.
  EXPECT_EQ(printed, "Canvas\n  Under\n    Ok\n    Shop\n    Away\n  Popup\n    Ok\n      Label \"Fine\"\n");
}

TEST_F(Playing, AScriptPressesWhatItPrefersAndCanReachUntilAThingIsShown) {
  Text& label = *Me.Wait("Label").Find<Text>();
  int presses = 0;
  const Framework::Listener count(Me.Wait("Popup/Ok").Find<Button>()->Clicked, [&] {
    if (++presses == 3) label.SetText("Done");
  });

  // Shop is covered, so the presses go to Label and reach the button of its parent Ok. The third
  // sets the text that ends the step.
  Me.Run("pressing Shop Label Popup\nuntil Ok/Label=Done");
  EXPECT_EQ(presses, 3);
}

TEST_F(Playing, AClickLandsOnAButtonThatStillSlides) {
  Me.Wait("Popup").SetActive(false);
  Object& shop = Me.Wait("Shop");
  int clicks = 0;
  const Framework::Listener count(shop.Find<Button>()->Clicked, [&] { ++clicks; });
  // The rectangle is a parameter, not a capture, because the lambda is gone before the coroutine
  // ends. Each move of 300 exceeds the button's width of 200, so a press at the previous frame's
  // place would miss.
  Framework::Forget([](Rectangle& place) -> Framework::Awaiter<> {
    for (float x = -450; x <= 450; x += 300) {
      place.SetPosition({x, 200});
      co_await NextFrame();
    }
  }(*shop.Rectangle()));
  Me.Click("Shop");
  EXPECT_EQ(clicks, 1);
}

TEST_F(Playing, AStepThatFailsSaysWhereAndWhy) {
  // The cases share one scene, so none may change it: nothing listens to Ok here, and Popup stays
  // open when it is pressed.
  const std::pair<const char*, const char*> cases[] = {
      {"wait Popup\nclick Shop", R"(line 2, "click Shop": "Shop" is covered by "Canvas/Popup")"},
      {"click Under/Ok", "is covered by"},
      {"click Away", "is outside the screen"},
      {"wait Faded", "in vain for \"Faded\""},
      {"gone Popup", "in vain"},
      {"pressing Shop\nuntil Faded", "or something to press"},
      {"pressing Ok\nuntil Faded", "presses did not bring"},
      {"frames many", "is not a number"},
      {"picture a.png", "nothing draws"},
      {"dance", "no such step"}};
  for (const auto& [script, text] : cases) {
    EXPECT_THAT([&] { Me.Run(script); }, testing::ThrowsMessage<Framework::Error>(HasSubstr(text))) << script;
  }

  // Waits a frame so that the error is logged during the step, not before it.
  Framework::Forget([]() -> Framework::Awaiter<> {
    co_await NextFrame();
    Log::Error("the roof leaks");
  }());
  EXPECT_THAT([&] { Me.Run("frames 1"); }, testing::ThrowsMessage<Framework::Error>(HasSubstr("the roof leaks")));
}

}  // namespace
}  // namespace Engine
