/*
 * Turns the coverage of an icon into a coloured, lit picture with an outline. bakeGlyph() flips
 * and cuts the coverage, closes its gaps to get a silhouette, and numbers the connected pieces and
 * the openings between them so that zones can colour them. It then derives a height from the
 * distances to the edges and mixes light, colours and ink for the pixels. The fields and masks are
 * squares of `side` pixels, stored row by row with a margin around the icon, and the index
 * arithmetic depends on that.
 */
#include "tools/bake/drawing/glyph.h"

#include <algorithm>
#include <cmath>

#include "tools/bake/icons.h"

namespace bake {
namespace {

// Red, green and blue serve as x, y and z. The length is about 1, so the product with a unit
// normal is a cosine.
constexpr Colour light{-0.42f, -0.66f, 0.62f};  // direction: from the upper left and the front
constexpr Colour darken{1.05f, 1.15f, 0.75f};   // shadows turn violet
constexpr Colour lighten{0.75f, 0.68f, 0.5f};   // lights turn warm

Mask maskOf(const Field& field, float threshold) {
  Mask mask(field.size());
  for (size_t i = 0; i < field.size(); i++) mask[i] = field[i] > threshold;
  return mask;
}

Mask opposite(const Mask& mask) {
  Mask result(mask.size());
  for (size_t i = 0; i < mask.size(); i++) result[i] = !mask[i];
  return result;
}

// Fills cracks and eyes: the shape is enlarged, filled from outside, and shrunk again.
Field silhouetteOf(const Field& covered, const Mask& glyph, int side, float reach) {
  const Mask free = maskOf(distances(glyph, side, side), reach);
  Mask outside(free.size());
  // Starts at the upper left corner, which must be free. The margin in bakeGlyph() ensures this,
  // as it is wider than the reach.
  flood(free, side, 0, [&](int i) { return !outside[i] && (outside[i] = 1); });
  Field result = distances(outside, side, side);
  for (size_t i = 0; i < result.size(); i++)
    result[i] = std::max(covered[i], share(result[i] - reach));
  return result;
}

// The connected pieces of a mask, numbered from 1, each with a colour.
class Pieces {
 public:
  Pieces(const Mask& mask, int sideLength) : side(sideLength), label(mask.size()) {
    for (int start = 0; start < int(mask.size()); start++)
      if (mask[start] && !label[start]) addPiece(mask, start);
    // Number 0 stands for pixels without a piece, so real pieces start at 1 and the colours have
    // one more entry than there are pieces.
    colours.resize(centres.size());
  }

  void paint(const std::vector<Zone>& zones, float margin, float scale) {
    auto toPixel = [&](float value) { return margin + value * scale; };
    for (const Zone& zone : zones) {
      const float x0 = toPixel(zone.x0), y0 = toPixel(zone.y0);
      if (zone.isPoint) {
        // A point colours the piece closest to it, so it needn't hit a thin piece exactly.
        colours[nearest(int(std::lround(x0)), int(std::lround(y0)))] = zone.colour;
        continue;
      }
      const float x1 = toPixel(zone.x1), y1 = toPixel(zone.y1);
      // A box colours whole pieces whose centre lies inside it, even if they reach beyond it.
      // Later zones replace the colours of earlier ones.
      for (size_t k = 1; k < centres.size(); k++)
        if (centres[k].x >= x0 && centres[k].y >= y0 && centres[k].x <= x1 && centres[k].y <= y1)
          colours[k] = zone.colour;
    }
  }

  // Extends the numbers by two pixels, below the soft edge.
  void spread() {
    for (int round = 0; round < 2; round++) {
      // Reading from a copy limits a round to one pixel; otherwise a number would run on along the
      // row. Straight neighbours are tried before diagonal ones.
      const std::vector<int> before = label;
      for (int i = side + 1; i < int(label.size()) - side - 1; i++)
        if (!before[i])
          for (const int step : {-1, 1, -side, side, -side - 1, 1 - side, side - 1, side + 1})
            if (before[i + step]) {
              label[i] = before[i + step];
              break;
            }
    }
  }

  const std::optional<Colour>& at(int i) const { return colours[label[i]]; }

 private:
  struct Centre {
    double x = 0, y = 0;
  };

  void addPiece(const Mask& mask, int start) {
    const int number = int(centres.size());
    Centre sum;
    int count = 0;
    // Returning false for a numbered pixel stops the flood there and keeps it from being counted
    // twice.
    flood(mask, side, start, [&](int i) {
      if (label[i]) return false;
      label[i] = number;
      count++;
      sum.x += i % side;
      sum.y += i / side;
      return true;
    });
    centres.push_back({sum.x / count, sum.y / count});
  }

  int nearest(int x, int y) const {
    // Searches square rings of growing size, up to a quarter of the side. The top and bottom rows
    // of a ring are read in full, the others only at both ends. Ring 0 takes the step of 1, since
    // 2 * ring would be 0 and the loop wouldn't end.
    for (int ring = 0; ring < side / 4; ring++)
      for (int dy = -ring; dy <= ring; dy++)
        for (int dx = -ring; dx <= ring; dx += std::abs(dy) == ring ? 1 : 2 * ring) {
          const int column = x + dx, row = y + dy;
          if (column < 0 || row < 0 || column >= side || row >= side) continue;
          if (const int found = label[row * side + column]) return found;
        }
    return 0;
  }

  int side;
  std::vector<int> label;
  std::vector<Centre> centres{1};
  std::vector<std::optional<Colour>> colours;
};

// Returns the height of a round edge that is `radius` wide.
float dome(float distance, float radius) {
  // A quarter circle: with a radius of 10, a distance of 0 gives 0, 5 gives 8.7, and from 10 on
  // the height stays 10.
  const float left = radius - std::min(distance, radius);
  return std::sqrt(radius * radius - left * left);
}

// A narrow round edge for every piece, and a wide one for the whole figure.
Field reliefOf(const Mask& glyph, const Mask& body, int side, int size) {
  // Distances to the opposite mask tell how deep a pixel lies inside. At a size of 100 the narrow
  // edge is 3.5 pixels wide and the wide one 20.
  Field height = distances(opposite(glyph), side, side);
  const Field inBody = distances(opposite(body), side, side);
  for (size_t i = 0; i < height.size(); i++)
    height[i] =
        0.9f * dome(height[i], float(size) * 0.035f) + 0.55f * dome(inBody[i], float(size) * 0.2f);
  blur(height, side, side, int(std::lround(size * 0.006)));
  return height;
}

// Above 0 where the surface faces the light.
float shineAt(const Field& height, int i, int side) {
  // Reads the neighbours on four sides, so `i` must not lie on the border.
  const float slopeX = (height[i - 1] - height[i + 1]) / 2;
  const float slopeY = (height[i - side] - height[i + side]) / 2;
  const float facing = (slopeX * light.r + slopeY * light.g + light.b) /
                       std::sqrt(slopeX * slopeX + slopeY * slopeY + 1);
  // Subtracting the value of a level surface gives 0 there, so flat parts keep their own colour.
  return 0.9f * (facing - light.b);
}

Colour lit(const Colour& colour, float shine) {
  // Shadows multiply and lights move towards white. A shine of -0.4 leaves 0.58 of red, 0.54 of
  // green and 0.7 of blue.
  if (shine < 0) return colour * (Colour{1, 1, 1} + darken * shine);
  return colour + (Colour{255, 255, 255} + colour * -1) * (lighten * shine);
}

Colour colourAlong(const Glyph& glyph, float right, float down, Colour otherwise) {
  // Runs from 0 at the lower left corner to 1 at the upper right. The last stretch that fits wins,
  // so they must be sorted by `from`.
  const float way = (right + 1 - down) / 2;
  for (const Stretch& stretch : glyph.along)
    if (way >= stretch.from) otherwise = stretch.colour;
  return otherwise;
}

}  // namespace

static void cut(Field& covered, const Zone& box, int size, int margin) {
  const auto pixel = [&](float units) {
    // The clamp keeps a cut within the icon's square and so within the field.
    return margin + std::clamp(int(units * float(size) / Icons::box), 0, size);
  };
  for (int y = pixel(box.y0); y < pixel(box.y1); y++)
    for (int x = pixel(box.x0); x < pixel(box.x1); x++) covered[y * (size + 2 * margin) + x] = 0;
}

// Dark enough to make bones as dark as fur.
Colour deadened(const Colour& colour) {
  const float grey = 0.35f * colour.r + 0.45f * colour.g + 0.2f * colour.b;
  // Squeezes the range from both ends: white becomes about 102, 100, 106, and black 26, 24, 30.
  return mix(colour, {grey, grey, grey}, 0.8f) * 0.3f + Colour{26, 24, 30};
}

Picture bakeGlyph(const Glyph& glyph, Icons& icons) {
  const int size = glyph.size;
  // Room for the outline, the closing of gaps and the neighbours that shineAt() reads. A size of
  // 90 with an outline of 3 gives 10, and a side of 110.
  const int margin = int(std::ceil(glyph.outline + float(size) * 0.05f)) + 2;
  const int side = size + 2 * margin;

  Field covered = icons.coverage(glyph.icon, size, margin);
  // Reversing the whole field mirrors it both ways. If just one flip is wanted, reversing the rows
  // below undoes the sideways part or, without flipY, does it alone.
  if (glyph.flipY) std::reverse(covered.begin(), covered.end());
  if (glyph.flipX != glyph.flipY)
    for (int y = 0; y < side; y++) std::reverse(&covered[y * side], &covered[y * side] + side);
  // Cuts come after the flips, so their boxes refer to the flipped icon.
  for (const Zone& box : glyph.cuts) cut(covered, box, size, margin);
  const Mask solid = maskOf(covered, 0.5f);
  const Field silhouette =
      glyph.hollow ? covered : silhouetteOf(covered, solid, side, float(size) * 0.03f);
  const Mask body = maskOf(silhouette, 0.5f);
  const auto firstSet = std::find(body.begin(), body.end(), 1);
  // Must come before the search for the top and bottom rows, which needs a pixel that is set.
  if (firstSet == body.end()) throw std::runtime_error("the icon " + glyph.icon + " is empty");
  const int top = int(firstSet - body.begin()) / side;
  const int bottom = int(body.rend() - std::find(body.rbegin(), body.rend(), 1) - 1) / side;

  Pieces pieces(solid, side);
  pieces.paint(glyph.zones, float(margin), float(size) / Icons::box);
  // Spreading comes after painting, so that points are matched with the true extent of the pieces.
  pieces.spread();
  Mask openings(body.size());
  // Parts of the silhouette that the icon itself doesn't cover. A hollow glyph has none, as both
  // masks are then the same.
  for (size_t i = 0; i < body.size(); i++) openings[i] = body[i] && !solid[i];
  Pieces gaps(openings, side);
  gaps.paint(glyph.gaps, float(margin), float(size) / Icons::box);
  gaps.spread();

  const Field toBody = distances(body, side, side), height = reliefOf(solid, body, side, size);
  Picture picture;
  picture.colour = Bitmap(side, side);
  // The frame leaves out the margin, so an outline doesn't change the size at which the icon is
  // drawn.
  picture.frame = {float(margin), float(margin), float(size), float(size)};
  for (int y = 1; y < side - 1; y++)
    for (int x = 1; x < side - 1; x++) {
      const int i = y * side + x;
      // Makes the outer edge of the outline soft over one pixel: with an outline of 3, a distance
      // of 2.5 gives 1, 3 gives 0.5 and 3.5 gives 0.
      const float alpha = std::max(share(glyph.outline - toBody[i] + 0.5f), silhouette[i]);
      if (alpha <= 0) continue;
      // A zone's colour goes before the glyph's, and a stretch that applies replaces both.
      const Colour own =
          colourAlong(glyph, float(x - margin) / float(size), float(y - margin) / float(size),
                      pieces.at(i).value_or(glyph.colour));
      // Goes from brighter at the top of the body to darker at its bottom. The maximum avoids a
      // division by 0 for a body one row high.
      const float fade = mix(1.12f, 0.7f, share(float(y - top) / float(std::max(1, bottom - top))));
      const Colour front = lit(own * fade, shineAt(height, i, side));
      const Colour behind = gaps.at(i).value_or(mix(own * 0.2f, glyph.ink, 0.55f));
      // Where the icon is only partly covered, the colour of the gap behind shows through.
      const Colour enamel = mix(behind, front, covered[i]);
      // Dead glyphs take the silhouette as their opacity and therefore get no outline.
      if (glyph.dead)
        picture.colour.set(x, y, deadened(enamel), silhouette[i]);
      else
        picture.colour.set(x, y, mix(glyph.ink, enamel, silhouette[i]), alpha);
    }
  return picture;
}

}  // namespace bake
