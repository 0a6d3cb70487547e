/*
 * Tests that elements with GivesWay fade out while a bubble with Covers overlaps them, and come
 * back when it is switched off or turns transparent.
 */
#include "Engine/Interface/Canvas.h"
#include "Zendrik.Scripts/Interface/Screens/Tests/ScreenTest.h"

namespace Zendrik::Game {
namespace {

struct GivesWayTest : ScreenTest {
  // The bubble reaches from -500 to 500 across and from -140 to 140 in height. Covered spans 406
  // to 554 across, so it sticks out at the side. Edge begins at height 126 and overlaps by 14,
  // while Free begins at 226 and stays clear.
  GivesWayTest()
      : ScreenTest({{"Test.set.json", R"({
    "Hud": { "Canvas": {}, "children": {
      "Bubble": { "Rectangle": "1000x280", "Covers": {}, "CanvasGroup": {} },
      "Covered": { "Rectangle": "148x148 at 480,0", "GivesWay": {} },
      "Edge": { "Rectangle": "148x148 at 0,200", "GivesWay": {} },
      "Free": { "Rectangle": "148x148 at 0,300", "GivesWay": {} } } } })"}}) {}
};

TEST_F(GivesWayTest, WhatABubbleCoversInPartIsAwayWhileItSpeaksHoweverOften) {
  const auto opening = Application->Assets().Instantiate("Hud", nullptr);
  Step(2);
  Engine::Object& hud = *opening.GetResult();
  const auto alpha = [&](std::string_view name) { return hud.FindChild(name)->Find<Engine::CanvasGroup>()->Alpha; };
  for (int time = 0; time < 3; ++time) {
    hud.FindChild("Bubble")->SetActive(true);
    Step(30);
    EXPECT_EQ(alpha("Covered"), 0);
    EXPECT_EQ(alpha("Edge"), 0);
    EXPECT_EQ(alpha("Free"), 1);
    hud.FindChild("Bubble")->SetActive(false);
    Step(30);
    EXPECT_EQ(alpha("Covered"), 1);
    EXPECT_EQ(alpha("Edge"), 1);
  }
  hud.FindChild("Bubble")->SetActive(true);
  Step(30);
  hud.FindChild("Bubble")->Find<Engine::CanvasGroup>()->Alpha = 0;
  Step(30);
  EXPECT_EQ(alpha("Covered"), 1) << "nobody sees the bubble any more";
  DestroyNow(hud);
}

}  // namespace
}  // namespace Zendrik::Game
