/*
 * Opens small trees of scopes below Root and checks which service each request finds, when
 * services are built, and in which order their hooks run. The services write what happens to them
 * into one shared Journal, so the order of its lines is what several tests compare. No hook runs
 * until Step advances the frame loop, and a disposed scope's services are only destroyed when a
 * frame ends.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <string>
#include <vector>

#include "Engine/Frames/Waits.h"
#include "Engine/Objects/World.h"
#include "Engine/Scopes/LifetimeScope.h"

namespace Engine::ScopeTests {

using Framework::Awaiter;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

struct Journal {
  // Take empties this, so each expectation sees only what was written since the last one.
  std::vector<std::string> Lines;
  void Say(std::string line) { Lines.push_back(std::move(line)); }
  std::vector<std::string> Take() { return std::exchange(Lines, {}); }
};

struct ITool {
  virtual ~ITool() = default;
  virtual int Number() const = 0;
};
// As the first base of Tool, this moves the ITool part away from the start of the object. Services
// travel as void*, so a Tool that is handed out as an ITool without adjusting its address would
// fail here.
struct Ballast {
  virtual ~Ballast() = default;
  int Weight = 0;
};
template <int N>
struct Tool : Ballast, ITool {
  int Number() const override { return N; }
};

// Stays declared only, which shows that a constructor can ask for such a class by pointer. No
// service has this type, so Workshop gets null.
class NeverDefined;
struct Workshop {
  Workshop(const ITool& best, All<ITool> tools, NeverDefined* missing, Scope& scope)
      : Best(best.Number()), Missing(missing), Home(scope.Name()) {
    for (const ITool& tool : tools) Numbers.push_back(tool.Number());
  }
  int Best;
  std::vector<int> Numbers;
  NeverDefined* Missing;
  std::string Home;
};
// Needs a T just to be built. Nesting it gives a chain of requests, whose links the error message
// has to name.
template <class T>
struct Box {
  explicit Box(T&) {}
};
const Services<Workshop, Tool<2>, Tool<3>, Box<Box<Workshop>>, Box<Workshop>> services;

template <char Letter>
struct Worker : IStartable, IAsyncStartable, ITickable, ILateTickable, IPostLateTickable, IDisposable {
  explicit Worker(Journal& journal) : Book(journal) {}
  ~Worker() override { Say("gone"); }
  void Start() override { Say("start"); }
  Awaiter<> StartAsync(CancellationToken token) override {
    Say("async");
    // At 16 ms a frame, the 100 seconds never pass in these tests, so the wait ends early, by
    // cancellation.
    if (co_await WasCancelled(Seconds(100, token))) Say("cancelled");
    co_await Linger();
  }
  Awaiter<> Linger() {
    co_await NextFrame();
    // No expected list contains this line: the service is destroyed at the end of the frame in
    // which it was cancelled, and that ends the coroutine before the next frame.
    Say("outlived");
  }
  void Tick() override {
    Say("tick");
    if (OnTick) OnTick();
  }
  void LateTick() override { Say("late"); }
  void PostLateTick() override { Say("post"); }
  void Dispose() override { Say("dispose"); }
  // The parentheses matter: Letter + " " alone would add a number to a pointer.
  void Say(const char* what) { Book.Say(Letter + (" " + std::string(what))); }

  Journal& Book;
  std::function<void()> OnTick;
};

struct Scopes : testing::Test {
  void Step() { Loop.Step(std::chrono::milliseconds(16)); }

  FrameLoop Loop;
  // Must stand before Root, so that it is destroyed after it: services still write here from their
  // destructors.
  Journal Book;
  Scope Root{"Root", [this](ScopeBuilder& builder) {
               builder.AddInstance(Book);
               builder.Add<Tool<1>>();
               builder.OnException([this](const std::exception_ptr& error) { Book.Say(Framework::Describe(error)); });
             }};
};

TEST_F(Scopes, ANameWithoutItsClassIsAnError) {
  const ServiceRow table[] = {{"Worksop"}};
  EXPECT_THROW(Root.CreateChild("Child", [&](ScopeBuilder& builder) { builder.Add(table); }),
               Framework::KeyNotFoundError);
}

TEST_F(Scopes, ListsReachUpAndNeverDown) {
  // As::Itself hides Tool<3> from requests for an ITool. So Best is 2, and the list holds 1 from
  // Root and 2 from here.
  const ServiceRow table[] = {{"Workshop"}, {"Tool<2>"}, {"Tool<3>", As::Itself}};
  Scope& child = Root.CreateChild("Child", [&](ScopeBuilder& builder) { builder.Add(table); });
  Scope& grandchild = child.CreateChild("Grandchild", [](ScopeBuilder& builder) { builder.Add<Tool<4>>(); });

  const Workshop& workshop = grandchild.Resolve<Workshop>();
  EXPECT_EQ(&workshop, &child.Resolve<Workshop>());
  EXPECT_THAT(workshop.Numbers, ElementsAre(1, 2));
  EXPECT_EQ(workshop.Best, 2);
  EXPECT_EQ(workshop.Missing, nullptr);
  EXPECT_EQ(workshop.Home, "Child");
  EXPECT_EQ(child.Resolve<ITool>(*ServiceClass::Find("Tool<3>")).Number(), 3);
  // Make builds another Workshop in the grandchild, whose list therefore also reaches Tool<4>. The
  // one resolved above belongs to the child and doesn't see it.
  EXPECT_THAT(grandchild.Make<Workshop>()->Numbers, ElementsAre(1, 2, 4));
  EXPECT_EQ(Root.TryResolve<Workshop>(), nullptr);
}

TEST_F(Scopes, ATransientIsNewEachTimeAndBuiltWhereItIsAskedFor) {
  Scope& child = Root.CreateChild("Child", [](ScopeBuilder& builder) { builder.Add<Workshop>(As::Transient); });
  Scope& grandchild = child.CreateChild("Grandchild", [](ScopeBuilder&) {});
  EXPECT_NE(&child.Resolve<Workshop>(), &child.Resolve<Workshop>());
  EXPECT_EQ(grandchild.Resolve<Workshop>().Home, "Grandchild");
}

struct Hen;
struct Egg {
  explicit Egg(Hen&) {}
};
struct Hen {
  explicit Hen(Egg&) {}
};

TEST_F(Scopes, WhatCannotBeBuiltSaysWhoAskedAndLeavesNothingRunning) {
  const ServiceRow boxes[] = {{"Box<Box<Workshop>>", As::EntryPoint}, {"Box<Workshop>"}};
  const auto withoutWorkshop = [&](ScopeBuilder& builder) {
    builder.Add<Worker<'a'>>();
    builder.Add(boxes);
  };
  EXPECT_THAT([&] { Root.CreateChild("Child", withoutWorkshop); },
              ThrowsMessage<Framework::KeyNotFoundError>(
                  "The scope Child has no Workshop. Asked for by Box<Box<Workshop>> > Box<Workshop>."));
  Step();
  // The worker was already built when the box failed, so it is disposed and destroyed, but never
  // started.
  EXPECT_THAT(Book.Take(), ElementsAre("a dispose", "a gone"));

  Scope& farm = Root.CreateChild("Farm", [](ScopeBuilder& builder) { builder.Add<Hen>(), builder.Add<Egg>(); });
  EXPECT_THAT([&] { farm.Resolve<Hen>(); }, ThrowsMessage<Framework::InvalidOperationError>(HasSubstr("Hen > Egg")));
}

TEST_F(Scopes, HooksRunInOrderAndAnErrorStopsNoOther) {
  Scope& child = Root.CreateChild("Child", [](ScopeBuilder& builder) {
    builder.Add<Worker<'a'>>();
    builder.Add<Worker<'b'>>();
    // Has the same hooks as the others, but as As::Itself it isn't called: no line of c is
    // expected.
    builder.Add<Worker<'c'>>(As::Itself);
  });
  child.CreateChild("Grandchild", [](ScopeBuilder&) {});
  child.Resolve<Worker<'a'>>().OnTick = [] { throw Framework::Error("broken"); };
  EXPECT_THAT(Book.Take(), ElementsAre());
  Step();
  // The error is reported between the two ticks, and a still gets its later hooks in the same
  // frame.
  EXPECT_THAT(Book.Take(), ElementsAre("a start", "b start", "a async", "b async", "a tick", "broken", "b tick",
                                       "a late", "b late", "a post", "b post"));
}

TEST_F(Scopes, AScopeClosesItselfInTheMiddleOfItsOwnTick) {
  const Ref<Scope> child = Root.CreateChild("Child", [](ScopeBuilder& builder) {
    builder.Add<Worker<'a'>>();
    builder.Add<Worker<'b'>>();
  });
  child->CreateChild("Grandchild", [](ScopeBuilder& builder) { builder.Add<Worker<'c'>>(); });
  // Starts the workers, so that each is waiting in StartAsync when the scope is disposed.
  Step();
  Book.Take();

  child->Resolve<Worker<'a'>>().OnTick = [&] {
    child->Dispose();
    child->Dispose();
    Book.Say(child ? "present" : "absent");
  };
  Step();
  Step();
  // All tokens are cancelled first, then Dispose runs in reverse order, children before parents.
  // The second call adds nothing, b gets no tick any more, and the reference is already empty
  // although the services still exist.
  EXPECT_THAT(Book.Take(), ElementsAre("a tick", "a cancelled", "b cancelled", "c cancelled", "c dispose", "b dispose",
                                       "a dispose", "absent", "c gone", "b gone", "a gone"));
}

struct SceneScope : LifetimeScope {
  void Configure(ScopeBuilder& builder) override { builder.Add<Tool<5>>(); }
};

TEST_F(Scopes, OneInASceneHangsBelowTheFirstOrBelowTheOverrideAndGoesWithItsObject) {
  World world;
  const auto place = [&]() -> SceneScope& { return world.FirstScene().Add("Scope").Add<SceneScope>(); };
  SceneScope& first = place();
  // Applies to scopes placed while it exists. After the reset, the next one hangs below the first
  // again.
  std::optional<LifetimeScope::ParentOverride> parent(Root);
  SceneScope& overlay = place();
  parent.reset();
  const Ref<Scope> later = place().Container();

  EXPECT_EQ(first.Container()->Parent(), nullptr);
  EXPECT_EQ(overlay.Container()->Parent(), &Root);
  EXPECT_EQ(later->Parent(), first.Container());
  // Takes the container of the third scope along, as it is a child of the first. The overlay hangs
  // below Root and stays.
  DestroyNow(first.Owner());
  EXPECT_FALSE(later);
  EXPECT_NE(overlay.Container(), nullptr);
}

}  // namespace Engine::ScopeTests
