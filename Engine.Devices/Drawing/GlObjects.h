#pragma once

#include <GLES3/gl3.h>

#include <string_view>
#include <utility>

#include "Engine/Geometry/Projection.h"

// Classes for the objects of OpenGL, such as buffers and textures. Each class deletes its object in its destructor. All
// objects belong to the OpenGL context that is current when they are made.
namespace Engine::Gl {

// Owns an object of OpenGL, such as a texture.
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

// A program for the graphics device, which says where each corner of a triangle is, and which colour each pixel has.
class Program {
 public:
  // `defines` is put in front of each of the two shaders. They must not begin with a version line, because it is added
  // here. If the compiler refuses a shader, throws an error with the compiler's messages.
  Program(std::string_view vertex, std::string_view fragment, std::string_view defines = {});
  Program(const Program&) = delete;
  Program& operator=(const Program&) = delete;
  ~Program() { glDeleteProgram(_id); }

  void Use() const { glUseProgram(_id); }
  // Set a variable of the shaders. Call Use first.
  void Set(const char* uniform, const Vector4& value) const;
  void Set(const char* uniform, const Color& color) const { Set(uniform, Vector4{color.R, color.G, color.B, color.A}); }
  void Set(const char* uniform, const Matrix4& matrix) const;

 private:
  GLuint _id;
};

// Tells OpenGL where in the bound buffer the shaders find the input variable `location`. It has `count` numbers. They
// are floats, or bytes that mean 0 to 1.
void SetAttribute(GLuint location, GLint count, GLenum type, std::size_t stride, std::size_t offset);

// The pixels begin with the top row. Without pixels, the content of the texture is undefined.
void Fill(const TextureName& texture, IntVector2 size, const void* pixels, GLint wrap = GL_CLAMP_TO_EDGE);

// A picture that can be drawn into, and then shown as a texture. OpenGL counts rows from below, but textures here begin
// with the top row. So everything is drawn upside down into a Target: see UpsideDown.
class Target {
 public:
  explicit Target(IntVector2 size, int samples = 1);

  IntVector2 Size() const { return _size; }
  int Samples() const { return _samples; }
  void BeginDrawing() const;
  // Makes the finished picture, by mixing the samples of each pixel into one colour. Things that are drawn after that
  // lie on top of the picture, and their edges aren't smooth.
  void Resolve() const;
  // Lets OpenGL read from the finished picture, and draw over it.
  void BindResolved() const;
  GLuint Picture() const { return _picture; }

 private:
  IntVector2 _size;
  int _samples;
  TextureName _picture;
  Renderbuffer _depth, _sampledColor;
  Framebuffer _resolved, _sampled;
};

// Everything that is drawn into a Target needs this, because the first row of a Target is its top row, while OpenGL
// begins with the lowest row.
Matrix4 UpsideDown(const Matrix4& toClip);

}  // namespace Engine::Gl
