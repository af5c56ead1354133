/*
 * Creates, moves and draws the particles of a system. While enabled, a system is in the list that
 * Drawing::advance goes through once a step; there it emits what is due, moves and ages its
 * particles and removes the old ones. Drawing then reads the same list of particles without
 * changing it. Whether their positions are local or in the world is settled by inWorld at birth,
 * and bounds and draw rely on the same choice.
 */
#include "engine/render/particles.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/render/drawing.h"
#include "engine/render/picture.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/scene_object.h"

COMPONENT(engine::Particles, picture, aspect, playOnEnable, loop, duration, rate, burst, most,
          shape, radius, box, direction, spread, inWorld, lifetime, speed, size, startAngle, spin,
          colour, colourTo, sizeOverLife, alphaOverLife, endTint, gravity, drag, noise,
          destroyWhenDone, unscaled, onStopped, play, stop, clear, emit)

namespace engine {

void Particles::enabled() {
  Renderer::enabled();
  Drawing::particles.push_back(this);
  if (playOnEnable) play();
}

void Particles::disabled() {
  Renderer::disabled();
  std::erase(Drawing::particles, this);
  playing_ = false;
  alive_.clear();
}

void Particles::play() {
  for (Ref<Particles> p : object().getAllInChildren<Particles>()) {
    p->playing_ = true;
    p->time_ = 0;
    p->due_ = 0;
    p->emit(p->burst);
  }
}

void Particles::stop() {
  for (Ref<Particles> p : object().getAllInChildren<Particles>()) p->playing_ = false;
}

void Particles::clear() {
  for (Ref<Particles> p : object().getAllInChildren<Particles>()) p->alive_.clear();
}

void Particles::emit(int count) {
  // Beyond most, the rest of the count is dropped, not postponed.
  for (int i = 0; i < count && int(alive_.size()) < most; ++i) alive_.push_back(newParticle());
}

Particles::Particle Particles::newParticle() {
  Random& random = cosmeticRandom();
  auto between = [&](Vec2 range) { return random.range(range.x, range.y); };
  Particle p;
  // Half of spread to either side: direction 90 with spread 60 gives 60 to 120.
  float away = direction + (random.unit() - 0.5f) * spread;
  switch (shape) {
    case Shape::Point:
    case Shape::Cone:
      break;
    case Shape::Disc:
      p.position = random.inDisc() * radius;
      break;
    case Shape::Ring:
      // Replaces the direction chosen above, so that particles fly straight outwards from the
      // ring.
      away = random.unit() * 360;
      p.position = Vec2::fromAngle(away) * radius;
      break;
    case Shape::Box:
      p.position = {(random.unit() - 0.5f) * box.x, (random.unit() - 0.5f) * box.y};
      break;
  }
  p.velocity = Vec2::fromAngle(away) * between(speed);
  p.size = between(size);
  p.angle = between(startAngle);
  p.spin = between(spin);
  // Kept above zero because paint divides by it.
  p.lifetime = std::max(0.001f, between(lifetime));
  p.colour = lerp(colour, colourTo, random.unit());
  // Converted once, so that particles stay behind when the object moves on. Otherwise they remain
  // local and follow it.
  if (inWorld) {
    const Affine& world = object().toWorld();
    p.position = world.point(p.position);
    p.velocity = world.direction(p.velocity);
    p.size *= std::abs(object().worldScale().x);
  }
  return p;
}

void Particles::advance(float delta) {
  if (playing_) {
    time_ += delta;
    // due_ carries the fraction to the next step. A rate of 10 with steps of 0.016 adds 0.16 each,
    // so the seventh step reaches 1.12, emits one and keeps 0.12.
    due_ += delta * rate;
    if (time_ >= duration) {
      if (loop) {
        // Keeps what ran over: 5.1 with a duration of 5 goes on at 0.1. A duration of zero would
        // make fmod give no number.
        time_ = duration > 0 ? std::fmod(time_, duration) : 0;
        emit(burst);
      } else {
        playing_ = false;
      }
    }
    emit(int(due_));
    due_ -= std::floor(due_);
  }
  // Exponential, so that two half steps slow a particle as much as one whole step.
  float slower = std::exp(-drag * delta);
  for (Particle& p : alive_) {
    p.age += delta;
    p.velocity = p.velocity * slower + gravity * delta;
    Vec2 drift;
    // The lifetime acts as a seed, so neighbours drift differently. The drift moves the position
    // but is not added to the velocity, so it doesn't build up.
    if (noise > 0)
      drift = Vec2{gradientNoise(p.position.x * 2, p.age * 2 + p.lifetime * 50) - 0.5f,
                   gradientNoise(p.position.y * 2 + 40, p.age * 2 + p.lifetime * 50) - 0.5f} *
              (2 * noise);
    p.position += (p.velocity + drift) * delta;
    p.angle += p.spin * delta;
  }
  std::erase_if(alive_, [](const Particle& p) { return p.age >= p.lifetime; });
  // Comes after the removal, so the step in which the last particle ends also reports it.
  if (!playing_ && alive_.empty() && time_ >= 0) {
    // Set before onStopped, so that a play called from there can start time_ at 0 again without
    // being overwritten.
    time_ = -1;  // report it only once
    onStopped();
    if (destroyWhenDone) destroy(Ref<SceneObject>(&object()));
  }
}

Rect Particles::bounds() const {
  const Affine world = inWorld ? Affine{} : object().toWorld();
  // Starting from the object's position gives a system without particles a place too.
  Vec2 at = object().position(), low = at, high = at;
  float largest = 0;
  for (const Particle& p : alive_) {
    Vec2 here = world.point(p.position);
    low = {std::min(low.x, here.x), std::min(low.y, here.y)};
    high = {std::max(high.x, here.x), std::max(high.y, here.y)};
    largest = std::max(largest, p.size);
  }
  return Rect::between(low - Vec2{largest, largest}, high + Vec2{largest, largest});
}

void Particles::draw(Batch& batch, const Look&) {
  if (!inInterface) paint(batch, inWorld ? Affine{} : object().toWorld());
}

void Particles::paint(Batch& batch, const Affine& place) const {
  const Picture* shown = picture.get();
  for (const Particle& p : alive_) {
    float share = p.age / p.lifetime;
    float half = p.size / 2 * (sizeOverLife.keys.empty() ? 1 : sizeOverLife.at(share));
    float alpha = alphaOverLife.keys.empty() ? 1 : alphaOverLife.at(share);
    Colour c = p.colour * lerp(Colour{}, endTint, share);
    c.a *= alpha;
    if (c.a <= 0 || half <= 0) continue;
    if (!shown) {  // without a picture: a soft light
      drawBlob(batch, place.point(p.position), half, c);
      continue;
    }
    // up is right turned by a quarter. Size is the width; the height follows from aspect or else
    // from the picture, so 200 x 100 gives 0.5.
    Vec2 right = Vec2::fromAngle(p.angle) * half, up{-right.y, right.x};
    up = up * (aspect > 0 ? aspect : shown->size.x > 0 ? shown->size.y / shown->size.x : 1);
    // uv count from the top, so the lower corners have 1.
    batch.quad({Batch::Corner{place.point(p.position - right - up), {0, 1}, c},
                {place.point(p.position + right - up), {1, 1}, c},
                {place.point(p.position + right + up), {1, 0}, c},
                {place.point(p.position - right + up), {0, 0}, c}},
               *shown);
  }
}

void Drawing::advance(float delta, float unscaledDelta) {
  for (Trail* t : trails) t->remember();
  // A copy, because onStopped may enable, disable or destroy systems and so change the list during
  // the loop. The check skips those that are gone by their turn.
  std::vector<Ref<Particles>> systems(particles.begin(), particles.end());
  for (const Ref<Particles>& p : systems)
    if (p) p->advance(p->unscaled ? unscaledDelta : delta);
}

}  // namespace engine
