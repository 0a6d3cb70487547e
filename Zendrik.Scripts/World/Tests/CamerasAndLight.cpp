/*
 * Tests what moves the camera, blends the light and builds the grass. The camera tests instantiate
 * a rig from Rig.json, start a flight, a shake or a tween on it, and step frames of 0.01 seconds
 * until the position can be compared with figures that follow from the JSON. The blend of light is
 * stepped in the same way and read back from the render settings. Merging and grass need no
 * frames, and are checked on plain data.
 */
#include <gmock/gmock.h>

#include <set>

#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Tests/ContentTest.h"
#include "Zendrik.Scripts/World/Cameras/CameraEvents.h"
#include "Zendrik.Scripts/World/Cameras/CameraTweener.h"
#include "Zendrik.Scripts/World/Environment/Grass.h"
#include "Zendrik.Scripts/World/Environment/SceneLighting.h"

namespace Zendrik::Game {
namespace {

struct CameraTest : Engine::ContentTest {
  CameraTest()
      : ContentTest({{"Rig.json", R"({
          "PvpCameraMonoSystem": {},
          "BezierCurveCameraTweener": { "Duration": 0.1, "PositionCurve": [[0, -1], [1, 2]], "EndAngles": [0, 90, 0] },
          "Animation": { "Clips": { "Fly": { "Tracks": { "CameraHand:position": [[0, 0], [0.1, [0, 8, 0]]] } } } },
          "CameraScenariosMono": { "RootAnimation": "#Rig", "AnimationScenarios": [["Fly", [[0, 40], [0.3, 70]]]] },
          "CameraTransitionScenario": {},
          "CameraShakeSystem": { "CameraRoot": "#CameraHand", "CameraShakeRule": [[0, 0], [0.1, 1], [0.3, 0.5]] },
          "CameraMovementEventMono": { "AnimationRoot": "#CameraHand", "AnimationMove": {
            "TimeForward": 0.1, "TimeBackward": 0.1, "Position": { "X": [[0, 1], [1, 2]] } } },
          "children": { "CameraHand": { "CameraShakeEventMono": {}, "children": { "CameraPoint": {} } } } })"}}) {
    Engine::Object& object = AddObject("Camera");
    object.Add<Engine::Camera>();
    Camera = object.Add<CameraObject>();
  }
  // Runs after each test of this fixture, so a message logged in any of them fails that test.
  ~CameraTest() override { EXPECT_THAT(Logged, testing::IsEmpty()); }

  PvpCameraMonoSystem& OpenRig() {
    const auto copy = Application->Assets().Instantiate("Rig", nullptr);
    // Instantiate returns before the copy is there, so frames have to pass before GetResult is
    // read.
    Steps(2);
    return *copy.GetResult()->Find<PvpCameraMonoSystem>();
  }
  void Steps(int count) {
    while (count-- > 0) Step();
  }

  Ref<CameraObject> Camera;
};

TEST_F(CameraTest, FollowsOnlyTheAttachedSystemAndOutlivesIt) {
  PvpCameraMonoSystem &first = OpenRig(), &second = OpenRig();
  Camera->AttachSystem(&first);
  first.SetLocalPosition({1, 2, 3});
  EXPECT_EQ(Camera->Position(), (Vector3{1, 2, 3}));

  // The camera takes the place of the second rig, which is still at the origin, and (9, 9, 9) must
  // not reach it.
  Camera->AttachSystem(&second);
  first.SetLocalPosition({9, 9, 9});
  EXPECT_EQ(Camera->Position(), Vector3{});

  // Kept beyond the life of the rig. Once that is destroyed, Enable has to return false instead of
  // touching it.
  const Vector3Changer hand = second.PositionChanger();
  hand->SetValue({0, 5, 0});
  Camera->SetPosAndRot({7, 0, 0}, {});
  // Brings the camera from (7, 0, 0) back to where the attached rig holds it. With the rig gone,
  // the same call leads to the origin.
  Camera->ResetCameraPosition();
  EXPECT_EQ(Camera->Position(), (Vector3{0, 5, 0}));

  Engine::Destroy(second.Owner());
  Steps(2);
  EXPECT_FALSE(hand->Enable());
  Camera->ResetCameraPosition();
  EXPECT_EQ(Camera->Position(), Vector3{});
}

TEST_F(CameraTest, AFlightMovesTheCameraAndItsFieldOfViewEachForItsOwnTime) {
  PvpCameraMonoSystem& rig = OpenRig();
  auto& flights = *rig.Owner().Find<CameraScenariosMono>();
  EXPECT_EQ(Camera->Camera().FieldOfView, 60);

  rig.Owner().Find<CameraTransitionScenario>()->Play(*Camera, rig);
  flights.Play(CameraScenariosMono::ScenarioType::Raid);
  EXPECT_TRUE(flights.AnimationIsPlaying());
  // 16 frames are longer than the clip of 0.1 seconds, but shorter than the curve of 0.3. The
  // field of view is on its way from 40 to 70 and stands at 40 + 30 * 0.15 / 0.3 = 55, so one of
  // the frames adds no time to it.
  Steps(16);
  EXPECT_FALSE(flights.AnimationIsPlaying());
  EXPECT_EQ(Camera->Position().Y, 8);
  EXPECT_NEAR(Camera->Camera().FieldOfView, 55, 0.1);

  // Halts the field of view too, which would otherwise reach 70 during the next 30 frames. The
  // position goes back to 0.
  flights.Stop();
  Steps(30);
  EXPECT_EQ(Camera->Position().Y, 0);
  EXPECT_NEAR(Camera->Camera().FieldOfView, 55, 0.1);
}

TEST_F(CameraTest, ShakesAndMovesEndWhereTheyBegan) {
  PvpCameraMonoSystem& rig = OpenRig();
  const Vector3 rest{0, 3, 0};
  rig.SetLocalPosition(rest);
  // The object, the method that starts a movement, and the one called 15 frames later. A shake is
  // called again while the first still runs, and must not take the shaken place for its rest. The
  // move has ended by then and holds its place until ReturnPlay.
  const std::tuple<Engine::Object*, const char*, const char*> cases[] = {
      {rig.CameraHand.Get(), "ShakeCamera", "ShakeCamera"},
      {&rig.Owner(), "StartShake", "StartShake"},
      {&rig.Owner(), "Play", "ReturnPlay"}};
  for (const auto& [target, first, second] : cases) {
    Engine::MethodCall call;
    call.Method = first;
    Engine::Call(*target, call);
    Steps(15);
    EXPECT_GT(Distance(rig.LocalPosition(), rest), 0.01) << first;
    call.Method = second;
    Engine::Call(*target, call);
    // The shake rule still has a strength of 0.5 at its last key, so fading out isn't enough: the
    // end of the shake has to put the camera back.
    Steps(90);
    EXPECT_LT(Distance(rig.LocalPosition(), rest), 1e-5) << first;
  }
}

TEST_F(CameraTest, ATweenKeepsToItsCurveAndStopsWhereItIsCalledOff) {
  PvpCameraMonoSystem& rig = OpenRig();
  auto& tweener = *rig.Owner().Find<CameraTweener>();
  Camera->AttachSystem(&rig);
  // The curve climbs from -1 to 2, so it gives -0.7 at 0.1 and 1.7 at 0.9. Both are held to the
  // ends of the way, Z = 0 and Z = 5. At 0.5 it gives 0.5, the middle.
  for (const auto& [time, z] : {std::pair{0.1f, 0.0f}, {0.5f, 2.5f}, {0.9f, 5.0f}}) {
    tweener.ApplyState(rig, time);
    EXPECT_NEAR(Camera->Position().Z, z, 1e-4);
  }

  Framework::CancellationSource cancellation;
  const auto cancelled = tweener.PlayAsync(rig, cancellation.Token());
  // Half of the 0.1 seconds, and so half of the way. After the cancellation, the camera has to
  // stay there and not jump to either end.
  Steps(5);
  cancellation.Cancel();
  Steps(10);
  EXPECT_NEAR(Camera->Position().Z, 2.5, 0.01);

  tweener.Play(rig);
  Steps(12);
  EXPECT_NEAR(Camera->Owner().Rotation().ToEuler().Y, 90, 0.01);
}

TEST_F(CameraTest, ABlendOfLightTouchesOnlyItsGroupsAndReachesItsEnd) {
  auto& environment = AddObject("Graphics").Add<EnvironmentMonoSystem>();
  const Engine::RenderSettings& settings = Engine::RenderSettings::Current();
  const Color sky = settings.AmbientSky;
  LightingData from, to;
  // The fog is marked in "from" alone, which is enough to blend it. The environment lighting is
  // marked in "to" alone, and the sky has to stay as it was.
  from.IsCustomFog = to.IsCustomEnvironmentLighting = true;
  to.EndFog = 50;

  environment.Play(from, to, 0, {}, nullptr);
  EXPECT_FALSE(settings.HasFog);
  environment.Play(from, to, 0.05f, {}, nullptr);
  // 0.02 of 0.05 seconds on the way from 0 to 50 gives 20. The blend starts at "from" again,
  // although the call before has already reached the end.
  Steps(2);
  EXPECT_NEAR(settings.FogEnd, 20, 0.01);
  Steps(5);
  EXPECT_EQ(settings.FogEnd, 50);
  EXPECT_EQ(settings.AmbientSky, sky);
}

TEST(Lighting, RecordsAreMergedGroupByGroup) {
  LightingData first, second;
  first.IsCustomFog = second.IsCustomFog = first.IsCustomDirectionalLighting = second.IsCustomCookie = true;
  second.IsAdditionalCharacterLightNeeded = true;
  first.EndFog = first.DirectionalIntensity = 1;
  second.EndFog = second.DirectionalIntensity = second.UvRotation = 2;
  const auto summary = [](const LightingData& data) {
    return std::tuple(data.EndFog, data.DirectionalIntensity, data.IsCustomCookie, data.UvRotation,
                      data.IsAdditionalCharacterLightNeeded);
  };
  // MergeWith keeps the groups of the first record and fills in those that only the second marks:
  // the fog stays 1, the cookie comes over. CreateMergedLightingData lets the second win where
  // both mark a group, so the fog is 2, but takes over none that the first lacks.
  EXPECT_THAT(summary(first.MergeWith(second)), testing::FieldsAre(1, 1, true, 2, true));
  EXPECT_THAT(summary(SceneLightingSystem::CreateMergedLightingData(first, second)),
              testing::FieldsAre(2, 1, false, 0, false));
}

TEST(Grass, ShowsItsShareOfTheTuftsEachOnce) {
  Engine::Mesh tuft;
  // All corners have X = 0, so in the built mesh X tells which tuft a corner belongs to.
  tuft.Vertices = {{0, 0, 0}, {0, 1, 0}, {0, 0, 1}};
  tuft.Triangles = {0, 1, 2};
  GrassContainerMono area;
  for (float x = 0; x < 7; ++x) area.GrassContainers.push_back({{x, 0, 0}, {}, {1, 1, 1}});
  // Half of 7 tufts is 3.5, which gives 4. A share above 1 counts as 1. Three indices per tuft,
  // together with as many places as tufts, rule out that one is drawn twice.
  for (const auto& [share, count] : {std::pair{0.5f, 4u}, {0.0f, 0u}, {1.0f, 7u}, {3.0f, 7u}}) {
    area.Build(tuft, share);
    std::set<float> places;
    for (const int corner : area.ShownMesh()->Triangles) places.insert(area.ShownMesh()->Vertices.at(corner).X);
    EXPECT_EQ(places.size(), count);
    EXPECT_EQ(area.ShownMesh()->Triangles.size(), 3 * count);
  }
}

}  // namespace
}  // namespace Zendrik::Game
