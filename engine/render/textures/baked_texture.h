#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

#include "engine/core/maths.h"

namespace engine {

// A file as described in baked_format.h. It is mapped into memory, because copying a sheet of many
// megabytes would take as long as reading it.
class BakedTexture {
 public:
  static constexpr int levels = 4;

  explicit BakedTexture(const std::string& file);  // logs invalid files, whose size is then 0
  ~BakedTexture();
  BakedTexture(const BakedTexture&) = delete;
  BakedTexture& operator=(const BakedTexture&) = delete;

  Int2 size() const { return size_; }
  const std::uint8_t* level(int number) const;  // row by row

  // Copies a part of the first level to an image that is `width` pixels wide.
  void copy(Int2 corner, Int2 size, std::uint8_t* to, int width) const;

 private:
  std::string file_;
  void* bytes_ = nullptr;
  std::size_t length_ = 0;
  Int2 size_;
};

}  // namespace engine
