/*
 * Times a whole frame of the engine against plain OpenGL calls that draw the same scene. Stage
 * builds the scene once, records the world matrix and color of each shape by kind, and fills a
 * render queue. DrawOurs steps the application; DrawOther uploads the meshes itself and replays
 * the records with the camera matrix from that queue. Both fetch the Stage first, and end a frame
 * with glFinish so that the time includes the drawing and not just the issuing of calls.
 */
#include <benchmark/benchmark.h>

#include <deque>

#include "Engine.Devices/Drawing/GlDevice.h"
#include "Engine.Devices/Window/Display.h"
#include "Engine/Application/Application.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Rendering/Shapes.h"

// A frame of 2,000 lit shapes in fog, all of them in sight, at 540 x 960. The other side is a bare loop that has every
// matrix at hand and is sorted by mesh: two uniforms and a call for each shape.
namespace Engine {
namespace {

constexpr IntVector2 PictureSize{540, 960};
// In the order of the kind numbers in Stage, as DrawOther pairs meshes[kind] with Things[kind].
constexpr Shape Kinds[] = {Shape::Box, Shape::Cylinder, Shape::Cone, Shape::Sphere};

struct Stage {
  Stage() {
    Scene& scene = Game.World().FirstScene();
    Object& eye = scene.Add("Camera");
    eye.SetLocal({{0, 85, -40}, Rotation::FromEuler({67, 0, 0})});
    eye.Add<Camera>();
    RenderSettings::Current() = {.FogStart = 80, .FogEnd = 200, .HasFog = true};
    for (int row = 0; row < 50; ++row) {
      Object& line = scene.Add("Row");
      // Rows reach from z = -40 to 1.8 x 49 - 40 = 48.2; columns lie evenly about x = 0, from
      // -23.4 to 23.4.
      line.SetLocalPosition({0, 0, 1.8f * static_cast<float>(row) - 40});
      for (int column = 0; column < 40; ++column) {
        Object& thing = line.AddChild("Thing");
        thing.SetLocal({{1.2f * static_cast<float>(column) - 23.4f, 0, 0}, Rotation::FromEuler({0, 9.f * column, 0})});
        // Neighbours differ in kind: row 3, column 6 gives 9 % 4 = 1, a cylinder. A row of 40 has
        // ten of each kind, so there are 500 of each in the scene.
        const int kind = (row + column) % 4;
        ShapeRenderer* const shape = kind == 0   ? static_cast<ShapeRenderer*>(&thing.Add<Shapes::Box>())
                                     : kind == 1 ? static_cast<ShapeRenderer*>(&thing.Add<Shapes::Cylinder>())
                                     : kind == 2 ? static_cast<ShapeRenderer*>(&thing.Add<Shapes::Cone>())
                                                 : &thing.Add<Shapes::Sphere>();
        shape->Color = {static_cast<float>(column) / 40, 0.7f, static_cast<float>(row) / 50, 1};
        // Taken after both the row and the shape have been placed, since the matrix includes the
        // two.
        Things[kind].push_back({Matrix4(thing.ToWorld()), shape->Color});
      }
    }
    // Fills the queue by hand, to count the shapes that would be drawn and to keep the camera's
    // matrix for DrawOther.
    Queue.Begin(*Camera::Main());
    Renderer::DrawAll(Queue, {});
    if (Queue.Opaque().size() != 2000) throw Framework::Error("Not every shape is in sight.");
  }

  static Stage& Shared() {
    static Stage& stage = *new Stage;  // the driver is gone by the time that statics go
    return stage;
  }

  Application Game{{std::filesystem::temp_directory_path() / "zendrik-benchmark", "Content"}};
  Display Unseen{Display::Kind::Unseen, "", PictureSize};
  RenderQueue Queue;
  std::vector<std::pair<Matrix4, Color>> Things[4];
};

void DrawOurs(benchmark::State& state) {
  Stage& stage = Stage::Shared();
  const auto frame = [&] {
    stage.Game.Frames().Step(std::chrono::milliseconds(33));
    glFinish();
  };
  frame();  // the driver compiles at the first
  for (auto _ : state) frame();
}
BENCHMARK(DrawOurs)->Name("Draw/ours")->UseRealTime()->Unit(benchmark::kMillisecond);

struct BareMesh {
  explicit BareMesh(const Mesh& mesh) : Count(static_cast<GLsizei>(mesh.Triangles.size())) {
    // The vertex array remembers the attributes and the element buffer set while it is bound, so
    // drawing later needs to bind Layout alone.
    glBindVertexArray(Layout);
    for (const GLuint location : {0, 1}) {
      const std::vector<Vector3>& values = location == 0 ? mesh.Vertices : mesh.Normals;
      glBindBuffer(GL_ARRAY_BUFFER, Buffers[location]);
      glBufferData(GL_ARRAY_BUFFER, std::ssize(values) * sizeof(Vector3), values.data(), GL_STATIC_DRAW);
      Gl::SetAttribute(location, 3, GL_FLOAT, 0, 0);
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, Buffers[2]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, Count * sizeof(int), mesh.Triangles.data(), GL_STATIC_DRAW);
  }

  GLsizei Count;
  Gl::VertexArray Layout;
  Gl::Buffer Buffers[3];
};

void DrawOther(benchmark::State& state) {
  const Stage& stage = Stage::Shared();
  // Made once and not freed. Its fog follows the settings of Stage, from 80 to 200: at a depth of
  // 140 it is (140 - 80) / 120 = 0.5.
  static const auto& program = *new Gl::Program(R"(
    layout(location = 0) in vec3 position;
    layout(location = 1) in vec3 normal;
    uniform mat4 worldToClip, toWorld;
    uniform vec4 color;
    out vec4 tint;
    out float fog;
    void main() {
      gl_Position = worldToClip * (toWorld * vec4(position, 1.0));
      tint = vec4(color.rgb * (0.6 + 0.48 * max(dot(mat3(toWorld) * normal, vec3(-0.35, 0.79, -0.5)), 0.0)), 1.0);
      fog = (gl_Position.w - 80.0) / 120.0;
    })",
                                                R"(
    in vec4 tint;
    in float fog;
    out vec4 pixel;
    void main() { pixel = mix(tint, vec4(0.6, 0.85, 0.96, 1.0), clamp(fog, 0.0, 1.0)); })");
  // A deque does not move its elements when it grows at the end, so BareMesh needs no move.
  std::deque<BareMesh> meshes;
  for (const Shape kind : Kinds) meshes.emplace_back(Mesh::Of(kind));
  const Gl::Target target(PictureSize);
  target.BeginDrawing();
  program.Use();
  program.Set("worldToClip", stage.Queue.WorldToClip());
  // Looking up the locations takes the number of the program, which GL tells for the one in use,
  // so Use has to come first.
  GLint used = 0;
  glGetIntegerv(GL_CURRENT_PROGRAM, &used);
  const GLint toWorld = glGetUniformLocation(used, "toWorld"), color = glGetUniformLocation(used, "color");
  glDisable(GL_BLEND);
  glEnable(GL_DEPTH_TEST);
  glDepthMask(GL_TRUE);
  glEnable(GL_CULL_FACE);
  glFrontFace(GL_CW);
  const auto frame = [&] {
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    for (std::size_t kind = 0; kind < meshes.size(); ++kind) {
      glBindVertexArray(meshes[kind].Layout);
      for (const auto& [matrix, paint] : stage.Things[kind]) {
        glUniformMatrix4fv(toWorld, 1, GL_FALSE, &matrix.Columns[0].X);
        glUniform4f(color, paint.R, paint.G, paint.B, paint.A);
        // The null is an offset of 0 into the element buffer that belongs to the bound Layout.
        glDrawElements(GL_TRIANGLES, meshes[kind].Count, GL_UNSIGNED_INT, nullptr);
      }
    }
    glFinish();
  };
  frame();
  for (auto _ : state) frame();
}
BENCHMARK(DrawOther)->Name("Draw/other")->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Engine
