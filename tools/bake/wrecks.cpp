/*
 * Paints damaged versions of an icon. Both painters first get the intact picture from paintWhole.
 * paintCracked blends drawn lines into its colours and leaves its alpha alone, while paintWreck
 * cuts it into shards around scattered points and lays some of them, turned and flattened, on a
 * larger canvas. The wreck takes its points and then its turns from one seeded sequence of
 * numbers, so a change in the order of these draws changes how the wreck looks.
 */
#include "tools/bake/wrecks.h"

#include <algorithm>
#include <cmath>

#include "tools/bake/drawing/canvas.h"
#include "tools/bake/ui.h"

namespace bake {
namespace {

const Colour ink = hex("#0C0A14");

// Draws a crack from the edge towards the middle, getting narrower. Lengths are shares of the
// frame.
void drawCrack(Canvas& canvas, const Box& frame, int number) {
  Dice dice(uint32_t(number) * 77 + 5);
  const double from = -1.1 + number * 2.4;
  // Starts 0.52 from the middle, a little beyond the frame's sides at 0.5, so that the wide end
  // meets the edge. The seven steps of 0.085 are at most 0.595 long together.
  std::vector<Point> way{{0.5 + std::cos(from) * 0.52, 0.5 + std::sin(from) * 0.52}};
  for (int i = 0; i < 7; i++) {
    const double heading = from + (i % 2 ? 0.7 : -0.7) + dice.around() * 0.8;
    way.push_back(
        {way.back().x - std::cos(heading) * 0.085, way.back().y - std::sin(heading) * 0.085});
  }
  // The pale line comes first, shifted by 0.016 of the frame, so the ink drawn over it leaves a
  // bright rim along one side.
  for (const auto& [tint, shift] :
       {std::pair{Tint({255, 232, 190}, 0.75f), 0.016}, {Tint(ink), 0.0}}) {
    const auto at = [&, shift = shift](Point p) {
      return Point{frame.left + (p.x + shift) * frame.width,
                   frame.top + (p.y + shift) * frame.height};
    };
    // The width falls from 0.0665 of the frame in the first stretch to 0.0155 in the seventh. It
    // would be negative from the ninth on.
    for (size_t i = 1; i < way.size(); i++)
      canvas.line({at(way[i - 1]), at(way[i])}, frame.width * (0.075 - 0.0085 * double(i)), tint);
  }
}

// Returns points in solid parts of the icon, not too close to each other.
std::vector<Point> shardCentres(const Bitmap& glyph, int count, Dice& dice) {
  std::vector<Point> centres;
  // The gap shrinks by 2% with each try, whether or not the point was taken, and is about half as
  // wide after 34 tries. So a large count still finds room, as long as the glyph has pixels with
  // an alpha above 200.
  for (double gap = glyph.width * 0.4; int(centres.size()) < count; gap *= 0.98) {
    const Point at{dice() * glyph.width, dice() * glyph.height};
    const auto isNear = [&](Point other) {
      return std::hypot(at.x - other.x, at.y - other.y) < gap;
    };
    if (glyph.at(int(at.x), int(at.y))[3] > 200 && std::ranges::none_of(centres, isNear))
      centres.push_back(at);
  }
  return centres;
}

// Returns the part that is nearer to one centre than to all others: dull, with a dark broken edge.
Picture shardOf(const Picture& glyph, const std::vector<Point>& centres, Point own) {
  Picture shard = glyph;
  for (int y = 0; y < glyph.colour.height; y++)
    for (int x = 0; x < glyph.colour.width; x++) {
      // How much farther away the nearest other centre is than the own one, in pixels: negative
      // beyond the border, and 1 for a pixel at distances 10 and 11, which lies in the soft edge.
      double room = 99;
      for (const Point& other : centres)
        if (other.x != own.x)
          room = std::min(room,
                          std::hypot(x - other.x, y - other.y) - std::hypot(x - own.x, y - own.y));
      const float covered = share(float(room) / 2),
                  light = mix(0.15f, 0.8f, share(float(room - 5) / 3));
      uint8_t* pixel = shard.colour.at(x, y);
      for (int c = 0; c < 4; c++) pixel[c] = toByte(pixel[c] * covered * (c < 3 ? light : 1));
    }
  return shard;
}

Picture paintWhole(const Fields& recipe, Icons& icons) {
  return recipe.has("shapes") ? paintShapes(recipe, icons) : paintGlyph(recipe, icons);
}

}  // namespace

Picture paintCracked(const Fields& recipe, Icons& icons) {
  Picture picture = paintWhole(recipe, icons);
  Bitmap& glyph = picture.colour;
  Canvas canvas(glyph.width, glyph.height, 1);
  for (int i = 0; i < int(recipe.number("cracks")); i++) drawCrack(canvas, picture.frame, i);
  const Bitmap cracks = canvas.bitmap();
  for (size_t i = 0; i < glyph.data.size(); i += 4) {
    // The outline keeps its colour.
    const float inside = share((std::max(glyph.data[i], glyph.data[i + 2]) - 24) / 16.f);
    // Alpha is left out, so a crack never extends the icon's silhouette. The crack's colour is
    // weighted with the icon's alpha to suit half transparent pixels.
    for (size_t c = i; c < i + 3; c++)
      glyph.data[c] = toByte(glyph.data[c] * (1 - inside * cracks.data[i + 3] / 255) +
                             cracks.data[c] * inside * glyph.data[i + 3] / 255);
  }
  return picture;
}

Picture paintWreck(const Fields& recipe, Icons& icons) {
  constexpr double scale = 128, flattened = 0.7;
  const Picture glyph = paintWhole(recipe, icons);
  const double size = recipe.number("cells"), side = size * 2.2;
  const double spread = recipe.number("spread", 1.35f), pieces = recipe.number("pieces", 11);
  Dice dice(uint32_t(recipe.number("seed", 1)));
  const std::vector<Point> centres = shardCentres(glyph.colour, int(pieces), dice);

  Canvas canvas(side, side, scale);
  for (int i = 0; i < int(recipe.number("kept", 8)); i++) {
    // "kept" must not exceed "pieces", or at() throws. The shards are still cut with all centres,
    // so the pieces left out remain as gaps.
    const Point centre = centres.at(size_t(i));
    const Picture shard = shardOf(glyph, centres, centre);
    const Box& frame = glyph.frame;
    const double cell = frame.width / size;  // px
    const double x = (centre.x - frame.left - frame.width / 2) / cell;
    const double y = (centre.y - frame.top - frame.height / 2) / cell;
    const double turn = dice.around() * 3;
    // The shard is placed with its centre at the origin and turned there, and only then flattened.
    // In the other order, the flattening would turn with the shard.
    const auto lay = [&](Canvas& on, double drop) {
      on.moved(side / 2 + x * spread, side / 2 + y * spread * flattened + drop, 0, 0.85, flattened,
               [&] { on.moved(0, 0, turn, 1, 1, [&] { on.picture(shard, -x, -y, size); }); });
    };
    canvas.blurred(0.02, Tint({}, 0.45f), [&](Canvas& own) { lay(own, 0.02); });
    lay(canvas, 0);
  }
  Picture picture;
  picture.colour = canvas.bitmap();
  picture.frame = {0, 0, float(side * scale), float(side * scale)};
  picture.density = scale;
  return picture;
}

}  // namespace bake
