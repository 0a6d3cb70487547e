/*
 * Tests how materials get their shaders, how the collection of shaders to warm up is read from
 * JSON, and how meshes are combined. The assets are small JSON files that the fixture provides.
 * Requests return at once and are complete after a step, so the tests ask first, step a frame and
 * then look at the results. Combining needs no frame.
 */
#include <gmock/gmock.h>

#include "Engine/Tests/ContentTest.h"
#include "Zendrik.Scripts/World/Rendering/CustomShaderCollections.h"
#include "Zendrik.Scripts/World/Rendering/MaterialProvider.h"
#include "Zendrik.Scripts/World/Rendering/MeshCombiner.h"

namespace Zendrik::Game {
namespace {

using Engine::MeshFilter;
using Framework::Awaiter;
using testing::ElementsAre;
using testing::IsEmpty;

struct RenderingTest : Engine::ContentTest {
  // torn.json breaks off in the middle, so that its shader can't be loaded until a test writes the
  // file anew.
  RenderingTest()
      : ContentTest({{"blur.json", R"({ "Shader": {} })"},
                     {"torn.json", R"({ "Shader": )"},
                     {"warmup.json", R"({ "CustomShaderCollections": {
                          "ShadersCollection": { "ShaderVariantCollection": {} }, "ShadersToWarmUp": ["blur"],
                          "PropsMesh": { "Mesh": { "Vertices": [[0, 0, 0]] } } } })"}}) {}
};

TEST_F(RenderingTest, MaterialsShareTheirShader) {
  MaterialProvider& provider = AddObject("root").Add<MaterialProvider>();
  // Both are asked for before a frame has passed, so the second request comes while the first is
  // still loading. They have to end up with one shader but two materials.
  const Awaiter<std::unique_ptr<Engine::Material>> first = provider.GetMaterialAsync("blur"),
                                                   second = provider.GetMaterialAsync("blur");
  Step();
  const Engine::Ref<Engine::Shader> shader = first.GetResult()->Shader;
  EXPECT_TRUE(shader);
  EXPECT_EQ(second.GetResult()->Shader, shader);
  EXPECT_NE(second.GetResult(), first.GetResult());
  // The shader is there by now, so this request needs no frame.
  EXPECT_TRUE(provider.GetMaterialAsync("blur").IsCompleted());
  // The provider lets go of the shader, but the materials from before keep it alive. A new request
  // therefore finds the same one.
  provider.Destroy();
  EXPECT_TRUE(shader) << "its materials go on using it";
  const auto anew = provider.GetMaterialAsync("blur");
  Step();
  EXPECT_EQ(anew.GetResult()->Shader, shader);

  Framework::CancellationSource source;
  source.Cancel();
  // Complete without a step. A cancelled request gives null and, unlike a failed one, logs
  // nothing.
  EXPECT_EQ(provider.GetMaterialAsync("blur", source.Token()).GetResult(), nullptr);
  EXPECT_THAT(Logged, IsEmpty());

  const auto missing = provider.GetMaterialAsync("torn");
  Step();
  EXPECT_EQ(missing.GetResult(), nullptr);
  EXPECT_EQ(Logged.back(), "[3] [MaterialProvider] Shader was not found by key: torn");
  // A failure must not be remembered: with the file mended, the same key has to work.
  Write("torn.json", R"({ "Shader": {} })");
  const auto mended = provider.GetMaterialAsync("torn");
  Step();
  EXPECT_NE(mended.GetResult(), nullptr);
}

TEST_F(RenderingTest, WarmUpIsAuthored) {
  const auto handle = Application->Assets().Load<CustomShaderCollections>("warmup");
  Step();
  const CustomShaderCollections& shaders = *handle.Result();
  EXPECT_TRUE(shaders.ShadersCollection);
  // The JSON names the shader by its key, and blur.json is loaded along with the collection.
  EXPECT_EQ(shaders.ShadersToWarmUp.at(0)->Name(), "blur");
  EXPECT_THAT(shaders.PropsMesh->Vertices, testing::SizeIs(1));
}

TEST_F(RenderingTest, CombinedMeshesStayWhereTheyWere) {
  Engine::Mesh triangle;
  triangle.Vertices = {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}};
  triangle.Triangles = {0, 1, 2};
  Engine::Object& root = AddObject("root");
  // Away from the origin, so that the vertices show whether they are relative to the root: the
  // part at (10, 5, 0) has to begin at (0, 5, 0).
  root.SetLocalPosition({10, 0, 0});
  const auto add = [&](const Engine::Placement& placement) {
    Engine::Object& object = AddObject("part");
    object.SetLocal(placement);
    auto& filter = object.Add<MeshFilter>();
    filter.SharedMesh = triangle;
    return &filter;
  };
  auto& combined = root.Add<MeshFilter>();
  // The target is among its own parts, still without a mesh, and must add no vertices. The scale
  // of -2 mirrors the last part, which turns its triangle around, so 3, 4, 5 has to become 3, 5,
  // 4.
  MeshFilter* const parts[] = {add({{10, 5, 0}, {}, {1, 1, 1}}), &combined, add({{10, 0, 0}, {}, {-2, 1, 1}})};
  MeshCombiner::Combine(parts, combined, root);
  EXPECT_THAT(combined.SharedMesh->Vertices,
              ElementsAre(Engine::Vector3(0, 5, 0), Engine::Vector3(1, 5, 0), Engine::Vector3(0, 6, 0),
                          Engine::Vector3(0, 0, 0), Engine::Vector3(-2, 0, 0), Engine::Vector3(0, 1, 0)));
  EXPECT_THAT(combined.SharedMesh->Triangles, ElementsAre(0, 1, 2, 3, 5, 4)) << "the mirrored one faces the same way";
  EXPECT_FALSE(parts[0]->Owner().IsActive());

  // With no parts, the mesh from the call before has to be emptied, not kept.
  MeshCombiner::Combine({}, combined, root);
  EXPECT_THAT(combined.SharedMesh->Vertices, IsEmpty());
}

}  // namespace
}  // namespace Zendrik::Game
