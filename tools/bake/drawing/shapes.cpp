#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

#include "tools/bake/drawing/canvas.h"
#include "tools/bake/drawing/glyph.h"
#include "tools/bake/ui.h"

namespace bake {
namespace {

// Turns the points of a picture clockwise about its middle.
class Tilt {
 public:
  explicit Tilt(const Fields& recipe)
      : middle{recipe.numbers("size").at(0) / 2, recipe.numbers("size").at(1) / 2},
        angle(recipe.number("tilt", 0) * std::numbers::pi / 180) {}

  Point operator()(const Point& point) const {
    if (angle == 0) return point;
    const double x = point.x - middle.x, y = point.y - middle.y;
    return {middle.x + x * std::cos(angle) - y * std::sin(angle),
            middle.y + x * std::sin(angle) + y * std::cos(angle)};
  }

 private:
  Point middle;
  double angle;
};

// Returns the points of a polygon, path, disc or oval. A smooth one is curved through its points.
std::vector<Point> outlineOf(const Fields& fields, const Tilt& tilt) {
  if (fields.has("disc") || fields.has("oval")) {
    const auto n = fields.numbers(fields.has("disc") ? "disc" : "oval");
    const Point middle = tilt({n.at(0), n.at(1)});
    std::vector<Point> points;
    for (double turn = 0; turn < 6.28; turn += 0.1)
      points.push_back({middle.x + n.at(2) * std::cos(turn), middle.y + n.back() * std::sin(turn)});
    return points;
  }
  const bool closed = fields.has("polygon");
  std::vector<Point> given = fields.points(closed ? "polygon" : "path");
  std::transform(given.begin(), given.end(), given.begin(), tilt);
  if (!fields.flag("smooth")) return given;
  const int count = int(given.size());
  auto at = [&](int i) {
    return given[closed ? (i + count) % count : std::clamp(i, 0, count - 1)];
  };
  std::vector<Point> points;
  for (int i = 0; i < count - !closed; i++)
    for (double t = 0; t < 1; t += 0.1) {
      auto between = [&](double Point::*axis) {
        const double a = at(i - 1).*axis, b = at(i).*axis, c = at(i + 1).*axis, d = at(i + 2).*axis;
        return b + t / 2 * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
      };
      points.push_back({between(&Point::x), between(&Point::y)});
    }
  if (!closed) points.push_back(given.back());
  return points;
}

// Returns the area over which the shape's colours run.
Area areaOf(const Fields& fields, const Tilt& tilt) {
  auto numbers = [&](const char* name) { return fields.numbers(name); };
  if (fields.has("box")) {
    const auto n = numbers("box");
    return {n.at(0), n.at(1), n.at(2), n.at(3)};
  }
  if (fields.has("disc")) {
    const auto n = numbers("disc");
    const Point middle = tilt({n.at(0), n.at(1)});
    return {middle.x - n.at(2), middle.y - n.at(2), 2 * n.at(2), 2 * n.at(2)};
  }
  if (fields.has("oval")) {
    const auto n = numbers("oval");
    const Point middle = tilt({n.at(0), n.at(1)});
    return {middle.x - n.at(2), middle.y - n.at(3), 2 * n.at(2), 2 * n.at(3)};
  }
  const std::vector<Point> points = outlineOf(fields, tilt);
  Point low = points.at(0), high = low;
  for (const Point& point : points) {
    low = {std::min(low.x, point.x), std::min(low.y, point.y)};
    high = {std::max(high.x, point.x), std::max(high.y, point.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Paint paintOf(const Fields& fields, const Area& area) {
  if (fields.has("outward"))
    return outward(area.x + area.width / 2, area.y + area.height / 2, 0, area.width / 2,
                   fields.tints("outward"));
  const std::vector<Tint> tints = fields.tints("fill");
  if (tints.size() == 1) return tints[0];
  return downward(area.y, area.y + area.height, tints);
}

// Draws a shape, enlarged by `wider` on all sides.
void draw(Canvas& canvas, const Fields& fields, const Tilt& tilt, const Paint& paint,
          double wider = 0) {
  const double line = fields.number("line", 0);
  if (fields.has("text")) {
    const auto at = fields.numbers("at");
    canvas.text(fields.text("text"), at.at(0), at.at(1), fields.number("size"), paint, line);
  } else if (fields.has("polygon")) {
    std::vector<Point> points = outlineOf(fields, tilt);
    canvas.polygon(points, paint);
    points.push_back(points[0]);
    if (wider > 0) canvas.line(points, 2 * wider, paint);
  } else if (fields.has("path"))
    canvas.line(outlineOf(fields, tilt), line + 2 * wider, paint);
  else if (fields.has("oval")) {
    const auto n = fields.numbers("oval");
    const Point middle = tilt({n.at(0), n.at(1)});
    canvas.oval(middle.x, middle.y, n.at(2) + wider, n.at(3) + wider, paint);
  } else {
    const Area area = areaOf(fields, tilt).inset(-wider);
    const double radius = fields.has("disc") ? area.width / 2 : fields.number("round", 0);
    if (line > 0)
      canvas.frame(area, radius, paint, line);
    else
      canvas.box(area, radius, paint);
  }
}

// Lights a shape from above: its upper edge is bright, the lower one dark.
void bulge(Canvas& canvas, const std::vector<Point>& outline, double depth) {
  double area = 0;
  for (size_t i = 0; i < outline.size(); i++) {
    const Point &from = outline[i], &to = outline[(i + 1) % outline.size()];
    area += from.x * to.y - to.x * from.y;
  }
  auto rim = [&](double way, const Tint& tint) {
    std::vector<Point> moved = outline;  // the rim is what lies outside it
    if (area > 0) std::reverse(moved.begin(), moved.end());
    for (Point& point : moved) point = {point.x + 0.5 * way, point.y + way};
    moved.push_back(moved[0]);
    const double far = 1e4;
    moved.insert(moved.begin(), {{-far, -far}, {far, -far}, {far, far}, {-far, far}, {-far, -far}});
    canvas.blurred(depth / 3, tint, [&](Canvas& own) { own.polygon(moved, tint.colour); });
  };
  canvas.clipped(outline, [&] {
    rim(-0.5 * depth, {hex("#1C0A3A"), 0.6f});
    rim(0.4 * depth, {hex("#FFF6E0"), 0.6f});
  });
}

}  // namespace

/* size       of the frame
   up         how far its middle stands above the ground, in cells
   margin     room around it
   density    px a unit, or px: how wide it is in the atlas
   cells      how many cells a picture of the world is wide
   dead       true: dark and grey, without ink
   whole      true: the frame is what is drawn, margin and all; for lists
   slice      [x, y]: corners of a nine-slice
   over       recipes whose shapes are drawn below these
   tilt       45: what is drawn upright points to the upper right, as weapons must. Degrees,
              clockwise about the middle; boxes and texts stay, ovals remain level
   grip       how far up from the lower left corner the hand holds it
   shapes     from bottom to top: box [x, y, width, height] with "round", disc [x, y, radius],
              oval [x, y, radiusX, radiusY], polygon, path, or text "at" a centre, with its "size"
     fill       one colour, or several from top to bottom
     outward    colours from the middle to the edge instead
     line       draws the outline this thick
     smooth     polygon, path: in curves through the points
     ink        how far an edge of the picture's "ink" reaches beyond it
     volume     polygon, disc, oval: how far light and shade reach in from its edges
     inside     true: only what lies inside the last shape with volume
     blur       how far it is smeared */
Picture paintShapes(const Fields& recipe, Icons&) {
  const auto size = recipe.numbers("size");
  const float margin = recipe.number("margin", 2);
  float density = recipe.number("density", 2);
  if (recipe.has("px")) density = recipe.number("px") / size.at(0);
  const bool dead = recipe.flag("dead");
  Canvas canvas(size.at(0), size.at(1), density, margin);
  const Colour edge = recipe.colour("ink", hex("#0C0A14"));
  const Tilt tilt(recipe);
  std::vector<Point> around;
  for (const Fields& shape : recipe.list("shapes")) {
    Paint paint =
        paintOf(shape, shape.has("text") ? Area{0, 0, size[0], size[1]} : areaOf(shape, tilt));
    if (dead)
      for (auto& stop : paint.stops) stop.tint.colour = deadened(stop.tint.colour);
    const double blur = shape.number("blur", 0), ink = shape.number("ink", 0);
    auto paintIt = [&] {
      if (ink > 0 && !dead) draw(canvas, shape, tilt, edge, ink);
      if (blur > 0)
        canvas.blurred(blur, paint.stops[0].tint,
                       [&](Canvas& own) { draw(own, shape, tilt, paint.stops[0].tint.colour); });
      else
        draw(canvas, shape, tilt, paint);
    };
    if (shape.flag("inside"))
      canvas.clipped(around, paintIt);
    else {
      paintIt();
      if (shape.has("volume")) {
        around = outlineOf(shape, tilt);
        if (const double depth = shape.number("volume"); !dead) bulge(canvas, around, depth);
      }
    }
    shape.expectAllRead();
  }

  Picture picture;
  picture.colour = canvas.bitmap();
  picture.frame = {margin * density, margin * density, size[0] * density, size[1] * density};
  if (recipe.flag("whole")) {
    picture.trim();
    picture.frame = {0, 0, float(picture.colour.width), float(picture.colour.height)};
  }
  picture.density = recipe.has("cells") ? picture.frame.width / recipe.number("cells") : density;
  if (recipe.has("grip")) picture.holdAt(recipe.number("grip"));
  picture.pivotY += recipe.number("up", 0) * picture.density / picture.frame.height;
  if (recipe.has("slice")) {
    const auto corner = recipe.numbers("slice");
    picture.slice[0] = picture.slice[2] = (margin + corner.at(0)) * density;
    picture.slice[1] = picture.slice[3] = (margin + corner.at(1)) * density;
  }
  return picture;
}

}  // namespace bake
