/*
 * Wraps one OpenGL texture with a single level and a fixed size. If no window can be opened,
 * `name_` stays 0, and the other methods do nothing with OpenGL.
 */
#include "engine/render/textures/texture.h"

#include <GLES3/gl3.h>

#include "engine/platform/window.h"
#include "engine/render/gl.h"

namespace engine {

Texture::Texture(int width, int height, Format format)
    : width_(width), height_(height), format_(format) {
  if (!window::open()) return;
  glGenTextures(1, &name_);
  glBindTexture(GL_TEXTURE_2D, name_);
  glTexStorage2D(GL_TEXTURE_2D, 1, format == Format::Colour ? GL_RGBA8 : GL_R8, width, height);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  smooth(true);
}

Texture::~Texture() {
  if (name_) glDeleteTextures(1, &name_);
}

void Texture::fill(int left, int top, int width, int height, const std::uint8_t* pixels) {
  if (!name_ || width <= 0 || height <= 0) return;
  glBindTexture(GL_TEXTURE_2D, name_);
  // Rows have no padding. A Coverage row of 5 pixels is 5 bytes, but with OpenGL's default of 4 it
  // would be read as 8. The setting is global and stays, so other uploads must set their own.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexSubImage2D(GL_TEXTURE_2D, 0, left, top, width, height,
                  format_ == Format::Colour ? GL_RGBA : GL_RED, GL_UNSIGNED_BYTE, pixels);
}

void Texture::smooth(bool on) {
  if (!name_) return;
  glBindTexture(GL_TEXTURE_2D, name_);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, on ? GL_LINEAR : GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, on ? GL_LINEAR : GL_NEAREST);
}

}  // namespace engine
