/*
 * Checks when Simulate reports the end of a clip. Each callback adds its own letter to a string,
 * which shows both the time and the order of the ends.
 */
#include "Zendrik.Scripts/Common/Animations/Simulate.h"

#include <gtest/gtest.h>

#include <chrono>

#include "Engine/Frames/FrameLoop.h"
#include "Engine/Objects/World.h"

namespace Zendrik::Game {
namespace {

using namespace std::chrono_literals;

TEST(Simulate, LastsAsLongAsTheClip) {
  Engine::FrameLoop loop;
  Engine::World world;
  Engine::Component& screen = world.FirstScene().Add("screen").Add<Engine::Animation>();
  Engine::AnimationClip clip;
  std::string ended;
  const auto note = [&](char name) { return [&ended, name] { ended += name; }; };
  Simulate(clip, screen, note('0'));
  // A clip without a length ends within the call itself, before any frame.
  EXPECT_EQ(ended, "0");
  clip.Length = 0.02f;
  Simulate(clip, screen, note('a'));
  Simulate(clip, screen, note('b'), 0.02f);
  // A stopped simulation doesn't report its end, so there is no c later.
  Simulate(clip, screen, note('c')).Stop();
  loop.Step(10ms);
  EXPECT_EQ(ended, "0");
  loop.Step(10ms);
  EXPECT_EQ(ended, "0a");
  for (int i = 0; i < 2; ++i) loop.Step(10ms);
  // The b comes after 0.02 s of the clip and 0.02 s extra, which makes four steps of 10 ms.
  EXPECT_EQ(ended, "0ab");
}

}  // namespace
}  // namespace Zendrik::Game
