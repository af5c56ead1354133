/*
 * Wraps the OpenGL ES objects that the renderer needs: shader programs with their uniforms,
 * textures that can be drawn to, and a pass over the whole target. A program is built when it is
 * first used, from texts such as those that source returns by name. Uniforms and textures are set
 * on the program in use, so use has to come before them. A target likewise has to be required
 * before it is bound. The calls change the state of the current context and do not restore it.
 */
#include "engine/render/gl.h"

#include <GLES3/gl3.h>

#include <stdexcept>

#include "engine/core/log.h"

namespace engine::gl {

namespace {

// Light can be brighter than white. So maps store it divided by these, the second after blurring.
constexpr const char* head =
    "#version 300 es\nprecision highp float;\nprecision mediump sampler2DArray;\n"
    "#define LIGHT_RANGE 4.0\n#define SOFT_RANGE 2.5\n"
    "#define VIGNETTE(at) clamp((length((at) * oval + vec2(0, 0.02)) - 0.42) / 0.6, 0.0, 1.0)\n";

// The status of shaders and programs is read by similar functions.
void check(GLuint name, GLenum status, decltype(&glGetShaderiv) ask,
           decltype(&glGetShaderInfoLog) read, const char* failure) {
  // Both kinds of object share this code because the caller passes the matching pair of functions.
  // A message longer than the buffer is cut off.
  GLint fine = 0;
  ask(name, status, &fine);
  if (fine) return;
  char message[2000] = "";
  read(name, sizeof message, nullptr, message);
  log::error(failure + std::string(message));
}

// The common head comes first because GLSL wants the version before everything else. The text
// itself must therefore not have a version line.
GLuint compile(GLenum kind, const std::string& text) {
  std::string whole = head + text;
  const char* start = whole.c_str();
  GLuint shader = glCreateShader(kind);
  glShaderSource(shader, 1, &start, nullptr);
  glCompileShader(shader);
  check(shader, GL_COMPILE_STATUS, glGetShaderiv, glGetShaderInfoLog,
        "A shader does not compile: ");
  return shader;
}

}  // namespace

void Program::use() {
  // The name is stored before anything is compiled, so a program that fails is not built again on
  // the next call.
  if (name_) return glUseProgram(name_);
  name_ = glCreateProgram();
  glAttachShader(name_, compile(GL_VERTEX_SHADER, vertex_));
  glAttachShader(name_, compile(GL_FRAGMENT_SHADER, fragment_));
  glLinkProgram(name_);
  check(name_, GL_LINK_STATUS, glGetProgramiv, glGetProgramInfoLog, "A shader does not link: ");
  glUseProgram(name_);
}

int Program::place(const char* uniform) {
  for (auto [name, place] : places_)
    if (name == uniform) return place;
  // A uniform that the program lacks, or that the compiler removed as unused, gives -1. This is
  // remembered too, and OpenGL ignores values set at -1.
  int place = glGetUniformLocation(name_, uniform);
  places_.push_back({uniform, place});
  return place;
}

void Program::set(const char* uniform, float value) { glUniform1f(place(uniform), value); }
void Program::set(const char* uniform, Vec2 v) { glUniform2f(place(uniform), v.x, v.y); }
void Program::set(const char* uniform, Vec3 v) { glUniform3f(place(uniform), v.x, v.y, v.z); }
void Program::set(const char* uniform, Colour c) {
  glUniform4f(place(uniform), c.r, c.g, c.b, c.a);
}

void Program::setByName(const std::string& uniform, Colour value) {
  // The first call lists the active uniforms with their types, which needs a linked program.
  // OpenGL reports an array under its name with [0] at the end.
  if (byName_.empty()) {
    GLint count = 0;
    glGetProgramiv(name_, GL_ACTIVE_UNIFORMS, &count);
    for (int i = 0; i < count; ++i) {
      char name[100];
      GLint size;
      GLenum type;
      glGetActiveUniform(name_, GLuint(i), sizeof name, nullptr, &size, &type, name);
      byName_[name] = {glGetUniformLocation(name_, name), type};
    }
  }
  auto found = byName_.find(uniform);
  if (found == byName_.end()) return;
  auto [place, type] = found->second;
  // The type in the shader decides how many channels are passed on: a vec2 gets red and green.
  // Uniforms of other types, such as vec3, are left as they are.
  if (type == GL_FLOAT) glUniform1f(place, value.r);
  if (type == GL_FLOAT_VEC2) glUniform2f(place, value.r, value.g);
  if (type == GL_FLOAT_VEC4) glUniform4f(place, value.r, value.g, value.b, value.a);
}

void Program::texture(const char* uniform, int unit, Name name, Constant target) {
  if (!target) target = GL_TEXTURE_2D;
  int at = place(uniform);
  // A shader without this sampler leaves the unit untouched.
  if (at < 0) return;
  glActiveTexture(GL_TEXTURE0 + GLenum(unit));
  glBindTexture(target, name);
  // A sampler holds the number of the unit, not the name of the texture. The unit also stays
  // active, so the next glBindTexture elsewhere acts on it.
  glUniform1i(at, unit);
}

void Target::require(Int2 size, Constant format) {
  // An unchanged target keeps its content and is not bound, while a new one is left bound and
  // cleared. Callers can rely on neither and should call bind before they draw.
  if (size == size_ && format == format_) return;
  if (texture_) {
    glDeleteTextures(1, &texture_);
    glDeleteFramebuffers(1, &frame_);
  }
  size_ = size;
  format_ = format;
  glGenTextures(1, &texture_);
  // This replaces whatever texture the active unit had, so require targets before setting the
  // textures of a pass.
  glBindTexture(GL_TEXTURE_2D, texture_);
  // Storage made this way cannot change its size or format, which is why a change deletes the
  // texture and makes another.
  glTexStorage2D(GL_TEXTURE_2D, 1, format, size.x, size.y);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  // By default textures repeat, and the linear filter would blend the opposite edge into the
  // border.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  glGenFramebuffers(1, &frame_);
  glBindFramebuffer(GL_FRAMEBUFFER, frame_);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_, 0);
  glViewport(0, 0, size.x, size.y);
  // The content of new storage is undefined until it is cleared, here to transparent black.
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
}

void Target::bind() const {
  glBindFramebuffer(GL_FRAMEBUFFER, frame_);
  // The viewport belongs to the context, not to the framebuffer, so each switch has to set it
  // again.
  glViewport(0, 0, size_.x, size_.y);
}

void fillTarget() {
  static GLuint nothing = 0;  // a vertex array without vertices
  if (!nothing) glGenVertexArrays(1, &nothing);
  // Without attributes, the vertex shader has to derive its three corners from gl_VertexID. The
  // empty array also keeps out attributes enabled in another one, and it stays bound afterwards.
  glBindVertexArray(nothing);
  glDrawArrays(GL_TRIANGLES, 0, 3);
}

std::string_view source(std::string_view name) {
  // Built on the first call. Each included file has to be a string literal, so the views stay
  // valid as long as the program runs.
  static const std::map<std::string_view, std::string_view> all = {
      {
          "quad.vert",
#include "engine/render/shaders/quad.vert.glsl"
      },
      {
          "quad.frag",
#include "engine/render/shaders/quad.frag.glsl"
      },
      {
          "screen.vert",
#include "engine/render/shaders/screen.vert.glsl"
      },
      {
          "pictures",
#include "engine/render/shaders/pictures.glsl"
      },
      {
          "sprite",
#include "engine/render/shaders/sprite.glsl"
      },
      {
          "dyed",
#include "engine/render/shaders/dyed.glsl"
      },
      {
          "tinted",
#include "engine/render/shaders/tinted.glsl"
      },
      {
          "mist",
#include "engine/render/shaders/mist.glsl"
      },
      {
          "ripple",
#include "engine/render/shaders/ripple.glsl"
      },
      {
          "rays",
#include "engine/render/shaders/rays.glsl"
      },
      {
          "grid",
#include "engine/render/shaders/grid.glsl"
      },
      {
          "sheen",
#include "engine/render/shaders/sheen.glsl"
      },
      {
          "spotlight",
#include "engine/render/shaders/spotlight.glsl"
      },
      {
          "grey",
#include "engine/render/shaders/grey.glsl"
      },
      {
          "ground",
#include "engine/render/shaders/ground.glsl"
      },
      {
          "light",
#include "engine/render/shaders/light.glsl"
      },
      {
          "shadow",
#include "engine/render/shaders/shadow.glsl"
      },
      {
          "blur",
#include "engine/render/shaders/blur.glsl"
      },
      {
          "soften",
#include "engine/render/shaders/soften.glsl"
      },
      {
          "slope",
#include "engine/render/shaders/slope.glsl"
      },
      {
          "effects",
#include "engine/render/shaders/effects.glsl"
      },
  };
  auto found = all.find(name);
  // An unknown name gives an empty text instead of an error.
  return found == all.end() ? std::string_view() : found->second;
}

}  // namespace engine::gl
