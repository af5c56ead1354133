/*
 * Paints flames, blade trails, rings, columns of light and dust by adding quads, soft blobs and
 * strips to a batch. Each draw works out its shapes anew from the clock, the object's place and
 * the component's fields, so apart from the start time of a Slash nothing is carried from one
 * frame to the next. What looks random is hashed from the component's id and a running number, so
 * a particle keeps its values while two effects differ. Bounds and draw use separate factors, so a
 * change to one needs a look at the other.
 */
#include "engine/render/effects.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/batch.h"
#include "engine/render/drawing.h"
#include "engine/render/strip.h"
#include "engine/scene/scene_object.h"

COMPONENT(engine::Flame, height, colour)
COMPONENT(engine::Slash, radius, from, to, seconds, colour, edge)
COMPONENT(engine::Ring, radius, colour, dash, gap)
COMPONENT(engine::Beam, width, height, colour)
COMPONENT(engine::Dust, count, strength, colours)

namespace engine {

namespace {

// Returns a number from 0 to 1 that only depends on the arguments.
float scatter(int seed, int number) {
  // Unsigned numbers wrap round on overflow, so negative and large arguments are fine. The last
  // shift leaves 24 bits, which a float holds exactly, so the result stays below 1.
  std::uint32_t n = std::uint32_t(seed) * 374761393u + std::uint32_t(number) * 668265263u;
  n = (n ^ n >> 13) * 1274126177u;
  return float((n ^ n >> 16) >> 8) / float(1 << 24);
}

// Effects stay animated while menus pause the game.
float seconds() { return float(std::fmod(time::unscaledNow(), 3600.)); }

// A four-pointed star with a glow.
void drawSpark(Batch& batch, Vec2 at, float radius, Colour colour) {
  float thin = radius * 0.14f;
  Colour c = colour.withAlpha(colour.a * 0.9f);
  auto corner = [&](float x, float y) -> Batch::Corner { return {at + Vec2{x, y}, {}, c}; };
  batch.quad({corner(-radius, 0), corner(0, -thin), corner(radius, 0), corner(0, thin)});
  batch.quad({corner(0, -radius), corner(thin, 0), corner(0, radius), corner(-thin, 0)});
  drawBlob(batch, at, radius * 0.7f, colour.withAlpha(colour.a * 0.55f));
}

}  // namespace

Rect Flame::bounds() const {
  Vec2 at = object().position();
  return {at.x - height, at.y - height / 2, height * 2, height * 3};
}

void Flame::draw(Batch& batch, const Look&) {
  // Alpha only selects the colour here. It does not weaken the flame, since puff replaces it by
  // the alpha of the layer.
  Colour fire = colour.a > 0 ? colour : lighting::fire();
  // From the outside to the core, each layer is shorter, narrower and fainter. Sizes are shares of
  // the flame's height.
  const struct {
    Colour colour;
    float tall, wide, alpha;
  } layers[] = {{fire * Colour{0.78f, 0.33f, 0.38f, 1}, 1, 0.34f, 0.62f},
                {fire * Colour{1, 0.8f, 0.5f, 1}, 0.8f, 0.3f, 0.5f},
                {fire * Colour{1, 1.15f, 0.88f, 1}, 0.58f, 0.24f, 0.36f},
                {lerp(fire, Colour{}, 0.75f), 0.34f, 0.16f, 0.22f}};
  Vec2 root = object().position();
  float now = seconds();
  // The number runs on through the layers, from 0 to 35, so that no two blobs flicker in step.
  int seed = id(), number = 0;
  auto puff = [&](float x, float up, float radius, Colour c, float alpha) {
    drawBlob(batch, root + Vec2{x, up} * height, radius * height, c.withAlpha(alpha));
  };
  constexpr int blobs = 9;
  for (const auto& layer : layers)
    for (int i = 0; i < blobs; ++i, ++number) {
      // From 0 at the root to 1 at the tip. Both terms of the sway are multiplied by it, which
      // keeps the root in place, and the radius shrinks to 18 % at the tip.
      float t = float(i) / (blobs - 1);
      float lick = gradientNoise(now * 3 + float(number), float(seed % 101)) - 0.5f;
      float sway = lick * 0.3f * t + std::sin(now * 6 + float(seed) + t * 4) * 0.05f * t;
      float radius = layer.wide * (1 - t * 0.82f) * (0.9f + scatter(seed, number) * 0.25f);
      puff(sway, t * layer.tall * (1 + lick * 0.25f), radius, layer.colour,
           layer.alpha * (1 - t * 0.45f));
    }
  for (int i = 0; i < 7; ++i) {  // sparks
    // The whole part counts the lives of a spark and the fraction is its age. At 12.3 it is in
    // life 12 at age 0.3: 0.98 heights above the root, with alpha 0.63. The count also enters the
    // hash for x, so each life rises elsewhere.
    float life = now * (0.5f + scatter(seed, i + 50) * 0.5f) + scatter(seed, i + 60);
    float age = life - std::floor(life);
    float x = (scatter(seed, i + 70 + int(life) * 7) - 0.5f) * 0.9f * (0.4f + 0.6f * age);
    puff(x, 0.5f + age * 1.6f, 0.027f + scatter(seed, i + 80) * 0.045f, layers[2].colour,
         0.9f * (1 - age));
  }
}

void Slash::enabled() {
  Renderer::enabled();
  // Enabling the component again restarts the swing.
  began_ = time::now();
}

// A mirrored object can have a negative scale, but a radius must not be negative.
float Slash::extent() const { return radius * std::abs(object().worldScale().x); }

Rect Slash::bounds() const {
  Vec2 at = object().position();
  float r = extent() * 1.2f;
  return {at.x - r, at.y - r, 2 * r, 2 * r};
}

void Slash::draw(Batch& batch, const Look&) {
  // Without a duration the age stays 0, so the slash remains in its first shape and does not fade.
  float age = seconds > 0 ? float(time::now() - began_) / seconds : 0;
  if (age >= 1) return;
  // The blade takes the first third of the time. Then its trail fades.
  float reach = std::min(1.f, age * 3 + 0.35f), strength = std::min(1.f, 1.5f * (1 - age));
  Vec2 middle = object().position();
  float turn = object().angle(), size = extent();
  // The sign turns the angles of the swing round for an object that looks left, so the blade still
  // starts above it.
  float side = Vec2::fromAngle(turn).x < 0 ? -1 : 1;  // mirrored like figures

  auto sum = [](Colour a, float f, Colour b, float g) -> Colour {
    return {std::min(1.f, a.r * f + b.r * g), std::min(1.f, a.g * f + b.g * g),
            std::min(1.f, a.b * f + b.b * g), 1};
  };
  // With weight 0 for the edge, the second colour is simply the first one brightened, cut off at 1
  // for each channel.
  Colour hot = sum(colour, 1.3f, edge, 0.75f), warm = sum(colour, 1.3f, edge, 0);
  constexpr int steps = 28, rings = 9;
  // Across the crescent, from the outside: distance from its edge, in thicknesses and in radii.
  const struct {
    float share, away, alpha;
    Colour colour;
  } profile[rings] = {
      {0, 0.1f, 0, colour},      {0, 0.02f, 0.4f, colour},     {0, 0.009f, 0.95f, edge},
      {0, -0.009f, 0.95f, edge}, {0.36f, 0, 1, hot},           {0.48f, 0, 1, warm},
      {0.95f, 0, 0.95f, warm},   {1.1f, -0.02f, 0.4f, colour}, {1.2f, -0.08f, 0, colour}};
  auto corner = [&](int step, int ring) -> Batch::Corner {
    float t = float(step) / steps;
    // Widest at about t = 0.65, nearer to the blade than to the start, with 0.36 radii. Rounding
    // can make the sine slightly negative at t = 1, and the power of a negative number would be
    // NaN, hence the maximum.
    float thickness = 0.36f * std::pow(std::max(0.f, std::sin(pi * std::pow(t, 1.6f))), 0.8f);
    float fade = t < 0.55f ? t / 0.55f : 1 - (t - 0.55f) / 0.45f * 0.1f;
    const auto& p = profile[ring];
    float distance = size * (1 - p.share * thickness + p.away);
    // The whole crescent is squeezed into the part of the swing reached so far. At age 0.1 the
    // reach is 0.65, so with the default angles its front is at 109 - 144 * 0.65 = 15.4 degrees.
    Vec2 ray = Vec2::fromAngle(turn + side * (from + (to - from) * t * reach)) * distance;
    return {middle + Vec2{ray.x, ray.y * 0.8f}, {}, p.colour.withAlpha(p.alpha * fade * strength)};
  };
  for (int i = 0; i < steps; ++i)
    for (int k = 0; k + 1 < rings; ++k)
      batch.quad({corner(i, k), corner(i + 1, k), corner(i + 1, k + 1), corner(i, k + 1)});
}

Rect Ring::bounds() const {
  Vec2 at = object().position();
  float r = radius + 0.05f;
  return {at.x - r, at.y - r, 2 * r, 2 * r};
}

void Ring::draw(Batch& batch, const Look& look) {
  Vec2 middle = object().position();
  constexpr Colour ink = rgb(0x0C0A14, 0.54f);
  // The default radius of 0.42 gives about 5.2 steps, so 32 for the full circle. The angles here
  // are in radians, unlike those of Slash.
  const float stepsOfARadian = 8 * std::sqrt(radius);  // fine enough to look round
  auto arc = [&](float from, float to, float width, Colour c) {
    int steps = std::max(2, int((to - from) * stepsOfARadian));
    std::vector<StripPoint> line;
    for (int i = 0; i <= steps; ++i) {
      float angle = from + (to - from) * float(i) / float(steps);
      // In perspective, the front and back are thinner.
      float flat = 0.46f + 0.54f * std::abs(std::cos(angle));
      line.push_back({middle + Vec2{std::cos(angle) * radius, std::sin(angle) * radius * 0.46f},
                      width * flat, c});
    }
    drawStrip(batch, line, {.soft = look.pixel});
  };
  const auto line = colour.withAlpha(colour.a * 0.9f);
  // The dark, wider line is drawn first and always in full, so it frames the coloured one and
  // shows where a partial ring is still empty.
  for (auto [width, c, part] : {std::tuple(0.07f, ink, 1.f), std::tuple(0.035f, line, share)}) {
    if (dash <= 0 || gap <= 0) {
      // A partial ring starts and ends at the back, which is hidden by whoever stands there.
      if (part >= 1) arc(0, 2 * pi, width, c);
      // A share is spread over 270 degrees, from the upper left through the front to the upper
      // right. One half ends at 1.5 pi, exactly at the front.
      if (part > 0 && part < 1) arc(0.75f * pi, (0.75f + 1.5f * part) * pi, width, c);
      continue;
    }
    // Rounded to a whole number so that the pattern closes. A radius of 0.42 with dash 0.2 and gap
    // 0.1 has room for 8.8, so 9 are drawn, 40 degrees apart, and each covers two thirds of its
    // step.
    int dashes = std::max(1, int(2 * pi * radius / (dash + gap) + 0.5f));
    float step = 2 * pi / float(dashes), long_ = step * dash / (dash + gap);
    for (int i = 0; i < dashes; ++i) arc(float(i) * step, float(i) * step + long_, width, c);
  }
}

Rect Beam::bounds() const {
  Vec2 at = object().position();
  return {at.x - width * 1.5f, at.y - width * 1.5f, width * 3, height + width * 1.5f};
}

void Beam::draw(Batch& batch, const Look&) {
  Vec2 foot = object().position();
  for (auto [share, alpha] :
       {std::pair(1.f, 0.22f), std::pair(0.5f, 0.3f), std::pair(0.16f, 0.55f)}) {
    // The column widens upwards by half, while its alpha falls to 0 at the top.
    float above = width * share * 0.75f, below = width * share / 2;
    Colour low = colour.withAlpha(colour.a * alpha), high = colour.withAlpha(0);
    batch.quad({Batch::Corner{foot + Vec2{-below, 0}, {}, low},
                {foot + Vec2{below, 0}, {}, low},
                {foot + Vec2{above, height}, {}, high},
                {foot + Vec2{-above, height}, {}, high}});
  }
  drawBlob(batch, foot, width * 1.5f, colour.withAlpha(colour.a * 0.5f));
  float now = seconds();
  for (int i = 0; i < 9; ++i) {
    float life = now * (0.25f + scatter(id(), i) * 0.2f) + scatter(id(), i + 20);
    float age = life - std::floor(life);
    float x = (scatter(id(), i + 40 + int(life) * 9) - 0.5f) * 1.4f * width;
    float radius = 0.028f + scatter(id(), i + 60) * 0.055f;
    // The sine is 0 at both ends of a life, so a spark does not pop when it jumps to its next
    // place.
    Colour c = colour.withAlpha(colour.a * std::sin(age * pi));
    drawSpark(batch, foot + Vec2{x, 0.15f + age * 1.2f}, radius, c);
  }
}

// It is visible wherever the camera looks.
Rect Dust::bounds() const { return {-1e6f, -1e6f, 2e6f, 2e6f}; }

void Dust::draw(Batch& batch, const Look& look) {
  // This also protects the remainder by the number of colours below from a division by zero.
  if (colours.empty()) return;
  float now = seconds();
  // Wraps a value into the range: 15 in a range from 10 with length 4 is 1.25 turns, which gives
  // 11.
  auto within = [](float v, float from, float length) {
    float turns = (v - from) / length;
    return from + (turns - std::floor(turns)) * length;
  };
  for (int i = 0; i < count; ++i) {
    auto random = [&](int what) { return scatter(id() + what * 7919, i); };
    // The camera's position is left out here and only enters through the wrapping. So specks keep
    // their place in the world when the camera moves, and those that leave on one side return on
    // the other.
    float x = random(0) * look.seen.width + now * (random(1) - 0.5f) * 0.2f +
              std::sin(now + float(i)) * 0.05f;
    float y = random(2) * look.seen.height + now * (0.02f + random(3) * 0.08f);
    Vec2 at{within(x, look.seen.x, look.seen.width), within(y, look.seen.y, look.seen.height)};
    Colour c = colours[std::size_t(i) % colours.size()];
    drawBlob(batch, at, 0.011f + random(4) * 0.024f,
             c.withAlpha(strength * (0.1f + random(5) * 0.28f)));
  }
}

}  // namespace engine
