/*
 * Paints two light effects, a standing beam and a curved blade trail, as polygons with gradients
 * drawn inside the canvas's additive call. Both stack wide, faint layers with narrow, stronger
 * ones to get a bright core. The recipe gives only the width in cells, from which the density
 * follows; shapes and proportions are fixed here.
 */
#include <array>
#include <cmath>
#include <numbers>

#include "canvas.h"
#include "ui.h"

namespace bake {

// Light that stands over precious drops; its foot is the lower edge. White, to be tinted.
Picture paintBeam(const Fields& recipe, Icons&) {
  constexpr double width = 48, height = 216;
  Canvas canvas(width, height, 1);
  canvas.additive([&] {
    // Three nested layers at 100%, 50% and 16% of the width, each clear at the top and strongest
    // at the foot.
    for (const auto& [part, alpha] : {std::pair{1.0, 0.22f}, {0.5, 0.3f}, {0.16, 0.55f}}) {
      // Half widths: the widest layer has 24 at the top and narrows to 16 at the foot.
      const double top = width / 2 * part, foot = width / 3 * part, middle = width / 2;
      canvas.polygon(
          {{middle - top, 0}, {middle + top, 0}, {middle + foot, height}, {middle - foot, height}},
          downward(0, height, {Tint({255, 255, 255}, 0), Tint({255, 255, 255}, alpha)}));
    }
  });
  Picture picture;
  picture.colour = canvas.bitmap();
  picture.frame = {0, 0, width, height};
  // A beam that is 2 cells wide gets 24 pixels per cell.
  picture.density = float(width) / recipe.number("cells");
  picture.pivotY = 1;
  return picture;
}

// A blade's trail: a crescent that fades towards the start of the swing, from above to the right.
// Its middle is where the hero stands.
Picture paintSlash(const Fields& recipe, Icons&) {
  // Angles are in radians with y pointing down: -1.9 is just left of straight up, 0.62 is to the
  // lower right.
  constexpr double side = 256, radius = 112, from = -1.9, to = 0.62;
  constexpr int steps = 40;
  const Colour edge = hex("#FFF6DC"), glow = hex("#FF8A2C");
  Canvas canvas(side, side, 1);
  // `t` runs along the swing from 0 to 1. The factor 0.8 flattens the circle. The widest band
  // reaches 1.12 * 112 = 125.4, just within the half side of 128.
  auto ray = [&](double t, double distance) {
    const double angle = from + (to - from) * t;
    return Point{side / 2 + std::cos(angle) * distance * radius,
                 side / 2 + std::sin(angle) * distance * radius * 0.8};
  };
  // The gradient follows the straight line between the ends of the arc, clear at the start and
  // strongest at 0.55.
  auto fading = [&](const Colour& colour, float alpha) {
    Paint paint(
        Paint::Kind::linear,
        {{0, Tint(colour, 0)}, {0.55, Tint(colour, alpha)}, {1, Tint(colour, alpha * 0.9f)}});
    const Point start = ray(0, 1), end = ray(1, 1);
    paint.from[0] = start.x, paint.from[1] = start.y, paint.to[0] = end.x, paint.to[1] = end.y;
    return paint;
  };
  // `outer` is a share of the radius; `thickness` scales the 0.36 of the radius used below.
  struct Band {
    Colour colour;
    float alpha;
    double thickness, outer;
  };
  std::vector<Point> rim;
  for (int i = 0; i <= steps; i++) rim.push_back(ray(double(i) / steps, 1));
  canvas.additive([&] {
    for (const Band& band : {Band{glow, 0.2f, 1.35, 1.12},
                             {glow, 0.35f, 1.15, 1.05},
                             {glow, 0.55f, 1, 1},
                             {edge, 0.75f, 0.42, 1}}) {
      std::vector<Point> outline;
      for (int i = 0; i <= steps; i++) outline.push_back(ray(double(i) / steps, band.outer));
      // Comes back along the inner edge, so that the outline closes without crossing itself.
      for (int i = steps; i >= 0; i--) {
        const double t = double(i) / steps;
        // The sine is zero at both ends, which gives pointed tips. The power 1.6 moves the
        // thickest place from 0.5 to about 0.65, nearer the end of the swing.
        const double thickness =
            band.thickness * 0.36 * std::pow(std::sin(std::numbers::pi * std::pow(t, 1.6)), 0.8);
        // If rounding made the sine negative, pow would return NaN; with 0.0 as first argument,
        // max then yields 0.
        outline.push_back(ray(t, band.outer - std::max(0.0, thickness)));
      }
      canvas.polygon(outline, fading(band.colour, band.alpha));
    }
    canvas.line(rim, 2, fading({255, 255, 255}, 0.95f));
  });
  Picture picture;
  picture.colour = canvas.bitmap();
  picture.frame = {0, 0, side, side};
  picture.density = float(side) / recipe.number("cells");
  return picture;
}

}  // namespace bake
