/*
 * Tests three components on objects from JSON files: a character that walks along a spline when
 * tapped, one that is moved over tiles by a throw, and a panel that shows and changes the
 * rendering settings. Open instantiates the object that a test needs. The test then acts as the
 * player would, by a tap, a throw or a changed control, and steps frames of 0.01 seconds where
 * something moves. Speeds and times in the JSON are chosen so that few frames are enough.
 */
#include <gmock/gmock.h>

#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Quality.h"
#include "Engine/Tests/ContentTest.h"
#include "Zendrik.Scripts/World/Development/SRPProfiler.h"
#include "Zendrik.Scripts/World/Development/TempInputController.h"
#include "Zendrik.Scripts/World/Npc/NPCMovement.h"

namespace Zendrik::Game {
namespace {

using Engine::Object;
using Engine::Vector3;

struct SceneComponentsTest : Engine::ContentTest {
  SceneComponentsTest()
      : ContentTest({{"Yard.json", R"({
                "SplineContainer": { "Splines": [{ "Knots": [[[0, 0, 0]], [[0, 0.3, 0.4]]] }] },
                "NPCMovement": { "SplineContainer": "#Yard", "MovingNpcTransform": "#Npc", "Speed": 20,
                                 "NpcClickHandler": "#Npc", "Animator": "#Npc" },
                "children": [{ "name": "Npc", "NpcClickHandlerMono": {}, "Animator": {} }] })"},
                     {"Board.json", R"({
                "TempInputController": { "CharacterTransform": "#Hero", "CharacterAnimator": "#Hero",
                                         "StartMoveTrigger": "Go", "StopMoveTrigger": "Stop",
                                         "MoveBetweenTileTime": 0.02 },
                "children": [{ "name": "Hero", "Animator": {} }] })"},
                     {"Panel.json", R"({
                "SRPProfiler": {
                  "renderScale": "#a", "shadowDistance": "#b", "maxAdditionalLightsCount": "#c", "fsrSharpness": "#d",
                  "textRenderScale": "#a", "textshadowDistance": "#b", "textMaxAdditionalLightsCount": "#c",
                  "textFsrSharpness": "#d", "srp": "#e", "opaque": "#f", "depth": "#g", "dynamic": "#h", "hdr": "#i",
                  "overrideSharpness": "#j", "enclosingSphere": "#k", "msaa": "#a", "shadowCascadeCount": "#b",
                  "syncCount": "#c", "upscalingFilter": "#d", "quality": "#e", "render": "#f" },
                "children": [
                  { "name": "a", "Slider": { "Max": 200 }, "Text": {}, "Dropdown": {} },
                  { "name": "b", "Slider": { "Max": 200 }, "Text": {}, "Dropdown": {} },
                  { "name": "c", "Slider": { "Max": 200 }, "Text": {}, "Dropdown": {} },
                  { "name": "d", "Slider": { "Max": 200 }, "Text": {}, "Dropdown": {} },
                  { "name": "e", "Toggle": {}, "Dropdown": {} }, { "name": "f", "Toggle": {}, "Dropdown": {} },
                  { "name": "g", "Toggle": {} }, { "name": "h", "Toggle": {} }, { "name": "i", "Toggle": {} },
                  { "name": "j", "Toggle": {} }, { "name": "k", "Toggle": {} }] })"}}) {}

  Object& Open(std::string_view key) {
    const Framework::Awaiter<Object*> copy = Application->Assets().Instantiate(key, nullptr);
    // One frame isn't taken to be enough: the copy is read after two, when its components can be
    // used.
    Step();
    Step();
    return *copy.GetResult();
  }
};

TEST_F(SceneComponentsTest, ATappedCharacterWalksOnce) {
  Object& npc = *Open("Yard").FindChild("Npc");
  const auto tap = [&] { npc.Find<NpcClickHandlerMono>()->OnClick.Raise(); };
  EXPECT_FALSE(npc.Find<Engine::Animator>()->GetBool("Movement"));
  tap();  // 0.2 in each frame of a way of 0.5
  // Must neither start a second walk nor move the character further. The first tap has already
  // taken it 0.2 along the way, which is 0.4 of (0, 0.3, 0.4).
  tap();
  EXPECT_TRUE(npc.Find<Engine::Animator>()->GetBool("Movement"));
  EXPECT_LT(Distance(npc.Position(), Vector3(0, 0.12f, 0.16f)), 0.01f);
  // The way climbs, but the character must not lean back to follow it.
  EXPECT_LT(Distance(npc.Rotation() * Vector3(0, 0, 1), Vector3(0, 0, 1)), 0.01f) << "it stays upright";
  Step();
  Step();
  // Two more frames make 0.6, past the end at 0.5. The character stands at the end for this frame
  // and is hidden in the next.
  EXPECT_TRUE(npc.IsActive());
  Step();
  EXPECT_FALSE(npc.IsActive());
  npc.SetActive(true);
  // The walk has been used up, so a tap on the character that was shown again must not hide it
  // once more.
  tap();
  Step();
  EXPECT_TRUE(npc.IsActive());
}

TEST_F(SceneComponentsTest, AThrowMovesTheCharacterFromTileToTile) {
  Object& board = Open("Board");
  const Object& hero = *board.FindChild("Hero");
  const auto& animator = *hero.Find<Engine::Animator>();
  auto& controller = *board.Find<TempInputController>();
  // There are no tiles yet, so there is none to go to.
  EXPECT_THROW(controller.MoveCharacter(), Framework::IndexError);
  std::vector<Vector3> tiles;
  // Enough for two throws of 6 from tile 0, the second of which may reach tile 12.
  for (int i = 0; i < 13; ++i) tiles.push_back({static_cast<float>(i), 0, 0});
  controller.SetTilesArray(tiles);

  controller.MoveCharacter();
  // Has no effect during the first move. If it had, the character could be ahead of 0.5 after one
  // frame, or need more than 12 frames.
  controller.MoveCharacter();
  EXPECT_TRUE(animator.GetBool("Go"));
  Step();
  EXPECT_EQ(hero.Position(), Vector3(0.5f, 0, 0));
  // Starts at 1 for the step above. A tile takes 0.02 seconds, so two frames. The number thrown
  // isn't known here, but from 1 to 6 tiles give an even count of frames from 2 to 12, and half
  // the count is the tile reached.
  int frames = 1;
  for (; !animator.GetBool("Stop"); ++frames) Step();
  EXPECT_EQ(frames % 2, 0);
  EXPECT_GE(frames, 2);
  EXPECT_LE(frames, 12);
  EXPECT_EQ(hero.Position(), tiles.at(static_cast<std::size_t>(frames) / 2));
  controller.MoveCharacter();
  Step();
  EXPECT_EQ(hero.Position().X, static_cast<float>(frames) / 2 + 0.5f) << "it goes on from there";
}

TEST_F(SceneComponentsTest, ThePanelShowsAndWritesSettings) {
  auto& camera = AddObject("camera").Add<Engine::Camera>();
  Engine::RenderPipelineSettings& settings = Engine::Quality::Pipeline();
  // Set before the panel opens, because the panel takes its first values from here. The values are
  // picked so that a control left at its default would be noticed.
  settings = {.RenderScale = 0.75f, .SampleCount = 4, .ShadowCascadeCount = 2, .MaxAdditionalLights = 3};
  const Engine::RenderPipelineSettings before = settings;
  Object& panel = Open("Panel");
  // The empty first argument carries the type, as a lambda with a template parameter can't be
  // called with the type in angle brackets. The type is needed because one object holds several
  // controls, such as the slider, text and dropdown of "a".
  const auto control = [&]<class T>(std::type_identity<T>, const char* name) -> T& {
    return *panel.FindChild(name)->Find<T>();
  };
  const std::type_identity<Engine::Slider> slider;
  const std::type_identity<Engine::Dropdown> dropdown;
  const std::type_identity<Engine::Text> text;
  EXPECT_EQ(settings, before) << "showing the settings writes none of them";
  EXPECT_EQ(control(slider, "a").Value(), 0.75f);
  EXPECT_EQ(control(text, "a").Value(), "0.75");
  EXPECT_EQ(control(text, "c").Value(), "3");
  // The entries for the samples are powers of two, so 4 samples are entry 2, and entry 3 below
  // gives 8. Those for the cascades count from 1, so 2 cascades are entry 1, and entry 3 gives 4.
  EXPECT_EQ(control(dropdown, "a").Value(), 2);
  EXPECT_EQ(control(dropdown, "b").Value(), 1);

  // The text shows the value of the slider as it is, while the setting is a whole number and drops
  // the fraction: 5.75 becomes 5.
  control(slider, "c").SetValue(5.75f);
  control(dropdown, "a").SetValue(3);
  control(dropdown, "b").SetValue(3);
  // The dropdown of "f" chooses the renderer of the camera. The toggle on the same object is for
  // the opaque texture, so the two must not be mixed up.
  control(dropdown, "f").SetValue(1);
  control(std::type_identity<Engine::Toggle>(), "f").SetValue(true);
  EXPECT_EQ(control(text, "c").Value(), "5.75");
  EXPECT_EQ(settings.MaxAdditionalLights, 5);
  EXPECT_EQ(settings.SampleCount, 8);
  EXPECT_EQ(settings.ShadowCascadeCount, 4);
  EXPECT_TRUE(settings.HasOpaqueTexture);
  EXPECT_EQ(camera.Renderer, 1);
}

}  // namespace
}  // namespace Zendrik::Game
