#pragma once

#include <stdexcept>
#include <type_traits>
#include <vector>

// A rectangle of values, read as grid(x, y). An index outside throws.
template <class T>
class Grid {
 public:
  Grid() = default;
  Grid(int width, int height, T fill = {})
      : width_(width), height_(height), cells_(static_cast<std::size_t>(width) * height, fill) {}

  int width() const { return width_; }
  int height() const { return height_; }
  bool contains(int x, int y) const { return x >= 0 && y >= 0 && x < width_ && y < height_; }
  auto& operator()(int x, int y) { return cells_[index(x, y)]; }
  const auto& operator()(int x, int y) const { return cells_[index(x, y)]; }
  void fill(T value) { cells_.assign(cells_.size(), value); }

 private:
  std::size_t index(int x, int y) const {
    if (!contains(x, y)) throw std::out_of_range("outside the grid");
    return static_cast<std::size_t>(y) * width_ + x;
  }

  int width_ = 0, height_ = 0;
  // std::vector<bool> has no addressable elements, so bools are stored as bytes.
  std::vector<std::conditional_t<std::is_same_v<T, bool>, unsigned char, T>> cells_;
};
