#include "Engine.Devices/Drawing/GlObjects.h"

#include <fmt/format.h>

#include <algorithm>

#include "Orvane.Framework/Errors/Errors.h"

namespace Engine::Gl {

// The vertex shader runs for each corner of a triangle, and the fragment shader for each pixel.
Program::Program(std::string_view vertex, std::string_view fragment, std::string_view defines)
    : _id(glCreateProgram()) {
  std::string problems;
  char log[1024] = {};
  for (const auto& [kind, body] : {std::pair(GL_VERTEX_SHADER, vertex), {GL_FRAGMENT_SHADER, fragment}}) {
    const std::string source = fmt::format("#version 300 es\n{}\nprecision highp float;\n{}", defines, body);
    const char* const text = source.c_str();
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    glGetShaderInfoLog(shader, sizeof log, nullptr, log);
    problems += log;
    glAttachShader(_id, shader);
    glDeleteShader(shader);  // it exists as long as the program needs it
  }

  glLinkProgram(_id);
  GLint isLinked = 0;
  glGetProgramiv(_id, GL_LINK_STATUS, &isLinked);
  if (isLinked) return;

  // One of the shaders has a mistake, or they don't fit together.
  glGetProgramInfoLog(_id, sizeof log, nullptr, log);
  glDeleteProgram(_id);
  throw Framework::Error(fmt::format("The graphics device refuses a shader: {}{}", problems, log));
}

void Program::Set(const char* uniform, const Vector4& value) const {
  glUniform4f(glGetUniformLocation(_id, uniform), value.X, value.Y, value.Z, value.W);
}

void Program::Set(const char* uniform, const Matrix4& matrix) const {
  glUniformMatrix4fv(glGetUniformLocation(_id, uniform), 1, GL_FALSE, &matrix.Columns[0].X);
}

// Tells OpenGL where in the bound buffer the shaders find the input variable `location`, which has `count` numbers.
void SetAttribute(GLuint location, GLint count, GLenum type, std::size_t stride, std::size_t offset) {
  const bool isScaledToOne = type != GL_FLOAT;  // bytes from 0 to 255 become numbers from 0 to 1
  glEnableVertexAttribArray(location);
  glVertexAttribPointer(location, count, type, isScaledToOne, static_cast<GLsizei>(stride),
                        reinterpret_cast<const void*>(offset));
}

// `wrap` says what is seen beyond the edges of the texture: its last pixels, or the picture again.
void Fill(const TextureName& texture, IntVector2 size, const void* pixels, GLint wrap) {
  glBindTexture(GL_TEXTURE_2D, texture);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, size.X, size.Y, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
  for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) {
    glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
  }
  for (const GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, axis, wrap);
}

// To get smooth edges, each pixel can have several samples. These are drawn into a buffer of their own, and Resolve
// later mixes them into the picture.
//
// OpenGL draws into a framebuffer, to which pictures and buffers are attached. `_resolved` is the framebuffer of the
// finished picture (`_picture`), and `_sampled` is that of the samples (`_sampledColor`).
Target::Target(IntVector2 size, int samples) : _size(size), _samples(samples) {
  size = {std::max(size.X, 1), std::max(size.Y, 1)};  // OpenGL refuses an empty picture
  Fill(_picture, size, nullptr);
  glBindFramebuffer(GL_FRAMEBUFFER, _resolved);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _picture, 0);

  GLint maxSamples = 0;
  glGetIntegerv(GL_MAX_SAMPLES, &maxSamples);
  const int usedSamples = samples > 1 ? std::min(samples, maxSamples) : 0;
  // Makes a buffer, and attaches it to the framebuffer that was bound last.
  const auto attach = [&](const Renderbuffer& buffer, GLenum format, GLenum attachment) {
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, usedSamples, format, size.X, size.Y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
  };
  if (samples > 1) {
    glBindFramebuffer(GL_FRAMEBUFFER, _sampled);
    attach(_sampledColor, GL_RGBA8, GL_COLOR_ATTACHMENT0);
  }
  // `_depth` knows how near each pixel is, so that nearer things win. It is attached to the framebuffer into which
  // BeginDrawing lets things be drawn: `_sampled` if there are several samples, and otherwise `_resolved`.
  attach(_depth, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
}

void Target::BeginDrawing() const {
  glBindFramebuffer(GL_FRAMEBUFFER, _samples > 1 ? _sampled : _resolved);
  glViewport(0, 0, _size.X, _size.Y);
}

// Mixes the samples of each pixel into one colour, which makes the finished picture.
void Target::Resolve() const {
  if (_samples > 1) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _sampled);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _resolved);
    glBlitFramebuffer(0, 0, _size.X, _size.Y, 0, 0, _size.X, _size.Y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  }
  BindResolved();
}

void Target::BindResolved() const {
  glBindFramebuffer(GL_FRAMEBUFFER, _resolved);
  glViewport(0, 0, _size.X, _size.Y);
}

Matrix4 UpsideDown(const Matrix4& toClip) {
  Matrix4 flipped = toClip;
  for (Vector4& column : flipped.Columns) column.Y = -column.Y;
  return flipped;
}

}  // namespace Engine::Gl
