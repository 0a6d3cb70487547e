/*
 * Checks cameras, renderers, materials and films by numbers instead of pictures. Many tests put
 * objects in front of a camera that stands at the origin and looks along Z, let renderers fill a
 * RenderQueue, and compare the colours, distances and matrices in it with values worked out by
 * hand. Where something needs a frame to happen, such as loading a material or preparing a film,
 * Step comes before the result is used. Screen::Size outlives a test, so the fixture puts it back.
 */
#include <gmock/gmock.h>

#include "Engine/Application/Screen.h"
#include "Engine/Classes/Methods.h"
#include "Engine/Figures/Figure.h"
#include "Engine/Particles/ParticleSystem.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/RenderQueue.h"
#include "Engine/Rendering/RenderTexture.h"
#include "Engine/Rendering/Shapes.h"
#include "Engine/Rendering/Sprite.h"
#include "Engine/Rendering/SpriteRenderer.h"
#include "Engine/Rendering/VideoPlayer.h"
#include "Engine/Tests/ContentTest.h"

namespace Engine {
namespace {

class Rendering : public ContentTest {
 protected:
  Rendering()
      : ContentTest({{"Gold.json", R"({ "Material": { "Color": "#FF8000", "Colors": { "_Side": "#FFFFFF" } } })"}}) {}
  ~Rendering() override { Screen::Size = Screen::DefaultSize; }

  Camera& Eye = AddObject("Eye").Add<Camera>();
};

TEST_F(Rendering, PointsRaysAndTheMatrixOfACameraAgree) {
  Eye.Owner().SetLocal({{3, 8, -10}, Rotation::FromEuler({35, -15, 0}), {2, 2, 2}});
  const Vector3 point{1, 0.5f, 2};
  for (const bool isOrthographic : {false, true}) {
    Eye.IsOrthographic = isOrthographic;
    const Vector3 seen = Eye.WorldToScreenPoint(point);
    EXPECT_LT(Distance(Eye.ScreenToWorldPoint(seen), point), 1e-3);
    const Ray ray = Eye.ScreenPointToRay({seen.X, seen.Y});
    EXPECT_LT(Distance(ray.At(ray.DistanceToPlane(point, {0, 1, 0}).value()), point), 1e-2);
    const Vector4 clip = Eye.Projection() * Matrix4(Eye.WorldToCamera()) * Vector4{point.X, point.Y, point.Z, 1};
    // Divided by W, the picture runs from -1 to 1. Half of the default screen is 540 by 960
    // pixels, which turns this into pixels.
    EXPECT_NEAR((clip.X / clip.W + 1) * 540, seen.X, 0.1);
    EXPECT_NEAR((clip.Y / clip.W + 1) * 960, seen.Y, 0.1);
  }

  Eye.IsOrthographic = false;
  Eye.FieldOfView = 90;
  Eye.Owner().SetLocal({});
  // With 90 degrees, half the picture's height at depth 4 is 4 units, or 960 pixels. That makes
  // 240 pixels per unit, so (1, 2) lies 240 and 480 pixels from the middle.
  EXPECT_LT(Distance(Eye.WorldToScreenPoint({1, 2, 4}), {540 + 240, 960 + 480, 4}), 0.1);
  EXPECT_LT(Eye.WorldToScreenPoint({0, 0, -1}).Z, 0) << "behind it";

  // A higher screen still has 240 pixels per unit at this depth: it keeps the width of the view
  // and shows more above and below. On the wide screen further down, the angle holds for the
  // height again, so a point 4 units up is at the upper edge.
  Screen::Size = {1080, 2520};
  EXPECT_LT(Distance(Eye.WorldToScreenPoint({1, 2, 4}), {540 + 240, 1260 + 480, 4}), 0.1) << "as on a wider phone";
  Screen::Size = {2520, 1080};
  EXPECT_NEAR(Eye.WorldToScreenPoint({0, 4, 4}).Y, 1080, 0.1) << "as high as ever";
}

TEST_F(Rendering, AnObliqueProjectionCutsAtItsPlane) {
  // The four numbers stand for the plane y + 2 = 0, so what is lower than -2 is cut off.
  const Matrix4 oblique = Eye.Projection().WithNearPlane({0, 1, 0, 2});
  const auto isKept = [&](float height) {
    const Vector4 clip = oblique * Vector4{0, height, 10, 1};
    return std::abs(clip.Z) < clip.W;
  };
  EXPECT_TRUE(isKept(-1.9f));
  EXPECT_FALSE(isKept(-2.1f));
}

TEST_F(Rendering, EveryShapeFacesTheWayItsNormalsPoint) {
  for (int shape = static_cast<int>(Shape::Box); shape <= static_cast<int>(Shape::Quad); ++shape) {
    const Mesh& mesh = Mesh::Of(static_cast<Shape>(shape));
    EXPECT_NEAR(mesh.Bounds().Size.X, 1, 1e-4) << shape;
    for (std::size_t i = 0; i < mesh.Triangles.size(); i += 3) {
      const auto at = [&](std::size_t corner) { return mesh.Vertices.at(mesh.Triangles[i + corner]); };
      // The cross product depends on the order of the corners, so this fails if a triangle is
      // wound the wrong way round for its normals.
      const Vector3 front = Cross(at(1) - at(0), at(2) - at(0));
      ASSERT_GT(Dot(front, mesh.Normals[mesh.Triangles[i]]), 0) << shape;
      if (shape == static_cast<int>(Shape::Tire) || shape == static_cast<int>(Shape::Arch))
        continue;  // they have a hole
      // Seen from the middle of the shape, its triangles must face outwards. 0 is allowed, as for
      // a flat shape that goes through the middle.
      ASSERT_GE(Dot(front, at(0)), 0) << shape;
    }
  }
}

TEST_F(Rendering, TheQueueHoldsWhatIsInSightWithTheBlendedFromFarToNear) {
  const auto box = [&](Object& parent, Vector3 position, float alpha = 1) -> Shapes::Box& {
    Object& object = parent.AddChild("Box");
    object.SetLocalPosition(position);
    auto& added = object.Add<Shapes::Box>();
    added.Color.A = alpha;
    return added;
  };
  Object& group = AddObject("Group");
  group.SetLocalPosition({0, 0, 10});
  box(box(group, {0, 0, 1}).Owner(), {0, 0, 1});
  box(group, {0, 0, -20});
  box(group, {3.7f, 0, 0});  // a corner reaches in
  box(group, {4.2f, 0, 0});
  box(group, {0, 0, 3}).Owner().SetActive(false);
  box(group, {0, 0, 4}).Owner().SetLayer(1);
  box(group, {0, 0, 5}, 0.5f);
  box(group, {0, 0, 7}, 0.5f);
  box(group, {0, 0, 9}, 0.5f).SortingOrder = 1;

  RenderQueue queue;
  queue.Begin(Eye);
  // The 1 is a mask of layers, not the number of one: the box in layer 1, at 14, is left out.
  Renderer::DrawAll(queue, {1});
  queue.End();
  const auto at = [](float distance) { return testing::Field(&Drawn::Distance, distance); };
  // The box that is 3.7 to the side counts as 10 away, so the distance is measured along the view
  // and not straight to the box.
  EXPECT_THAT(queue.Opaque(), testing::UnorderedElementsAre(at(10), at(11), at(12)));
  // SortingOrder goes before distance: the box at 19 is the farthest, but is drawn last.
  EXPECT_THAT(queue.Blended(), testing::ElementsAre(at(17), at(15), at(19)));
}

TEST_F(Rendering, AParticleFadesAsItComesCloseToTheCamera) {
  auto& sparks = AddObject("Sparks").Add<ParticleSystem>();
  sparks.SizeOverLife = {};
  for (const bool isOrthographic : {false, true}) {
    Eye.IsOrthographic = isOrthographic;
    // Orthographic, it is the size that counts.
    const auto opacityOf = [&](float distance) {
      Particle& spark = sparks.Particles.emplace_back();
      spark.Position.Z = isOrthographic ? 10 : distance;
      // At a distance of 4, a particle of size 1 looks as large as one of size 2.5 at 10. The
      // orthographic camera gets that size instead, so the same limits hold for both.
      spark.Size = isOrthographic ? 10 / distance : 1;
      RenderQueue queue;
      queue.Begin(Eye);
      sparks.Draw(queue, {});
      sparks.Particles.clear();
      if (!queue.Opaque().empty()) return 1.0f;
      // A particle that has faded completely may be missing from the queue, which counts as 0.
      return queue.Blended().empty() ? 0 : queue.Blended()[0].Surface.Color.A;
    };
    EXPECT_EQ(opacityOf(10), 1);
    EXPECT_THAT(opacityOf(4), testing::AllOf(testing::Gt(0.2f), testing::Lt(0.9f)));
    EXPECT_EQ(opacityOf(2), 0);
  }
}

TEST_F(Rendering, ASpriteIsCutWithItsPictureAtTheHeightsOfItsWindow) {
  Texture texture;
  texture.Size = {8, 8};
  const std::unique_ptr<Sprite> sprite = Sprite::Of(texture);
  auto& renderer = AddObject("Sprite").Add<SpriteRenderer>();
  renderer.Sprite = *sprite;
  renderer.Size = {2, 2};
  renderer.Owner().SetLocalPosition({0, 1, 10});
  // The middle and the height of the quad, then the top and the height of its share of the picture.
  const auto shown = [&](float lowest, float highest) -> std::vector<float> {
    // The block keeps its properties between calls. Once "_Gleam" is set below, it holds for the
    // later calls too.
    renderer.PropertyBlock.SetVector("_ClippingHeightMinMax", {lowest, highest, 0, 0});
    RenderQueue queue;
    queue.Begin(Eye);
    Renderer::DrawAll(queue, {1});
    if (queue.Blended().empty()) return {};
    const Drawn& drawn = queue.Blended()[0];
    return {drawn.ToWorld.Origin.Y, drawn.ToWorld.Y.Y, drawn.Surface.Window.Y, drawn.Surface.Window.W};
  };
  EXPECT_THAT(shown(-5, 5), testing::ElementsAre(1, 2, 0, 1));
  // The quad reaches from 0 to 2. Up to 0.5, its lowest quarter is left, with its middle at 0.25.
  // Pictures are measured from the top, so its share begins at 0.75.
  EXPECT_THAT(shown(-5, 0.5f), testing::ElementsAre(0.25f, 0.5f, 0.75f, 0.25f));
  EXPECT_THAT(shown(1, 5), testing::ElementsAre(1.5f, 1, 0, 0.5f));
  // The lower limit is exactly at the upper edge. Nothing is left, so no empty quad may get into
  // the queue.
  EXPECT_THAT(shown(2, 5), testing::IsEmpty());

  // A gleam runs across the upper half, and ends beyond it.
  renderer.PropertyBlock.SetFloat("_Gleam", 0.5f);
  // The stripe from 0.32 to 0.68 narrows only the width, so the numbers for the height stay as
  // they were.
  EXPECT_THAT(shown(1, 5), testing::ElementsAre(1.5f, 1, 0, 0.5f));
  renderer.PropertyBlock.SetFloat("_Gleam", 1.2f);
  // The stripe would begin at 1.02, beyond the right edge at 1.
  EXPECT_THAT(shown(1, 5), testing::IsEmpty());
}

TEST_F(Rendering, AnOwnMaterialAndAPropertyBlockLeaveTheSharedOneAlone) {
  const auto gold = Application->Assets().Load<Material>("Gold");
  Step();
  auto& box = AddObject("Box").Add<Shapes::Box>();
  box.SharedMaterial = gold.Result();
  EXPECT_EQ(box.OwnMaterial().GetFloat("_Side"), 1);
  box.OwnMaterial().SetFloat("_Side", 3);
  // OwnMaterial has put a copy in the place of the shared material, so SharedMaterial now leads to
  // the copy.
  EXPECT_EQ(box.SharedMaterial->GetFloat(ShaderPropertyId("_Side")), 3);
  EXPECT_EQ(gold.Result()->GetFloat("_Side"), 1);

  box.PropertyBlock.SetColor("_Color", {0, 0.5f, 1, 1});
  Surface surface{.Color = {1, 0.5f, 1, 1}};
  surface.Apply(box.SharedMaterial.Get(), box.PropertyBlock);
  // The block's colour is multiplied by the surface's, as 0.5 * 0.5 = 0.25 for green. It replaces
  // the material's orange, which would have left no blue.
  EXPECT_EQ(surface.Color, (Color{0, 0.25f, 1, 1}));
}

TEST_F(Rendering, AFigureWearsTheColoursOfItsMaterial) {
  const auto gold = Application->Assets().Load<Material>("Gold");
  Step();
  FigureMesh mesh;
  FigureMesh::Piece& hair = mesh.Pieces.emplace_back();
  hair.Bone = "Head";
  hair.Paint = "_HairColor";
  // The mesh is put together here instead of being read from content, so the test itself has to
  // call this.
  mesh.OnLoaded();
  Object& gnome = AddObject("Gnome");
  gnome.AddChild("Head").SetLocalPosition({0, 0, 10});
  auto& figure = gnome.Add<FigureRenderer>();
  figure.SharedMesh = mesh;
  figure.SharedMaterial = gold.Result();
  figure.OwnMaterial().SetColor("_HairColor", {0.5f, 0, 0, 1});

  RenderQueue queue;
  queue.Begin(Eye);
  Renderer::DrawAll(queue, {1});
  ASSERT_EQ(queue.Opaque().size(), 1);
  EXPECT_EQ(queue.Opaque()[0].Surface.Color, (Color{0.5f, 0, 0, 1}));
}

TEST_F(Rendering, CapturesAndVideosComeToTheirEndsWithoutADevice) {
  const auto frame = Graphics::Current().Capture(1.25f);
  Graphics::Current().Capture(1);  // given up before its time
  auto& video = AddObject("Video").Add<VideoPlayer>();
  int ends = 0;
  const Framework::Listener prepared(video.Prepared, [](VideoPlayer& player) { player.Play(); });
  const Framework::Listener ended(video.Ended, [&](VideoPlayer&) { ++ends; });
  video.Prepare();
  EXPECT_FALSE(frame->IsReady);
  // Without a film, the first Step raises Prepared, whose listener calls Play. The second finds no
  // film running and raises Ended. The others show that it isn't raised again.
  for (int i = 0; i < 4; ++i) Step();
  EXPECT_TRUE(frame->IsReady);
  EXPECT_EQ(ends, 1);
}

TEST_F(Rendering, AFilmLendsTheCameraItsViewpoint) {
  Eye.Owner().SetPosition({1, 2, 3});
  auto& video = AddObject("Video").Add<VideoPlayer>();
  Object& film = AddObject("Film");
  film.AddChild("Viewpoint").SetPosition({0, 9, 0});
  video.Film = film;
  video.TargetCamera = Eye;
  video.Prepare();
  // Before this frame, the film doesn't count as prepared, and Play would only note that it is
  // wanted. The camera would then stay where it is.
  Step();
  video.Play();
  // Play moves the camera at once, without another Step, to the "Viewpoint" in its copy of the
  // film.
  EXPECT_EQ(Eye.Owner().Position(), (Vector3{0, 9, 0}));
  video.Stop();
  EXPECT_EQ(Eye.Owner().Position(), (Vector3{1, 2, 3}));
}

}  // namespace
}  // namespace Engine
