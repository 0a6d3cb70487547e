#include "Engine.Devices/Drawing/WorldPainter.h"

#include <fmt/format.h>

#include <algorithm>

#include "Engine/Log/Log.h"
#include "Engine/Objects/Object.h"
#include "Engine/Rendering/Graphics.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Rendering/Quality.h"

namespace Engine::Gl {
namespace {

// Runs for each corner of a triangle. It also works out the light there, and not for each pixel. Nobody sees a
// difference, because most faces are flat, and a machine without a graphics card would need much longer otherwise.
constexpr std::string_view WorldVertexShader = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 cornerColor;
layout(location = 4) in vec3 axisX;
layout(location = 5) in vec3 axisY;
layout(location = 6) in vec3 axisZ;
layout(location = 7) in vec3 origin;
layout(location = 8) in vec4 color;
layout(location = 9) in vec4 window;
uniform mat4 worldToClip;
uniform vec4 toSun, sunColor, ambientSky, ambientEquator, ambientGround;
uniform vec4 fogPlane;
uniform vec4 grade;  // a filter, and the saturation
uniform vec4 shading;  // lit, fogged, -1 where mirrored
out vec4 tint;
out float fog;
#ifdef PICTURED
out vec2 place;
#endif
#ifdef MIRROR
out vec3 onScreen;
#endif
#ifdef SLICED
uniform vec4 sliceX, sliceZ;  // planes through the middle of the cut, which ends at -1 and 1
out vec2 inSlice;
out vec3 inside;
#endif
void main() {
  vec4 world = vec4(mat3(axisX, axisY, axisZ) * position + origin, 1.0);
  gl_Position = worldToClip * world;
  vec3 facing = mat3(cross(axisY, axisZ), cross(axisZ, axisX), cross(axisX, axisY)) * normal * shading.z;
  facing *= inversesqrt(max(dot(facing, facing), 1e-30));
  vec3 light = mix(ambientEquator, facing.y > 0.0 ? ambientSky : ambientGround, abs(facing.y)).rgb +
               sunColor.rgb * max(dot(facing, toSun.xyz), 0.0);
  tint = color * cornerColor * vec4(mix(vec3(1.0), light, shading.x), 1.0);
  tint.rgb = mix(vec3(dot(tint.rgb, vec3(0.3, 0.59, 0.11))), tint.rgb, grade.a) * grade.rgb;
  fog = dot(fogPlane, world) * shading.y;
#ifdef PICTURED
  place = window.xy + uv * window.zw;
#endif
#ifdef MIRROR
  onScreen = gl_Position.xyw;
#endif
#ifdef SLICED
  inSlice = vec2(dot(sliceX, world), dot(sliceZ, world));
  inside = color.rgb * cornerColor.rgb * 0.6;
#endif
})";

// Runs for each pixel. The vertex shader has worked out its colour, to which this one adds a picture and the fog.
constexpr std::string_view WorldFragmentShader = R"(
uniform vec4 fogColor;
in vec4 tint;
in float fog;
#ifdef PICTURED
uniform sampler2D picture;
in vec2 place;
#endif
#ifdef MIRROR
uniform sampler2D picture;
in vec3 onScreen;
#endif
#ifdef SLICED
in vec2 inSlice;
in vec3 inside;
#endif
out vec4 pixel;
void main() {
  pixel = tint;
#ifdef SLICED
  if (max(abs(inSlice.x), abs(inSlice.y)) < 1.0) discard;
  if (!gl_FrontFacing) pixel.rgb = inside;
#endif
#ifdef PICTURED
  pixel *= texture(picture, place);
#endif
#ifdef MIRROR
  pixel.rgb = mix(pixel.rgb, texture(picture, onScreen.xy / onScreen.z * 0.5 + 0.5).rgb, 0.4);
#endif
  pixel.rgb = mix(pixel.rgb, fogColor.rgb, clamp(fog, 0.0, 1.0));
})";

// How strong a sun of intensity 1 is. A surface that faces the sun is also lit by the sky and the ground. With this
// strength, all of these lights together show exactly the surface's own colour.
constexpr float SunStrength = 0.48f;

// The form in which the graphics device gets a corner of a triangle.
struct MeshVertex {
  Vector3 Position, Normal;
  Vector2 Uv;
  Engine::Color Color;
};

// Returns true if the matrix swaps left and right, as a mirror does.
bool Mirrors(const Matrix& matrix) {
  return Dot(Cross(matrix.X, matrix.Y), matrix.Z) < 0;
}

void Switch(GLenum capability, bool isOn) {
  if (isOn) {
    glEnable(capability);
  } else {
    glDisable(capability);
  }
}

// A rectangular hole can be cut out of a thing (see Shading::IsSliced). This function says where the hole lies along
// one of its two axes. The shader multiplies the returned vector by a point in the world. The result is 0 in the middle
// of the hole, and -1 or 1 at its edges.
Vector4 SlicePlane(const char* axisName, const char* distanceName) {
  const MaterialProperties& global = MaterialProperties::Global();
  const Vector4 middle = global.GetVector("_PositionXZ"), axis = global.GetVector(axisName);
  // Without the distance, the edges of the hole are 0.5 away from its middle. The distance moves them inwards.
  const float halfOfSide = 0.5f - global.GetFloat(distanceName);
  const bool isHole = halfOfSide != 0 && global.Has(axisName);
  constexpr Vector4 nowhere{0, 0, 0, 2};  // each point gets a 2, and so is outside
  if (!isHole) return nowhere;
  return Vector4{axis.X, 0, axis.Y, -axis.X * middle.X - axis.Y * middle.Y} * (1 / halfOfSide);
}

// If the mesh is broken, the lists stay empty.
void ListVertices(const Mesh& mesh, std::vector<MeshVertex>& vertices, std::vector<GLuint>& indices) {
  const std::size_t count = mesh.Vertices.size();
  const auto isBeyondEnd = [=](int corner) { return static_cast<std::size_t>(corner) >= count; };
  if (std::ranges::any_of(mesh.Triangles, isBeyondEnd)) {
    return Log::Error(fmt::format("The mesh \"{}\" has a triangle beyond its vertices.", mesh.Name()));
  }
  const auto vertex = [&](std::size_t i, const Vector3& normal) {
    return MeshVertex{.Position = mesh.Vertices[i],
                      .Normal = normal,
                      .Uv = i < mesh.Uvs.size() ? mesh.Uvs[i] : Vector2{},
                      .Color = i < mesh.Colors.size() ? mesh.Colors[i] : Color{}};
  };

  const bool hasNormals = mesh.Normals.size() == count;
  if (hasNormals) {
    for (std::size_t i = 0; i < count; ++i) vertices.push_back(vertex(i, mesh.Normals[i]));
    indices.assign(mesh.Triangles.begin(), mesh.Triangles.end());
    return;
  }

  // Without normals, each triangle is lit as a flat face. So it needs vertices of its own, which all face where the
  // triangle does.
  for (std::size_t i = 0; i + 2 < mesh.Triangles.size(); i += 3) {
    const auto at = [&](std::size_t corner) { return mesh.Vertices[mesh.Triangles[i + corner]]; };
    const Vector3 normal = Normalized(Cross(at(1) - at(0), at(2) - at(0)));
    for (std::size_t corner = i; corner < i + 3; ++corner) {
      indices.push_back(static_cast<GLuint>(vertices.size()));
      vertices.push_back(vertex(mesh.Triangles[corner], normal));
    }
  }
}

}  // namespace

WorldPainter::WorldPainter(Textures& textures)
    : _textures(textures),
      _plain(WorldVertexShader, WorldFragmentShader),
      _pictured(WorldVertexShader, WorldFragmentShader, "#define PICTURED"),
      _mirror(WorldVertexShader, WorldFragmentShader, "#define MIRROR"),
      _sliced(WorldVertexShader, WorldFragmentShader, "#define SLICED") {}

// What is transparent is drawn last, so that the solid things are seen through it.
void WorldPainter::Paint(const RenderQueue& queue) {
  // There is a shader program for things without a picture, one for things with a picture, one for mirrors, and one for
  // things with a hole, such as a wall that would hide a room. The game says where the hole is, by properties such as
  // "_VectorX".
  SetScene(_plain, queue);
  SetScene(_pictured, queue);
  SetScene(_mirror, queue);
  SetScene(_sliced, queue);
  // Each of the two vectors gives a number from -1 to 1 between two opposite edges of the hole. The shader leaves out
  // the pixels for which both do.
  _sliced.Set("sliceX", SlicePlane("_VectorX", "_DistanceX"));
  _sliced.Set("sliceZ", SlicePlane("_VectorZ", "_DistanceZ"));
  // True if the camera swaps left and right, because it takes the picture that a mirror will show. MakeCalls then
  // leaves out the mirror itself.
  _isSeenInMirror = Mirrors(queue.WorldToCamera());

  glDisable(GL_BLEND);
  glDepthMask(GL_TRUE);
  for (const Drawn& drawn : queue.Opaque()) Add(drawn, /*keepsOrder=*/false);
  MakeCalls();

  glEnable(GL_BLEND);
  glDepthMask(GL_FALSE);  // transparent things don't hide each other
  for (const Drawn& drawn : queue.Blended()) Add(drawn, /*keepsOrder=*/true);
  MakeCalls();
}

// Tells a shader program where the camera is, and what the light and the fog are like.
void WorldPainter::SetScene(const Program& program, const RenderQueue& queue) const {
  program.Use();
  program.Set("worldToClip", UpsideDown(queue.WorldToClip()));  // unlike OpenGL, our textures have the top row first
  SetSun(program);

  // "_Grade" is a filter for the colours of the whole scene: red, green, blue and saturation. Each number says by how
  // much the filter differs from 1, so 0 changes nothing. A scene that is part of the interface, such as a model behind
  // buttons, keeps its colours.
  const bool isGraded = Quality::Pipeline().IsHdr && !Quality::IsSceneInterface;
  const Vector4 grade = isGraded ? MaterialProperties::Global().GetVector("_Grade") : Vector4{};
  program.Set("grade", grade + Vector4{1, 1, 1, 1});

  const RenderSettings& settings = RenderSettings::Current();
  program.Set("ambientSky", settings.AmbientSky);
  program.Set("ambientEquator", settings.AmbientEquator);
  program.Set("ambientGround", settings.AmbientGround);

  // The shader multiplies this vector by a point, and gets the amount of fog there: 0 if the point is at the distance
  // FogStart from the camera, and 1 at the distance FogEnd.
  const Vector4 ahead = Matrix4(queue.WorldToCamera()).Row(2);  // gives the distance in front of the camera
  const float rise = settings.HasFog ? 1 / std::max(settings.FogEnd - settings.FogStart, 0.001f) : 0;
  program.Set("fogPlane",
              Vector4{ahead.X * rise, ahead.Y * rise, ahead.Z * rise, (ahead.W - settings.FogStart) * rise});
}

// In a scene without a sun, a white one is used.
void WorldPainter::SetSun(const Program& program) const {
  const Light* const sun = Light::Sun();
  Vector3 toSun;
  if (Quality::Keywords.contains(Quality::UnlitKeyword)) {
    // The sun stands straight above, so that all that faces upwards is equally bright. With the length 0.8, a floor is
    // about as bright as under the usual sun, which stands lower.
    toSun = {0, 0.8f, 0};
  } else {
    const Rotation rotation = sun ? sun->Owner().Rotation() : Rotation::FromEuler({52, 35, 0});
    toSun = rotation * Vector3{0, 0, -1};
  }
  program.Set("toSun", Vector4{toSun.X, toSun.Y, toSun.Z, 0});

  const Color color = sun ? sun->Color : Color{};
  const float strength = SunStrength * (sun ? sun->Intensity : 1);
  program.Set("sunColor", Color{color.R * strength, color.G * strength, color.B * strength, 1});
}

// Returns what a thing must have in common with others to be drawn by the same call.
WorldPainter::Kind WorldPainter::KindOf(const Drawn& drawn) {
  const Surface& surface = drawn.Surface;
  // In a mirrored thing, the front and the back of each triangle are swapped. So mirrored things get a drawing call of
  // their own, unless both sides are drawn and look the same, as they do without light.
  const bool isFrontDifferent = surface.Shading.IsLit || !surface.Shading.IsTwoSided;
  return {.Mesh = drawn.Mesh,
          .Picture = surface.Picture,
          .Shading = surface.Shading,
          .IsMirrored = isFrontDifferent && Mirrors(drawn.ToWorld)};
}

// Things of one kind have the same mesh, picture and shading, and are drawn by one call.
void WorldPainter::Add(const Drawn& drawn, bool keepsOrder) {
  // With `keepsOrder`, which transparent things need, the thing must be drawn after all that were added before it. So
  // it can only join the last call.
  const Kind kind = KindOf(drawn);
  std::size_t call = keepsOrder && _callCount > 0 ? _callCount - 1 : 0;
  while (call < _callCount && _calls[call].Of != kind) ++call;

  const bool isNewCall = call == _callCount;
  if (isNewCall) {
    ++_callCount;
    if (_callCount > _calls.size()) _calls.emplace_back();  // otherwise, uses the memory of a call that was made before
    _calls[call].Of = kind;
    _calls[call].Instances.clear();
  }
  _calls[call].Instances.push_back({drawn.ToWorld, drawn.Surface.Color, drawn.Surface.Window});
}

void WorldPainter::MakeCalls() {
  for (std::size_t i = 0; i < _callCount; ++i) {
    const Kind& kind = _calls[i].Of;
    // While the picture in the mirror is drawn, it can't be shown.
    if (kind.Shading.IsMirror && _isSeenInMirror) continue;
    Prepare(kind);
    DrawInstances(kind, _calls[i].Instances);
  }
  _callCount = 0;
}

const Program& WorldPainter::ProgramFor(const Kind& kind) const {
  if (kind.Shading.IsSliced) return _sliced;
  if (!kind.Picture) return _plain;
  return kind.Shading.IsMirror ? _mirror : _pictured;
}

void WorldPainter::Prepare(const Kind& kind) {
  const Shading& shading = kind.Shading;
  const Program& program = ProgramFor(kind);
  program.Use();
  program.Set("shading", Vector4{shading.IsLit ? 1.f : 0, shading.HasFog ? 1.f : 0, kind.IsMirrored ? -1.f : 1, 0});

  // Fog replaces the colour of distant things by its own colour. But a shining thing adds its colour to what is behind
  // it, and would add the fog's colour too. So the fog is black for such a thing, which only makes its light weaker.
  program.Set("fogColor", shading.IsAdditive ? Color{0, 0, 0, 0} : RenderSettings::Current().FogColor);
  if (kind.Picture) _textures.Bind(*kind.Picture);
  glBlendFuncSeparate(GL_SRC_ALPHA, shading.IsAdditive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA, GL_ONE,
                      GL_ONE_MINUS_SRC_ALPHA);
  Switch(GL_DEPTH_TEST, !shading.IsOnTop);

  // Only the front of a triangle is drawn, unless the back can be seen too, as through the hole in a sliced thing.
  // OpenGL tells them apart by the direction in which the corners follow each other. A mirrored thing has the opposite
  // direction, and so has everything while the camera shows the world as in a mirror. If both are the case, the
  // direction is the normal one again.
  Switch(GL_CULL_FACE, !shading.IsTwoSided && !shading.IsSliced);
  glFrontFace(kind.IsMirrored == _isSeenInMirror ? GL_CCW : GL_CW);
}

void WorldPainter::DrawInstances(const Kind& kind, const std::vector<Instance>& instances) {
  const MeshCopy& mesh = CopyOf(*kind.Mesh);

  // Some meshes show their picture several times side by side. Only for these, the picture is repeated beyond its
  // edges.
  const auto wrapPicture = [&](GLint wrap) {
    if (!kind.Picture || !mesh.RepeatsPicture) return;
    for (const GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, axis, wrap);
  };
  wrapPicture(GL_REPEAT);
  glBindVertexArray(mesh.Layout);
  glBindBuffer(GL_ARRAY_BUFFER, _instances);
  glBufferData(GL_ARRAY_BUFFER, std::ssize(instances) * sizeof(Instance), instances.data(), GL_STREAM_DRAW);
  glDrawElementsInstanced(GL_TRIANGLES, mesh.IndexCount, GL_UNSIGNED_INT, nullptr,
                          static_cast<GLsizei>(instances.size()));
  wrapPicture(GL_CLAMP_TO_EDGE);
  ++Graphics::Draws;
}

const WorldPainter::MeshCopy& WorldPainter::CopyOf(const Mesh& mesh) {
  MeshCopy& copy = _meshes[mesh.InstanceId()];
  if (copy.Version == mesh.Version()) return copy;
  copy.Version = mesh.Version();

  std::vector<MeshVertex> vertices;
  std::vector<GLuint> indices;
  ListVertices(mesh, vertices, indices);
  copy.Source = mesh;
  copy.IndexCount = static_cast<GLsizei>(indices.size());
  copy.RepeatsPicture = std::ranges::any_of(
      mesh.Uvs, [](const Vector2& uv) { return std::min(uv.X, uv.Y) < 0 || std::max(uv.X, uv.Y) > 1; });

  // Copies the lists to the device, and says where in them the shader's inputs 0 to 3 are.
  glBindVertexArray(copy.Layout);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, copy.Indices);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, std::ssize(indices) * sizeof(GLuint), indices.data(), GL_STATIC_DRAW);
  glBindBuffer(GL_ARRAY_BUFFER, copy.Vertices);
  glBufferData(GL_ARRAY_BUFFER, std::ssize(vertices) * sizeof(MeshVertex), vertices.data(), GL_STATIC_DRAW);
  SetAttribute(0, 3, GL_FLOAT, sizeof(MeshVertex), offsetof(MeshVertex, Position));
  SetAttribute(1, 3, GL_FLOAT, sizeof(MeshVertex), offsetof(MeshVertex, Normal));
  SetAttribute(2, 2, GL_FLOAT, sizeof(MeshVertex), offsetof(MeshVertex, Uv));
  SetAttribute(3, 4, GL_FLOAT, sizeof(MeshVertex), offsetof(MeshVertex, Color));

  // The inputs 4 to 9 say where an instance of the mesh is, and how it looks. All vertices of an instance get the same
  // values.
  glBindBuffer(GL_ARRAY_BUFFER, _instances);
  for (GLuint column = 0; column < 4; ++column) {
    SetAttribute(4 + column, 3, GL_FLOAT, sizeof(Instance), offsetof(Instance, ToWorld) + column * sizeof(Vector3));
  }
  SetAttribute(8, 4, GL_FLOAT, sizeof(Instance), offsetof(Instance, Color));
  SetAttribute(9, 4, GL_FLOAT, sizeof(Instance), offsetof(Instance, Window));
  for (GLuint location = 4; location <= 9; ++location) glVertexAttribDivisor(location, 1);
  return copy;
}

void WorldPainter::ForgetDestroyed() {
  std::erase_if(_meshes, [](const auto& entry) { return !entry.second.Source; });
}

}  // namespace Engine::Gl
