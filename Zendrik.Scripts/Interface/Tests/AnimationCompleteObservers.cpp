/*
 * Tests the two observers that tell when a named clip has been played, one for Animation and one
 * for Animator. Small panels are built from inline JSON, and each observer is ticked by hand once
 * per frame until it reports completion. A clip that can't be played must count as complete, so
 * that whoever waits for it isn't held up.
 */
#include "Zendrik.Scripts/Interface/Components/AnimationCompleteObservers.h"

#include <gmock/gmock.h>

#include "Engine/Tests/ContentTest.h"

namespace Zendrik::Game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Frames last 10 ms.
struct AnimationCompleteObserversTest : Engine::ContentTest {
  AnimationCompleteObserversTest()
      : ContentTest({{"Panel.json", R"({
          "Animation": { "Clip": "Show", "Clips": { "Hide": "Hide" } },
          "Animator": { "Controller": { "Layers": [{ "States": { "Shown": "Show" } }, { "States": { "Hidden": "Hide", "Shown": "Show" } }] } },
          "UIAnimationCompleteObserverComponent": { "AnimationClipName": "Show", "Animation": "#Panel" },
          "UIAnimatorCompleteObserverComponent": {
            "AnimationClipName": "Show", "Animator": "#Panel", "AnimationClipLayerIndex": 1 } })"},
                     {"Show.json", R"({ "AnimationClip": { "Length": 0.045 } })"},
                     {"Hide.json", R"({ "AnimationClip": { "Length": 0.025 } })"},
                     {"Empty.json", R"({ "UIAnimationCompleteObserverComponent": { "AnimationClipName": "Show" } })"},
                     {"Other.json", R"({ "Animation": { "Clip": "Hide" }, "UIAnimationCompleteObserverComponent": {
                                         "AnimationClipName": "Show", "Animation": "#Other" } })"}}) {}

  Engine::Object& Open(std::string_view key) {
    // The result is read after a single frame, so the content must have loaded by then.
    const auto opening = Application->Assets().Instantiate(key, nullptr);
    Step();
    return *opening.GetResult();
  }
  // Waits until it is complete, up to 20 frames.
  int FramesUntilComplete(UIBaseAnimationCompleteObserverComponent& observer) {
    int frames = 0;
    for (; frames < 20 && !observer.AnimationComplete().Value(); ++frames) {
      Step();
      observer.Tick();
    }
    return frames;
  }
};

TEST_F(AnimationCompleteObserversTest, TellWhenTheClipHasBeenPlayed) {
  // Show lasts 45 ms, which takes 5 frames of 10 ms. Hide would be over after 3, yet 5 are
  // expected there too: the observer goes by the clip it names, not by the one that plays.
  const struct {
    const char* Plays;
    int Frames;
  } cases[] = {{"Show", 5}, {"", 5}, {"Hide", 5}};
  for (const auto& [plays, frames] : cases) {
    Engine::Object& panel = Open("Panel");
    for (int i = 0; i < 10; ++i) Step();  // nobody waits yet
    auto& animation = *panel.Find<Engine::Animation>();
    if (*plays) animation.Play(plays);
    EXPECT_EQ(FramesUntilComplete(*panel.Find<UIAnimationCompleteObserverComponent>()), frames) << plays;
  }

  Engine::Object& panel = Open("Panel");
  auto& observer = *panel.Find<UIAnimatorCompleteObserverComponent>();
  // The observer watches layer 1, so Show on layer 0 doesn't count and the wait runs to its limit
  // of 20.
  EXPECT_EQ(FramesUntilComplete(observer), 20) << "another layer";
  panel.Find<Engine::Animator>()->Play("Shown", 1);
  EXPECT_EQ(FramesUntilComplete(observer), 5);
  EXPECT_THAT(Logged, IsEmpty());
}

TEST_F(AnimationCompleteObserversTest, WhatCannotBePlayedIsCompleteAndLogged) {
  for (const auto& [key, error] : {std::pair("Empty", "Animation field is null!"), {"Other", "`Show` not found in"}}) {
    Logged.clear();
    Engine::Object& object = Open(key);
    auto& observer = *object.Find<UIAnimationCompleteObserverComponent>();
    observer.Tick();
    EXPECT_TRUE(observer.AnimationComplete().Value());
    // Exactly two messages are expected, first the cause and then the general one.
    EXPECT_THAT(Logged, ElementsAre(HasSubstr(error), HasSubstr("Animation clip - `Show` cannot be proceed!")));
    DestroyNow(object);
  }
}

}  // namespace
}  // namespace Zendrik::Game
