/*
 * Drives a world at random and checks that component hooks keep their order whatever is done
 * inside them. Probe's hooks check the state they find, note the new one where it changes, and
 * call Meddle, which may act on the world again through DoSomething, so hooks nest. After each
 * step Check compares the probes with the flags of their objects, and Frame also counts updates.
 * Fixture and hooks draw from one random generator, so the order of the hooks decides what happens
 * next.
 */
#include <gtest/gtest.h>

#include <functional>
#include <random>

#include "Engine/Frames/Waits.h"
#include "Engine/Objects/World.h"

namespace Engine {
namespace {

// Checks the order of its hooks, in each of which anything may happen.
struct Probe : Component {
  enum State { New, Off, On, Gone };
  inline static std::function<void(Probe&)> Meddle;
  inline static int Alive = 0;

  State Is = New;
  bool HasStarted = false;
  int Updates = 0, Switches = 0;

  // The new state is set before Meddle runs, because Meddle may cause the next hook of this same
  // probe, which then has to find it.
  void Go(State from, State to) {
    EXPECT_EQ(Is, from);
    Is = to;
    ++Switches;
    Meddle(*this);
  }
  void OnCreated() override {
    ++Alive;
    Go(New, Off);
  }
  void OnEnabled() override { Go(Off, On); }
  void OnStarted() override {
    EXPECT_TRUE(Is == On && !HasStarted);
    HasStarted = true;
    Meddle(*this);
  }
  void Update() override {
    EXPECT_TRUE(Is == On && HasStarted);
    ++Updates;
    Meddle(*this);
  }
  void LateUpdate() override {
    EXPECT_TRUE(Is == On && HasStarted);
    Meddle(*this);
  }
  void OnDisabled() override { Go(On, Off); }
  void OnDestroyed() override {
    --Alive;
    Go(Off, Gone);
  }

  // A routine must not be resumed once its object is inactive or the probe is gone. Being switched
  // off as a component is allowed for, so On isn't asked for here.
  Framework::Awaiter<> Step() {
    while (true) {
      co_await NextFrame();
      EXPECT_TRUE(Owner().IsActiveInScene() && Is != Gone);
      Meddle(*this);
    }
  }
};

class RandomLife : public testing::Test {
 protected:
  // The end must not be 0. DoSomething sees to that for AnyObject by refilling the list when fewer
  // than five objects are left.
  std::size_t Below(std::size_t end) { return Random() % end; }
  Scene& AnyScene() { return *TheWorld->Scenes()[Below(TheWorld->Scenes().size())]; }
  Object& AnyObject() { return *Objects[Below(Objects.size())]; }
  void Keep(Object& tree) {
    tree.ForTree([&](Object& object) { Objects.emplace_back(object); });
  }
  // The tree is built outside the world. With a depth of 2 and at most two children per object it
  // has at most 1 + 2 + 4 = 7 objects.
  std::unique_ptr<Object> Tree(int depth) {
    auto tree = std::make_unique<Object>("object");
    tree->SetActive(Below(5) != 0);
    for (std::size_t i = Below(3); i > 0; --i) tree->Add<Probe>().SetEnabled(Below(6) != 0);
    for (std::size_t i = depth > 0 ? Below(3) : 0; i > 0; --i) tree->AddChild(Tree(depth - 1));
    return tree;
  }

  void DoSomething(Object* own = nullptr) {
    // Objects die without telling the list; their Refs turn null and are dropped here before one
    // is picked. This also clears out what the previous seed left.
    std::erase_if(Objects, [](const Ref<Object>& object) { return !object; });
    if (Objects.size() < 5) return Keep(TheWorld->ActiveScene().Add(Tree(2)));
    // In a third of the cases a hook acts on its own object, which is where a change in the middle
    // of a hook is hardest to bear.
    Object& object = own && Below(3) == 0 ? *own : AnyObject();
    Object& other = own && Below(3) == 0 ? *own : AnyObject();
    Probe* const probe = object.Find<Probe>();
    Scene& scene = AnyScene();
    switch (Below(15)) {
      case 0:
        return Destroy(object);
      case 1:
        return DestroyNow(object);
      case 2:
        return probe ? Destroy(*probe) : void();
      case 3:
        return probe ? DestroyNow(*probe) : void();
      case 4:
        return probe ? probe->SetEnabled(!probe->IsEnabled()) : void();
      case 5:
        // An object can't go under its own descendant, so it is detached instead. The prefix
        // Engine:: is needed because the member Keep hides the other one.
        return other.IsInside(object) ? object.SetParent(nullptr) : object.SetParent(&other, Engine::Keep(Below(2)));
      case 6:
        return object.MoveTo(scene);
      case 7:
        return object.SetSiblingIndex(Below(4));
      case 8:
        // The limit stops clones of clones from growing without end.
        return Objects.size() < 100 ? Keep(object.AddChild(Below(2) ? Tree(1) : other.Clone())) : void();
      case 9:
        return void(object.Add<Probe>());
      case 10:
        if (TheWorld->FirstScene().IsDestroyed()) return;  // the world ends
        if (TheWorld->Scenes().size() < 4) return void(TheWorld->OpenScene("scene"));
        // The first scene is left open, so that AnyScene has one to pick.
        return &scene != &TheWorld->FirstScene() ? TheWorld->CloseScene(scene) : void();
      case 11:
        return TheWorld->SetActiveScene(scene);
      default:
        return object.SetActive(!object.IsActive());
    }
  }

  // What follows from the flags of objects and components alone.
  void Check() {
    // The flag is passed by value, so what an inactive parent switches off holds for its children
    // but not for its siblings. The lambda gets itself as an argument in order to recurse.
    const auto check = [&](const Object& object, bool isActive, const auto& self) -> void {
      isActive &= object.IsActive();
      EXPECT_EQ(object.IsActiveInScene(), isActive);
      for (const Probe* probe : object.FindAll<Probe>()) {
        // A probe marked for destruction may still be listed, and its state then no longer follows
        // from the flags.
        if (!probe->IsDestroyed()) EXPECT_EQ(probe->Is, isActive && probe->IsEnabled() ? Probe::On : Probe::Off);
      }
      for (const auto& child : object.Children()) self(*child, isActive, self);
    };
    for (const auto& scene : TheWorld->Scenes()) {
      for (const auto& root : scene->Roots()) check(*root, true, check);
    }
  }

  void Frame() {
    struct Before {
      Ref<Probe> Of;
      // Equal counts later mean that the probe wasn't switched in between, not even off and on
      // again.
      int Updates, Switches;
    };
    std::vector<Before> active;
    for (const Ref<Object>& object : Objects) {
      for (const Probe* probe : object ? object->FindAll<Probe>() : std::vector<Probe*>()) {
        if (probe->Is == Probe::On) active.push_back({*const_cast<Probe*>(probe), probe->Updates, probe->Switches});
      }
    }
    Loop.Step(std::chrono::milliseconds(10));
    TheWorld->Update();
    for (const auto& [probe, updates, switches] : active) {
      // Probes that were destroyed or switched during the frame may have missed their update; the
      // others must have had exactly one. This is checked before LateUpdate, whose hooks may
      // meddle too.
      if (probe && probe->Switches == switches) EXPECT_EQ(probe->Updates, updates + 1);
    }
    TheWorld->LateUpdate();
    TheWorld->EndFrame();
  }

  std::mt19937 Random;
  FrameLoop Loop;
  World* TheWorld = nullptr;  // still set while the world ends, for its hooks
  std::vector<Ref<Object>> Objects;
};

TEST_F(RandomLife, KeepsItsOrderWhateverHooksDo) {
  const Framework::Listener errors(Log::Written(), [](const LogEntry& entry) { ADD_FAILURE() << entry.Text; });
  int left = 0;
  // The budget is shared by nested hooks and reduced before acting, so one step sets off at most
  // 20 further deeds and the recursion ends. What remains of it is still spent while the world is
  // being destroyed.
  Probe::Meddle = [&](Probe& probe) {
    if (left == 0 || Below(4) != 0) return;
    --left;
    if (Below(8) == 0) probe.StartRoutine(probe.Step());
    DoSomething(&probe.Owner());
  };
  for (unsigned seed = 0; seed < 500 && !HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    Random.seed(seed);
    {
      World world;
      TheWorld = &world;
      for (int step = 0; step < 60 && !HasFailure(); ++step) {
        left = 20;
        Below(3) == 0 ? Frame() : DoSomething();
        Check();
      }
    }
    // The world has ended with the block above, so each probe that was created must have been
    // destroyed by now.
    EXPECT_EQ(Probe::Alive, 0);
  }
}

}  // namespace
}  // namespace Engine
