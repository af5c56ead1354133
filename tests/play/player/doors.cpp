// Player and Witness: doors.
#include "game/dungeon/usables/doors.h"
#include "engine/core/time.h"
#include "engine/physics/path.h"
#include "engine/scene/scene.h"
#include "game/heroes/character.h"
#include "tests/play/player/player.h"
#include "tests/play/player/witness.h"

using engine::Vec2;

namespace {

// Returns a place out of the door's reach. If a passage runs past the door, that is to the side.
Vec2 placeBefore(Vec2 leaf, Vec2 outward) {
  const Vec2 sill = leaf + outward * 0.9f;
  for (float angle : {0.f, 90.f, -90.f, 45.f, -45.f})
    if (const Vec2 place = sill + outward.turned(angle) * 1.3f;
        engine::PathGrid::Instance->isClear(sill, place, 0.1f))
      return place;
  return leaf + outward * 2;
}

}  // namespace

// Opens the nearest door to a place that cannot be reached otherwise. The player keeps to this
// door, because others may come closer on the way.
bool Player::openDoor() {
  const auto paths = engine::PathGrid::Instance;
  Vec2 leaf, outward;
  float shortest = engine::infinity;
  const auto chosen = std::exchange(door_, nullptr);
  for (const auto& door : engine::findAll<UO_Door>()) {
    const Vec2 at = door->object().position(), across = door->object().forward().turned(90);
    if (door->opened || (door->needKey && !door->PlayerHasItem(hero_)) ||
        (distance(here_, at) >= shortest && door != chosen))
      continue;
    const bool isBehind = paths->connected(here_, at + across);
    if (isBehind == paths->connected(here_, at - across)) continue;
    shortest = distance(here_, at);
    leaf = door->Closed->position();
    outward = isBehind ? across : -across;
    door_ = door;
    if (door == chosen) break;
  }
  if (shortest == engine::infinity) return false;

  // If the button offers something else or nothing, he steps back and tries again.
  const bool stepsBack = shortest < 2 && int(engine::time::now()) % 6 >= 3;
  if (stepsBack || shortest > 1.4f) {
    walkTo(stepsBack ? placeBefore(leaf, outward) : leaf + outward * 1.1f, "going to a door");
    return true;
  }
  doing_ = "opening a door";
  const Vec2 way = leaf + outward * 0.4f - here_;
  if (!clearWay(way)) walkAlong(way);
  if (distance(here_, leaf) < 0.85f) hands_.tap(Hands::Deed::Use);
  return true;
}

std::vector<Vec2> Witness::placesPastDoors(Vec2 hero) {
  std::vector<Vec2> places{hero};
  const auto doors = engine::findAll<UO_Door>();
  for (std::size_t known = 0; known < std::min(places.size(), doors.size()); ++known)
    for (const auto& door : doors) {
      const Vec2 at = door->object().position(), across = door->object().forward().turned(90);
      const bool isBehind = leadsTo(places, at + across);
      if (isBehind != leadsTo(places, at - across))
        places.push_back(isBehind ? at - across : at + across);
    }
  return places;
}

bool Witness::leadsTo(const std::vector<Vec2>& places, Vec2 goal) {
  return std::ranges::any_of(
      places, [&](Vec2 place) { return engine::PathGrid::Instance->connected(place, goal); });
}
