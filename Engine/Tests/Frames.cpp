/*
 * Checks when coroutines that wait on a frame loop go on, and how they end when they are
 * cancelled, stopped, fail or outlive the loop. The tests start coroutines, drive the loop frame
 * by frame and compare the notes or counts left behind. A note carries its frame number, so "2
 * update" fixes the frame as well as the order. The fixture also gathers the log, which receives
 * the errors of listeners and forgotten coroutines.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "Engine/Application/Screen.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Objects/Lifetime.h"
#include "Engine/Objects/World.h"
#include "Orvane.Tools/Awaiting/AwaitModelTask.h"

namespace Engine {
namespace {

using Framework::Awaiter;
using Framework::CancellationSource;
using Framework::CancelledError;
using Framework::Listener;
using testing::ElementsAre;
using testing::IsEmpty;
using namespace std::chrono_literals;

using Trace = std::vector<std::string>;

struct Frames : testing::Test {
  FrameLoop Loop;
  Trace Noted;
  Trace Logged;
  Listener<std::function<void(const LogEntry&)>> Entries{
      Log::Written(), [this](const LogEntry& entry) {
        Logged.push_back((entry.Kind == LogKind::Exception ? "exception: " : "") + entry.Text);
      }};

  void Note(const std::string& text) { Noted.push_back(std::to_string(Time::Frame()) + " " + text); }

  // Text and callable are taken by value, so the coroutine's own frame holds them while it is
  // suspended.
  template <class Wait>
  Awaiter<> Then(std::string text, Wait wait) {
    co_await wait();
    Note(text);
  }
};

TEST_F(Frames, EachWaitResumesAtItsPoint) {
  std::vector<std::unique_ptr<Listener<std::function<void()>>>> listeners;
  const auto listen = [&](FramePoint point, std::function<void()> call) {
    listeners.push_back(std::make_unique<Listener<std::function<void()>>>(Loop.At(point), std::move(call)));
  };
  const auto startAll = [this](const std::string& from) {
    Forget(Then(from + ": next frame", [] { return NextFrame(); }));
    Forget(Then(from + ": no time", [] { return Seconds(0); }));
    Forget(Then(from + ": after late update", [] { return AfterLateUpdate(); }));
    Forget(Then(from + ": end of frame", [] { return EndOfFrame(); }));
    Forget(Then(from + ": condition", [] { return Until([] { return true; }); }));
    Forget(Then(from + ": worker", [] { return OnWorker([] {}); }));
  };
  listen(FramePoint::Input, [&] {
    // The waits are started in frame 1 only, once before its update and once at its very end, so
    // that frame 2 shows what is left over.
    if (Time::Frame() == 1) startAll("input");
  });
  listen(FramePoint::Update, [&] { Note("update"); });
  listen(FramePoint::LateUpdate, [&] { Note("late update"); });
  listen(FramePoint::Render, [&] { Note("render"); });
  listen(FramePoint::Cleanup, [&] {
    Note("cleanup");
    if (Time::Frame() == 1) startAll("cleanup");
  });

  for (int i = 0; i < 2; ++i) Loop.Step(10ms);
  // Waits for a later point of the frame still end in frame 1 when begun in its input, but in
  // frame 2 when begun in its cleanup. Next frame, zero seconds and a condition that is already
  // true skip the update of frame 1 and end in frame 2, after the update listeners and before late
  // update. Worker results come in ahead of the update listeners.
  EXPECT_THAT(Noted, ElementsAre("1 update", "1 late update", "1 input: after late update", "1 render",
                                 "1 input: end of frame", "1 cleanup",  //
                                 "2 input: worker", "2 cleanup: worker", "2 update", "2 input: next frame",
                                 "2 input: no time", "2 input: condition", "2 cleanup: next frame",
                                 "2 cleanup: no time", "2 cleanup: condition", "2 late update",
                                 "2 cleanup: after late update", "2 render", "2 cleanup: end of frame", "2 cleanup"));
}

TEST_F(Frames, SecondsFollowTheirClock) {
  Forget(Then("game", [] { return Seconds(0.3f); }));
  Forget(Then("real", [] { return UnscaledSeconds(0.3f); }));
  Loop.Step(100ms);
  Time::SetScale(0);
  for (int i = 0; i < 4; ++i) Loop.Step(100ms);
  Time::SetScale(0.5);
  for (int i = 0; i < 4; ++i) Loop.Step(100ms);
  // Real time reaches 0.3 s after three steps of 0.1 s. Game time gets 0.1 s in frame 1, nothing
  // in frames 2 to 5 and 0.05 s in each of frames 6 to 9: 0.1 + 4 * 0.05 = 0.3.
  EXPECT_THAT(Noted, ElementsAre("3 real", "9 game"));
  EXPECT_DOUBLE_EQ(Time::Now(), 0.3);
  EXPECT_FLOAT_EQ(Time::Delta(), 0.05f);
  EXPECT_DOUBLE_EQ(Time::UnscaledNow(), 0.9);
  EXPECT_THROW(Time::SetScale(-1), Framework::ArgumentRangeError);
}

// Ten frames covered, the last of them a long one, and as many that are seen.
TEST_F(Frames, WaitForTheirTimeOnlyWhileTheGameIsSeen) {
  using Clock = std::chrono::steady_clock;
  // Twenty frames a second make 50 ms a frame.
  Time::SetTargetFrameRate(20);
  Screen::IsCovered = true;
  Clock::time_point uncovered;
  Listener frames(Loop.At(FramePoint::Cleanup), [&] {
    if (Time::Frame() == 10) {
      // Nine waits of 50 ms would already make 0.45 s, so a lower time shows that covered frames
      // don't wait.
      EXPECT_LT(Time::UnscaledNow(), 0.4);
      std::this_thread::sleep_for(300ms);
      Screen::IsCovered = false;
      uncovered = Clock::now();
    }
    if (Time::Frame() == 21) Loop.Quit();
  });
  Loop.Run();
  // From frame 11 to frame 21 lie ten frames of 50 ms, hence 500 ms. The 300 ms lost in frame 10
  // must not be made up by hurrying through the frames that follow.
  EXPECT_GE(Clock::now() - uncovered, 500ms);
}

TEST_F(Frames, CancellingEndsAWaitWithinTheCall) {
  const auto wait = [this](CancellationToken token) -> Awaiter<> {
    try {
      while (true) co_await NextFrame(token);
    } catch (const CancelledError&) {
      Note("cancelled");
      // Thrown on, so that the coroutine itself ends as cancelled; the empty log at the end shows
      // that a forgotten coroutine may end this way without being reported.
      throw;
    }
  };
  CancellationSource source;
  Forget(wait(source.Token()));
  const Awaiter<bool> quiet = WasCancelled(Seconds(9, source.Token()));
  {
    CancellationSource dropped;
    // The coroutine runs up to its wait within this statement, so the token is taken while its
    // source still exists.
    Forget(Then("a dropped source cancels nothing", [&] { return NextFrame(dropped.Token()); }));
    Framework::Tasks owner;
    owner.Start(wait(source.Token()));
    // Stopping ends the coroutine without resuming it, so its handler doesn't run: the
    // cancellation below adds one "cancelled", not two.
    owner.Stop();
  }
  Loop.Step(10ms);
  EXPECT_FALSE(quiet.IsCompleted());
  source.Cancel();
  // No step lies between the cancellation and this check, so the handler ran inside Cancel, still
  // in frame 1.
  EXPECT_THAT(Noted, ElementsAre("1 a dropped source cancels nothing", "1 cancelled"));
  EXPECT_TRUE(quiet.GetResult());

  Forget(wait(source.Token()));
  EXPECT_EQ(Noted.size(), 3u) << "a wait with a cancelled token doesn't begin";
  Loop.Step(10ms);
  // The third note came from the call itself; another step must not resume that coroutine a second
  // time.
  EXPECT_EQ(Noted.size(), 3u);
  EXPECT_THAT(Logged, IsEmpty());
}

TEST_F(Frames, AnErrorIsLoggedAndEverythingElseGoesOn) {
  const auto fail = [](const char* text) { throw Framework::Error(text); };
  Listener failing(Loop.At(FramePoint::Update), [&] { fail("a listener"); });
  // Comes after the failing listener at the same point, and must be called all the same.
  Listener healthy(Loop.At(FramePoint::Update), [&] { Note("healthy"); });
  const auto failLater = [&]() -> Awaiter<> {
    co_await NextFrame();
    fail("a coroutine");
  };
  Forget(failLater());
  const auto failLoudly = []() -> Tools::AwaitModelTask<> {
    co_await NextFrame();
    throw Framework::Error("a task");
  };
  const auto first = failLoudly(), second = failLoudly();
  Forget(Then("next", [] { return NextFrame(); }));
  const Awaiter<int> failed = OnWorker([]() -> int {
    Log::Error("from a worker");
    throw Framework::Error("a worker");
  });
  Loop.Step(10ms);
  EXPECT_THAT(Noted, ElementsAre("1 healthy", "1 next"));
  // The worker's error is kept in the awaiter and thrown here, which is why "a worker" is absent
  // from the log below.
  EXPECT_THROW(failed.GetResult(), Framework::Error);
  Loop.Step(10ms);
  // "a listener" is there twice because it fails in both frames and stays subscribed, "a task"
  // because two tasks fail. The order is left open, as one entry is written on a worker's thread.
  EXPECT_THAT(Logged,
              testing::UnorderedElementsAre("from a worker", "exception: a listener", "exception: a coroutine",
                                            "exception: async operation exception: a task",
                                            "exception: async operation exception: a task", "exception: a listener"));
}

TEST_F(Frames, WorkersGiveTheSameRunEachTime) {
  const auto work = [this](int number) -> Awaiter<> {
    for (int round = 0; round < 3; ++round) {
      const std::thread::id main = std::this_thread::get_id();
      const std::unique_ptr<int> result = co_await OnWorker([number, main] {
        // Spreads the finishing times against the order of starting: number 1 sleeps 419
        // microseconds, 2 sleeps 338 and 3 sleeps 257.
        std::this_thread::sleep_for(std::chrono::microseconds(number * 7919 % 500));
        // A result of -1 would give away work that ran on the main thread. The pointer can't be
        // copied, so the result has to be moved all the way out.
        return std::make_unique<int>(std::this_thread::get_id() == main ? -1 : number);
      });
      EXPECT_EQ(main, std::this_thread::get_id());
      Note(std::to_string(*result));
    }
  };
  Trace expected;
  for (int frame = 1; frame <= 3; ++frame) {
    // Results are handed over in the order of starting, whichever worker is done first, and
    // exactly one round a frame. For that the loop has to wait for work still under way.
    for (int i = 0; i < 20; ++i) expected.push_back(std::to_string(frame) + " " + std::to_string(i));
  }
  for (int i = 0; i < 20; ++i) Forget(work(i));
  for (int i = 0; i < 3; ++i) Loop.Step(10ms);
  EXPECT_EQ(Noted, expected);
}

TEST_F(Frames, WorkNeedsNoMoreThanOneThread) {
  pthread_attr_t usual, impossible;
  pthread_getattr_default_np(&usual);
  pthread_getattr_default_np(&impossible);
  // A default stack of 2^50 bytes can't be had, so starting a thread fails for as long as these
  // attributes are the default.
  pthread_attr_setstacksize(&impossible, std::size_t{1} << 50);
  pthread_setattr_default_np(&impossible);
  EXPECT_THROW(Forget(OnWorker([] {})), std::system_error);
  // Has to return: work that could not be started must not be waited for.
  Loop.Step(10ms);

  pthread_setattr_default_np(&usual);
  const Awaiter<> first = OnWorker([] { std::this_thread::sleep_for(20ms); });
  pthread_setattr_default_np(&impossible);
  // The one thread is still asleep in the first work and a second can't be made, so this work has
  // to queue behind it instead of throwing.
  const Awaiter<> second = OnWorker([] {});
  pthread_setattr_default_np(&usual);
  Loop.Step(10ms);
  EXPECT_TRUE(first.IsCompleted() && second.IsCompleted());
}

TEST_F(Frames, RoutinesLiveAsLongAsTheirObjectIsActive) {
  struct Part : Component {};
  const struct {
    const char* What;
    std::function<void(Object&, Part&, const Routine&)> Do;
    bool GoesOn;
  } cases[] = {
      {"component off", [](Object&, Part& part, const Routine&) { part.SetEnabled(false); }, true},
      {"one stopped", [](Object&, Part&, const Routine& routine) { routine.Stop(); }, false},
      {"all stopped", [](Object&, Part& part, const Routine&) { part.StopAllRoutines(); }, false},
      {"parent off", [](Object& object, Part&, const Routine&) { object.Parent()->SetActive(false); }, false},
      {"component off, then its object",
       [](Object& object, Part& part, const Routine&) {
         // The component is already disabled when its object goes inactive, yet the routine must
         // end here too.
         part.SetEnabled(false);
         object.SetActive(false);
       },
       false},
      {"component destroyed", [](Object&, Part& part, const Routine&) { DestroyNow(part); }, false},
      {"parent destroyed", [](Object& object, Part&, const Routine&) { DestroyNow(*object.Parent()); }, false},
  };
  World world;
  for (const auto& [what, change, goesOn] : cases) {
    Object& object = world.FirstScene().Add("parent").AddChild("child");
    Part& part = object.Add<Part>();
    int steps = 0;
    const auto count = [](int& counted) -> Awaiter<> {
      while (true) {
        ++counted;
        co_await NextFrame();
      }
    };
    const Routine routine = part.StartRoutine(count(steps));
    EXPECT_EQ(steps, 1) << what;
    Loop.Step(10ms);
    change(object, part, routine);
    Loop.Step(10ms);
    // The count is 1 at the start and 2 after the first step; only a routine that survives the
    // change makes it 3.
    EXPECT_EQ(steps, goesOn ? 3 : 2) << what;
    // A routine that goes on would otherwise keep counting into a variable that ends with this
    // pass. Destroyed parts can still be called, as the world's frame hasn't ended.
    part.StopAllRoutines();
  }
}

TEST_F(Frames, ACoroutineKeepsWhatItWasGivenInMemory) {
  struct Part : Component {
    int Steps = 0;
    Awaiter<int> Count(Object& other) {
      for (; Steps < 3; ++Steps) co_await NextFrame();
      // Reads the component, its owner and another object after all three were destroyed; -1 would
      // mean that one of them doesn't know it.
      co_return IsDestroyed() && other.IsDestroyed() && Owner().IsDestroyed() ? Steps : -1;
    }
  };
  std::optional<World> world(std::in_place);
  const auto step = [&] {
    Loop.Step(10ms);
    world->EndFrame();
  };
  Object& owner = world->FirstScene().Add("owner");
  Object& other = world->FirstScene().Add("other");
  Part& part = owner.Add<Part>();
  // Called directly instead of through StartRoutine, so destroying the component doesn't end it.
  // Each step adds one, and the third completes it although the world has ended two frames since
  // the component was destroyed.
  const Awaiter<int> counting = part.Count(other);
  DestroyNow(part);
  step();
  DestroyNow(owner);
  DestroyNow(other);
  step();
  EXPECT_FALSE(counting.IsCompleted());
  step();
  EXPECT_EQ(counting.GetResult(), 3);

  const Awaiter<int> unfinished = world->FirstScene().Add("last").Add<Part>().Count(world->FirstScene().Add("other"));
  // The coroutine's objects go with the world, so the next step must leave it unresumed.
  world.reset();
  Loop.Step(10ms);
  EXPECT_FALSE(unfinished.IsCompleted());
}

TEST_F(Frames, AWaitIsTiedToAnObject) {
  World world;
  Object& object = world.FirstScene().Add("bubble");
  const Awaiter<bool> wait = WasCancelled(Seconds(9, UntilDestroyed(object)));
  const Awaiter<bool> second = WasCancelled(Seconds(9, UntilDestroyed(object)));
  Loop.Step(10ms);
  EXPECT_FALSE(wait.IsCompleted());
  Destroy(object);
  world.EndFrame();
  EXPECT_TRUE(wait.GetResult() && second.GetResult());

  Object& gone = world.FirstScene().Add("gone");
  DestroyNow(gone);
  // A token asked for after the destruction is cancelled from the start, so a wait on it can't
  // hang.
  EXPECT_TRUE(UntilDestroyed(gone).IsCancelled());
}

TEST_F(Frames, AConditionIsNotTestedForAWaiterThatHasEnded) {
  int tests = 0;
  const auto wait = [&]() -> Awaiter<> { co_await Until([&] { return ++tests < 0; }); };
  Framework::Tasks tasks;
  tasks.Start(wait());
  Loop.Step(10ms);
  tasks.Start(wait());
  tasks.Stop();
  Loop.Step(10ms);
  // The one test is from the first step. The second waiter was stopped before a step could test
  // its condition, and the first wasn't tested again.
  EXPECT_EQ(tests, 1);
}

// Makes its own loop instead of using the fixture's, since a second loop can't be made while one
// exists.
TEST(FrameLoop, EndsWithWorkAndWaitsUnderWay) {
  auto released = std::make_shared<std::atomic<int>>(0);
  struct Local {
    std::shared_ptr<std::atomic<int>> Released;
    ~Local() { ++*Released; }
  };
  const auto run = [](std::shared_ptr<std::atomic<int>> count, auto wait) -> Awaiter<> {
    // Lives in the coroutine's frame, so it counts once that frame is destroyed, even if the
    // coroutine never gets past its wait.
    const Local local{std::move(count)};
    co_await wait();
    ADD_FAILURE() << "resumed after the end";
  };
  {
    FrameLoop loop;
    EXPECT_THROW(FrameLoop(), Framework::InvalidOperationError);
    for (int i = 0; i < 20; ++i)
      Forget(run(released, [] { return OnWorker([] { std::this_thread::sleep_for(1ms); }); }));
    Forget(run(released, [] { return Seconds(1); }));
    Forget(run(released, [] { return EndOfFrame(); }));
  }
  // Twenty on workers, one on time and one on the end of the frame: the loop's end destroys them
  // all without resuming any.
  EXPECT_EQ(*released, 22);
  EXPECT_THROW(FrameLoop::Current(), Framework::InvalidOperationError);
}

}  // namespace
}  // namespace Engine
