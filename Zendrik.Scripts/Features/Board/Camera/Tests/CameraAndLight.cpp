/*
 * Plays the board through simulated pointer input and checks what the camera, light, weather,
 * grass, water and boss sound do. BoardCameraTest starts the game and supplies the drags and
 * look-ups. The tests then alternate between changing something, letting a number of frames pass
 * and comparing the scene with values noted earlier. Input and environment changes need those
 * frames to take effect, so the frame counts are part of what is tested. Checks of picture quality
 * read pixels from photographs instead.
 */
#include "Engine.Devices/Window/Photographer.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Input/Input.h"
#include "Engine/Interface/Rectangle.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Rendering/Shapes.h"
#include "LocalGame/RandomMoves.h"
#include "Orvane.AudioEngine/BaseAudioModel.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/Settings/DeviceQuality.h"
#include "Zendrik.Scripts/Features/Board/Camera/CameraSway.h"
#include "Zendrik.Scripts/Features/Board/Camera/FirstCombatShow.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"
#include "Zendrik.Scripts/Features/Board/Environment/EnvironmentController.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Interface/Blur/BlurController.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Play/Tests/GameTest.h"
#include "Zendrik.Scripts/World/Cameras/CameraRigs.h"
#include "Zendrik.Scripts/World/Characters/UserCharacterMono.h"
#include "Zendrik.Scripts/World/Environment/Grass.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {

// The constructor starts the game, so a test body begins with a running board. Root() and Camera()
// look their objects up at each call, which keeps them usable after a test has called Quit() and
// Start() again.
struct BoardCameraTest : GameTest {
  BoardCameraTest() { Start(); }

  PathSceneRoot& Root() { return *Get<PathSceneProvider>().Root(); }
  Engine::Camera& Camera() { return Get<CameraObject>().Camera(); }

  // Far to the right, and stays down.
  void DragFrom(Vector2 place) {
    // The pointer is placed before the press, because the place where a press begins decides
    // whether the camera may sway. The loop then makes 12 moves, from 0 to 220, with two frames
    // after each. A single jump would not resemble a finger.
    Engine::Input::MovePointer(place);
    Engine::Input::SetPressed(true);
    for (float x = 0; x < 240; x += 20) {
      Engine::Input::MovePointer(place + Vector2{x, 0});
      Player.Frames(2);
    }
    Player.Frames(30);
  }
  void Lift(int frames) {
    Engine::Input::SetPressed(false);
    Player.Frames(frames);
  }
  // Angles come back in the range from -180 to 180, so a small turn to the other side doesn't look
  // like a nearly full one: 355 becomes -5.
  float Yaw() { return std::remainder(Root().CameraSystem->SwayRotation().ToEuler().Y, 360.0f); }
  Vector2 Middle() { return Camera().PixelSize() / 2; }

  // The path's data must be written before the controller is called, since the update gets no time
  // or weather as arguments. Callers may drop the returned awaiter, and then several updates can
  // overlap.
  Awaiter<> SetEnvironment(Shared::TimeOfDay time, std::string weather) {
    User().CurrentPath().EnvironmentData.SetTimeOfDay(time);
    User().CurrentPath().EnvironmentData.SetWeatherId(std::move(weather));
    return Get<PathEnvironmentController>().UpdatePathEnvironment({});
  }
};

TEST_F(BoardCameraTest, AFingerSwaysTheCameraWithinItsLimitUntilItIsLiftedOrSomethingPlays) {
  const Vector3 rest = Camera().Owner().Position();
  const float limit = Root().CameraSwayMono->HorizontalAngle;
  DragFrom(Middle());
  Player.Frames(90);
  EXPECT_NEAR(Yaw(), limit, 0.05);
  // While the camera sways, the point it looks at stays in the middle of the picture: viewport
  // coordinates go from 0 to 1, so 0.5 is the centre.
  EXPECT_NEAR(Camera().WorldToViewportPoint(Root().CameraSystem->TargetFocusPosition()).X, 0.5, 1e-3);
  // The camera waits before it returns. It is still at the limit 50 frames after the finger is
  // lifted, and exactly home after 110.
  Lift(50);
  EXPECT_NEAR(Yaw(), limit, 0.05);
  Player.Frames(60);
  EXPECT_EQ(Camera().Owner().Position(), rest);

  // Too short for the camera to get home while it plays.
  DragFrom(Middle());
  // The finger is still down here, as DragFrom doesn't lift it. So it is the scenario that must
  // send the camera home, and the way home must go on after the scenario has ended.
  Get<ScenariosService>().Enqueue(std::make_shared<WaitTimeScenario>(0.1f, true));
  Player.Frames(45);
  EXPECT_EQ(Camera().Owner().Position(), rest);
}

TEST_F(BoardCameraTest, NothingSwaysFromAButtonUnderTheTutorialsLockOrBehindABlur) {
  const Engine::Rect button = Player.Wait("BetButton").Rectangle()->ScreenArea();
  DragFrom((button.Min + button.Max) / 2);
  EXPECT_EQ(Yaw(), 0);
  // Without lifting, the next DragFrom would continue this press instead of beginning a new one.
  Lift(2);

  UiBlockController::Instance().BlockUi();
  DragFrom(Middle());
  UiBlockController::Instance().UnlockUi();
  EXPECT_EQ(Yaw(), 0);
  Lift(2);

  auto& blur = Get<BlurBackgroundService>();
  BlurDemand screen(Get<BlurController>());
  Forget(screen.DemandBlur());
  Player.WaitUntil([&] { return blur.State().Value() == BlurState::Shown; }, "the blur");
  DragFrom(Middle());
  EXPECT_EQ(Yaw(), 0);
  Lift(2);
  screen.WithdrawBlur();
  Player.WaitUntil([&] { return blur.State().Value() == BlurState::Hidden; }, "no blur");
  // The same drag now has to work. Otherwise the zeros above could also come from a drag that
  // never reaches the camera.
  DragFrom(Middle());
  EXPECT_GT(Yaw(), 1);
}

TEST_F(BoardCameraTest, TheShowOfANewEnemyLeavesTheBoardAsItFoundItHoweverItEnds) {
  const auto look = [&] {
    // std::tuple stores copies here, so `before` keeps the old values while the scene changes.
    return std::tuple(Camera().Owner().Position(), Camera().FieldOfView, Camera().Background, Engine::Time::Scale(),
                      Engine::Light::Sun()->Color, Engine::Light::Sun()->Intensity,
                      Engine::RenderSettings::Current().FogEnd, Engine::RenderSettings::Current().AmbientSky);
  };
  const auto before = look();
  FirstShowingCombatScenario& show = *Root().ZombieFirstCombatAnimation;
  const auto play = [&] { show.PlayMove(*Root().Character, {}); };
  const std::pair<const char*, std::function<void()>> endings[] = {
      {"by itself", [] {}},
      {"begun anew", play},
      {"the camera is back before the time is",
       [&] {
         // These changes stay in `show`, so the ending after this one also plays with the
         // shortened curves. The camera's curves now end at 0.9, while CurveTimeSlowMotion keeps
         // its length.
         show.CurveMoveToTarget.Keys = {{0.7f, 1}, {0.9f, 0}};
         show.CurveCameraMove = show.CurveMoveToTarget;
         for (Curve* curve : {&show.CurveFOV, &show.CurveLightIntensity, &show.CurveColor}) curve->Keys.resize(1);
       }},
      {"hidden", [&] { show.Owner().SetActive(false); }}};
  for (const auto& [name, end] : endings) {
    SCOPED_TRACE(name);
    play();
    Player.Frames(28);
    // These three checks prove that the show is really under way before `end` interferes. Without
    // them, a show that changes nothing would pass the comparison with `before`.
    EXPECT_LT(Engine::Time::Scale(), 0.6);
    EXPECT_GT(Distance(Camera().Owner().Position(), std::get<0>(before)), 2);
    EXPECT_LT(Engine::RenderSettings::Current().FogEnd, 30);
    end();
    Player.Frames(120);
    EXPECT_EQ(look(), before);
  }
}

TEST_F(BoardCameraTest, LightAndWeatherFollowThePathAndTheLastUpdateCounts) {
  using enum Shared::TimeOfDay;
  const auto& weathers = Root().WeatherRoot->Children();
  const Color morning = Camera().Background;
  EXPECT_TRUE(weathers.empty());

  // No frame passes between these three calls, so a later update starts while earlier ones may
  // still be loading. One "Rain" must remain, neither a leftover of "dust" nor a second copy from
  // the repeated call.
  Forget(SetEnvironment(Evening, "dust"));
  Forget(SetEnvironment(Night, "rain"));
  Forget(SetEnvironment(Night, "rain"));
  Player.Frames(20);
  ASSERT_EQ(weathers.size(), 1u);
  const Ref<Engine::Object> rain = *weathers[0];
  EXPECT_EQ(rain->Name(), "Rain");
  EXPECT_FALSE(rain->FindInChildren<Engine::ParticleSystem>()->Particles.empty());
  EXPECT_NE(Camera().Background, morning);
  EXPECT_EQ(Camera().Background, Engine::RenderSettings::Current().FogColor);

  Forget(SetEnvironment(Morning, "rain"));
  Player.Frames(5);
  // A new time of day with the same weather must keep the existing object, not replace it.
  EXPECT_TRUE(rain);
  EXPECT_EQ(Camera().Background, morning);

  Forget(SetEnvironment(Morning, "nothing"));
  Player.Frames(5);
  EXPECT_TRUE(weathers.empty());

  Player.ExpectsErrors = true;
  Forget(SetEnvironment(Morning, "frogs"));
  Player.Frames(5);
  EXPECT_THAT(Player.Errors, testing::Contains(testing::HasSubstr("Not found description for weather 'frogs'")));
}

TEST_F(BoardCameraTest, GrassAndReflectionsFollowTheQuality) {
  Engine::Photographer photographer;
  const GrassContainerMono& grass = *Root().Owner().FindInChildren<GrassContainerMono>();
  // A red box above a river, and no land to hide them.
  Root().RootObjects[0]->SetActive(false);
  const auto river = Engine::Assets::Current().Instantiate("River", &Root().GraphicsRoot());
  // Gives the instantiation time to finish, because GetResult() is called on it below.
  Player.Frames(2);
  const Vector3 ahead = Root().CameraSystem->RootPosition() * Vector3{1, 0, 1} + Vector3{0, 0, 8};
  river.GetResult()->SetPosition(ahead);
  Engine::Object& box = Root().GraphicsRoot().AddChild("Box");
  box.SetPosition(ahead + Vector3{-4.2f, 1, 1.2f});
  box.Add<Engine::Shapes::Box>().Color = {1, 0, 0, 1};
  // The river lies at height 0, so the reflection of a box at height 1 appears where a box at
  // height -1 would be.
  const Vector3 mirrored = box.Position() * Vector3{1, -1, 1};

  using enum QualityTier;
  // The order matters: after UltraLow has removed the grass, High has to bring it back.
  for (const auto& [tier, hasGrass, reflects] :
       {std::tuple{UltraHigh, true, true}, {UltraLow, false, false}, {High, true, false}, {Medium, true, false}}) {
    SCOPED_TRACE(static_cast<int>(tier));
    Get<DeviceQualitySettingModel>().SetQuality(tier);
    EXPECT_EQ(!grass.ShownMesh()->Triangles.empty(), hasGrass);
    const Engine::Picture picture = photographer.Take();
    const Vector3 place = Camera().WorldToScreenPoint(mirrored);
    const Engine::Color32 water = picture.At({place.X, place.Y});
    EXPECT_EQ(water.R > water.G * 0.8, reflects);
  }
}

TEST_F(BoardCameraTest, TheLowestQualityDrawsTheWorldWithAQuarterOfThePixels) {
  Engine::Photographer photographer;
  // Sums how much the green of a pixel differs from the trend of its two neighbours. An even slope
  // such as 10, 20, 30 adds 0, while a fine detail such as 10, 30, 10 adds 40. Enlarged pixels
  // have less of such detail.
  const auto sharpness = [&](QualityTier tier) {
    Get<DeviceQualitySettingModel>().SetQuality(tier);
    const Engine::Picture picture = photographer.Take();
    int sum = 0;
    // Trees and meadow, where nothing of the HUD lies.
    for (float y = 400; y < 600; ++y) {
      for (float x = 1; x < 120; ++x)
        sum += std::abs(picture.At({x - 1, y}).G - 2 * picture.At({x, y}).G + picture.At({x + 1, y}).G);
    }
    return sum;
  };
  // In whole numbers, this demands that the lowest quality has less than three quarters of the
  // sharpness of the highest.
  EXPECT_LT(sharpness(QualityTier::UltraLow) * 4, sharpness(QualityTier::UltraHigh) * 3);
}

TEST_F(BoardCameraTest, ABossAheadIsHeard) {
  const auto isHeard = [&] {
    const auto sources = Get<AudioManager>().Model()->Pool->Owner().FindAllInChildren<Engine::AudioSource>();
    return std::ranges::any_of(sources,
                               [](auto* one) { return one->IsPlaying() && one->Loops && one->SpatialBlend > 0; });
  };
  EXPECT_FALSE(isHeard());

  // The moves are made directly on the server's user while the game is closed, so the board is
  // built at the new place by the next Start().
  Quit();
  LocalGame::RandomMoves moves(1, LocalGame::RandomMoves::Bets::Lowest);
  // Both conditions must be met to stop: at tile_index 46 with a step of 2, the loop still goes
  // on.
  while (ServerUser().GetCounter("tile_index").Amount() < 46 || ServerUser().GetCounter("step").Amount() > 0) {
    moves.Choose(ServerUser())->Make(ServerUser());
  }
  Start();
  Player.WaitUntil(isHeard, "the boss");
  EXPECT_EQ(Get<AudioManager>().Model()->Listener->Owner().Position(), Camera().Owner().Position());

  // Marks the tiles of the current chunks as passed, after which the boss's looping sound must
  // stop, although the player hasn't moved.
  for (const ChunkView* chunk : Get<PathViewManager>().CurrentChunkViews()) {
    for (const TileViewPtr& tile : chunk->GetTiles()) tile->SetPass(true);
  }
  Player.Frames(10);
  EXPECT_FALSE(isHeard());
}

}  // namespace
}  // namespace Zendrik::Game
