/*
 * Paints a landscape in layers, each over the last: shaded grass, water, paved roads, then things
 * with their shadows, and finally the light over all of it. Lakes and rivers become a mask that
 * decides where flood paints, and a second mask of the roads joins it in keeping trees off both.
 * Random details come from Dice with fixed seeds, so the order of the draws is part of the
 * picture: one draw more or less changes everything drawn after it from the same Dice.
 */
#include "tools/bake/land.h"

#include <algorithm>
#include <cmath>

#include "tools/bake/drawing/canvas.h"

namespace bake {
namespace {

struct Land {
  int width, height;

  // Positions outside the land give the nearest edge pixel, so callers can look up shifted
  // positions without a check. With a width of 100, (-3, 2) gives 200.
  size_t at(int x, int y) const {
    return size_t(clamp(y, 0, height - 1)) * width + size_t(clamp(x, 0, width - 1));
  }
};

// A larger size stretches the noise into broader patches. Each use has its own seed unless two
// patterns should match.
float patches(double x, double y, double size, uint32_t seed, int octaves = 3) {
  return noise(x / size, y / size, 4096, 4096, seed, octaves);
}

// Turns a few points into a curve, for roads and shores.
std::vector<Point> bent(const std::vector<Point>& points) {
  // Each stretch from b to c is a Catmull-Rom curve, which passes through the given points; a and
  // d set its direction at the ends. The first and last point stand in for neighbours that don't
  // exist.
  std::vector<Point> line;
  for (size_t i = 0; i + 1 < points.size(); i++) {
    const Point &a = points[i ? i - 1 : 0], &b = points[i], &c = points[i + 1],
                &d = points[std::min(i + 2, points.size() - 1)];
    // About one step for 6 pixels: points 60 pixels apart get 10 steps, and close ones at least 2.
    const int steps = std::max(2, int(std::hypot(c.x - b.x, c.y - b.y) / 6));
    for (int k = 0; k < steps; k++) {
      const double t = double(k) / steps;
      auto along = [t](double p, double q, double r, double s) {
        // Gives q at t = 0 and nears r as t nears 1. For 0, 10, 20, 30 and t = 0.5 it gives 15.
        return 0.5 * (2 * q + (r - p) * t + (2 * p - 5 * q + 4 * r - s) * t * t +
                      (3 * q - p - 3 * r + s) * t * t * t);
      };
      line.push_back({along(a.x, b.x, c.x, d.x), along(a.y, b.y, c.y, d.y)});
    }
  }
  // t stays below 1, so each stretch leaves its end to the next one, and the last end has to be
  // added here.
  line.push_back(points.back());
  return line;
}

// Returns the drawn shape with a rough edge.
Mask frayed(const Land& land, const std::function<void(Canvas&)>& draw, double fray) {
  Canvas canvas(land.width, land.height, 1);
  draw(canvas);
  const Bitmap drawn = canvas.bitmap();
  Mask mask(size_t(land.width) * land.height);
  for (int y = 0; y < land.height; y++)
    for (int x = 0; x < land.width; x++) {
      // Each pixel looks at a place nearby instead of its own, which makes the edge wander. Noise
      // of 0.75 with a fray of 16 shifts by 8 pixels; a fray of 0 leaves the shape as drawn. The
      // two seeds make the shifts across and down differ.
      const int shiftX = int((patches(x, y, 34, 71) - 0.5) * 2 * fray);
      const int shiftY = int((patches(x, y, 34, 72) - 0.5) * 2 * fray);
      mask[land.at(x, y)] = drawn.data[land.at(x + shiftX, y + shiftY) * 4 + 3] > 127;
    }
  return mask;
}

// Draws grass in the colours of its regions, in strokes.
Bitmap meadows(const Land& land, const Fields& recipe) {
  Canvas regions(land.width, land.height, 1);
  regions.fill({0, 0, double(land.width), double(land.height)}, recipe.colour("ground"));
  for (const Fields& region : recipe.list("regions")) {
    const Colour colour = region.colour("colour");
    regions.blurred(region.number("blur", 26), colour,
                    [&](Canvas& own) { own.polygon(region.points("polygon"), colour); });
    region.expectAllRead();
  }
  Bitmap ground = regions.bitmap();
  // The loop below overwrites ground, and later ground is moved away. This copy keeps the unshaded
  // colours for both the shading and the strokes.
  const Bitmap plain = ground;
  auto colourAt = [&](int x, int y) {
    const uint8_t* own = &plain.data[land.at(x, y) * 4];
    return Colour{float(own[0]), float(own[1]), float(own[2])};
  };
  for (int y = 0; y < land.height; y++)
    for (int x = 0; x < land.width; x++)
      ground.set(x, y, colourAt(x, y) * (0.7f + 0.5f * patches(x, y, 90, 5, 4)), 1);

  Picture soil;
  soil.colour = std::move(ground);
  soil.frame = {0, 0, float(land.width), float(land.height)};
  Canvas canvas(land.width, land.height, 1);
  canvas.picture(soil, land.width / 2.0, land.height / 2.0, land.width);
  // A fixed seed puts the strokes in the same places in each build.
  Dice dice(5);
  // One stroke for 55 pixels: a land of 1100 by 1000 gets 20000.
  const int strokes = land.width * land.height / 55;
  for (int i = 0; i < strokes; i++) {
    const double x = dice() * land.width, y = dice() * land.height;
    // Uses the same noise as the shading of the ground, so strokes are lighter where the ground
    // is.
    const double light = 0.72 + 0.5 * double(patches(x, y, 90, 5, 4)) + 0.42 * dice.around();
    const double height = 3 + dice() * 5, lean = dice.around() * 4;
    canvas.curve({x, y}, {x + lean / 5, y - height * 0.6}, {x + lean, y - height},
                 0.8 + dice() * 0.8, Tint(colourAt(int(x), int(y)) * float(light), 0.75f));
  }
  return canvas.bitmap();
}

void flood(const Land& land, const Mask& water, Bitmap& picture) {
  Mask ground(water.size());
  // The opposite mask gives water pixels their distance to the shore, which serves as depth, while
  // toWater gives ground pixels theirs.
  for (size_t i = 0; i < water.size(); i++) ground[i] = !water[i];
  const Field toGround = distances(ground, land.width, land.height);
  const Field toWater = distances(water, land.width, land.height);
  const Colour bank = hex("#0C0A14"), sand = hex("#8A7A5C"), shallow = hex("#3F8A92"),
               deep = hex("#16404F"), foam = hex("#BFE6E4");
  for (int y = 0; y < land.height; y++)
    for (int x = 0; x < land.width; x++) {
      const size_t i = land.at(x, y);
      const uint8_t* own = picture.at(x, y);
      const Colour before{float(own[0]), float(own[1]), float(own[2])};
      if (!water[i]) {
        if (toWater[i] > 15) continue;
        // The sand fades away from the water: at 8 pixels 1 - (8 - 2) / 12 is 0.5, and at 14 it
        // reaches 0, so ground beyond 15 is left alone.
        const float wet = share(1 - (toWater[i] - 2) / 12) * (0.5f + 0.6f * patches(x, y, 9, 31));
        picture.set(x, y, toWater[i] < 2.4f ? bank : mix(before, sand, share(wet)), 1);
        continue;
      }
      const float depth = toGround[i];
      // The colour is halfway to deep at 27.5 pixels from the shore and fully deep at 55.
      Colour colour = mix(shallow, deep, share(depth / 55));
      // Crests run across the picture about 15 pixels apart, 2 pi / 0.42, and the noise bends
      // them. A second noise breaks them into short pieces.
      const float waves = std::sin(float(y) * 0.42f + 5 * patches(x, y, 46, 33));
      colour = colour * (0.94f + 0.12f * patches(x, y, 60, 34));
      if (waves > 0.93f && patches(x, y, 22, 35) > 0.55f) colour = mix(colour, foam, 0.38f);
      const float surf = 7 + 3 * patches(x, y, 20, 36);
      // A line of foam follows the shore at the distance surf and fades out 1.5 pixels to either
      // side.
      colour = mix(colour, foam, 0.6f * share(1 - std::abs(depth - surf) / 1.5f));
      // Comes last so that the dark bank also covers foam and waves. At a depth of 2 it is an even
      // mix.
      if (depth < 4) colour = mix(bank, colour, share(depth / 4));
      picture.set(x, y, colour, 1);
    }
}

void pave(Canvas& canvas, const std::vector<Point>& road, double width, Dice& dice) {
  // Goes from wide to narrow: a faint dark border, the bed, then the stones on top.
  canvas.line(road, width + 9, Tint(hex("#0C0A14"), 0.35f));
  canvas.line(road, width + 4, hex("#4A3C34"));
  const Colour stones[] = {hex("#9A8E80"), hex("#857C78"), hex("#A3927C"), hex("#7A7478")};
  double walked = 0;
  for (size_t i = 1; i < road.size(); i++) {
    const Point step{road[i].x - road[i - 1].x, road[i].y - road[i - 1].y};
    const double length = std::hypot(step.x, step.y);
    walked += length;
    // A row of stones needs at least 6.6 pixels since the last one. With points 6 pixels apart
    // that is every second point. Points that coincide are skipped because length divides below.
    if (walked < 6.6 || length == 0) continue;
    walked = 0;
    const int across = std::max(1, int(width / 8));
    for (int k = 0; k < across; k++) {
      // Spreads the stones evenly about the middle of the road: a width of 20 gives two, at -5 and
      // 5, before dice.around() moves them.
      const double side = (k + 0.5 - across / 2.0) * width / across + dice.around() * 2.5;
      // (-step.y, step.x) / length is the direction across the road, so side moves the stone
      // sideways from the path.
      const double x = road[i].x - step.y / length * side + dice.around() * 3;
      const double y = road[i].y + step.x / length * side + dice.around() * 3;
      const double wide = 4 + dice() * 1.6, high = 3.2 + dice() * 1.2;
      const Colour own = stones[size_t(dice.below(4))] * float(0.8 + 0.35 * dice());
      // The dark oval is larger and lower and stays visible as an outline; the light one goes on
      // last as a highlight.
      canvas.oval(x, y + 0.9, wide + 0.9, high + 0.9, hex("#2A2226"));
      canvas.oval(x, y, wide, high, own);
      canvas.oval(x - 0.8, y - 0.9, wide * 0.62, high * 0.55, Tint(own * 1.25f, 0.7f));
    }
  }
}

struct Thing {
  const Picture* picture;
  double x, y, size;  // y: of its foot
};

bool isInside(const std::vector<Point>& polygon, double x, double y) {
  // Counts the edges to the right of the point; an odd number means inside. The first test passes
  // only edges whose ends lie on different sides of y, so the division is never by 0. An empty
  // polygon contains nothing.
  bool inside = false;
  for (size_t i = 0, j = polygon.size() - 1; i < polygon.size(); j = i++)
    if ((polygon[i].y > y) != (polygon[j].y > y) &&
        x < polygon[i].x +
                (polygon[j].x - polygon[i].x) * (y - polygon[i].y) / (polygon[j].y - polygon[i].y))
      inside = !inside;
  return inside;
}

// Darkens everything except the places with a fire.
void light(const Land& land, const Fields& recipe, Bitmap& picture) {
  // Colours become factors around 0 to 1 here, because the sum of the lights multiplies the
  // picture.
  const Colour ambient = recipe.colour("ambient") * (1 / 255.0f),
               warm = hex("#FF9A44") * (1 / 255.0f), violet = hex("#9A50FF") * (1 / 255.0f);
  std::vector<std::pair<std::vector<float>, Colour>> lights;
  for (const auto& fire : recipe.table("lights")) lights.emplace_back(fire, warm);
  if (recipe.has("magic"))
    for (const auto& spell : recipe.table("magic")) lights.emplace_back(spell, violet);
  for (int y = 0; y < land.height; y++)
    for (int x = 0; x < land.width; x++) {
      Colour sum = ambient;
      for (const auto& [place, colour] : lights) {
        // Scaling y by 1.25 flattens the circle of light for the slanted view: a radius of 100
        // reaches 80 pixels up and down.
        const float t =
            std::hypot(float(x) - place.at(0), (float(y) - place.at(1)) * 1.25f) / place.at(2);
        if (t >= 1) continue;
        // Is 1 at the centre and 0 at the edge, so no rim shows. At half the radius it is 0.75 *
        // 0.75 / 1.5 = 0.375.
        const float falloff = (1 - t * t) * (1 - t * t) / (1 + 2 * t * t);
        sum = sum + colour * (falloff * place.at(3));
      }
      uint8_t* own = picture.at(x, y);
      const Colour before{float(own[0]), float(own[1]), float(own[2])};
      const Colour lit = before * sum;
      // Values up to 170 stay; brighter ones bend towards 255 without reaching it, so strong
      // lights keep some detail. 255 becomes about 224.
      auto soft = [](float v) { return v > 170 ? 170 + 85 * (1 - std::exp((170 - v) / 85)) : v; };
      picture.set(x, y, {soft(lit.r), soft(lit.g), soft(lit.b)}, 1);
    }
}

}  // namespace

/* size       px
   ground     the meadows' colour; regions: polygons of another "colour"
   lakes      polygons; rivers: {"path", "line"}
   roads      {"path", "line"}, paved
   kinds      of things: icons by name
   things     [kind, x, y of the foot, size]
   woods      {"kinds", "count", "size", "polygon"}
   ambient    colour of the light; lights, magic: fires and spells, [x, y, radius, strength] */
Picture paintLand(const Fields& recipe, Icons& icons) {
  const auto size = recipe.numbers("size");
  const Land land{int(size.at(0)), int(size.at(1))};
  Bitmap picture = meadows(land, recipe);

  std::vector<std::pair<std::vector<Point>, double>> roads, rivers;
  for (auto& [name, lines] : {std::pair{"roads", &roads}, {"rivers", &rivers}})
    for (const Fields& line : recipe.list(name)) {
      lines->emplace_back(bent(line.points("path")), line.number("line"));
      line.expectAllRead();
    }
  const auto lakes = recipe.list("lakes");
  // Lakes and rivers share one mask, so no bank is drawn where a river enters a lake.
  const Mask water = frayed(
      land,
      [&](Canvas& own) {
        for (const Fields& lake : lakes) own.polygon(lake.points("polygon"), hex("#FFFFFF"));
        for (const auto& [path, line] : rivers) own.line(path, line, hex("#FFFFFF"));
      },
      16);
  flood(land, water, picture);

  Picture ground;
  ground.colour = std::move(picture);
  ground.frame = {0, 0, float(land.width), float(land.height)};
  Canvas canvas(land.width, land.height, 1);
  canvas.picture(ground, land.width / 2.0, land.height / 2.0, land.width);
  // The roads and the woods draw from the same dice, so a change to a road also moves the trees.
  Dice dice(11);
  for (const auto& [path, line] : roads) pave(canvas, path, line, dice);
  // Reaches 13 pixels beyond the road on each side to keep trees off its edge. It is used as a
  // mask and not painted.
  const Mask paved = frayed(
      land,
      [&](Canvas& own) {
        for (const auto& [path, line] : roads) own.line(path, line + 26, hex("#FFFFFF"));
      },
      0);

  std::vector<std::pair<std::string, Picture>> kinds;
  for (const Fields& kind : recipe.list("kinds")) {
    kinds.emplace_back(kind.text("name"), paintGlyph(kind, icons));
    kind.expectAllRead();
  }
  // The pointers lead into kinds, which must not grow once the first one is taken.
  auto pictureOf = [&](const std::string& name) -> const Picture* {
    for (const auto& [known, own] : kinds)
      if (known == name) return &own;
    throw std::runtime_error("no kind of thing is named \"" + name + "\"");
  };
  std::vector<Thing> things;
  for (const Fields& thing : recipe.list("things")) {
    const auto at = thing.numbers("at");
    things.push_back({pictureOf(thing.text("kind")), at.at(0), at.at(1), thing.number("size")});
    thing.expectAllRead();
  }
  // Unlike the lists, this table is required; a recipe without clearings needs an empty one. Each
  // row is [x, y, radius].
  const auto clearings = recipe.table("clearings");
  for (const Fields& wood : recipe.list("woods")) {
    const auto polygon = wood.points("polygon");
    const Picture* tree = pictureOf(wood.text("kind"));
    const int count = int(wood.number("count"));
    const double usual = wood.number("size");
    // count is the number of tries, not of trees. Places are drawn over the whole land, so a
    // polygon that covers a quarter of it keeps about a quarter of them at best.
    for (int i = 0; i < count; i++) {
      const double x = dice() * land.width, y = dice() * land.height;
      const double own = usual * (0.8 + 0.4 * dice());
      const bool isClear = std::ranges::any_of(clearings, [&](const auto& place) {
        return std::hypot(x - place.at(0), (y - place.at(1)) * 1.2) < place.at(2);
      });
      // The last test looks 10 pixels below the foot, so that no tree stands right above a shore.
      if (isClear || !isInside(polygon, x, y) || paved[land.at(int(x), int(y))] ||
          water[land.at(int(x), int(y))] || water[land.at(int(x), int(y) + 10)])
        continue;
      // Earlier trees count as well as placed things. Two things of size 50 need 24 pixels between
      // them across, but 15 up and down.
      if (std::ranges::none_of(things, [&](const Thing& other) {
            return std::hypot(x - other.x, (y - other.y) * 1.6) < (own + other.size) * 0.24;
          }))
        things.push_back({tree, x, y, own});
    }
    wood.expectAllRead();
  }
  // Things further down the picture are nearer, so they are drawn later and cover those behind
  // them.
  std::ranges::sort(things, {}, &Thing::y);
  for (const Thing& thing : things) {
    canvas.oval(thing.x, thing.y - 1, thing.size * 0.42, thing.size * 0.13,
                Tint(hex("#06040E"), 0.5f));
    // The picture is placed by its centre: a thing of size 100 with its foot at 300 is centred at
    // 256.
    canvas.picture(*thing.picture, thing.x, thing.y - thing.size * 0.44, thing.size);
  }

  Picture whole;
  whole.colour = canvas.bitmap();
  // Has to come after everything is drawn, or things and roads would keep their full brightness in
  // the dark.
  light(land, recipe, whole.colour);
  whole.frame = ground.frame;
  return whole;
}

}  // namespace bake
