#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/maths.h"

// Thin handles over OpenGL ES 3.0. For the .cpp files of this folder.
namespace engine::gl {

using Name = unsigned;      // what OpenGL calls Name
using Constant = unsigned;  // and GLenum

// A pair of shaders. Sources are made when it is first used.
class Program {
 public:
  Program(std::string vertex, std::string fragment)
      : vertex_(std::move(vertex)), fragment_(std::move(fragment)) {}
  void use();
  int place(const char* uniform);  // -1: the shader does not have it
  void set(const char* uniform, float value);
  void set(const char* uniform, Vec2 v);
  void set(const char* uniform, Vec3 v);
  void set(const char* uniform, Colour c);
  // A material's value: a number, or a colour; whatever the shader declares.
  void setByName(const std::string& uniform, Colour value);
  // Binds the texture to a unit of its own.
  void texture(const char* uniform, int unit, Name name, Constant target = 0);  // 0: a plain one

 private:
  std::string vertex_, fragment_;
  Name name_ = 0;
  std::vector<std::pair<const char*, int>> places_;  // names are literals: compared as pointers
  std::map<std::string, std::pair<int, Constant>> byName_;
};

// The text of a shader in shaders/; empty: there is none.
std::string_view source(std::string_view name);

// A picture that can be drawn into.
class Target {
 public:
  // Makes it anew only when something differs.
  void require(Int2 size, Constant format);
  void bind() const;  // draws go there, over its whole size
  Name texture() const { return texture_; }
  Name frame() const { return frame_; }
  Int2 size() const { return size_; }

 private:
  Int2 size_;
  Constant format_ = 0;
  Name texture_ = 0, frame_ = 0;
};

// Fills the bound target by one triangle. The program is in use.
void fillTarget();

}  // namespace engine::gl
