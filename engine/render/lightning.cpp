/*
 * Draws bolts of lightning that grow, glow and fade. strike() works out the whole shape once, a
 * jagged trunk with shorter branches, and stores it with its starting time. draw() shows as much
 * of it as its age allows and drops flashes whose lifetime is over. Random numbers are drawn in
 * strike() alone, so a bolt keeps its shape from frame to frame.
 */
#include "engine/render/lightning.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/batch.h"
#include "engine/render/strip.h"

COMPONENT(engine::Lightning)

namespace engine {

namespace {

// Splits a line repeatedly, each time at a point to the side of its middle.
std::vector<Vec2> jagged(Vec2 start, Vec2 end, int generations, float chaos) {
  std::vector<Vec2> line{start, end};
  // Each round doubles the pieces: 5 generations give 33 points, and the limit of 8 gives 257.
  // Below 1, the line stays straight.
  for (int g = 0; g < std::min(generations, 8); ++g) {
    std::vector<Vec2> finer{start};
    for (std::size_t i = 0; i + 1 < line.size(); ++i) {
      Vec2 along = line[i + 1] - line[i], aside{-along.y, along.x};
      float bend = cosmeticRandom().range(-chaos, chaos);
      finer.push_back(line[i] + along / 2 + aside * bend);
      finer.push_back(line[i + 1]);
    }
    line = std::move(finer);
  }
  return line;
}

}  // namespace

void Lightning::strike(const Bolt& bolt) {
  Flash flash{bolt, time::now() + bolt.delay, {}};
  std::vector<Vec2> trunk = jagged(bolt.start, bolt.end, bolt.generations, bolt.chaos);
  Vec2 whole = bolt.end - bolt.start;
  // With 33 points, a branch may start at every fourth one from 4 to 28. A forkedness of 0.8 gives
  // each of these seven places a chance of 40 %.
  std::size_t step = std::max<std::size_t>(1, trunk.size() / 8);
  for (std::size_t i = step; i + step < trunk.size(); i += step) {
    if (cosmeticRandom().unit() >= bolt.forkedness / 2) continue;
    float away = cosmeticRandom().range(20, 50) * (cosmeticRandom().unit() < 0.5f ? -1.f : 1.f);
    Vec2 end = trunk[i] + whole.turned(away) * cosmeticRandom().range(0.12f, 0.3f);
    flash.branches.push_back({jagged(trunk[i], end, bolt.generations - 2, bolt.chaos),
                              float(i) / float(trunk.size()), 0.5f});
  }
  // The trunk is moved away last, because the branches above are built from its points.
  flash.branches.insert(flash.branches.begin(), {std::move(trunk), 0, 1});
  flashes_.push_back(std::move(flash));
}

void Lightning::disabled() {
  Renderer::disabled();
  flashes_.clear();
}

Rect Lightning::bounds() const {
  if (flashes_.empty()) return {infinity, infinity, 0, 0};
  Vec2 low{infinity, infinity}, high{-infinity, -infinity};
  for (const Flash& f : flashes_) {
    float reach = distance(f.bolt.start, f.bolt.end) / 2 + 0.5f;
    Vec2 middle = (f.bolt.start + f.bolt.end) / 2;
    low = {std::min(low.x, middle.x - reach), std::min(low.y, middle.y - reach)};
    high = {std::max(high.x, middle.x + reach), std::max(high.y, middle.y + reach)};
  }
  return Rect::between(low, high);
}

void Lightning::draw(Batch& batch, const Look& look) {
  double now = time::now();
  std::erase_if(flashes_, [&](const Flash& f) { return now >= f.begins + f.bolt.lifetime; });
  for (const Flash& f : flashes_) {
    if (now < f.begins) continue;
    const Bolt& b = f.bolt;
    // Expired flashes are gone by now, so the age stays between 0 and 1 and the lifetime cannot be
    // 0.
    float age = float(now - f.begins) / b.lifetime;
    float reached = b.growth > 0 ? std::min(1.f, age / b.growth) : 1;
    // With a fade of 0.15, this starts at 0.3, is full from an age of 0.105 and falls again from
    // 0.85.
    float strength = b.fade > 0 ? std::min({1.f, age / b.fade + 0.3f, (1 - age) / b.fade}) : 1;
    for (const Branch& branch : f.branches) {
      // A branch waits until the trunk has grown to its root: when 0.4 is reached, a branch from
      // 0.2 shows a quarter of its points.
      float share = std::clamp((reached - branch.from) / (1 - branch.from), 0.f, 1.f);
      std::size_t count = std::size_t(share * float(branch.points.size()));
      std::vector<StripPoint> line;
      // A wide line with short pieces would look jagged, so the glow skips some points.
      auto lay = [&](float width, Colour colour, std::size_t step) {
        line.clear();
        for (std::size_t i = 0; i < count; i += step) {
          bool isEnd = i == 0 || i + step >= count;
          line.push_back({branch.points[i], width * branch.width * (isEnd ? 0.2f : 1.f), colour});
        }
        drawStrip(batch, line, {.soft = std::max(look.pixel, width * 0.8f)});
      };
      lay(b.width * b.glowWidth, b.colour.withAlpha(b.colour.a * b.glow * strength), 4);
      lay(b.width, lerp(b.colour, {}, 0.55f).withAlpha(b.colour.a * strength), 1);
    }
  }
}

}  // namespace engine
