#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/maths.h"

// Thin wrappers around OpenGL ES 3.0. Internal to this folder.
namespace engine::gl {

using Name = unsigned;      // GLuint
using Constant = unsigned;  // GLenum

// A shader program, compiled when it is first used.
class Program {
 public:
  Program(std::string vertex, std::string fragment)
      : vertex_(std::move(vertex)), fragment_(std::move(fragment)) {}
  void use();
  int place(const char* uniform);  // -1: not in the shader
  void set(const char* uniform, float value);
  void set(const char* uniform, Vec2 v);
  void set(const char* uniform, Vec3 v);
  void set(const char* uniform, Colour c);
  // Sets a material's value: a number or a colour, as declared in the shader.
  void setByName(const std::string& uniform, Colour value);
  // Binds a texture to a texture unit.
  void texture(const char* uniform, int unit, Name name, Constant target = 0);  // 0: GL_TEXTURE_2D

 private:
  std::string vertex_, fragment_;
  Name name_ = 0;
  std::vector<std::pair<const char*, int>> places_;  // literals, compared by pointer
  std::map<std::string, std::pair<int, Constant>> byName_;
};

// Returns a shader from shaders/, or an empty text.
std::string_view source(std::string_view name);

// A texture that can be drawn into.
class Target {
 public:
  // Recreates it if the size or format has changed.
  void require(Int2 size, Constant format);
  void bind() const;  // for drawing, over its whole size
  Name texture() const { return texture_; }
  Name frame() const { return frame_; }
  Int2 size() const { return size_; }

 private:
  Int2 size_;
  Constant format_ = 0;
  Name texture_ = 0, frame_ = 0;
};

// Fills the bound target with a single triangle, using the current program.
void fillTarget();

}  // namespace engine::gl
