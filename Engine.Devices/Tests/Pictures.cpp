/*
 * Draws one scene on the real graphics device and judges the result by the colours of single
 * pixels. The fixture opens the scene and lets some frames pass before a test begins. The tests
 * then add or change objects, wait for what loads in the background, and take a picture. They find
 * the pixels to look at by projecting world points through the main camera or by asking an
 * interface object for its area on the screen, with y counted from the bottom. Where an exact
 * colour is hard to foretell, they allow a tolerance or compare two pictures of the same test.
 */
#include <GLES3/gl3.h>
#include <gmock/gmock.h>

#include <algorithm>

#include "Engine.Devices/Window/Photographer.h"
#include "Engine/Application/Application.h"
#include "Engine/Application/Screen.h"
#include "Engine/Content/Palette.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/GraphicRaycaster.h"
#include "Engine/Interface/Image.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Engine/Play/Player.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Quality.h"
#include "Engine/Rendering/RenderTexture.h"
#include "Engine/Tests/TemporaryFolder.h"

namespace Engine {
namespace {

// The largest difference in one channel, not the sum, and without alpha. For #8FC773 and #8BC97B
// the channels differ by 4, 2 and 8, which gives 8.
int Difference(Color32 a, Color32 b) {
  return std::max({std::abs(a.R - b.R), std::abs(a.G - b.G), std::abs(a.B - b.B)});
}

// The tolerance is inclusive. The listener writes the colour that was found as hex, so that a
// failed expectation can be compared with the text at a glance.
MATCHER_P2(IsAbout, text, tolerance, "") {
  *result_listener << fmt::format("#{:02X}{:02X}{:02X}", arg.R, arg.G, arg.B);
  return Difference(arg, Color32::Of(*ParseColor(text))) <= tolerance;
}

// Goes in steps of one pixel from Min, and Max is excluded: from 10.5 to 12.5 it looks at 10.5 and
// 11.5. An empty area gives 0.
int CountPixels(const Picture& picture, const Rect& area, const testing::Matcher<Color32>& matcher) {
  int count = 0;
  for (float y = area.Min.Y; y < area.Max.Y; ++y) {
    for (float x = area.Min.X; x < area.Max.X; ++x) count += matcher.Matches(picture.At({x, y}));
  }
  return count;
}

// Asks for the names 1 to 999 one by one, which needs a current context. The total includes
// whatever else the device holds, so a test should compare two counts.
int CountTexturesOnDevice() {
  int count = 0;
  for (GLuint name = 1; name < 1000; ++name) count += glIsTexture(name);
  return count;
}

// To look at it: tools/picture Meadow Gifts meadow.png --content Engine.Devices/Tests/Content
class Meadow : public testing::Test {
 protected:
  Meadow() {
    Game.Assets().OpenScene("Meadow");
    // The objects get 30 frames of life before any test looks at them. One test takes the last
    // particle of the Sparks, so by then at least one must exist.
    Me.Run("wait Walker\nframes 30");
  }

  // Depth is dropped, so a point that is hidden or behind the camera also gets a place. The camera
  // must still stand as it did for the picture that is looked up.
  static Vector2 OnScreen(const Vector3& point) {
    const Vector3 seen = Camera::Main()->WorldToScreenPoint(point);
    return {seen.X, seen.Y};
  }
  Rect AreaOf(std::string_view name) { return Me.Wait(name).Rectangle()->ScreenArea(); }

  // The order of these members matters: the application gets the path of the folder, so the folder
  // must be made before it and removed after it.
  TemporaryFolder Data;
  Application Game{{Data, "Engine.Devices/Tests/Content"}};
  Photographer Lens;
  Player Me;
};

TEST_F(Meadow, TheWorldIsDrawnWhereTheCameraSaysInItsLightAndFog) {
  const Picture picture = Lens.Take();
  const auto at = [&](const Vector3& point) { return picture.At(OnScreen(point)); };
  EXPECT_THAT(picture.At({270, 950}), IsAbout("#9AD8F5", 1)) << "the sky";
  EXPECT_THAT(at({0, 0, -4}), IsAbout("#8FC773", 8)) << "what faces the sun has its own colour";
  EXPECT_THAT(at({4, 0, 60}), IsAbout("#9AD8F5", 1)) << "far ground is all fog";
  // The expected colour is the mean of lawn and fog: from #8FC773 and #9AD8F5, red is (143 + 154)
  // / 2, about 0x94, green (199 + 216) / 2, about 0xD0, and blue (115 + 245) / 2 = 0xB4.
  EXPECT_THAT(at({4, 0, 21}), IsAbout("#94D0B4", 10)) << "and half of it on the way";
  EXPECT_LT(at({2.2f, 0, 2.6f}).G, 170) << "a shadow";

  // The points on the house are given in its own coordinates, so these expectations do not depend
  // on where the scene places it.
  const Matrix house = Me.Wait("House").ToWorld();
  EXPECT_GT(at(house.Point({0, 0.5f, -1})).R, at(house.Point({1, 0.5f, 0})).R + 40) << "the wall towards the sun";
  EXPECT_THAT(at(house.Point({0, 1.7f, -1.2f})), IsAbout("#DC4C4C", 20)) << "the roof hides the walls behind it";
  // Mirroring reverses the winding of triangles. If culling did not allow for that, one would see
  // the inner side of the far leaves, in another shade than the tree beside it.
  EXPECT_LE(Difference(at({0.3f, 1.1f, 8.5f}), at({2.3f, 1.1f, 2.5f})), 20) << "a mirrored tree is not inside out";
  EXPECT_THAT(at({-2, 1.1f, -1.5f}), IsAbout("#4763BA", 10)) << "blue glass over the lawn";

  EXPECT_THAT(at({-1.2f, 0.5f, -4}), IsAbout("#FF5117", 25)) << "the apple";
  EXPECT_THAT(at({-1.67f, 0.2f, -4.2f}), IsAbout("#8FC773", 8)) << "the corner of its quad";
  EXPECT_GT(CountPixels(picture, AreaOf("Sign"), IsAbout("#FFFFFF", 10)), 100) << "words in the world";
  EXPECT_THAT(at(Me.Wait("Sparks").Find<ParticleSystem>()->Particles.back().Position), IsAbout("#E6B437", 30));

  // This is a fixed point in the world, computed before the leg moves on. Green is 0x2A = 42 while
  // the leg covers it and must exceed 120 once the leg has left.
  const Vector3 foot = Me.Wait("LeftLeg").ToWorld().Point({0, -0.7f, 0});
  EXPECT_THAT(at(foot), IsAbout("#1F2A44", 20));
  Me.Frames(8);
  EXPECT_GT(Lens.Take().At(OnScreen(foot)).G, 120) << "the leg has swung on";
}

TEST_F(Meadow, APopupStandsSharpBeforeTheBlurredWorld) {
  const Picture sharp = Lens.Take();
  // The capture is not ready at once. Frames have to pass before its texture can be shown, hence
  // the wait.
  const std::unique_ptr<RenderTexture> frozen = Graphics::Current().Capture(1.25f);
  Me.WaitUntil([&] { return frozen->IsReady; }, "the capture");

  // The frozen frame on a quad that fills the view, in place of the world.
  Camera& camera = *Camera::Main();
  const int layer = LayerNumber("Frozen");
  // With only this layer left in the mask, the camera skips the world's own objects, and what the
  // picture shows comes from the quad.
  camera.CullingMask = {1u << layer};
  const auto shader = std::make_unique<Shader>();
  // The quad stands 100 away, where the fog would cover it completely: the ground at 60 is already
  // all fog. Light would change its colours too.
  shader->IsLit = shader->HasFog = false;
  Material material;
  material.Shader = *shader;
  material.SetTexture("_MainTexture", frozen.get());
  const auto corner = [&](float x, float y) { return camera.ViewportToWorldPoint({x, y, 100}); };
  // The axes are the full width and height of the view at that depth, and the origin is its
  // centre. A quad of side 1 around its centre thus ends exactly at the corners: the centre minus
  // half of both axes is corner(0, 0).
  const Matrix quad(corner(1, 0) - corner(0, 0), corner(0, 1) - corner(0, 0), camera.Owner().ToWorld().Z,
                    corner(0.5f, 0.5f));
  const auto take = [&] {
    Graphics::Current().DrawMesh(Mesh::Of(Shape::Quad), quad, &material, layer);
    return Lens.Take();
  };

  const Picture blurred = take();
  // Measures blur as the largest jump between neighbours in one row. The picture is 540 wide, so x
  // ends at 538 and x + 1 at the last column. A sharp edge jumps at once, a blurred one spreads
  // over many pixels.
  const auto steepestStep = [](const Picture& picture) {
    int steepest = 0;
    for (float x = 0; x < 539; ++x)
      steepest = std::max(steepest, Difference(picture.At({x, 600}), picture.At({x + 1, 600})));
    return steepest;
  };
  EXPECT_GT(steepestStep(sharp), 50);
  EXPECT_LT(steepestStep(blurred), 12);
  // One place is near the top and one near the bottom, so a picture that is upside down would show
  // the sky where the ground belongs.
  for (const Vector2 place : {Vector2{270, 950}, Vector2{270, 20}, OnScreen({-2.4f, 1.7f, 2.9f})}) {
    EXPECT_LE(Difference(blurred.At(place), sharp.At(place)), 30) << "it is the same picture, the right way up";
  }

  Object& canvas = Game.World().FirstScene().Add("Canvas");
  canvas.Add<Canvas>();
  canvas.Add<GraphicRaycaster>();
  Framework::Forget(Game.Assets().Instantiate("Gifts", &canvas));
  Me.Wait("Gifts");
  const Picture popup = take();
  const Rect panel = AreaOf("Gifts"), title = AreaOf("Title"), list = AreaOf("List");
  EXPECT_THAT(popup.At(panel.At({0.1f, 0.05f})), IsAbout("#1F2A44", 1));
  // Exact equality shows that the panel draws nothing at all there, not even a faint edge.
  EXPECT_EQ(popup.At(panel.Min + Vector2{1, 1}), blurred.At(panel.Min + Vector2{1, 1})) << "a round corner";
  EXPECT_THAT(popup.At(AreaOf("Claim").At({0.1f, 0.5f})), IsAbout("#4CC94F", 1));
  // The title is split at half its height. As y grows upwards, the first area is the upper line
  // and the second the lower one.
  EXPECT_GT(CountPixels(popup, {title.At({0, 0.5f}), title.Max}, IsAbout("#FFFFFF", 20)), 500) << "one line";
  EXPECT_GT(CountPixels(popup, {title.Min, title.At({1, 0.5f})}, IsAbout("#FFFFFF", 20)), 500) << "and the other";
  EXPECT_GT(popup.At(AreaOf("A/Icon").Center()).B, 200) << "a gem";
  // This is on the lower edge of the list. Two pixels above it a row is seen, two pixels below it
  // only the panel, though the rows go on.
  const Vector2 inLastRow = list.At({0.9f, 0});
  EXPECT_THAT(popup.At(inLastRow + Vector2{0, 2}), IsAbout("#2E3D61", 1));
  EXPECT_THAT(popup.At(inLastRow - Vector2{0, 2}), IsAbout("#1F2A44", 1)) << "the list is cut at its edge";

  // Kept from before the drag, because the icon moves with the list and its area would then be
  // elsewhere.
  const Vector2 firstGem = AreaOf("A/Icon").Center();
  Me.Run("drag List 0 900\nframes 60");
  const Picture scrolled = take();
  EXPECT_GT(scrolled.At(AreaOf("H/Icon").Center()).B, 200) << "the last row has come in";
  EXPECT_NE(scrolled.At(firstGem), popup.At(firstGem));

  scrolled.SaveAsPng(Data / "popup.png");
  Texture saved;
  ASSERT_TRUE(saved.ReadBytes(ReadWholeFile(Data / "popup.png")));
  EXPECT_EQ(saved.Size, Screen::Size);
  // The file begins with its top row, while At counts from the bottom, so the first pixel saved is
  // the one at y = 959. Index 2 is its blue.
  EXPECT_EQ(saved.Pixels[2], scrolled.At({0, 959}).B);
  EXPECT_THROW(scrolled.SaveAsPng(Data / "no folder" / "popup.png"), Framework::Error);
}

TEST_F(Meadow, ImagesShowASecondCameraRepeatAndFillRound) {
  Object& canvas = Game.World().FirstScene().Add("Canvas");
  canvas.Add<Canvas>();
  Object& monitor = canvas.AddChild("Monitor");
  Rectangle::Of(monitor).SetPlace("top-left 400x400");
  Framework::Forget(Game.Assets().Instantiate("Clock", &canvas));
  Me.Wait("Clock");

  // It looks at the horizon, along a black line that stands in its right half.
  RenderTexture view({100, 100});
  Object& eye = Game.World().FirstScene().Add("Eye");
  eye.SetPosition({50, 1, 0});
  eye.Add<Camera>().Target = view;
  eye.Find<Camera>()->Background = {1, 1, 1, 1};
  auto& line = eye.Add<LineRenderer>();
  // The line is 1 to the right of the eye at a distance of 3, and reaches from 1 below it to 1
  // above. It should appear at about 0.79 of the monitor's width.
  line.Points = {{51, 0, 3}, {51, 2, 3}};
  line.Width = 0.4f;
  line.Color = {0, 0, 0, 1};
  monitor.Add<RawImage>().SetTexture(view);

  const auto at = [&](const Picture& picture, std::string_view name, Vector2 share) {
    return picture.At(AreaOf(name).At(share));
  };
  const Picture once = Lens.Take();
  EXPECT_THAT(at(once, "Monitor", {0.2f, 0.9f}), IsAbout("#FFFFFF", 1));
  EXPECT_THAT(at(once, "Monitor", {0.2f, 0.1f}), IsAbout("#8FC773", 8));
  EXPECT_THAT(at(once, "Monitor", {0.79f, 0.6f}), IsAbout("#000000", 1));
  // Clockwise from the top of a square, these three places lie at about 97, 122 and 346 degrees.
  // The filled sector includes the first and leaves out the others.
  EXPECT_THAT(at(once, "Clock", {0.9f, 0.45f}), IsAbout("#FF0000", 1));
  EXPECT_THAT(at(once, "Clock", {0.9f, 0.25f}), testing::Not(IsAbout("#FF0000", 1)));
  EXPECT_THAT(at(once, "Clock", {0.4f, 0.9f}), testing::Not(IsAbout("#FF0000", 1)));

  monitor.Find<RawImage>()->SetUvRect({{-0.5f, 0}, {1.5f, 2}});
  const Picture repeated = Lens.Take();
  // The picture is shown twice in each direction. A share of 0.145 reads u = -0.5 + 2 * 0.145 =
  // -0.21, which wraps to 0.79, where the line is; 0.645 reads 0.79 directly. Heights 0.8 and 0.3
  // both read v = 0.6. A quarter further on, u is 0.29, beside the line.
  for (const Vector2 share : {Vector2{0.145f, 0.8f}, {0.645f, 0.8f}, {0.145f, 0.3f}, {0.645f, 0.3f}}) {
    EXPECT_THAT(at(repeated, "Monitor", share), IsAbout("#000000", 1));
    EXPECT_THAT(at(repeated, "Monitor", share + Vector2{0.25f, 0}), IsAbout("#FFFFFF", 1));
  }
}

TEST_F(Meadow, TheCornersAroundAHoleReachItsEdgesAlsoBetweenTwoPixels) {
  Object& hole = Game.World().FirstScene().Add("Canvas").AddChild("Hole");
  hole.Parent()->Add<Canvas>();
  hole.Add<Image>().SetSprite(*Sprite::Named("hole:44"));
  hole.Find<Image>()->SetColor({0, 0, 0, 1});
  for (const float shift : {0.f, 0.3f, 0.6f, 0.9f}) {
    Rectangle::Of(hole).SetPlace(fmt::format("200x200 at {0},{0}", shift));
    const Picture picture = Lens.Take();
    const Vector2 corner = AreaOf("Hole").Min;
    // A pixel is covered if its centre is. For a corner at 10.3, pixel 10 with its centre at 10.5
    // is the first; for 10.6 it is pixel 11. Rounding gives both.
    const Vector2 firstPixel{std::round(corner.X), std::round(corner.Y)};
    EXPECT_THAT(picture.At(firstPixel), IsAbout("#000000", 1)) << shift;
  }
}

TEST_F(Meadow, AMaterialSaysHowAnImageMeetsWhatIsBehindIt) {
  using enum BlendMode;
  // The ground is 0.5 in each channel and the image is green with alpha 0.5. Row one gives green
  // 0.5 * 1 + 0.5 * 0.5 = 0.75, or 0xC0. Row two adds up to 1.5, cut to 0xFF. Row three expects
  // the image faded towards white by its alpha, (0.5, 1, 0.5), times the ground. In row four green
  // has become a grey of 0.59, and 0.59 * 0.5 + 0.25 is about 0x8B.
  const struct {
    BlendMode Own, Behind;
    float Greyness;
    const char* Seen;
  } looks[] = {{SourceAlpha, OneMinusSourceAlpha, 0, "#40C040"},
               {One, One, 0, "#80FF80"},
               {DestinationColor, Zero, 0, "#408040"},
               {SourceAlpha, OneMinusSourceAlpha, 1, "#8B8B8B"}};
  Object& canvas = Game.World().FirstScene().Add("Canvas");
  canvas.Add<Canvas>();
  Object& ground = canvas.AddChild("Ground");
  Rectangle::Of(ground).SetPlace("top 800x200");
  ground.Add<Image>().SetColor({0.5f, 0.5f, 0.5f, 1});
  // The images get plain pointers to the materials, which must stay valid until the picture is
  // taken. Held by unique_ptr, they keep their addresses when the vector grows.
  std::vector<std::unique_ptr<Material>> materials;
  for (const auto& [own, behind, greyness, seen] : looks) {
    Material& material = *materials.emplace_back(std::make_unique<Material>());
    material.SetFloat("_SrcBlend", static_cast<float>(own));
    material.SetFloat("_DstBlend", static_cast<float>(behind));
    material.SetFloat("_GrayscaleValue", greyness);
    Object& image = ground.AddChild(fmt::format("Image{}", materials.size()));
    Rectangle::Of(image).SetPlace(fmt::format("left 100x100 at {},0", 150 * materials.size()));
    image.Add<Image>().SetColor({0, 1, 0, 0.5f});
    image.Find<Image>()->SetMaterial(&material);
  }
  const Picture picture = Lens.Take();
  for (int i = 1; const auto& look : looks)
    EXPECT_THAT(picture.At(AreaOf(fmt::format("Image{}", i++)).Center()), IsAbout(look.Seen, 3));
}

TEST_F(Meadow, APictureOfAModelIsFilledByItAndLeavesTheWorldAlone) {
  const Picture before = Lens.Take();
  Object& canvas = Game.World().FirstScene().Add("Canvas");
  canvas.Add<Canvas>();
  Object& icon = canvas.AddChild("Icon");
  Rectangle::Of(icon).SetPlace("top 300x300");
  const auto sprite = Game.Assets().Load<Sprite>("TreeIcon");
  Me.WaitUntil([&] { return sprite.IsDone(); }, "the icon");
  icon.Add<Image>().SetSprite(*sprite.Result());

  const Picture picture = Lens.Take();
  const auto at = [&](Vector2 share) { return picture.At(AreaOf("Icon").At(share)); };
  EXPECT_THAT(at({0.5f, 0.5f}), IsAbout("#2E9E57", 45)) << "the tree, in light of its own and without the fog";
  EXPECT_GT(at({0.5f, 0.93f}).G, at({0.5f, 0.93f}).B + 40) << "its top is near the upper edge";
  EXPECT_THAT(at({0.5f, 0.06f}), IsAbout("#8B5A2B", 45)) << "and its trunk near the lower";
  EXPECT_EQ(at({0.1f, 0.9f}), before.At(AreaOf("Icon").At({0.1f, 0.9f}))) << "beside it one sees through";
  int rim = 0;
  const std::vector<std::uint8_t>& pixels = sprite.Result()->Region().Texture->Pixels;
  // Four bytes a pixel, alpha last. Only the half transparent rim counts; if a black background
  // had been mixed into its colours, it would be dark. Either red or green suffices, as the trunk
  // is brown and the crown green.
  for (std::size_t i = 0; i < pixels.size(); i += 4) {
    if (pixels[i + 3] < 16 || pixels[i + 3] > 200) continue;
    ++rim;
    EXPECT_GT(std::max(pixels[i], pixels[i + 1]), 85) << "what is half seen is not darker";
  }
  // Without this, an icon that has no soft rim would pass the loop unchecked.
  EXPECT_GT(rim, 100);
  EXPECT_EQ(picture.At({270, 200}), before.At({270, 200}));

  // Whoever begins at the least quality may choose a better one later.
  Quality::Keywords = {Quality::UnlitKeyword};
  const auto plain = Game.Assets().Load<Sprite>("TreeIconAgain");
  Me.WaitUntil([&] { return plain.IsDone(); }, "the same icon");
  icon.Find<Image>()->SetSprite(*plain.Result());
  Lens.Take();
  // The keywords are static and would otherwise stay in force for the tests that follow. They
  // applied while the second icon was loaded and drawn, yet its pixels must equal those made at
  // full quality.
  Quality::Keywords.clear();
  EXPECT_TRUE(plain.Result()->Region().Texture->Pixels == pixels);
}

TEST_F(Meadow, WhatIsNoLongerShownLeavesTheDeviceAndComesBackAsItWas) {
  const std::unique_ptr<RenderTexture> frozen = Graphics::Current().Capture(0);
  Me.WaitUntil([&] { return frozen->IsReady; }, "the capture");
  Object& canvas = Game.World().FirstScene().Add("Canvas");
  canvas.Add<Canvas>();
  Rectangle::Of(canvas.AddChild("Icon")).SetPlace("top-left 300x300");
  Rectangle::Of(canvas.AddChild("Frozen")).SetPlace("bottom 540x300");
  const auto sprite = Game.Assets().Load<Sprite>("TreeIcon");
  Me.WaitUntil([&] { return sprite.IsDone(); }, "the icon");
  Me.Wait("Icon").Add<Image>().SetSprite(*sprite.Result());
  Me.Wait("Frozen").Add<RawImage>().SetTexture(*frozen);
  Lens.Take();  // which also draws the icon
  const Picture first = Lens.Take();
  // Counted while both images are on the device, as the number to which the later counts are
  // compared.
  const int shown = CountTexturesOnDevice();

  canvas.SetActive(false);
  Me.Frames(2000);
  Lens.Take();
  EXPECT_EQ(CountTexturesOnDevice(), shown - 1) << "only the icon's has gone";

  canvas.SetActive(true);
  const Picture again = Lens.Take();
  // The same number as before: the icon's texture has been made again, and only once.
  EXPECT_EQ(CountTexturesOnDevice(), shown);
  for (const char* name : {"Icon", "Frozen"}) {
    const Vector2 middle = AreaOf(name).Center();
    EXPECT_EQ(again.At(middle), first.At(middle)) << name;
  }
}

TEST_F(Meadow, AChangedMeshIsDrawnAnewAndABrokenOneIsReported) {
  Object& thing = Game.World().FirstScene().Add("Thing");
  thing.SetPosition({0, 0.1f, -5});
  thing.Add<MeshRenderer>().Color = {0, 0, 0, 1};
  Mesh& mesh = thing.Add<MeshFilter>().MakeMesh();
  // Seen from above, the triangle encloses the object's own position, so that is where black must
  // appear.
  mesh.Vertices = {{-1, 0, -0.5f}, {0, 0, 0.5f}, {1, 0, -0.5f}};
  mesh.Triangles = {0, 1, 2};
  EXPECT_THAT(Lens.Take().At(OnScreen(thing.Position())), IsAbout("#000000", 1));

  // Three vertices allow the indices 0 to 2. The lawn seen afterwards shows that neither the
  // broken mesh nor the earlier triangle is drawn, and ElementsAre demands exactly one report.
  mesh.Triangles = {0, 1, 3};
  mesh.MarkChanged();
  EXPECT_THAT(Lens.Take().At(OnScreen(thing.Position())), IsAbout("#8FC773", 8));
  EXPECT_THAT(Me.Errors, testing::ElementsAre(testing::HasSubstr("beyond its vertices")));
}

}  // namespace
}  // namespace Engine
