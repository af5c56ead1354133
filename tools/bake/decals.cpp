/*
 * Paints cracks, rubble, splashes, litter, niches and stairs as pictures whose numbers come from a
 * recipe. Most painters draw on a Canvas measured in cells and let decalOf() turn it into a
 * Picture. The two that paint splashes work in pixels and send their drops through pour(), which
 * derives the colours and normals from the coverage. Random details come from a Dice seeded by the
 * recipe, so adding, dropping or moving a dice() call changes the picture that a seed gives.
 */
#include "tools/bake/decals.h"

#include <cmath>
#include <numbers>

#include "tools/bake/drawing/canvas.h"

namespace bake {
namespace {

constexpr double scale = 128;  // pixels per cell
// `flat` is a normal without a slope: 128 is the middle value for across and down, as in pour().
const Colour ink = hex("#0C0A14"), shade = hex("#06040E"), flat{128, 128, 255};

Picture decalOf(const Canvas& canvas, double width, double height) {
  Picture picture;
  picture.colour = canvas.bitmap();
  // The frame keeps the exact size, while the canvas rounds up to whole pixels: 2.6 cells give a
  // frame of 332.8 and a bitmap 333 pixels wide.
  picture.frame = {0, 0, float(width * scale), float(height * scale)};
  picture.density = scale;
  return picture;
}

// Draws a branch of a crack, and the branches that start there.
void crackLine(Canvas& canvas, Dice& dice, Point at, double heading, int length, double thick,
               const Tint& tint) {
  for (int i = 0; i < length; i++) {
    const Point next{at.x + std::cos(heading) * 0.055, at.y + std::sin(heading) * 0.055};
    // The steps are separate lines because the width shrinks along the way: 0.027 is halved after
    // 11 of 22 steps. The lower limit of 0.007 keeps the tip almost a pixel wide.
    canvas.line({at, next}, std::max(0.007, thick * (1 - double(i) / length)), tint);
    at = next;
    heading += dice.around() * 0.9;
    // A branch has half the length and 0.6 of the thickness, which ends the recursion: 0.027 gives
    // 0.0162, then 0.0097, which is too thin to branch again. Branches draw from the same dice, so
    // the parent continues with the numbers that they leave.
    if (dice() < 0.06 && thick > 0.011)
      crackLine(canvas, dice, at, heading + (dice() < 0.5 ? -0.8 : 0.8), length / 2, thick * 0.6,
                tint);
  }
}

}  // namespace

// A pale edge at the lower right makes it look like a groove.
Picture paintCrack(const Fields& recipe, Icons&) {
  constexpr double side = 2.6;
  Canvas canvas(side, side, scale);
  const int length = int(recipe.number("length", 22));
  const double heading = recipe.number("heading", 0.4f);
  // Half the length of a straight crack, 0.605 for 22 steps. Starting that far back from the
  // middle keeps the crack roughly centred.
  const double reach = length * 0.055 / 2;
  // The pale pass must come first: the dark one covers it except for the strip that the shift of
  // 0.014, almost two pixels, leaves free.
  for (const auto& [tint, shift] :
       {std::pair{Tint({255, 240, 225}, 0.16f), 0.014}, {Tint(ink, 0.72f), 0.0}}) {
    // A new Dice with the same seed for both passes makes them follow the same path; a shared one
    // would give two different cracks.
    Dice dice(uint32_t(recipe.number("seed")));
    crackLine(canvas, dice,
              {side / 2 - std::cos(heading) * reach + shift,
               side / 2 - std::sin(heading) * reach + shift},
              heading, length, 0.027, tint);
  }
  return decalOf(canvas, side, side);
}

Picture paintRubble(const Fields& recipe, Icons&) {
  Canvas canvas(0.8, 0.65, scale);
  Dice dice(uint32_t(recipe.number("seed")));
  // Stones take the colours in turn, so the list needs at least one colour if there are stones.
  const std::vector<Colour> colours = recipe.colours("colours");
  for (int i = 0; i < int(recipe.number("count")); i++) {
    const double x = 0.4 + dice.around() * 0.6, y = 0.32 + dice.around() * 0.45;
    const double size = 0.02 + dice() * 0.05;
    // The shadow lies to the lower right and is drawn before the stone, which hides the rest of
    // it.
    canvas.oval(x + 0.017, y + 0.022, size * 1.1, size * 0.8, Tint(shade, 0.5f));
    std::vector<Point> corners;
    for (int k = 0; k < 6; k++)
      corners.push_back({x + std::cos(k * std::numbers::pi / 3) * size * (0.8 + dice() * 0.35),
                         y + std::sin(k * std::numbers::pi / 3) * size * 0.75});
    canvas.polygon(corners, colours[size_t(i) % colours.size()]);
    canvas.oval(x - size * 0.2, y - size * 0.25, size * 0.45, size * 0.3,
                Tint({255, 240, 220}, 0.25f));
  }
  return decalOf(canvas, 0.8, 0.65);
}

// Connects drops, with raised edges that shine in the light.
static Picture pour(const Canvas& drops, Colour colour) {
  const Bitmap cover = drops.bitmap();
  const int width = cover.width, height = cover.height;
  Field level(size_t(width) * size_t(height));
  // Only the opacity of the drops counts; the colour they were drawn in is lost here.
  for (size_t i = 0; i < level.size(); i++) level[i] = cover.data[i * 4 + 3] / 255.0f;
  blur(level, width, height, 2);

  Picture picture;
  picture.colour = picture.normal = Bitmap(width, height);
  // The outermost pixels are left out because the slopes read the neighbours on four sides.
  for (int y = 1; y < height - 1; y++)
    for (int x = 1; x < width - 1; x++) {
      const size_t i = size_t(y) * size_t(width) + size_t(x);
      // The blur makes close drops run together, and this cuts a new, firmer edge: a level of 0.4
      // gives 0, 0.5 gives 0.6, and about 0.57 gives 1.
      const float covered = share((level[i] - 0.4f) * 6);
      if (covered <= 0) continue;
      // Positive where the surface falls to the right, and below, where it falls downwards.
      const float slopeX = (level[i - 1] - level[i + 1]) * 1.6f;
      const float slopeY = (level[i - size_t(width)] - level[i + size_t(width)]) * 1.6f;
      // Above 0 on edges that face the upper left, where the level rises to the right and down and
      // both slopes are negative.
      const float glint = std::max(0.0f, -(slopeX * 0.6f + slopeY * 0.8f)) * 1.9f;
      picture.colour.set(x, y, colour * (0.8f + level[i] * 0.35f) + Colour{130, 50, 50} * glint,
                         covered * 0.84f);
      picture.normal.set(x, y, {128 + slopeX * 120, 128 + slopeY * 120, 140}, covered * 0.67f);
    }
  picture.frame = {0, 0, float(width), float(height)};
  return picture;
}

Picture paintBlood(const Fields& recipe, Icons&) {
  constexpr int side = 220;
  Dice dice(uint32_t(recipe.number("seed")));
  Canvas drops(side, side, 1);
  // Distances and radii are both flattened to 0.8, so the whole splash becomes an oval.
  auto drop = [&](double angle, double distance, double radius) {
    drops.oval(side / 2.0 + std::cos(angle) * distance,
               side / 2.0 + std::sin(angle) * distance * 0.8, radius, radius * 0.8, ink);
  };
  drop(0, 0, 24);
  for (int i = 0; i < 16; i++) {
    // The angle and the distance are drawn before the call, since C++ leaves the order of
    // arguments open and the picture depends on it. The factor 7 is a little more than a full
    // turn.
    const double angle = dice() * 7, distance = 12 + dice() * 32;
    drop(angle, distance, 5 + dice() * 13);
  }
  for (int i = 0; i < 30; i++) {
    const double angle = dice() * 7, distance = 40 + dice() * 60;
    // Drops shrink with the distance: the factor is 0.6 at 50 and 0.2 at 100.
    drop(angle, distance, 1.5 + dice() * 5 * (1 - distance / 125));
  }
  Picture picture = pour(drops, recipe.colour("colour"));
  // The bitmap has a fixed size, so the density decides how large it appears: 2 cells give 110
  // pixels per cell.
  picture.density = side / recipe.number("cells");
  return picture;
}

// Covers the edges and corners of the screen; the middle stays free.
Picture paintSplashes(const Fields& recipe, Icons&) {
  constexpr double width = 640, height = 360;
  Dice dice(uint32_t(recipe.number("seed")));
  Canvas drops(width, height, 1);
  for (int i = 0; i < int(recipe.number("count")); i++) {
    const double around = dice() * 2 * std::numbers::pi;
    // The centres lie on an oval 1.12 times as large as the screen: at the sides they are outside,
    // at x = -38.4 or 678.4, but near the corners they are inside.
    const Point at{width / 2 * (1 + std::cos(around) * 1.12),
                   height / 2 * (1 + std::sin(around) * 1.12)};
    const double size = 14 + dice() * 22;
    drops.oval(at.x, at.y, size, size, ink);
    for (int k = 0; k < 26; k++) {  // drops farther away are smaller
      const double heading = dice() * 7, away = dice() * 3.2;
      // `away` counts in sizes of the big drop. From 2 on, the second part is 0 and the radius
      // stays at 0.08 of the size.
      const double radius = size * (0.08 + 0.5 * dice() * std::max(0.0, 1 - away / 2));
      drops.oval(at.x + std::cos(heading) * away * size, at.y + std::sin(heading) * away * size,
                 radius, radius, ink);
    }
  }
  Picture picture = pour(drops, recipe.colour("colour"));
  picture.normal = {};
  return picture;
}

Picture paintLitter(const Fields& recipe, Icons& icons) {
  const Picture glyph = paintGlyph(recipe, icons);
  // Leaves room around the icon for its outline and the shifted shadow: a size of 0.6 gives a side
  // of 0.85.
  const double size = recipe.number("cells"), side = size * 1.25 + 0.1, middle = side / 2;
  Canvas canvas(side, side, scale);
  canvas.blurred(0.022, Tint({}, 0.5f),
                 [&](Canvas& own) { own.picture(glyph, middle + 0.01, middle + 0.03, size); });
  canvas.picture(glyph, middle, middle, size);
  // Dull, so that players don't mistake worthless litter for loot.
  canvas.blurred(0, Tint(hex("#55515C"), float(recipe.number("dust", 0))),
                 [&](Canvas& own) { own.picture(glyph, middle, middle, size); });
  return decalOf(canvas, side, side);
}

// The frame ends at the foot of the wall.
Picture paintNiche(const Fields& recipe, Icons& icons) {
  constexpr double width = 0.34, height = 0.37, left = 0.13, top = 0.045, whole = 0.6;
  const Picture glyph = paintGlyph(recipe, icons);
  Canvas canvas(whole, 0.54, scale), relief(whole, 0.54, scale);
  // A dark rim, 0.03 wider than the hole on all sides; the hole is painted over its middle.
  canvas.box({left - 0.03, top - 0.03, width + 0.06, height + 0.06}, 0.12, ink);
  canvas.box({left, top, width, height}, 0.1,
             downward(top, top + height, {Tint(shade), hex("#332A36")}));
  canvas.picture(glyph, whole / 2, 0.28, 0.25);
  canvas.fill({left + 0.02, top + height - 0.01, width - 0.04, 0.02}, Tint({200, 185, 190}, 0.35f));
  // Gives the hole a flat normal; the rest of the relief stays transparent.
  relief.fill({left, top, width, height}, flat);
  Picture picture = decalOf(canvas, whole, 0.54);
  picture.normal = relief.bitmap();
  picture.pivotY = 1;
  return picture;
}

Picture paintStairs(const Fields& recipe, Icons&) {
  const double width = recipe.number("width"), height = recipe.number("height");
  // Must be at least 1, since the height is divided by it.
  const int count = int(recipe.number("steps", 6));
  const double step = height / count;
  const Colour stone = recipe.colour("colour");
  const double rim = recipe.number("rim", 0);  // of stones, for steps that lead down a hole
  Canvas canvas(width, height, scale), relief(width, height, scale);
  for (int i = 0; i < count; i++) {
    // Steps are drawn from the bottom up and get narrower. `run` stays above 0 only if the width
    // exceeds twice the last inset, which is 0.275 for six steps without a rim.
    const double inset = rim + 0.055 * i, top = height - step * (i + 1), run = width - 2 * inset;
    const float light = 1 - float(i) / float(count) * 0.86f;
    // Ink across the full width darkens the strips that the inset leaves at both sides.
    canvas.fill({0, top, width, step}, ink);
    canvas.fill({inset, top, run, step}, stone * light);
    canvas.fill({inset, top, run, 0.022}, Tint(hex("#FFF5E6"), light / 2));
    canvas.fill({inset, top + step - 0.045, run, 0.045}, Tint(shade, 0.65f));
    // 108 instead of 128 tilts the normal slightly upwards.
    relief.fill({0, top, width, step}, Colour{128, 108, 255});
  }
  // The rim must follow the steps, whose ink would cover it.
  if (rim > 0) {
    const auto laid = [&](double x, double y, double across, double down) {
      const double line = 0.022;
      canvas.fill({x, y, across, down}, ink);
      canvas.fill({x + line, y + line, across - 2 * line, down - 2 * line}, stone * 1.12f);
      canvas.fill({x + line, y + line, across - 2 * line, 0.02}, Tint(hex("#FFF5E6"), 0.35f));
    };
    // Rounds to the nearest count, and the stones then stretch to fit: a width of 1 gives two
    // stones of 0.5.
    const int along = int(width / 0.45 + 0.5), up = int(height / 0.45 + 0.5);
    for (int i = 0; i < along; i++) laid(width / along * i, 0, width / along, rim);
    // The side stones start below the top row, so the corners aren't laid twice.
    for (int i = 0; i < up; i++)
      for (double x : {0., width - rim})
        laid(x, rim + (height - rim) / up * i, rim, (height - rim) / up);
  }
  Picture picture = decalOf(canvas, width, height);
  picture.normal = relief.bitmap();
  picture.pivotY = 1;
  return picture;
}

}  // namespace bake
