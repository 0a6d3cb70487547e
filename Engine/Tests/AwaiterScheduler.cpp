/*
 * Checks when waits for frames and seconds end, on a loop that is stepped by hand at 10 ms a
 * frame. A wait that ends is noted with the number of its frame.
 */
#include "Engine/Frames/AwaiterScheduler.h"

#include <gmock/gmock.h>

#include <chrono>

#include "Engine/Frames/FrameLoop.h"

namespace Engine {
namespace {

using Framework::Awaiter;
using testing::ElementsAre;
using Tools::AwaitComponent;
using namespace std::chrono_literals;

TEST(AwaiterScheduler, WaitsBelongToTheirComponents) {
  FrameLoop loop;
  std::vector<std::string> noted;
  const auto note = [&](std::string text) { noted.push_back(std::to_string(Time::Frame()) + " " + text); };
  AwaitComponent frames, seconds, none, stopped;
  std::optional<AwaitComponent> gone(std::in_place);
  const auto wait = [&](std::string name, Tools::IDisposeModel<>& model) -> Awaiter<> {
    co_await model;
    note(name);
  };
  const Framework::Listener shown(loop.At(FramePoint::EndOfFrame), [&] { note("shown"); });
  std::vector<Awaiter<>> waits;
  const Framework::Listener updates(loop.At(FramePoint::Update), [&] {
    if (Time::Frame() != 1) return;
    waits.push_back(wait("frame", WaitForFrame(frames)));
    waits.push_back(wait("seconds", WaitForSeconds(seconds, 0.015f)));
    waits.push_back(wait("no time", WaitForSeconds(none, 0)));
    waits.push_back(wait("gone", WaitForFrame(*gone)));
    // A component holds one wait at a time, and this one is already waiting.
    EXPECT_THROW(WaitForFrame(none), Framework::InvalidOperationError);
    gone.reset();
  });
  for (int i = 0; i < 3; ++i) loop.Step(10ms);
  // The frame wait resumes after frame 1 was shown. 10 ms are too few for 0.015 seconds, so that
  // wait ends in frame 3, and even no time takes until frame 2. The destroyed component's wait
  // notes nothing.
  EXPECT_THAT(noted, ElementsAre("1 shown", "1 frame", "2 no time", "2 shown", "3 seconds", "3 shown"));

  const Awaiter<> endless = wait("stopped", WaitForFrame(stopped));
  // Drops the waits without resuming them, but the loop still serves new ones.
  AwaiterScheduler::StopAll();
  loop.Step(10ms);
  EXPECT_TRUE(stopped.IsAwaiting());
  EXPECT_FALSE(endless.IsCompleted());
  waits.push_back(wait("again", WaitForFrame(frames)));
  loop.Step(10ms);
  EXPECT_EQ(noted.back(), "5 again");
}

}  // namespace
}  // namespace Engine
