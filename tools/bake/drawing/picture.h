#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "tools/bake/drawing/pixels.h"

namespace bake {

struct Box {
  float left = 0, top = 0, width = 0, height = 0;
};

// RGBA, premultiplied by alpha.
struct Bitmap {
  int width = 0, height = 0;
  std::vector<uint8_t> data;

  Bitmap() = default;
  Bitmap(int w, int h) : width(w), height(h), data(size_t(w) * h * 4) {}
  uint8_t* at(int x, int y) { return &data[(size_t(y) * width + x) * 4]; }
  const uint8_t* at(int x, int y) const { return &data[(size_t(y) * width + x) * 4]; }
  void set(int x, int y, const Colour& colour, float alpha);  // alpha from 0 to 1
};

// Returns a smaller copy. Each new pixel is the average of those that it covers.
Bitmap shrunk(const Bitmap& bitmap, int width, int height);

// The result of a recipe, with its entry in the index: see baked_format.h.
struct Picture {
  Bitmap colour, normal;  // normal: empty, or as large as colour
  Box frame;              // in pixels, from the corner of the bitmap
  float density = 1;      // pixels per cell or UI unit
  float pivotX = 0.5f, pivotY = 0.5f;
  float slice[4] = {};  // left, top, right, bottom; all 0: not a nine-slice
  float angle = 0;      // of a weapon's tip, in degrees, anticlockwise
  int wrap = 0;         // pixels of a seamless sheet that are repeated around it

  void trim();  // removes empty edges
  void shrink(float factor);
  // For a weapon that points to the upper right, held this far up from the lower left corner.
  void holdAt(float grip);
};

std::string pack(const Picture& picture);  // for the cache
Picture unpack(const std::string& bytes);

}  // namespace bake
