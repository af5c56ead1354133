#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

#include "engine/core/maths.h"

namespace engine {

// A file of baked_format.h. Its pixels are seen where the system keeps the file: a sheet has many
// megabytes, and a copy of them would take as long as reading them.
class BakedTexture {
 public:
  static constexpr int levels = 4;

  explicit BakedTexture(const std::string& file);  // a bad one is logged, and has no size
  ~BakedTexture();
  BakedTexture(const BakedTexture&) = delete;
  BakedTexture& operator=(const BakedTexture&) = delete;

  Int2 size() const { return size_; }
  const std::uint8_t* level(int number) const;  // one row after the other

  // Copies a part of the first level into pixels whose rows are `width` long.
  void copy(Int2 corner, Int2 size, std::uint8_t* to, int width) const;

 private:
  std::string file_;
  void* bytes_ = nullptr;
  std::size_t length_ = 0;
  Int2 size_;
};

}  // namespace engine
