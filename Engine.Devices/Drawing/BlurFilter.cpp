#include "Engine.Devices/Drawing/BlurFilter.h"

#include <deque>

namespace Engine::Gl {
namespace {

// Halving ends at this height, so that a picture looks as blurred on any screen.
constexpr int SmallestHeight = 100;

constexpr std::string_view CoveringTriangleShader = R"(
out vec2 place;
void main() {
  place = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
  gl_Position = vec4(place * 2.0 - 1.0, 0.0, 1.0);
})";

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

void BlurStep(const Program& program, const Target& from, const Target& to, float intensity) {
  to.BindResolved();
  program.Use();
  program.Set("reach",
              Vector4{intensity / static_cast<float>(to.Size().X), intensity / static_cast<float>(to.Size().Y), 0, 0});
  glBindTexture(GL_TEXTURE_2D, from.Picture());
  glDrawArrays(GL_TRIANGLES, 0, 3);
}

}  // namespace

BlurFilter::BlurFilter()
    : _halve(CoveringTriangleShader, BlurShader, "#define HALVE"), _double(CoveringTriangleShader, BlurShader) {}

void BlurFilter::Apply(const Target& picture, float intensity) const {
  for (const GLenum capability : {GL_BLEND, GL_DEPTH_TEST, GL_CULL_FACE}) glDisable(capability);
  glBindVertexArray(_noVertices);
  std::deque<Target> smaller;
  const auto level = [&](std::size_t i) -> const Target& { return i == 0 ? picture : smaller[i - 1]; };
  do {
    const Target& last = level(smaller.size());
    BlurStep(_halve, last, smaller.emplace_back(IntVector2{last.Size().X / 2 + 1, last.Size().Y / 2 + 1}), intensity);
  } while (smaller.back().Size().Y / 2 >= SmallestHeight);
  for (std::size_t i = smaller.size(); i > 0; --i) BlurStep(_double, level(i), level(i - 1), intensity);
}

}  // namespace Engine::Gl
