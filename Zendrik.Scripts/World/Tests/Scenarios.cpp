/*
 * Tests the scenarios and what plays them, and the navigation that finds ways over chunks of
 * ground. NotingScenario writes each call it gets into a string, so that a whole order of calls
 * can be compared at once. Play starts a scenario and ticks it in frames of a quarter of a second,
 * and the number of frames it returns shows how long the scenario took. Other scenarios come from
 * Jolt.json, by way of the wrappers.
 */
#include "Engine/Frames/Waits.h"
#include "Engine/Navigation/NavMeshSurface.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Mesh.h"
#include "Engine/Tests/ContentTest.h"
#include "Zendrik.Scripts/World/Navigation/NavigationSystem.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"
#include "Zendrik.Scripts/World/Scenarios/ScenarioWrappers.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {

using Engine::Vector3;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct Jolt : Engine::DataAsset {
  ParallelScenarioWrapper Scenario;
  static constexpr Framework::Members<&Jolt::Scenario> DeclareFields;
};
const Engine::Register<Jolt> classes;

// Notes what is done to it, and finishes after so many ticks.
struct NotingScenario : Scenario {
  // Ticks must be at least 1, since it is counted down before it is compared with 0.
  NotingScenario(std::string& notes, char name, int ticks) : Scenario(true), Notes(notes), Name(name), Ticks(ticks) {}
  // In the notes, "+a" is a start, "a" a tick, "-a" a forced end and ">a" a speed-up.
  void Start() override { Notes += {'+', Name}; }
  bool EvaluateTick() override {
    Notes += Name;
    return --Ticks == 0;
  }
  void ForceDestroy() override { Notes += {'-', Name}; }
  void SpeedUp() override { Notes += {'>', Name}; }

  std::string& Notes;
  char Name;
  int Ticks;
};

struct ScenariosTest : Engine::ContentTest {
  ScenariosTest()
      : ContentTest({{"Jolt.json", R"({ "Jolt": { "Scenario": { "ScenarioFields": [
          { "ShakeScenarioWrapper": { "ShakeDuration": 0.5, "ShakeCurve": [[0, 1]], "ShakeAmount": [5, 6] } },
          { "SequenceScenarioWrapper": { "ScenarioFields": [
            { "WaitTimeScenarioWrapper": { "WaitDuration": 0.5, "NeedWait": true } },
            { "MovePositionScenarioWrapper": { "Curves": { "Y": [[0, 0], [1, 3]] }, "Duration": 0.5 } },
            { "FOVScenarioWrapper": { "Curve": [[0, 0], [1, 1]], "StartFov": 50, "EndFov": 40 } }] } }] } } })"}}) {}

  // Frames of a quarter of a second until it has finished, 20 at most.
  int Play(IScenario& scenario) {
    // The time moves on before each tick, so the first tick already sees 0.25 seconds. A result of
    // 20 means that 19 ticks weren't enough.
    scenario.Start();
    for (int frames = 1; frames < 20; ++frames) {
      Application->Frames().Step(std::chrono::milliseconds(250));
      if (scenario.EvaluateTick()) return frames;
    }
    return 20;
  }

  std::string Notes;
};

TEST_F(ScenariosTest, ThePlayerKeepsItsOrderThroughSkippingAndDisposal) {
  ScenariosService player;
  const auto noting = [&](char name, int ticks) { return std::make_shared<NotingScenario>(Notes, name, ticks); };
  player.Start();
  // Null is left out, and doesn't make the game wait.
  player.Enqueue(nullptr);
  EXPECT_FALSE(player.NeedWait());
  for (const auto& [name, ticks] : {std::pair('a', 1), {'b', 2}, {'c', 2}, {'d', 9}, {'e', 1}}) {
    player.Enqueue(noting(name, ticks));
  }
  EXPECT_TRUE(player.NeedWait());
  // The parallel part has been started above, so these start as they are added, before the tick.
  // The queued ones wait for it.
  for (const auto& [name, ticks] : {std::pair('x', 1), {'y', 1}, {'z', 9}}) player.Add(noting(name, ticks));
  player.EvaluateTick();
  // The parallel scenarios tick before the queue. As a finishes in its first tick, b starts and
  // ticks within the same frame.
  EXPECT_EQ(std::exchange(Notes, ""), "+x+y+zxyz+aa+bb");
  player.SpeedUp();
  // The second call changes nothing: z and b are told just once.
  player.SpeedUp();
  player.EvaluateTick();
  player.EndSpeedUp();
  player.EvaluateTick();
  player.Dispose();
  // b ends and c starts while the speed-up lasts, so c is sped up right after its start. d starts
  // after EndSpeedUp and isn't. Dispose also ends e, which hasn't started yet.
  EXPECT_EQ(Notes, ">z>bzb+c>cczc+dd-z-d-e");
}

TEST_F(ScenariosTest, AScenarioMayClearWhatPlaysIt) {
  SequenceScenario sequence;
  // Clears the queue from inside its own tick. The next scenario gets its forced end without a
  // start, and the emptied sequence counts as finished.
  sequence.Enqueue<ActionScenario>([&] { sequence.ForceDestroy(); });
  sequence.Enqueue<NotingScenario>(Notes, 'a', 1);
  EXPECT_TRUE(sequence.EvaluateTick());

  ParallelScenario parallel;
  const auto replace = [&] {
    parallel.ForceDestroy();
    parallel.Add<NotingScenario>(Notes, 'b', 2);
    return true;
  };
  parallel.Add<CustomScenario>(replace, true);
  // b joins the tick that is running, so its two ticks take two frames and not three.
  EXPECT_EQ(Play(parallel), 2);
  EXPECT_EQ(Notes, "-a+bbb");
}

TEST_F(ScenariosTest, ATaskThatFailsOrIsDroppedBlocksNothing) {
  const auto fail = [](Framework::CancellationToken) -> Awaiter<> {
    co_await Engine::Seconds(0.6);
    throw std::runtime_error("no chest");
  };
  AwaitTaskScenario failing(fail, true);
  // 0.6 seconds are over in the third frame, at 0.75. The exception is logged and ends the
  // scenario, instead of leaving the tick.
  EXPECT_EQ(Play(failing), 3);
  EXPECT_THAT(Logged, ElementsAre(HasSubstr("no chest")));
  // The Deferred is destroyed as the function returns, so nobody can complete the task any more.
  // The scenario has to end at its first tick.
  AwaitTaskScenario dropped([](auto) { return Framework::Deferred<>().GetAwaiter(); }, true);
  EXPECT_EQ(Play(dropped), 1);
}

TEST_F(ScenariosTest, ChangesEndAtTheirBreakTimeAndGoOnAlongOneCurve) {
  Engine::Object& walker = AddObject("Walker");
  const auto line = std::make_shared<Vector3Lerp>(Vector3{}, Vector3{0, 0, 10});
  const auto lerp = std::make_shared<CurveLerp<Vector3>>(Engine::Curve::Linear(), line);
  const struct {
    float Duration, BreakTime;
    int Frames;
    float Reached;
  } cases[] = {{1, -1, 4, 10}, {0, -1, 1, 10}, {1, 2, 8, 10}, {1, 0.5f, 2, 5}};
  for (const auto& [duration, breakTime, frames, reached] : cases) {
    walker.SetPosition({});
    ChangeBetweenScenario<Vector3> walk(std::make_shared<TransformPositionChanger>(walker), duration, lerp, true,
                                        breakTime);
    EXPECT_EQ(Play(walk), frames);
    EXPECT_FLOAT_EQ(walker.Position().Z, reached);
  }
  // The last case left the shared lerp halfway along its curve, so that case must stay last. With
  // true, the new line covers the rest of the curve: 0.5 is halfway from 0.5 to 1, and 0.75 of 100
  // is 75.
  lerp->Initialize(Engine::Curve::Linear(), std::make_shared<Vector3Lerp>(Vector3{}, Vector3{0, 0, 100}), true);
  EXPECT_FLOAT_EQ(lerp->Evaluate(0.5f).Z, 75);

  ChangeBetweenScenario<Vector3> late(std::make_shared<TransformPositionChanger>(walker), 1, lerp, true);
  // Destroyed before the scenario starts. It has to finish at once and not move an object that is
  // gone.
  DestroyNow(walker);
  EXPECT_EQ(Play(late), 1);
}

TEST_F(ScenariosTest, AuthoredOnesMoveTheCameraAndLeaveItStraight) {
  struct Hand : IPositionChangerProvider {
    Engine::Ref<Engine::Object> Held;
    std::shared_ptr<IValueChanger<Vector3>> PositionChanger() override {
      return std::make_shared<TransformPositionChanger>(Held);
    }
  } hand;
  hand.Held = AddObject("Camera");
  const auto& camera = hand.Held->Add<Engine::Camera>();
  const auto load = Application->Assets().Load<Jolt>("Jolt");
  Step();
  const ScenarioWrapper& authored = load.Result()->Scenario;
  // The move has no "Target" in the JSON, so without a provider there is nothing to move.
  EXPECT_THROW(authored.Create(), Framework::ArgumentError);
  const ScenarioPtr jolt = authored.Create({.Position = &hand});
  EXPECT_TRUE(jolt->NeedWait());
  // The wait ends in the second frame, in which the move already takes its first 0.25 seconds. The
  // move ends in the third, and so does the change of the field of view, which has no duration.
  EXPECT_EQ(Play(*jolt), 3);
  EXPECT_EQ(hand.Held->Local(), (Engine::Placement{{0, 3, 0}, {}}));
  EXPECT_EQ(camera.FieldOfView, 40);

  const ScenarioPtr cut = authored.Create({.Position = &hand});
  cut->Start();
  cut->EvaluateTick();
  EXPECT_NE(hand.Held->Local().Rotation, Engine::Rotation());
  // The shake curve stays at 1, so the angles don't fade out by themselves. A forced end has to
  // turn the camera straight as well.
  cut->ForceDestroy();
  EXPECT_EQ(hand.Held->Local().Rotation, Engine::Rotation());
  EXPECT_THAT(Logged, IsEmpty());
}

TEST_F(ScenariosTest, WaysLeadOverTheChunksThatAreThere) {
  Engine::Mesh ground;
  ground.Append(Engine::Mesh::Of(Engine::Shape::Plane), Engine::Matrix(Engine::Placement{{}, {}, {8, 1, 8}}));
  Engine::Object& object = AddObject("Navigation");
  object.Add<Engine::NavMeshSurface>();
  auto& navigation = object.Add<NavigationSystem>();
  navigation.Add(&ground, {0, 0, 0}, 1);
  navigation.Add(&ground, {0, 0, 8}, 2);
  navigation.UpdateSurface();
  // The chunks are 8 wide and meet at Z = 4, so this way crosses the seam. Its middle is at 2 +
  // 3.5 / 2 = 3.75.
  const std::vector<Vector3> way = navigation.TryCalculatePath({0, 0, 2}, {0, 0, 5.5f}).value();
  EXPECT_EQ(way.size(), 5u);
  EXPECT_NEAR(NavigationUtils::WaypointsPathLerp(way, 0.5f).Z, 3.75f, 0.01f);
  EXPECT_THROW(navigation.GetNavMeshPoint({100, 0, 0}), Framework::ArgumentRangeError);

  navigation.Remove(1);
  navigation.Add(&ground, {0, 0, 16}, 3);
  navigation.UpdateSurface();
  // Chunk 1 is gone, and chunk 2 begins at Z = 4. A point 24 away from the ground still finds it,
  // while the one at X = 100 above is too far.
  EXPECT_NEAR(navigation.GetNavMeshPoint({0, 0, -20}).Z, 4, 0.6f);
  EXPECT_EQ(object.Children().size(), 2u) << "colliders are used again";

  const std::vector<Vector3> bends{{0, 0, 0}, {0, 0, 2}, {1, 0, 4}, {4, 0, 2}};
  // The way turns by about 27 degrees at the second point and by about 97 at the third. Just the
  // third is dropped.
  EXPECT_THAT(NavigationUtils::SmoothPath(bends), ElementsAre(bends[0], bends[1], bends[3]));
}

}  // namespace
}  // namespace Zendrik::Game
