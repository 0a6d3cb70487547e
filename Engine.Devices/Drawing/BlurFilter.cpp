#include "Engine.Devices/Drawing/BlurFilter.h"

#include <deque>

namespace Engine::Gl {
namespace {

// To blur a picture, it is halved until it is about this many pixels high. So it looks equally blurred on a small and
// on a large screen.
constexpr int SmallestHeight = 100;

constexpr std::string_view CoveringTriangleShader = R"(
out vec2 place;

// Runs for each corner of the triangle: 0, 1 and 2. Two sides are twice as long as those of the target, so that the
// triangle covers all of it.
void main() {
  place = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
  gl_Position = vec4(place * 2.0 - 1.0, 0.0, 1.0);
})";

// Mixes each new pixel out of several points of the old picture. `reach` says how far these points are from the pixel.
constexpr std::string_view BlurShader = R"(
uniform sampler2D picture;
uniform vec4 reach;
in vec2 place;
out vec4 pixel;
vec4 At(float x, float y) { return texture(picture, place + vec2(x, y) * reach.xy); }
void main() {
  vec4 corners = At(-0.5, -0.5) + At(0.5, -0.5) + At(-0.5, 0.5) + At(0.5, 0.5);
#ifdef HALVE
  pixel = (4.0 * At(0.0, 0.0) + corners) / 8.0;
#else
  pixel = (2.0 * corners + At(-1.0, 0.0) + At(1.0, 0.0) + At(0.0, -1.0) + At(0.0, 1.0)) / 12.0;
#endif
})";

// Draws one picture into another one of a different size, a little blurred.
void BlurStep(const Program& program, const Target& from, const Target& to, float intensity) {
  to.BindResolved();
  program.Use();
  const auto width = static_cast<float>(to.Size().X), height = static_cast<float>(to.Size().Y);
  program.Set("reach", Vector4{intensity / width, intensity / height, 0, 0});
  glBindTexture(GL_TEXTURE_2D, from.Picture());
  glDrawArrays(GL_TRIANGLES, 0, 3);
}

}  // namespace

BlurFilter::BlurFilter()
    : _halve(CoveringTriangleShader, BlurShader, "#define HALVE"), _double(CoveringTriangleShader, BlurShader) {}

// Draws the picture smaller and smaller, and then back to its full size in as many steps.
void BlurFilter::Apply(const Target& picture, float intensity) const {
  for (const GLenum capability : {GL_BLEND, GL_DEPTH_TEST, GL_CULL_FACE}) glDisable(capability);
  glBindVertexArray(_noVertices);

  // Level 0 is the picture itself, and each further level is half as large.
  std::deque<Target> smaller;
  const auto level = [&](std::size_t i) -> const Target& { return i == 0 ? picture : smaller[i - 1]; };
  do {
    const Target& last = level(smaller.size());
    const Target& half = smaller.emplace_back(IntVector2{last.Size().X / 2 + 1, last.Size().Y / 2 + 1});
    BlurStep(_halve, last, half, intensity);
  } while (smaller.back().Size().Y / 2 >= SmallestHeight);
  for (std::size_t i = smaller.size(); i > 0; --i) BlurStep(_double, level(i), level(i - 1), intensity);
}

}  // namespace Engine::Gl
