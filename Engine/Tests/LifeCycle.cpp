/*
 * Checks which hooks components receive, and in what order, as their objects are added, switched,
 * moved and destroyed. Recorders append to one shared string; a test changes the tree, takes the
 * string, runs a frame and takes it again. Thus hooks called within a change are told apart from
 * those that wait for the frame. Further tests let hooks destroy their own tree or throw, and look
 * at references to destroyed objects.
 */
#include <gtest/gtest.h>

#include <functional>

#include "Engine/Log/Log.h"
#include "Engine/Objects/World.h"

namespace Engine {
namespace {

// Writes down every hook, as the name of its object and the hook.
struct Recorder : Component {
  // Shared by all recorders, so that the order between objects shows as well; each test has to
  // start by clearing it.
  inline static std::string Trace;
  std::function<void(const std::string& hook)> Then;

  void Record(const std::string& hook) {
    Trace += (Trace.empty() ? "" : " ") + Name() + "." + hook;
    // Called after the hook is noted, so a hook that throws or destroys its object still leaves
    // its trace.
    if (Then) Then(hook);
  }
  void OnCreated() override { Record("created"); }
  void OnEnabled() override { Record("enabled"); }
  void OnStarted() override { Record("started"); }
  void Update() override { Record("update"); }
  void LateUpdate() override { Record("late"); }
  void OnDisabled() override { Record("disabled"); }
  void OnDestroyed() override { Record("destroyed"); }
};

// A root "a" with a child "b", both recording.
class LifeCycle : public testing::Test {
 protected:
  LifeCycle() {
    Recorder::Trace.clear();
    auto tree = std::make_unique<Object>("a");
    tree->Add<Recorder>();
    tree->AddChild("b").Add<Recorder>();
    // The tree is built outside the scene, and its hooks come only now: created for the whole
    // tree, then enabled. They stay in the trace for the test to find.
    A = &Scene.Add(std::move(tree));
    B = A->Children()[0].get();
  }

  void Frame() {
    TheWorld.Update();
    TheWorld.LateUpdate();
    // Carries out what Destroy has put off, after both passes.
    TheWorld.EndFrame();
  }
  // Leaves the string empty, so each check sees only the calls since the last one.
  std::string Trace() { return std::exchange(Recorder::Trace, {}); }
  Recorder& Of(Object& object) { return *object.Find<Recorder>(); }

  World TheWorld;
  // Opened from the world, which therefore has to be declared before it.
  Engine::Scene& Scene = TheWorld.OpenScene("scene");
  Object* A;
  Object* B;
};

TEST_F(LifeCycle, RunsEachHookInItsPlace) {
  // Each step goes on from the state the one before left, so they can't be reordered. Updates
  // follow the order in which components were last enabled: switching a's recorder off and on puts
  // it behind b's, until b is disabled and enabled in its turn.
  const struct {
    const char* What;
    std::function<void()> Do;
    const char* Calls;
    const char* NextFrame;
  } steps[] = {
      {"made", [] {}, "a.created b.created a.enabled b.enabled", "a.started b.started a.update b.update a.late b.late"},
      {"parent off", [&] { A->SetActive(false); }, "a.disabled b.disabled", ""},
      {"child off under it", [&] { B->SetActive(false); }, "", ""},
      {"parent on", [&] { A->SetActive(true); }, "a.enabled", "a.update a.late"},
      {"child on", [&] { B->SetActive(true); }, "b.enabled", "a.update b.update a.late b.late"},
      {"component off", [&] { Of(*A).SetEnabled(false); }, "a.disabled", "b.update b.late"},
      {"component on", [&] { Of(*A).SetEnabled(true); }, "a.enabled", "b.update a.update b.late a.late"},
      {"made a root", [&] { B->SetParent(nullptr); }, "", "b.update a.update b.late a.late"},
      {"put under an inactive object",
       [&] {
         Object& off = Scene.Add("off");
         // Inactive before b arrives, so that the move alone disables b.
         off.SetActive(false);
         B->SetParent(&off);
       },
       "b.disabled", "a.update a.late"},
      {"taken out of it", [&] { B->SetParent(A); }, "b.enabled", "a.update b.update a.late b.late"},
      {"off and on in one frame",
       [&] {
         A->SetActive(false);
         A->SetActive(true);
       },
       "a.disabled b.disabled a.enabled b.enabled", "a.update b.update a.late b.late"},
      {"added off, never active",
       [&] {
         auto tree = std::make_unique<Object>("c");
         // Switched off before it joins the scene: the component is created but not enabled, and
         // gets no frame hooks.
         tree->SetActive(false);
         tree->Add<Recorder>();
         Scene.Add(std::move(tree));
       },
       "c.created", "a.update b.update a.late b.late"},
      {"component destroyed", [&] { Destroy(Of(*B)); }, "", "a.update a.late b.disabled b.destroyed"},
      {"destroyed with a component that never started",
       [&] {
         // Enabled at once, as its object is active, but marked for destruction before the next
         // frame, so it is disabled and destroyed without being started or updated.
         B->Add<Recorder>();
         Destroy(*A);
         // Destroying twice must not call the hooks twice.
         Destroy(*A);
       },
       "b.created b.enabled", "a.disabled b.disabled a.destroyed b.destroyed"},
  };
  for (const auto& step : steps) {
    SCOPED_TRACE(step.What);
    step.Do();
    EXPECT_EQ(Trace(), step.Calls);
    Frame();
    EXPECT_EQ(Trace(), step.NextFrame);
  }
  Object& kept = Scene.Add("kept");
  kept.Add<Recorder>();
  // Moved out before it ever had a frame: closing the old scene must leave it alone, and it starts
  // in its new one.
  kept.MoveTo(TheWorld.FirstScene());
  Trace();
  TheWorld.CloseScene(Scene);
  // The recorder on c was never enabled, so it is destroyed without being disabled first.
  EXPECT_EQ(Trace(), "c.destroyed");
  Frame();
  EXPECT_EQ(Trace(), "kept.started kept.update kept.late");
}

TEST_F(LifeCycle, BearsWhatHooksDoToTheirOwnTree) {
  Frame();
  Trace();
  // Destroyed at once by its own update: nothing below it is called again, and it stays usable until it returns.
  Of(*A).Then = [&](const std::string& hook) {
    if (hook != "update") return;
    DestroyNow(*A);
    // The child has gone with its parent, so neither this call nor the next may add a hook before
    // " back".
    DestroyNow(*B);
    A->SetActive(false);
    Recorder::Trace += " back";
  };
  Frame();
  EXPECT_EQ(Trace(), "a.update a.disabled b.disabled a.destroyed b.destroyed back");

  // A component that finds itself superfluous leaves while it is created, another switches its object off.
  auto tree = std::make_unique<Object>("d");
  Recorder& superfluous = tree->Add<Recorder>();
  superfluous.Then = [&](const std::string& hook) {
    if (hook == "created") DestroyNow(superfluous);
  };
  Recorder& quiet = tree->AddChild("e").Add<Recorder>();
  quiet.Then = [&](const std::string& hook) {
    if (hook == "created") quiet.Owner().SetActive(false);
  };
  Object& d = Scene.Add(std::move(tree));
  // d is destroyed without having been enabled, and e is switched off before its turn to be
  // enabled. The loss of d's component doesn't keep e from being created.
  EXPECT_EQ(Trace(), "d.created d.destroyed e.created");
  EXPECT_TRUE(d.Components().empty());

  // What a hook adds begins its own life in the same frame, but not in the running pass.
  quiet.Then = nullptr;
  d.Children()[0]->SetActive(true);
  // Gets the start of e out of the way, so that the check below sees only a plain frame and what
  // is added in it.
  Frame();
  Trace();
  quiet.Then = [&](const std::string& hook) {
    if (hook == "update") d.AddChild("f").Add<Recorder>();
    quiet.Then = nullptr;
  };
  Frame();
  EXPECT_EQ(Trace(), "e.update f.created f.enabled f.started e.late f.late");
}

TEST_F(LifeCycle, LogsAnErrorOfAHookAndGoesOn) {
  std::string logged;
  const Framework::Listener listener(
      Log::Written(), [&](const LogEntry& entry) { logged += ToText(*entry.Context) + ": " + entry.Text + "\n"; });
  // Set after the tree was added, so the first hook to fail is "started".
  Of(*A).Then = [](const std::string& hook) { throw Framework::Error("no " + hook); };
  Frame();
  EXPECT_EQ(Trace(), "a.created b.created a.enabled b.enabled a.started b.started a.update b.update a.late b.late");
  const auto failAfter = [](Framework::Awaiter<> wait) -> Framework::Awaiter<> {
    co_await wait;
    throw Framework::Error("no end");
  };
  Framework::Deferred<> wait;
  // This wait is already over, so the routine fails while it is being started; the one on b fails
  // later, inside Complete. Both errors must name the component that owns the routine.
  Of(*A).StartRoutine(failAfter(Framework::ToAsync()));
  Of(*B).StartRoutine(failAfter(wait.GetAwaiter()));
  wait.Complete();
  EXPECT_EQ(logged,
            "a (Recorder): no started\na (Recorder): no update\na (Recorder): no late\n"
            "a (Recorder): no end\nb (Recorder): no end\n");
  DestroyNow(*A);
  // The hooks of a still throw here, and b must be disabled and destroyed regardless.
  EXPECT_EQ(Trace(), "a.disabled b.disabled a.destroyed b.destroyed");
}

TEST_F(LifeCycle, ReferencesToTheDestroyedReadAsAbsent) {
  const Ref<Object> a = A, b = B;
  const Ref<Recorder> recorder = Of(*B);
  EXPECT_EQ(recorder, &Of(*B));

  Destroy(*A);
  // References read as absent as soon as Destroy is called, although the objects stay in memory
  // until the frame ends.
  EXPECT_FALSE(a || b || recorder);
  EXPECT_EQ(Scene.FindInChildren<Recorder>(), nullptr);
  EXPECT_EQ(A->SiblingIndex(), 0u);  // it keeps its place until the frame ends
  EXPECT_EQ(recorder->Name(), "b");  // and its parts can still reach each other
  TheWorld.EndFrame();
  EXPECT_TRUE(Scene.Roots().empty());
  // Once the frame has ended, following the reference throws instead of reaching memory that is
  // gone, just as an empty one does.
  EXPECT_THROW(recorder->Name(), Framework::InvalidOperationError);
  EXPECT_THROW(*Ref<Object>(), Framework::InvalidOperationError);

  // Whatever takes the memory next is somebody else.
  const Object& next = Scene.Add("next");
  EXPECT_FALSE(a || b || recorder);
  EXPECT_NE(next.InstanceId(), 0u);
}

}  // namespace
}  // namespace Engine
