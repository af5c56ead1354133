#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "tools/bake/drawing/picture.h"

typedef struct _cairo cairo_t;

namespace bake {

// A colour with its opacity.
struct Tint {
  Colour colour;
  float alpha = 1;

  Tint() = default;
  Tint(const Colour& value, float share = 1) : colour(value), alpha(share) {}
};

// One colour or a gradient.
struct Paint {
  enum class Kind { plain, linear, radial } kind = Kind::plain;
  double from[3] = {}, to[3] = {};  // x, y, radius
  struct Stop {
    double place;
    Tint tint;
  };
  std::vector<Stop> stops;

  Paint(const Colour& colour) : stops{{0, colour}} {}
  Paint(const Tint& tint) : stops{{0, tint}} {}
  Paint(Kind gradient, std::vector<Stop> colours) : kind(gradient), stops(std::move(colours)) {}
};

// Colours at equal distances from top to bottom, and colours at given positions.
Paint downward(double top, double bottom, const std::vector<Tint>& tints);
Paint downward(double top, double bottom, std::vector<Paint::Stop> stops);
Paint outward(double x, double y, double inner, double outer, const std::vector<Tint>& tints);
Paint outward(double x, double y, double inner, double outer, std::vector<Paint::Stop> stops);

struct Area {
  double x = 0, y = 0, width = 0, height = 0;
  Area inset(double by) const { return {x + by, y + by, width - 2 * by, height - 2 * by}; }
};

struct Point {
  double x = 0, y = 0;
};

// The few shapes from which everything is drawn. Lengths are in units of `scale` pixels. The margin
// is added around the given size.
class Canvas {
 public:
  Canvas(double width, double height, double scale, double margin = 0);

  void fill(const Area& area, const Paint& paint);
  void box(const Area& area, double radius, const Paint& paint);
  void frame(const Area& area, double radius, const Paint& paint, double lineWidth);
  void oval(double x, double y, double radiusX, double radiusY, const Paint& paint);
  void disc(double x, double y, double radius, const Paint& paint);
  void polygon(const std::vector<Point>& points, const Paint& paint);
  void line(const std::vector<Point>& points, double lineWidth, const Paint& paint);
  void curve(Point from, Point over, Point to, double lineWidth, const Paint& paint);
  void picture(const Picture& picture, double x, double y, double size,
               double turn = 0);  // relative to the frame's middle
  void text(const std::string& text, double x, double y, double size, const Paint& paint,
            double outline = 0);  // centred; needs a font

  void clipped(const Area& area, double radius, const std::function<void()>& draw);
  void clipped(const std::vector<Point>& polygon, const std::function<void()>& draw);
  void moved(double x, double y, double turn, double scaleX, double scaleY,
             const std::function<void()>& draw);
  // Draws the shapes of `draw` in one colour, blurred.
  void blurred(double radius, const Tint& tint, const std::function<void(Canvas&)>& draw);

  Bitmap bitmap() const;
  void save(const std::string& pngFile) const;

 private:
  void use(const Paint& paint);
  void roundPath(const Area& area, double radius);
  void draw(const Bitmap& bitmap, float alpha);

  Canvas another() const { return {size.x, size.y, scale, margin}; }

  Point size;
  double scale, margin;
  std::shared_ptr<cairo_t> context;
};

// Sets the font for texts in pictures.
void useFont(const std::string& file);

}  // namespace bake
