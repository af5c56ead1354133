#include <stdexcept>

#include "tools/bake/drawing/canvas.h"
#include "tools/bake/ui.h"

namespace bake {
namespace {

// What the shape's colours run over.
Area areaOf(const Fields& fields) {
  auto numbers = [&](const char* name) { return fields.numbers(name); };
  if (fields.has("box")) {
    const auto n = numbers("box");
    return {n.at(0), n.at(1), n.at(2), n.at(3)};
  }
  if (fields.has("disc")) {
    const auto n = numbers("disc");
    return {n.at(0) - n.at(2), n.at(1) - n.at(2), 2 * n.at(2), 2 * n.at(2)};
  }
  if (fields.has("oval")) {
    const auto n = numbers("oval");
    return {n.at(0) - n.at(2), n.at(1) - n.at(3), 2 * n.at(2), 2 * n.at(3)};
  }
  const std::vector<Point> points = fields.points(fields.has("polygon") ? "polygon" : "path");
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

void draw(Canvas& canvas, const Fields& fields, const Paint& paint) {
  const double line = fields.number("line", 0);
  if (fields.has("text")) {
    const auto at = fields.numbers("at");
    canvas.text(fields.text("text"), at.at(0), at.at(1), fields.number("size"), paint, line);
  } else if (fields.has("polygon"))
    canvas.polygon(fields.points("polygon"), paint);
  else if (fields.has("path"))
    canvas.line(fields.points("path"), line, paint);
  else if (fields.has("oval")) {
    const auto n = fields.numbers("oval");
    canvas.oval(n.at(0), n.at(1), n.at(2), n.at(3), paint);
  } else {
    const Area area = areaOf(fields);
    const double radius = fields.has("disc") ? area.width / 2 : fields.number("round", 0);
    if (line > 0)
      canvas.frame(area, radius, paint, line);
    else
      canvas.box(area, radius, paint);
  }
}

}  // namespace

/* size       of the frame
   margin     room around it
   density    px a unit; cells: how many cells a picture of the world is wide
   slice      [x, y]: corners of a nine-slice
   over       recipes whose shapes lie below these
   shapes     one over the other: box [x, y, width, height] with "round", disc [x, y, radius],
              oval [x, y, radiusX, radiusY], polygon, path, or text "at" a middle with its "size"
     fill       one colour, or several from top to bottom
     outward    colours from the middle to the edge instead
     line       draws the outline this thick
     blur       how far it is smeared */
Picture paintShapes(const Fields& recipe, Icons&) {
  const auto size = recipe.numbers("size");
  const float density = recipe.number("density", 2), margin = recipe.number("margin", 2);
  Canvas canvas(size.at(0), size.at(1), density, margin);
  for (const Fields& shape : recipe.list("shapes")) {
    const Paint paint =
        paintOf(shape, shape.has("text") ? Area{0, 0, size[0], size[1]} : areaOf(shape));
    const double blur = shape.number("blur", 0);
    if (blur > 0)
      canvas.blurred(blur, paint.stops[0].tint,
                     [&](Canvas& own) { draw(own, shape, paint.stops[0].tint.colour); });
    else
      draw(canvas, shape, paint);
    shape.expectAllRead();
  }

  Picture picture;
  picture.colour = canvas.bitmap();
  picture.frame = {margin * density, margin * density, size[0] * density, size[1] * density};
  picture.density = recipe.has("cells") ? picture.frame.width / recipe.number("cells") : density;
  if (recipe.has("slice")) {
    const auto corner = recipe.numbers("slice");
    picture.slice[0] = picture.slice[2] = (margin + corner.at(0)) * density;
    picture.slice[1] = picture.slice[3] = (margin + corner.at(1)) * density;
  }
  return picture;
}

}  // namespace bake
