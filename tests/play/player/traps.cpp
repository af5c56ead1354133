/*
 * Steers a walker around floor traps and the paths of trap arrows. look() must run first, because
 * it stores his place and rebuilds the list of dangers that the other public methods read. Each
 * danger is a point or a lane with a reach, and a state that tells whether it strikes, rests or
 * lasts. steer() bends, stops or passes on a wanted direction, while escape() looks for a step out
 * of harm. The preferred side and the times of hindrance carry over from call to call, so that a
 * detour stays steady.
 */
#include "tests/play/player/traps.h"

#include "engine/core/time.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/scene/scene.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/dungeon/traps/runes.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/monsters/saveable.h"

using engine::SceneObject;
using engine::Vec2;

namespace {

// The sight limits both which traps are noted and how long a lane can be. The stride is the length
// of the trial step when steering or escaping.
constexpr float sight = 7, stride = 0.45f;
constexpr double detour = 3;  // seconds; if it takes longer, there is no way around

bool shows(const SceneObject& trap, const char* part) {
  const auto child = trap.child(part);
  return child && child->isActive();
}

template <class Rune>
bool charges(const SceneObject& trap) {
  const auto rune = trap.get<Rune>();
  return rune && rune->activated;
}

bool isOpen(Vec2 from, Vec2 step) {
  return engine::PathGrid::Instance->isClear(from, from + step, 0.2f);
}

}  // namespace

// Positive inside, negative outside. The clamp keeps the nearest point between the ends: for a
// lane from 0, 0 to 4, 0 with a reach of 0.5, the place 5, 0 is measured from 4, 0 and gives -0.5.
float TrapSense::Danger::depthAt(Vec2 place) const {
  const Vec2 along = (to - from).unit();
  const float nearest = std::clamp(dot(place - from, along), 0.f, distance(from, to));
  return reach - distance(place, from + along * nearest);
}

// --- Seeing traps ---

void TrapSense::look(Vec2 here) {
  here_ = here;
  dangers_.clear();
  for (const auto& saved : engine::findAll<SavingObject>())
    if (saved->path.starts_with("Traps/") &&
        distance(here, Vec2(saved->object().position())) < sight)
      note(saved->object());
}

// Striking takes precedence over rhythm: spikes that show their warning strike, and the same
// spikes without it rest. A trap with neither sign nor rhythm lasts, so it is never treated as
// passable for the moment.
void TrapSense::note(const SceneObject& trap) {
  if (trap.get<TrapArrow>()) return noteLanes(trap);
  const Vec2 at = trap.position();
  const bool isSprung = charges<TrapRune>(trap) || charges<TrapTeleport>(trap);
  const bool hasRhythm = trap.get<TrapSpikesTrigger>() || trap.get<TrapEnableDisable>();
  const bool strikes = isSprung || shows(trap, "warning") || shows(trap, "eruption");
  const float reach = isSprung ? 1.5f : trap.get<StatueSpikesTrap>() ? 1.3f : 0.75f;
  dangers_.push_back({at, at, reach,
                      strikes     ? Danger::Strikes
                      : hasRhythm ? Danger::Rests
                                  : Danger::Lasts});
}

// Notes the lanes of a launcher, from the warning until the arrows have passed.
void TrapSense::noteLanes(const SceneObject& launcher) {
  const TrapArrow& trap = *launcher.get<TrapArrow>();
  const auto flies = [](const auto& arrow) {
    return arrow && arrow->isActive() && arrow->template get<ArrowForTrap>()->rigid;
  };
  // Lanes count only if the next shot is at most 0.45 seconds away or a pooled arrow is still
  // flying.
  if (trap.timeNext - engine::time::nowSeconds() > 0.45f &&
      std::ranges::none_of(trap.arrowsPool, flies))
    return;
  const Vec2 ahead = Vec2::fromAngle(launcher.angle());
  for (const auto& muzzle : trap.arrowPositions) {
    const Vec2 from = muzzle->position(), far = from + ahead * sight;
    const auto wall = engine::physics::line(from + ahead * 0.3f, far, engine::LayerMask::of({8}));
    dangers_.push_back({from, wall ? wall.point : far, 0.5f, Danger::Strikes});
  }
}

// Lanes are left out, since their ends differ. Resting traps count too, and the distance ignores
// each trap's reach: with a near of 0.5, places within 1.1 are guarded.
bool TrapSense::guards(Vec2 place, float near) const {
  return std::ranges::any_of(dangers_, [&](const Danger& danger) {
    return danger.from == danger.to && distance(place, danger.from) < 0.6f + near;
  });
}

// --- Avoiding them ---

// If he is already inside, he continues.
bool TrapSense::leadsIn(Vec2 step, bool onlyStriking) const {
  // A step from depth -0.2 to 0.1 leads in. From 0.2 no step does, so he isn't stopped in the
  // middle of a trap.
  return std::ranges::any_of(dangers_, [&](const Danger& danger) {
    if (onlyStriking && danger.state != Danger::Strikes) return false;
    const float before = danger.depthAt(here_);
    return before < 0.15f && danger.depthAt(here_ + step) > std::max(before, 0.f);
  });
}

Vec2 TrapSense::steer(Vec2 direction) {
  const Vec2 step = direction.unit() * stride;
  if (!leadsIn(step, false)) return direction;
  const double now = engine::time::now();
  // Hindrances at most two seconds apart count as one, so short free moments don't restart the
  // clock. If it starts at 10, he tries ways around until 13, then waits out strikes until 19, and
  // after that walks straight on.
  if (now > lastHindered_ + 2) hinderedSince_ = now;
  lastHindered_ = now;
  if (now < hinderedSince_ + detour)
    for (float side : {side_, -side_})
      for (float angle : {30.f, 60.f, 90.f}) {
        const Vec2 aside = step.turned(angle * side);
        if (leadsIn(aside, false) || !isOpen(here_, aside)) continue;
        side_ = side;
        return aside;
      }
  const bool isPatient = now < hinderedSince_ + 3 * detour;
  return isPatient && leadsIn(step, true) ? Vec2{} : direction;
}

Vec2 TrapSense::escape() const {
  const auto harmAt = [&](Vec2 place) {
    float harm = 0;
    // Resting traps do no harm here, and neither does an edge up to 0.1 deep. Overlapping dangers
    // add up.
    for (const Danger& danger : dangers_)
      if (danger.state != Danger::Rests) harm += std::max(danger.depthAt(place) - 0.1f, 0.f);
    return harm;
  };
  Vec2 best;
  float least = harmAt(here_);
  // Takes the least harmful of eight directions, and stops early at one without harm. The result
  // is also zero if no open step is better than staying.
  for (int i = 0; i < 8 && least > 0; ++i) {
    const Vec2 step = Vec2::fromAngle(float(i) * 45) * stride;
    if (harmAt(here_ + step) >= least || !isOpen(here_, step)) continue;
    least = harmAt(here_ + step);
    best = step;
  }
  return best;
}
