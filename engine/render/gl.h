#pragma once

#include <GLES3/gl3.h>

#include <map>
#include <string>
#include <vector>

#include "engine/core/maths.h"

// Thin handles over OpenGL ES 3.0. For the .cpp files of this folder.
namespace engine::gl {

// A pair of shaders. Sources are made when it is first used.
class Program {
 public:
  Program(std::string vertex, std::string fragment)
      : vertex_(std::move(vertex)), fragment_(std::move(fragment)) {}
  void use();
  int place(const char* uniform);  // -1: the shader does not have it
  void set(const char* uniform, float value) { glUniform1f(place(uniform), value); }
  void set(const char* uniform, Vec2 v) { glUniform2f(place(uniform), v.x, v.y); }
  void set(const char* uniform, Vec3 v) { glUniform3f(place(uniform), v.x, v.y, v.z); }
  void set(const char* uniform, Colour c) { glUniform4f(place(uniform), c.r, c.g, c.b, c.a); }
  // A material's value: a number, or a colour; whatever the shader declares.
  void setByName(const std::string& uniform, Colour value);
  // Binds the texture to a unit of its own.
  void texture(const char* uniform, int unit, GLuint name, GLenum target = GL_TEXTURE_2D);

 private:
  std::string vertex_, fragment_;
  GLuint name_ = 0;
  std::vector<std::pair<const char*, int>> places_;  // names are literals: compared as pointers
  std::map<std::string, std::pair<int, GLenum>> byName_;
};

// The text of a shader in shaders/; empty: there is none.
std::string_view source(std::string_view name);

// A picture that can be drawn into.
class Target {
 public:
  // Makes it anew only when something differs.
  void require(Int2 size, GLenum format, GLenum filter = GL_LINEAR);
  void bind() const;  // draws go there, over its whole size
  GLuint texture() const { return texture_; }
  GLuint frame() const { return frame_; }
  Int2 size() const { return size_; }

 private:
  Int2 size_;
  GLenum format_ = 0;
  GLuint texture_ = 0, frame_ = 0;
};

// Fills the bound target by one triangle. The program is in use.
void fillTarget();

}  // namespace engine::gl
