#pragma once

#include <cstdint>

namespace engine {

// A picture that code makes, such as letters. Without a window it is only a size.
class Texture {
 public:
  enum class Format : int { Colour, Coverage };  // four bytes a pixel, or one

  Texture(int width, int height, Format format = Format::Colour);
  ~Texture();
  Texture(const Texture&) = delete;

  int width() const { return width_; }
  int height() const { return height_; }
  // Replaces a part. Upper row first, without padding; colour premultiplied by alpha.
  void fill(int left, int top, int width, int height, const std::uint8_t* pixels);
  void smooth(bool on);  // between pixels; at first it is

  unsigned name() const { return name_; }  // of OpenGL; 0 without a window

 private:
  int width_, height_;
  Format format_;
  unsigned name_ = 0;
};

}  // namespace engine
