/*
 * Draws the controls of the interface, from panels and buttons to bars and gamepad keys, at two
 * pixels per unit. Each painter makes a Piece, whose canvas has its origin at the control's
 * corner, and paints mostly from the outside inwards: shadow, dark outline, border, face,
 * highlights. Later shapes cover the middle of earlier ones and leave only a ring of each visible,
 * so the order of calls matters. Piece::done then turns the canvas into a Picture and records
 * where the control lies within the margin and which corners must not stretch.
 */
#include "tools/bake/ui.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "tools/bake/drawing/canvas.h"

namespace bake {
namespace {

// Pixels per unit. The painters work in units; only Piece::done converts.
constexpr double density = 2;
const Colour ink = hex("#0C0A14"), shade = hex("#06040E"), white{255, 255, 255};
const Colour metalTop = hex("#F3CF8B"), metalMiddle = hex("#B98546"), metalFoot = hex("#6B4526");

// Takes the ends of the gradient explicitly, so that shapes at different heights can each have the
// full range from light to dark.
Paint metal(double top, double bottom) {
  return downward(top, bottom, {{0, metalTop}, {0.4, metalMiddle}, {1, metalFoot}});
}

Tint gloom(float alpha) { return {shade, alpha}; }

// A control, with a margin for its shadow and glow.
struct Piece {
  // Has to be declared before canvas, which is constructed from these values.
  double width, height, margin;
  Canvas canvas;

  // Rounding the margin up puts the control's corner on a whole pixel.
  Piece(double w, double h, double around)
      : width(w), height(h), margin(std::ceil(around)), canvas(w, h, density, margin) {}
  // The size needs two numbers; at() throws if one is absent.
  Piece(const Fields& recipe, double around)
      : Piece(recipe.numbers("size").at(0), recipe.numbers("size").at(1), around) {}

  Area whole() const { return {0, 0, width, height}; }

  // corner: the size of a nine-slice's corners, 0 for a plain picture.
  Picture done(double cornerX = 0, double cornerY = 0) const {
    Picture picture;
    picture.colour = canvas.bitmap();
    picture.density = density;
    // The control without its margin, in pixels of the bitmap. For 100 by 40 units and a margin of
    // 3, this is 6, 6, 200, 80.
    picture.frame = {float(margin * density), float(margin * density), float(width * density),
                     float(height * density)};
    // Slices count from the edge of the bitmap, so they include the margin: a corner of 10 with a
    // margin of 3 gives 26 pixels.
    if (cornerX > 0) picture.slice[0] = picture.slice[2] = float((margin + cornerX) * density);
    if (cornerY > 0) picture.slice[1] = picture.slice[3] = float((margin + cornerY) * density);
    return picture;
  }
};

// blur is as in CSS: twice the standard deviation.
void shadow(Canvas& canvas, double blur, double down, float alpha, const Area& area,
            double radius) {
  // Halved because the canvas takes the standard deviation.
  canvas.blurred(blur / 2, gloom(alpha), [&](Canvas& own) {
    own.box({area.x, area.y + down, area.width, area.height}, radius, ink);
  });
}

void diamond(Canvas& canvas, double x, double y, double size, const Colour& colour, double border) {
  canvas.moved(x, y, std::numbers::pi / 4, 1, 1, [&] {
    const double half = size / 2, outer = half + border;
    canvas.fill({-outer, -outer, 2 * outer, 2 * outer}, ink);
    Paint face(Paint::Kind::linear,
               {{0, mix(colour, white, 0.7f)}, {0.5, colour}, {1, colour * 0.6f}});
    // From corner to corner of the square. After the turn these are its top and bottom, so the
    // light end is on top.
    face.from[0] = face.from[1] = -half;
    face.to[0] = face.to[1] = half;
    canvas.fill({-half, -half, size, size}, face);
  });
}

// Faint speckles of one unit, which is two pixels. The fixed seed gives the same pattern in each
// run.
void grain(Canvas& canvas, const Area& area) {
  Dice dice(3);
  for (double y = area.y; y < area.y + area.height; y++)
    for (double x = area.x; x < area.x + area.width; x++)
      canvas.fill({x, y, 1, 1}, Tint(dice() < 0.5 ? Colour{} : white, 0.013f));
}

}  // namespace

Picture paintPanel(const Fields& recipe, Icons&) {
  const double radius = recipe.number("radius", 14), rim = recipe.number("rim", 3);
  const double studs = recipe.number("studs", 9), blur = recipe.number("shadow", 22);
  const std::vector<Tint> fill = recipe.tints("fill");
  // The margin grows with the blur, because the shadow both spreads and moves down. The default of
  // 22 gives 34.4, rounded up to 35.
  Piece piece(recipe, blur * 1.2 + 8);
  Canvas& canvas = piece.canvas;
  const Area whole = piece.whole();
  // A negative inset enlarges the area. Each radius changes by the same amount as its inset, which
  // keeps the rings equally wide round the corners.
  shadow(canvas, blur, blur * 0.36, 0.55f, whole.inset(-2), radius + 2);
  canvas.box(whole.inset(-2), radius + 2, ink);
  canvas.box(whole, radius, metal(0, piece.height));
  // Leaves a metal ring as wide as rim. The fill starts 1.5 units further in, so a dark line
  // separates the two.
  canvas.box(whole.inset(rim), radius - rim, ink);
  const Area inner = whole.inset(rim + 1.5);
  // The clip lets the fills below cover the whole area without spilling over the rounded rim.
  canvas.clipped(inner, radius - rim - 1.5, [&] {
    canvas.fill(whole, downward(0, piece.height, fill));
    canvas.fill({0, inner.y, piece.width, 1.5}, Tint({255, 225, 180}, 0.12f));
    // Darkens towards the edges; the middle stays clear because the gradient starts fully
    // transparent.
    canvas.fill(
        whole, outward(piece.width / 2, piece.height / 2, std::min(piece.width, piece.height) * 0.3,
                       std::max(piece.width, piece.height) * 0.75, {gloom(0), gloom(0.45f)}));
    grain(canvas, whole);
  });
  if (studs > 0)
    for (const double x : {7.0, piece.width - 7})
      for (const double y : {7.0, piece.height - 7}) diamond(canvas, x, y, studs, metalMiddle, 2);
  // The studs must lie within the corners or they would be stretched. Their centres are at 7 and a
  // stud of 9 reaches (4.5 + 2) * 1.41 = 9.2 further, to 16.2, so 20 is enough; it still is for
  // 14, but not much beyond that.
  const double corner = studs > 0 ? 20 : radius + 2;
  return piece.done(corner, corner);
}

Picture paintButton(const Fields& recipe, Icons&) {
  const std::vector<Colour> colours = recipe.colours("colours");  // top, bottom, lip
  // Pressing moves the face down by 4 and leaves the outline in place.
  const double radius = recipe.number("radius", 12), face = recipe.flag("pressed") ? 4 : 0;
  Piece piece(recipe, 14);
  Canvas& canvas = piece.canvas;
  // The face is 5 units shorter than the button, so the lip shows 5 units high below it, and only
  // 1 when pressed.
  const double width = piece.width, height = piece.height, faceHeight = height - 5;
  shadow(canvas, 10, 4, 0.55f, piece.whole().inset(-2), radius + 2);
  canvas.box(piece.whole().inset(-2), radius + 2, ink);
  canvas.box(piece.whole(), radius, colours.at(2));
  canvas.box({0, face, width, faceHeight}, radius,
             recipe.flag("metal") ? metal(0, height)
                                  : downward(0, height, {Tint(hex("#FFD9A0")), colours[1]}));
  // Leaves a border of 2 units from the shape beneath.
  canvas.clipped({2, face + 2, width - 4, faceHeight - 4}, radius - 2, [&] {
    canvas.fill({0, face, width, height}, downward(0, height, {Tint(colours[0]), colours[1]}));
    canvas.fill({0, face + 2, width, 1.5}, Tint(white, 0.22f));
    canvas.fill({0, face, width, height / 2},
                downward(face, face + height / 2, {Tint(white, 0.1f), Tint(white, 0)}));
  });
  // More height than width is kept, because the vertical corners also hold the lip and the shift
  // of a pressed face. The same slices therefore suit both states.
  return piece.done(radius + 4, radius + 8);
}

Picture paintFocus(const Fields& recipe, Icons&) {
  const double radius = recipe.number("radius");
  Piece piece(recipe, 22);
  const Area outline = piece.whole().inset(-3.5);
  // Drawn twice: blurred as the glow, then sharp on top.
  auto draw = [&](Canvas& canvas) { canvas.frame(outline, radius + 3, hex("#FFF1C4"), 3); };
  piece.canvas.blurred(7, hex("#FFC65C"), draw);
  draw(piece.canvas);
  // A ring has no straight part that could be stretched.
  if (recipe.flag("round")) return piece.done();
  return piece.done(radius + 10, radius + 10);  // as wide as the glow
}

/* colour   of border and glow; a plain slot without it
   glow     strength of the glow, 1 unless given
   pips     diamonds that show the quality, for the colour-blind */
Picture paintSlot(const Fields& recipe, Icons&) {
  const double radius = recipe.number("radius", 10);
  const bool coloured = recipe.has("colour");
  const Colour colour = recipe.colour("colour", {});
  const float glow = recipe.number("glow", 1);
  Piece piece(recipe, 3);
  Canvas& canvas = piece.canvas;
  // The width also serves as the height in the gradients, so a slot is expected to be square.
  const double size = piece.width;
  const Area whole = piece.whole();
  canvas.box(whole.inset(-1.5), radius + 1.5, ink);
  const Tint top = coloured ? mix(colour, white, 0.25f) : hex("#5B546E");
  const Tint bottom = coloured ? colour * 0.55f : hex("#332E42");
  canvas.box(whole, radius, downward(0, size, {top, bottom}));
  canvas.clipped(whole.inset(2.5), radius - 2.5, [&] {
    canvas.fill(whole, downward(0, size, {Tint(hex("#0D0B15")), hex("#1D1929")}));
    // The glow is strongest a little below the middle and never quite fades out: at a strength of
    // 1 it goes from 0.62 to 0.06.
    if (coloured)
      canvas.fill(whole, outward(size / 2, size * 0.62, 2, size * 0.62,
                                 {{0, Tint(colour, 0.62f * glow)},
                                  {0.6, Tint(colour, 0.22f * glow)},
                                  {1, Tint(colour, 0.06f * glow)}}));
    canvas.fill({0, 2.5, size, 3}, gloom(0.45f));
  });
  // The centres are 8 units apart, at 9, 17, 25 and so on from the left.
  for (int i = 0; i < int(recipe.number("pips", 0)); i++)
    diamond(canvas, 9 + i * 8, 9, 4.5, colour, 1.3);
  return piece.done();
}

Picture paintTrough(const Fields& recipe, Icons&) {
  const bool rim = recipe.flag("metal");
  Piece piece(recipe, 14);
  Canvas& canvas = piece.canvas;
  const double height = piece.height;
  const Area border = piece.whole().inset(-2);
  if (rim) shadow(canvas, 8, 3, 0.55f, border, height / 2 + 2);
  // The next two shapes cover all but the outer 1.5 units of this one, so a metal rim is that
  // wide.
  canvas.box(border, height / 2 + 2, rim ? metal(-2, height + 2) : Paint(ink));
  canvas.box(piece.whole().inset(-0.5), height / 2, ink);
  canvas.box(piece.whole().inset(1), height / 2 - 1, hex("#1B1524"));
  // The ends are half circles. Slices of half the height meet in the middle, so the trough can
  // grow in length only: at a height of 20 they take 48 pixels each of the bitmap's 96.
  return piece.done(height / 2, height / 2);
}

Picture paintFilling(const Fields& recipe, Icons&) {
  const std::vector<Tint> colours = recipe.tints("colours");
  Piece piece(recipe, 0);
  Canvas& canvas = piece.canvas;
  const double height = piece.height;
  // The same inset and radius as the groove of paintTrough, so that a filling of equal size fits
  // exactly into it.
  canvas.clipped(piece.whole().inset(1), height / 2 - 1, [&] {
    // One or two colours give a flat filling of the first, without the gradient and the gloss.
    if (colours.size() < 3) return canvas.fill(piece.whole(), colours[0]);
    canvas.fill(piece.whole(),
                downward(0, height, {{0, colours[0]}, {0.45, colours[1]}, {1, colours[2]}}));
    // The gloss is at least one unit high, so that it does not vanish on thin bars.
    canvas.fill({0, height * 0.16, piece.width, std::max(1.0, height * 0.13)}, Tint(white, 0.28f));
  });
  return piece.done(height / 2, height / 2);
}

Picture paintRoundButton(const Fields& recipe, Icons&) {
  const Colour colour = recipe.colour("colour");
  const double radius = recipe.number("radius", 42), inner = radius - 5;
  // Sized by its radius and not by a size in the recipe.
  Piece piece(2 * radius, 2 * radius, 18);
  Canvas& canvas = piece.canvas;
  canvas.blurred(7, gloom(0.55f),
                 [&](Canvas& own) { own.disc(radius, radius + 5, radius + 2, ink); });
  canvas.disc(radius, radius, radius + 2, ink);
  canvas.disc(radius, radius, radius, metal(0, 2 * radius));
  canvas.disc(radius, radius, radius - 3.5, ink);
  Paint fill = outward(radius, radius, inner * 0.1, inner * 1.05,
                       {{0, colour * 1.25f}, {0.7, colour * 0.55f}, {1, colour * 0.28f}});
  // Moves only the gradient's inner circle upwards, which places the bright spot above the middle
  // as if lit from above.
  fill.from[1] -= inner * 0.35;
  canvas.disc(radius, radius, inner, fill);
  if (recipe.has("text"))
    canvas.text(recipe.text("text"), radius, radius, recipe.number("textSize"), hex("#FFE9DC"), 2);
  return piece.done();
}

Picture paintDiamond(const Fields& recipe, Icons&) {
  Piece piece(recipe, 4);
  // At 0.7 of the width the turned square measures 0.7 * 1.41 = 0.99 of it from tip to tip, so it
  // just fills the piece. The border extends into the margin.
  diamond(piece.canvas, piece.width / 2, piece.height / 2, piece.width * 0.7,
          recipe.colour("colour"), recipe.number("border", 1.3f));
  return piece.done();
}

/* form     disc, pill (shoulder buttons), stick or cross
   text     letters on it, or a symbol: circle, cross, square, triangle, menu, view, plus, minus
   way      of a cross: the bright arm, 0 up, 1 right, 2 down, 3 left */
Picture paintKey(const Fields& recipe, Icons&) {
  const std::string form = recipe.text("form"), text = recipe.text("text", "");
  const Colour colour = recipe.colour("colour", hex("#EFE4CD"));
  const double size = 48, middle = size / 2;
  Piece piece(size, size, 3);
  Canvas& canvas = piece.canvas;
  // Shared by all the forms, so that keys side by side are shaded alike.
  const Paint body = downward(0, size, {Tint(hex("#4D4764")), hex("#1D1929")});
  if (form == "disc" || form == "stick") {
    canvas.disc(middle, middle, 23, ink);
    canvas.disc(middle, middle, 21,
                form == "stick" ? metal(0, size) : Paint(mix(colour, ink, 0.45f)));
    canvas.disc(middle, middle, form == "stick" ? 17 : 18.5, body);
  }
  if (form == "pill") {
    canvas.box({0, 9, size, 30}, 11, ink);
    canvas.box({2, 11, size - 4, 26}, 9, metal(11, 37));
    canvas.box({4, 13, size - 8, 22}, 7, body);
  }
  if (form == "cross") {
    // Both outlines first, then both bars. Finishing one bar before the other would draw the
    // second outline across the first.
    for (const double grow : {2.0, 0.0}) {
      const Paint paint = grow > 0 ? Paint(ink) : body;
      canvas.box({16 - grow, 3 - grow, 16 + 2 * grow, 42 + 2 * grow}, 4, paint);
      canvas.box({3 - grow, 16 - grow, 42 + 2 * grow, 16 + 2 * grow}, 4, paint);
    }
    // The arrow is defined for the upper arm and turned about the centre by a quarter per step:
    // way 1 moves it from above the middle to its right.
    canvas.moved(middle, middle, recipe.number("way") * std::numbers::pi / 2, 1, 1, [&] {
      canvas.polygon({{0, -18}, {6.5, -9}, {-6.5, -9}}, hex("#F3CF8B"));
    });
    // A cross returns here, so text on it is ignored.
    return piece.done();
  }

  const double r = 8.5;
  if (text == "circle")
    canvas.frame({middle - r, middle - r, 2 * r, 2 * r}, r, colour, 3.5);
  else if (text == "square")
    canvas.frame({middle - 8, middle - 8, 16, 16}, 1, colour, 3.5);
  else if (text == "triangle")
    canvas.line({{middle, 14}, {middle + 10, 31}, {middle - 10, 31}, {middle, 14}}, 3.5, colour);
  else if (text == "cross") {
    canvas.line({{middle - 8, middle - 8}, {middle + 8, middle + 8}}, 3.5, colour);
    canvas.line({{middle + 8, middle - 8}, {middle - 8, middle + 8}}, 3.5, colour);
  } else if (text == "menu")
    for (const double y : {-6.0, 0.0, 6.0})
      canvas.line({{middle - 8, middle + y}, {middle + 8, middle + y}}, 3, colour);
  else if (text == "view") {
    canvas.frame({middle - 9, middle - 7, 11, 9}, 1, colour, 2.5);
    canvas.frame({middle - 2, middle - 1, 11, 9}, 1, colour, 2.5);
  } else if (text == "plus" || text == "minus") {
    // A plus is a minus with a second stroke.
    canvas.line({{middle - 8, middle}, {middle + 8, middle}}, 4, colour);
    if (text == "plus") canvas.line({{middle, middle - 8}, {middle, middle + 8}}, 4, colour);
  } else if (!text.empty())
    canvas.text(text, middle, middle, text.size() > 1 ? 19 : 26, colour);
  return piece.done();
}

}  // namespace bake
