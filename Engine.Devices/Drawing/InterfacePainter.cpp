#include "Engine.Devices/Drawing/InterfacePainter.h"

#include <algorithm>

#include "Engine/Interface/Canvas.h"
#include "Engine/Rendering/Graphics.h"
#include "Engine/Rendering/RenderQueue.h"

namespace Engine::Gl {
namespace {

constexpr std::string_view InterfaceVertexShader = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
uniform mat4 toClip;
uniform vec4 materialColor;
out vec2 place;
out vec4 tint;

// Runs for each corner of a triangle. Passes on where in the texture the corner lies, and in which colour it is drawn.
void main() {
  gl_Position = toClip * vec4(position, 0.0, 1.0);
  place = uv;
  tint = color * materialColor;
})";

// Runs for each pixel.
constexpr std::string_view InterfaceFragmentShader = R"(
uniform sampler2D picture;
uniform vec4 greyness;  // only x is used, but Program::Set always passes four numbers
uniform vec4 neutral;
in vec2 place;
in vec4 tint;
out vec4 pixel;
void main() {
  pixel = texture(picture, place) * tint;
  pixel.rgb = mix(pixel.rgb, vec3(dot(pixel.rgb, vec3(0.3, 0.59, 0.11))), greyness.x);
  // A transparent pixel must not change what is behind it. If the two are multiplied, it must be white for this, and if
  // they are added, black. This is the neutral colour. In all other cases, neutral.a is 0, and nothing happens here.
  pixel.rgb = mix(pixel.rgb, mix(neutral.rgb, pixel.rgb, pixel.a), neutral.a);
})";

GLenum FactorOf(BlendMode mode) {
  switch (mode) {
    case BlendMode::Zero:
      return GL_ZERO;
    case BlendMode::One:
      return GL_ONE;
    case BlendMode::DestinationColor:
      return GL_DST_COLOR;
    case BlendMode::SourceAlpha:
      return GL_SRC_ALPHA;
    case BlendMode::OneMinusSourceAlpha:
      return GL_ONE_MINUS_SRC_ALPHA;
  }
  throw Framework::ArgumentRangeError("mode");
}

}  // namespace

InterfacePainter::InterfacePainter(Textures& textures)
    : _textures(textures), _program(InterfaceVertexShader, InterfaceFragmentShader) {
  // Tells OpenGL where in an InterfaceVertex the three inputs of the vertex shader are.
  glBindVertexArray(_layout);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
  glBindBuffer(GL_ARRAY_BUFFER, _vertices);
  SetAttribute(0, 2, GL_FLOAT, sizeof(InterfaceVertex), offsetof(InterfaceVertex, Position));
  SetAttribute(1, 2, GL_FLOAT, sizeof(InterfaceVertex), offsetof(InterfaceVertex, Uv));
  SetAttribute(2, 4, GL_UNSIGNED_BYTE, sizeof(InterfaceVertex), offsetof(InterfaceVertex, Color));
}

// Prepares for drawing the interface, and returns the triangles that it consists of.
const InterfaceBatches& InterfacePainter::PrepareBatches() {
  const InterfaceBatches& list = BuildInterfaceBatches();
  _program.Use();
  glBindVertexArray(_layout);

  if (_version != list.Version) {
    _version = list.Version;
    glBindBuffer(GL_ARRAY_BUFFER, _vertices);
    glBufferData(GL_ARRAY_BUFFER, std::ssize(list.Vertices) * sizeof(InterfaceVertex), list.Vertices.data(),
                 GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, std::ssize(list.Indices) * sizeof(GLuint), list.Indices.data(),
                 GL_STREAM_DRAW);
  }

  glDisable(GL_CULL_FACE);  // triangles can be seen from both sides
  glDepthMask(GL_FALSE);    // they hide nothing that is drawn later
  glEnable(GL_BLEND);
  return list;
}

void InterfacePainter::PaintInWorld(const Matrix4& worldToClip, LayerMask layers) {
  for (const Batch& batch : PrepareBatches().Batches) {
    if (!batch.WorldCanvas || !layers.Has(batch.WorldCanvas->Owner().Layer())) continue;

    Surface surface;
    surface.Apply(batch.Material);
    if (surface.Shading.IsOnTop) {
      glDisable(GL_DEPTH_TEST);  // nothing hides it
    } else {
      glEnable(GL_DEPTH_TEST);
    }
    // This draws into a texture, and upside down: the first row of a texture has to be the top one, but OpenGL begins
    // with the lowest.
    _program.Set("toClip", UpsideDown(worldToClip * Matrix4(batch.WorldCanvas->Owner().ToWorld())));
    Paint(batch);
  }
}

void InterfacePainter::PaintOnScreen(IntVector2 size) {
  const InterfaceBatches& list = PrepareBatches();

  // Converts pixels into the units of OpenGL, for which the screen goes from -1 to 1 in both directions.
  //
  // The frame is a texture until it is finished, and everything is drawn into it upside down: the first row of a
  // texture has to be the top one, but OpenGL begins with the lowest. CopyFrameToWindow turns the finished frame
  // upright.
  const Vector2 extent{static_cast<float>(size.X), static_cast<float>(size.Y)};
  const Matrix toClip({2 / extent.X, 0, 0}, {0, 2 / extent.Y, 0}, {0, 0, 1}, {-1, -1, 0});
  _program.Set("toClip", UpsideDown(Matrix4(toClip)));

  glDisable(GL_DEPTH_TEST);
  glEnable(GL_SCISSOR_TEST);  // draws only inside a rectangle, which is the batch's clip
  for (const Batch& batch : list.Batches) {
    if (batch.WorldCanvas) continue;
    const Rect clip = batch.Clip.Intersection({{}, extent});
    const auto pixel = [](float place) { return static_cast<GLint>(std::lround(place)); };
    const GLint left = pixel(clip.Min.X), right = pixel(clip.Max.X);
    const GLint bottom = pixel(clip.Min.Y), top = pixel(clip.Max.Y);
    glScissor(left, size.Y - top, right - left, top - bottom);  // counted from above, because all is upside down
    Paint(batch);
  }
  glDisable(GL_SCISSOR_TEST);
}

void InterfacePainter::Paint(const Batch& batch) {
  static const int greyness = ShaderPropertyId("_GrayscaleValue");
  static const int source = ShaderPropertyId("_SrcBlend"), destination = ShaderPropertyId("_DstBlend");
  using enum BlendMode;
  Surface surface;
  surface.Apply(batch.Material);

  // The batch's colours are multiplied by `own`, the colours behind it are multiplied by `behind`, and the two results
  // are added.
  BlendMode own = SourceAlpha, behind = surface.Shading.IsAdditive ? One : OneMinusSourceAlpha;
  if (batch.Material && batch.Material->Has(source)) {
    own = static_cast<BlendMode>(batch.Material->GetFloat(source));
    behind = static_cast<BlendMode>(batch.Material->GetFloat(destination));
  }

  // A transparent pixel must not change what is behind it. With SourceAlpha, it never does. With the other modes, the
  // shader gives it the colour `neutral`: white if it is multiplied with the colour behind it, and black if it is added
  // to that colour. The fourth number tells the shader whether to do this.
  const float brightness = own == DestinationColor ? 1 : 0;
  const float needsNeutral = own == SourceAlpha ? 0 : 1;
  _program.Set("neutral", Vector4{brightness, brightness, brightness, needsNeutral});
  _program.Set("materialColor", surface.Color);
  _program.Set("greyness", batch.Material ? batch.Material->GetVector(greyness) : Vector4{});
  glBlendFuncSeparate(FactorOf(own), FactorOf(behind), GL_ONE, GL_ONE_MINUS_SRC_ALPHA);

  _textures.Bind(*batch.Texture);
  glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.IndexCount), GL_UNSIGNED_INT,
                 reinterpret_cast<const void*>(batch.FirstIndex * sizeof(GLuint)));
  ++Graphics::Draws;
}

}  // namespace Engine::Gl
