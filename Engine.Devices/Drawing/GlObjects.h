#pragma once

#include <GLES3/gl3.h>

#include <string_view>
#include <utility>

#include "Engine/Geometry/Projection.h"

// Owners of what lives in the current OpenGL context.
namespace Engine::Gl {

template <void (&Generate)(GLsizei, GLuint*), void (&Delete)(GLsizei, const GLuint*)>
class Handle {
 public:
  Handle() { Generate(1, &_id); }
  Handle(const Handle&) = delete;
  Handle& operator=(const Handle&) = delete;
  ~Handle() { Delete(1, &_id); }

  operator GLuint() const { return _id; }

 private:
  GLuint _id = 0;
};

using Buffer = Handle<glGenBuffers, glDeleteBuffers>;
using VertexArray = Handle<glGenVertexArrays, glDeleteVertexArrays>;
using Framebuffer = Handle<glGenFramebuffers, glDeleteFramebuffers>;
using Renderbuffer = Handle<glGenRenderbuffers, glDeleteRenderbuffers>;
using TextureName = Handle<glGenTextures, glDeleteTextures>;

class Program {
 public:
  // The sources have no version line. Throws with the compiler's words when they are refused.
  Program(std::string_view vertex, std::string_view fragment, std::string_view defines = {});
  Program(const Program&) = delete;
  Program& operator=(const Program&) = delete;
  ~Program() { glDeleteProgram(_id); }

  void Use() const { glUseProgram(_id); }
  // While it is in use.
  void Set(const char* uniform, const Vector4& value) const;
  void Set(const char* uniform, const Color& color) const { Set(uniform, Vector4{color.R, color.G, color.B, color.A}); }
  void Set(const char* uniform, const Matrix4& matrix) const;

 private:
  GLuint _id;
};

// Points an attribute into the bound array buffer: floats, or bytes that stand for 0 to 1.
void SetAttribute(GLuint location, GLint count, GLenum type, std::size_t stride, std::size_t offset);

// Pixels to be read by a shader, the top row first; without any they are undefined.
void Fill(const TextureName& texture, IntVector2 size, const void* pixels, GLint wrap = GL_CLAMP_TO_EDGE);

// Something to draw into and then to read from. Its top row comes first as well, so all is drawn upside down.
class Target {
 public:
  explicit Target(IntVector2 size, int samples = 1);

  IntVector2 Size() const { return _size; }
  int Samples() const { return _samples; }
  void BeginDrawing() const;
  // Brings the samples together. What is drawn after this has one sample for each pixel, and no depth.
  void Resolve() const;
  void BindResolved() const;
  GLuint Picture() const { return _picture; }

 private:
  IntVector2 _size;
  int _samples;
  TextureName _picture;
  Renderbuffer _depth, _sampledColor;
  Framebuffer _resolved, _sampled;
};

// Takes the cube of a camera to a target.
Matrix4 UpsideDown(const Matrix4& toClip);

}  // namespace Engine::Gl
