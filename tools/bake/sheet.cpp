/*
 * Draws sections of named pictures below each other in a grid and saves it as one image: a first
 * pass adds up the heights, because the canvas needs its size at the start, and a second one draws
 * and moves down by the same heights.
 */
#include "tools/bake/sheet.h"

#include <algorithm>
#include <cmath>

#include "tools/bake/drawing/canvas.h"

namespace bake {

constexpr int columns = 16, cellWidth = 100, cellHeight = 100, titleHeight = 34;

static int heightOf(const SheetSection& section) {
  // Rounds the rows up: 17 pictures take (17 + 15) / 16 = 2 rows, so 234 pixels. An empty section
  // keeps its title.
  return titleHeight + (int(section.pictures.size()) + columns - 1) / columns * cellHeight;
}

void drawSheet(const std::vector<SheetSection>& sections, const std::string& file) {
  int height = 0;
  for (const SheetSection& section : sections) height += heightOf(section);
  Canvas canvas(columns * cellWidth, height, 1);
  canvas.fill({0, 0, columns * cellWidth, double(height)}, hex("#4A4552"));
  double top = 0;
  for (const SheetSection& section : sections) {
    canvas.text(section.title, columns * cellWidth / 2.0, top + titleHeight / 2.0, 22,
                hex("#FFE9B8"));
    for (size_t i = 0; i < section.pictures.size(); i++) {
      const auto& [name, picture] = section.pictures[i];
      const double x = (double(i % columns) + 0.5) * cellWidth;
      const double y = top + titleHeight + (double(i / columns) + 0.45) * cellHeight;
      const double largest = std::max(picture.colour.width, picture.colour.height);
      // The whole bitmap has to fit, not only the frame.
      const double size = std::min(1.0, 78 / largest) * double(picture.frame.width);
      // Sheet pixels per bitmap pixel, at most 1, so small pictures are not enlarged.
      const double zoom = size / picture.frame.width;
      const Box& frame = picture.frame;
      canvas.picture(
          picture, x + (frame.left + frame.width / 2 - float(picture.colour.width) / 2) * zoom,
          y + (frame.top + frame.height / 2 - float(picture.colour.height) / 2) * zoom, size);
      // Up to 15 characters have size 11; 20 get 8.5.
      canvas.text(name, x, y + 48, std::min(11.0, 170.0 / double(name.size())), hex("#CFC5BB"));
    }
    top += heightOf(section);
  }
  canvas.save(file);
}

}  // namespace bake
