/*
 * Provides the colour parsing, repeatable randomness and whole-picture operations that drawing
 * code builds on. Random values and noise come from integer hashes of a seed, so equal seeds give
 * equal results. Distances and blurs treat a picture as separate lines, handling columns and rows
 * in turn with a step between neighbours. Fields and masks are stored row by row and must hold
 * width times height values.
 */
#include "tools/bake/drawing/pixels.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <string>

namespace bake {

// The check comes first because stoul alone would accept signs, spaces or trailing text. "#0C0A14"
// gives 12, 10, 20.
Colour hex(std::string_view text) {
  if (text.size() != 7 || text[0] != '#' ||
      text.find_first_not_of("0123456789abcdefABCDEF", 1) != text.npos)
    throw std::runtime_error("\"" + std::string(text) + "\" is no colour like \"#RRGGBB\"");
  const unsigned long value = std::stoul(std::string(text.substr(1)), nullptr, 16);
  return {float(value >> 16), float(value >> 8 & 255), float(value & 255)};
}

// Rounds to the nearest: 127.5 becomes 128. The largest sum, 255.5, is cut to 255 and cannot wrap
// around.
uint8_t toByte(float channel) { return uint8_t(clamp(channel, 0.0f, 255.0f) + 0.5f); }

// Relies on unsigned overflow. The step added to the state is odd, so the state takes every 32-bit
// value before it repeats.
double Dice::operator()() {
  state += 0x6D2B79F5;
  uint32_t t = (state ^ state >> 15) * (1 | state);
  t = (t + (t ^ t >> 7) * (61 | t)) ^ t;
  return (t ^ t >> 14) / 4294967296.0;
}

// Hashes a lattice point to a fixed value, so neighbouring cells agree on their shared corners.
static float latticeValue(int x, int y, uint32_t seed) {
  uint32_t n = uint32_t(x) * 374761393 + uint32_t(y) * 668265263 + seed * 873357470;
  n = (n ^ n >> 13) * 1274126177;
  return float(n ^ n >> 16) / 4294967296.0f;
}

// Coordinates and periods double together, so every octave repeats over the same area. Three
// octaves weigh 0.5, 0.25 and 0.125, and dividing by 0.875 restores the full range. Needs at least
// one octave and periods of 1 or more.
float noise(double x, double y, int periodX, int periodY, uint32_t seed, int octaves) {
  // In C++, the remainder of a negative number is negative; with period 4, this turns -1 into 3.
  auto wrapped = [](int value, int period) { return (value % period + period) % period; };
  float sum = 0, total = 0, weight = 0.5f;
  for (int octave = 0; octave < octaves; octave++) {
    const int column = int(std::floor(x)), row = int(std::floor(y));
    const float fx = float(x - column), fy = float(y - row);
    // The curve is level at 0 and 1, so no creases show along the lattice lines.
    const float u = fx * fx * (3 - 2 * fx), v = fy * fy * (3 - 2 * fy);
    const int left = wrapped(column, periodX), right = left + 1 == periodX ? 0 : left + 1;
    const int top = wrapped(row, periodY), bottom = top + 1 == periodY ? 0 : top + 1;
    sum += weight * mix(mix(latticeValue(left, top, seed), latticeValue(right, top, seed), u),
                        mix(latticeValue(left, bottom, seed), latticeValue(right, bottom, seed), u),
                        v);
    total += weight;
    weight /= 2;
    // Another seed for each octave, so that they do not repeat one another's pattern.
    seed += 17;
    x *= 2;
    y *= 2;
    periodX *= 2;
    periodY *= 2;
  }
  return sum / total;
}

namespace {

// One line of the distance field: the lowest of the parabolas above all pixels.
class Envelope {
 public:
  explicit Envelope(int longest) : line(longest), centre(longest), from(longest + 1) {}

  // Each pixel q has a parabola, line[q] plus the squared distance to q. The first loop keeps the
  // parabolas that are lowest somewhere, with centre[k] ruling between from[k] and from[k + 1];
  // the second reads off the heights. The line far, 0, far becomes 1, 0, 1.
  void pass(double* squared, int step, int length) {
    for (int i = 0; i < length; i++) line[i] = squared[i * step];
    int k = 0;
    centre[0] = 0;
    from[0] = -far;
    from[1] = far;
    for (int q = 1; q < length; q++) {
      // A crossing at or before the start of the last range means that the last parabola is
      // hidden, so it is dropped and the one before it is tried.
      double crossing = crossingOf(q, centre[k]);
      while (crossing <= from[k] && --k >= 0) crossing = crossingOf(q, centre[k]);
      centre[++k] = q;
      from[k] = crossing;
      from[k + 1] = far;
    }
    k = 0;
    for (int q = 0; q < length; q++) {
      while (from[k + 1] < q) k++;
      squared[q * step] = double(q - centre[k]) * (q - centre[k]) + line[centre[k]];
    }
  }

  // Finite, because infinity minus infinity in crossingOf would be NaN. With no pixel set at all,
  // each distance comes out as 1e6, its root.
  static constexpr double far = 1e12;

 private:
  // Where both parabolas are equally high; q must differ from c. With equal line values this is
  // the midpoint.
  double crossingOf(int q, int c) const {
    return (line[q] + double(q) * q - line[c] - double(c) * c) / (2.0 * (q - c));
  }

  std::vector<double> line;
  std::vector<int> centre;
  std::vector<double> from;
};

}  // namespace

// Columns first give the squared vertical distance, then rows add the horizontal part: 3 across
// and 4 down make 9 + 16 = 25, so 5.
Field distances(const Mask& mask, int width, int height) {
  std::vector<double> squared(mask.size());
  for (size_t i = 0; i < mask.size(); i++) squared[i] = mask[i] ? 0 : Envelope::far;
  Envelope envelope(std::max(width, height));
  for (int x = 0; x < width; x++) envelope.pass(&squared[x], width, height);
  for (int y = 0; y < height; y++) envelope.pass(&squared[size_t(y) * width], 1, width);
  Field result(mask.size());
  for (size_t i = 0; i < mask.size(); i++) result[i] = float(std::sqrt(squared[i]));
  return result;
}

// `visit` must remember its pixels and return false the second time, or the loop never ends.
// Without the empty margin, i - 1 and i + 1 would run on into the neighbouring row.
void flood(const Mask& mask, int width, int start, const std::function<bool(int)>& visit) {
  std::vector<int> open{start};
  visit(start);
  while (!open.empty()) {
    const int i = open.back();
    open.pop_back();
    for (const int next : {i - 1, i + 1, i - width, i + width})
      if (next >= 0 && next < int(mask.size()) && mask[next] && visit(next)) open.push_back(next);
  }
}

// Slides a window along the line, so the cost hardly depends on the radius. Beyond the ends, the
// edge value is repeated. Results wait in `line`, as the window still needs the old values.
static void blurLine(float* field, int step, int length, int radius, Field& line) {
  auto at = [&](int i) { return field[size_t(clamp(i, 0, length - 1)) * step]; };
  float sum = 0;
  for (int i = -radius; i <= radius; i++) sum += at(i);
  for (int i = 0; i < length; i++) {
    line[i] = sum / float(2 * radius + 1);
    sum += at(i + radius + 1) - at(i - radius);
  }
  for (int i = 0; i < length; i++) field[size_t(i) * step] = line[i];
}

// Each round spreads by the radius, so a value reaches up to twice the radius along each axis.
void blur(Field& field, int width, int height, int radius) {
  if (radius < 1) return;
  Field line(std::max(width, height));
  for (int round = 0; round < 2; round++) {
    for (int y = 0; y < height; y++) blurLine(&field[size_t(y) * width], 1, width, radius, line);
    for (int x = 0; x < width; x++) blurLine(&field[x], width, height, radius, line);
  }
}

}  // namespace bake
