/*
 * Runs animation clips, animators, particles, bodies, rays and walkable ground frame by frame and
 * compares the results with values worked out by hand. The fixture writes one content file that
 * the animation, particle and path tests draw on; Open makes an object from it and lets one frame
 * pass. Clip events and state behaviours write to the shared list heard, so a test can check their
 * order as well as the poses. As a step lasts 10 ms, the counts given to Steps are hundredths of a
 * second.
 */
#include "Engine/Animation/Animator.h"
#include "Engine/Navigation/NavMeshSurface.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Engine/Physics/Colliders.h"
#include "Engine/Physics/PhysicsRaycaster.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Tests/ContentTest.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Global because the behaviours are made by the content and have no way to reach the fixture,
// whose constructor empties the list for the next test.
std::vector<std::string> heard;

struct Lantern : Component {
  Color Glow;
  float Power = 0;
  std::function<void()> WentOut;

  void OnDisabled() override {
    // The function is taken out of the field before it runs, so it runs once, even if it causes
    // this component to be disabled again.
    if (WentOut) std::exchange(WentOut, {})();
  }
  void Hear(const std::string& text) { heard.push_back(text); }
  // Tracks can reach the fields listed here, as in "Lantern.Glow". The clip "Wrong" asks for
  // Lantern.Watt, which isn't listed, to provoke an error.
  static constexpr Framework::Members<&Lantern::Glow, &Lantern::Power> DeclareFields;
  // The clips' events call the method by this string and pass their third entry as the text.
  static void DeclareMethods(Methods<Lantern> methods) { methods("Hear", &Lantern::Hear); }
};

struct Herald : StateBehaviour {
  void OnStateEnter(Animator&, const AnimatorStateInfo& state, int) override {
    heard.push_back("enter " + std::string(state.Name));
  }
  void OnStateExit(Animator&, const AnimatorStateInfo& state, int) override {
    heard.push_back("exit " + std::string(state.Name));
  }
};

// Does to its animator what the test wants, when its state is entered.
struct Meddler : StateBehaviour {
  std::function<void(Animator&)> Deed;

  void OnStateEnter(Animator& animator, const AnimatorStateInfo&, int) override { Deed(animator); }
  void OnStateMove(Animator&, const AnimatorStateInfo&, int) override { heard.push_back("move"); }
};

// The content names these classes, so they have to be registered before a test loads it; a global
// sees to that ahead of the tests.
const Register<Lantern, Herald, Meddler> classes;

// Frames last 10 ms.
struct MotionTest : ContentTest {
  // Some entries are odd on purpose. "Rise" lists its events out of order and has a track for
  // "Gone", a child that "Street" lacks, which must pass without an error. "Meddled" puts Meddler
  // before Herald, so that Herald shows whether the hooks go on after the deed.
  MotionTest()
      : ContentTest({{"Motion.set.json", R"({
          "Rise": { "AnimationClip": {
            "Tracks": { "Bulb:+position.y": [[0, 0], [1, 10, "Linear"]], "Bulb:active": [[0, true], [0.9, false]],
                        "Lantern.Glow": [[0, "#FF0000"], [1, "#0000FF"]], "Gone:scale": [1, 2] },
            "Events": [[1, "Hear", "last"], [0, "Hear", "first"], [0.5, "Hear", "middle"]] } },
          "Hum": { "AnimationClip": { "Length": 0.1, "Loops": true, "Events": [[0.055, "Hear", "hum"]] } },
          "Street": { "Lantern": {}, "children": { "Post": { "children": { "Bulb": { "position": [1, 2, 3] } } } },
            "Animation": { "Clips": { "Show": "Rise", "Idle": "Hum", "Wrong": { "Tracks": { "Lantern.Watt": [1] } } } } },
          "Walker": { "Lantern": { "Power": 1 }, "Animator": { "Controller": { "Layers": [
            { "States": { "Move": { "Blend": "Speed", "Clips": [[0, { "Length": 1, "Tracks": { "position.x": [2] } }],
                                                                [1, { "Length": 1, "Tracks": { "position.x": [6] } }]] },
                          "Hit": { "Clip": { "Length": 0.1, "Events": [[0.05, "Hear", "ouch"]] },
                                   "Behaviours": [{ "Herald": {} }] } },
              "Transitions": [["*", "Hit", "Hurt & Side == 2", 0.02], ["Hit", "Move"]] },
            { "Weight": 0.5, "States": { "Shine": { "Clip": { "Length": 1, "Tracks": { "Lantern.Power": [5] } } } } }] } } },
          "Meddled": { "Animator": { "Controller": { "Layers": [{ "States": {
            "First": { "Clip": { "Length": 1 }, "Behaviours": [{ "Meddler": {} }, { "Herald": {} }] }, "Second": {} } }] } } },
          "Sign": { "children": { "Lamp": { "Lantern": {} } }, "Animation": { "Clips": {
            "Out": { "Length": 1, "Tracks": { "Lamp:active": [false], "position.x": [10] } },
            "Back": { "Length": 1, "Tracks": { "position.x": [2] } },
            "Swing": { "Length": 1, "Tracks": { "rotation.x": [20], "rotation.z": [30] } } } } },
          "Sparks": { "children": { "Inner": { "ParticleSystem": { "Rate": 100, "Duration": 0.2, "Lifetime": 0.3 } } },
                      "ParticleSystem": { "Burst": 5, "Lifetime": 0.1, "Speed": 10, "Spread": 0 } },
          "Floor": { "Mesh": { "Vertices": [[-0.5, 0, -0.5], [-0.5, 0, 0.5], [0.5, 0, 0.5], [0.5, 0, -0.5]],
                               "Triangles": [0, 1, 2, 0, 2, 3] } },
          "Corner": { "NavMeshSurface": {}, "children": {
            "Long": { "MeshCollider": "Floor", "position": [0, 1, 10], "scale": [4, 1, 20] },
            "Wide": { "MeshCollider": "Floor", "position": [10, 1, 18], "scale": [20, 1, 4] } } } })"}}) {
    heard.clear();
  }

  Object& Open(std::string_view key) {
    // The handle lives until the function returns, so it still holds the result while the step
    // runs.
    const auto opening = Application->Assets().Instantiate(key, nullptr);
    Step();
    return *opening.GetResult();
  }
  void Steps(int count) {
    while (count-- > 0) Step();
  }
};

TEST_F(MotionTest, ClipsMoveWhatTheyNameAndEndOnTheirLastPose) {
  Object& street = Open("Street");
  Object& bulb = *street.FindChild("Post/Bulb");
  auto& animation = *street.Find<Animation>();
  EXPECT_FALSE(animation.Play("Rise")) << "clips go by the names that the component gives them";
  ASSERT_TRUE(animation.Play("Show"));
  Steps(50);
  // The plus sign makes the track add to the rest position: after 0.5 s it gives 5, and 2 + 5 = 7.
  EXPECT_NEAR(Distance(bulb.Local().Position, {1, 7, 3}), 0, 1e-3);
  EXPECT_NEAR(street.Find<Lantern>()->Glow.B, 0.5, 1e-3);
  EXPECT_TRUE(bulb.IsActive());
  // 101 frames make 1.01 s, just past the length of 1 s, so the clip has ended and its last pose
  // must be exact: 2 + 10 = 12.
  Steps(51);
  EXPECT_FALSE(animation.IsPlaying());
  EXPECT_EQ(bulb.Local().Position.Y, 12);
  EXPECT_FALSE(bulb.IsActive());
  EXPECT_THAT(heard, ElementsAre("first", "middle", "last"));

  heard.clear();
  // Show poses at once, without a frame: a quarter of the way gives 2 + 2.5 = 4.5. It raises no
  // events, and neither does the clip when it runs backwards below.
  animation.Show("Show", 0.25f);
  EXPECT_EQ(bulb.Local().Position.Y, 4.5);
  animation.State("Show")->Speed = -1;
  // With a speed of -1 the clip has to start from its end; it then runs down to time 0, where the
  // bulb is back at its rest height of 2.
  animation.State("Show")->SetNormalizedTime(1);
  animation.Play("Show");
  Steps(101);
  EXPECT_FALSE(animation.IsPlaying("Show"));
  EXPECT_EQ(bulb.Local().Position.Y, 2);
  EXPECT_THAT(heard, IsEmpty());
  EXPECT_THAT(Logged, IsEmpty());

  animation.Show("Wrong", 0);
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("Lantern.Watt")));
}

TEST_F(MotionTest, EventsAreRaisedOnceHoweverFarAFrameJumps) {
  Object& street = Open("Street");
  auto& animation = *street.Find<Animation>();
  // One frame now covers 0.01 * 999 = 9.99 s. That passes the whole of "Show" and nearly a hundred
  // rounds of "Idle", yet "hum" is heard once.
  animation.State("Show")->Speed = animation.State("Idle")->Speed = 999;
  animation.Play("Show");
  animation.PlayQueued("Idle");
  Steps(2);
  EXPECT_THAT(heard, ElementsAre("first", "middle", "last", "hum"));

  heard.clear();
  // From 0 at normal speed, 30 frames make 0.3 s, or three rounds of 0.1 s. The event at 0.055 s
  // falls between two frames, so rounding can't push it into another one.
  animation.State("Idle")->Time = 0;
  animation.State("Idle")->Speed = 1;
  Steps(30);
  EXPECT_EQ(heard.size(), 3u);
  street.SetActive(false);
  EXPECT_FALSE(animation.IsPlaying()) << "nobody waits for ever for a clip that can't go on";
}

TEST_F(MotionTest, TracksAndClipsDoNotSpoilEachOther) {
  Object& sign = Open("Sign");
  auto& animation = *sign.Find<Animation>();
  animation.Show("Swing", 0);
  EXPECT_LT(Distance(sign.Local().Rotation.ToEuler(), {20, 0, 30}), 0.01) << "two angles of one object";

  // Posing "Out" switches the lamp off, which calls this in the middle of the pose. "Back" then
  // sets x to 2, and the rest of the outer pose must not put its 10 over it.
  sign.FindChild("Lamp")->Find<Lantern>()->WentOut = [&] { animation.Show("Back", 0); };
  animation.Play("Out");
  Step();
  EXPECT_EQ(sign.Local().Position.X, 2) << "posed anew by a hook that the first pose has run";

  animation.Play("Out");
  animation.PlayQueued("Back");
  // "Back" waits for "Out" to end, and a stop has to count as an end, or the queue would never
  // move on.
  animation.Stop("Out");
  Step();
  EXPECT_TRUE(animation.IsPlaying("Back")) << "queued after one that was stopped";
}

TEST_F(MotionTest, AStateBehaviourMayDoAnythingToItsAnimator) {
  // In the first two cases Herald still hears of the entry that Meddler disturbed. In the last
  // three the animator is switched off, emptied or destroyed during the entry, so nothing more may
  // be heard.
  const struct {
    std::function<void(Animator&)> Deed;
    std::vector<std::string> Heard;
  } cases[] = {
      {[](Animator&) { throw Framework::Error("spoilt"); }, {"enter First", "move", "move"}},
      {[](Animator& animator) { animator.Play("Second"); }, {"enter First", "move", "exit First"}},
      {[](Animator& animator) { animator.Owner().SetActive(false); }, {}},
      {[](Animator& animator) { animator.SetController(nullptr); }, {}},
      {[](Animator& animator) { DestroyNow(animator.Owner()); }, {}},
  };
  for (const auto& [deed, expected] : cases) {
    // Each case works on its own clone, so what one deed spoils can't reach the next. The Ref
    // turns null when the deed destroys the object, which the last line of the loop relies on.
    const Ref<Object> body = Application->World().ActiveScene().Add(
        dynamic_cast<Object&>(*Application->Assets().LoadForGood("Meddled")).Clone());
    // The state is entered in the first step and not when the clone is added, so there is still
    // time to set the deed; calling an empty one would throw.
    body->Find<Animator>()->Behaviours<Meddler>().at(0)->Deed = deed;
    heard.clear();
    Steps(2);
    EXPECT_EQ(heard, expected);
    if (body) DestroyNow(*body);
  }
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("spoilt")));
}

TEST_F(MotionTest, TheAnimatorBlendsLayersAndFollowsItsParameters) {
  Object& walker = Open("Walker");
  auto& animator = *walker.Find<Animator>();
  animator.SetFloat("Speed", 0.25f);
  animator.SetTrigger("Hurt");
  Step();
  // The speed of 0.25 lies a quarter of the way between the clips at 0 and 1: 2 + 0.25 * (6 - 2) =
  // 3.
  EXPECT_FLOAT_EQ(walker.Local().Position.X, 3);
  // The second layer has half weight over the resting power of 1: 1 + 0.5 * (5 - 1) = 3.
  EXPECT_FLOAT_EQ(walker.Find<Lantern>()->Power, 3);
  EXPECT_TRUE(animator.GetBool("Hurt")) << "it waits for the other term";

  animator.SetInteger("Side", 2);
  Step();
  EXPECT_EQ(animator.NextState().Name, "Hit");
  // The transition takes 0.02 s and one frame of 0.01 s has passed. "Hit" has no track for x, so x
  // fades from 3 towards its rest at 0. The trigger is used up now that both terms hold.
  EXPECT_FLOAT_EQ(walker.Local().Position.X, 1.5) << "half way back to its rest";
  EXPECT_FALSE(animator.GetBool("Hurt"));
  // Time enough for the transition, the 0.1 s of "Hit" with its event, and the way back to "Move",
  // which has no condition.
  Steps(25);
  EXPECT_EQ(animator.CurrentState().Name, "Move");
  EXPECT_THAT(heard, ElementsAre("enter Hit", "ouch", "exit Hit"));
  // Behaviours hold state, so two walkers made from the same content must not share one.
  EXPECT_NE(animator.Behaviours<Herald>().at(0), Open("Walker").Find<Animator>()->Behaviours<Herald>().at(0));

  animator.Rebind();
  EXPECT_EQ(walker.Local().Position.X, 0);
  EXPECT_EQ(walker.Find<Lantern>()->Power, 1);
  EXPECT_THAT(Logged, IsEmpty());
}

TEST_F(MotionTest, ParticlesLiveTheirTimeUnlessCodeEndsThem) {
  auto& sparks = *Open("Sparks").Find<ParticleSystem>();
  sparks.Play();
  ASSERT_EQ(sparks.Particles.size(), 5u);
  // Code may end a particle early; this one is gone after the next steps, while the other four
  // still have half of their 0.1 s left.
  sparks.Particles[0].RemainingLifetime = 0;
  Steps(5);
  ASSERT_EQ(sparks.Particles.size(), 4u);
  // Without spread they fly straight up: a speed of 10 for 0.05 s gives 0.5.
  EXPECT_NEAR(sparks.Particles[0].Position.Y, 0.5, 1e-3);
  // Now at 0.45 s. "Inner" emits until 0.2 s and its particles last 0.3 s, so the last ones go at
  // about 0.5 s; ten more frames lead past that.
  Steps(40);
  EXPECT_THAT(sparks.Particles, IsEmpty());
  EXPECT_TRUE(sparks.IsAlive()) << "those of the system below";
  Steps(10);
  EXPECT_FALSE(sparks.IsAlive());
}

TEST_F(MotionTest, BodiesComeToRestAndRaysHitTheNearestBox) {
  Object &crate = AddObject("Crate"), &wall = AddObject("Wall");
  crate.SetPosition({0, 3, 0});
  auto& box = crate.Add<BoxCollider>();
  auto& body = crate.Add<RigidBody>();
  // The quarter turn swaps the sides: the box reaches 3 to either side in x and 1 in z, so its
  // near face is at z = 7.
  wall.SetLocal({{0, 0, 8}, Rotation::FromEuler({0, 90, 0}), {2, 4, 6}});
  wall.SetLayer(LayerNumber("Walls"));
  wall.Add<BoxCollider>();
  body.IsKinematic = false;
  body.AddImpulse({0, 0, 1});
  Steps(300);
  // No floor is added here; the body comes to rest with its centre one radius above height 0.
  EXPECT_NEAR(crate.Position().Y, body.Radius, 0.01);
  EXPECT_GT(crate.Position().Z, 0.7);
  EXPECT_LT(Length(body.Velocity), 0.1);

  const Ray ray{{0, 0, -5}};
  EXPECT_EQ(Raycast(ray).value().Collider, &box);
  // The mask leaves out the crate, which stands nearer. From z = -5 to the near face at 7 is 12.
  EXPECT_NEAR(Raycast(ray, {1u << wall.Layer()}).value().Distance, 12, 1e-3);
  // The edge is at x = 3, so these two rays pass just inside and just outside it. The third starts
  // behind the wall and looks away from it.
  EXPECT_TRUE(Raycast({{2.9f, 0, -5}}));
  EXPECT_FALSE(Raycast({{3.1f, 0, -5}}));
  EXPECT_FALSE(Raycast({{0, 0, 20}}));

  Object& eye = AddObject("Eye");
  eye.SetPosition(ray.Origin);
  const Vector2 middle = eye.Add<Camera>().PixelSize() / 2;
  auto& raycaster = eye.Add<PhysicsRaycaster>();
  EXPECT_EQ(EventSystem::HitAt(middle), &crate);
  raycaster.SetEnabled(false);
  EXPECT_EQ(EventSystem::HitAt(middle), nullptr);

  int entries = 0;
  // The crate stays inside for two frames but must be counted once, as it enters.
  const Framework::Listener entered(wall.Add<TriggerZone>().Entered, [&](BoxCollider&) { ++entries; });
  Steps(2);
  crate.SetPosition(wall.Position());
  Steps(2);
  EXPECT_EQ(entries, 1);
}

TEST_F(MotionTest, PathsLeadRoundCornersOnTheGround) {
  Object& corner = Open("Corner");
  auto& surface = *corner.Find<NavMeshSurface>();
  // Nothing is found before the first Rebuild, however far the search reaches.
  EXPECT_FALSE(surface.NearestPoint({0, 1, 1}, 64));
  surface.Rebuild();
  // The long strip spans x from -2 to 2, so its edge is 4 away from this point: out of reach for
  // 2, within reach for 8.
  EXPECT_FALSE(surface.NearestPoint({6, 1, 5}, 2));
  EXPECT_LT(Distance(surface.NearestPoint({6, 1, 5}, 8).value(), {2, 1, 5}), 0.6);
  const std::vector<Vector3> path = surface.FindPath({0, 1, 1}, {18, 1, 18});
  ASSERT_EQ(path.size(), 3u);
  // The two strips form an L whose inner corner is at x = 2, z = 16. The straight way would leave
  // the ground, so the path has one bend there.
  EXPECT_LT(Distance(path[1], {2, 1, 16}), 0.8);
  EXPECT_LT(Distance(path[2], {18, 1, 18}), 0.01);

  corner.FindChild("Wide")->SetActive(false);
  // Switching the strip off counts from this Rebuild on; the goal then has no ground under it and
  // the path comes back empty.
  surface.Rebuild();
  EXPECT_THAT(surface.FindPath({0, 1, 1}, {18, 1, 18}), IsEmpty());
}

}  // namespace
}  // namespace Engine
