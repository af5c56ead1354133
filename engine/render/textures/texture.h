#pragma once

#include <cstdint>

namespace engine {

// A picture created by code, for example for letters. Without a window, it only has a size.
class Texture {
 public:
  enum class Format : int { Colour, Coverage };  // four bytes a pixel, or one

  Texture(int width, int height, Format format = Format::Colour);
  ~Texture();
  Texture(const Texture&) = delete;

  int width() const { return width_; }
  int height() const { return height_; }
  // Replaces a part. Top row first, without padding, premultiplied by alpha.
  void fill(int left, int top, int width, int height, const std::uint8_t* pixels);
  void smooth(bool on);  // interpolates between pixels; on by default

  unsigned name() const { return name_; }  // OpenGL's name; 0 without a window

 private:
  int width_, height_;
  Format format_;
  unsigned name_ = 0;
};

}  // namespace engine
