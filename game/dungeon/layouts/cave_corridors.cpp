// Part of Generation: corridors that look for open floor by themselves, and things in corners.
#include "engine/scene/scene_object.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/generation/placing.h"

using c::TileTypes;
using engine::Int2;
using placing::dice;

// --- Corridors ---

namespace {

struct Opening {
  Int2 cell;
  RoomSides side;
};

// Returns the nearest floor, searching in rings around the room.
std::optional<Opening> findOpening(const Generation& generator, const GenerationRoom& room) {
  // A secret with no floor within this distance gets no corridor, and fillLostSecrets then fills
  // it.
  constexpr int widestRing = 9;
  const auto isFloor = [&](int x, int y) {
    // Floor that cannot be reached is passed over, as an entrance from there would be of no use.
    return generator.floor->TileEquals(x, y, TileTypes::floor) &&
           !generator.unreachableFloorTiles.contains({x, y});
  };
  for (int i = 1; i <= widestRing; ++i) {
    // A hit to the west or east is held back until the rows of the same ring are searched, and
    // those take precedence: with floor both west and south in ring 3, the southern cell is
    // returned. A nearer ring beats a farther one in any case.
    std::optional<Opening> found;
    for (int y = room.y1 - i; y < room.y2 + i && !found; ++y) {
      if (isFloor(room.x1 - i, y))
        found = {{room.x1 - i, y}, RoomSides::w};
      else if (isFloor(room.x2 + i, y))
        found = {{room.x2 + i, y}, RoomSides::e};
    }
    for (int x = room.x1 - i; x < room.x2 + i; ++x) {
      if (isFloor(x, room.y1 - i)) return Opening{{x, room.y1 - i}, RoomSides::s};
      if (isFloor(x, room.y2 + i)) return Opening{{x, room.y2 + i}, RoomSides::n};
    }
    if (found) return found;
  }
  return {};
}

// Returns a neighbouring cell of open floor if there is one, else the one nearest to the target.
Int2 nextStep(const Floor& floor, Int2 cursor, Int2 target) {
  // Floor beside the cursor is taken even if it leads away from the target, so a corridor ends at
  // the first open ground it touches.
  for (Int2 step : {Int2{1, 0}, {0, -1}, {0, 1}, {-1, 0}})
    if (const Int2 next = cursor + step; floor.TileEquals(next.x, next.y, TileTypes::floor))
      return next;
  Int2 best = cursor;
  float nearest = engine::infinity;
  // Hidden cells are avoided, and on a tie the earlier step wins. From (5, 5) towards (7, 7) the
  // squared distances are 13, 13, 5 and 5, so the cursor goes to (5, 6). If all four cells are
  // hidden, it stays where it is.
  for (Int2 step : {Int2{-1, 0}, {0, -1}, {0, 1}, {1, 0}}) {
    const Int2 next = cursor + step;
    const float distance = (engine::Vec2(next) - target).squaredLength();
    if (distance >= nearest || floor.TileEquals(next.x, next.y, TileTypes::hidden)) continue;
    best = next;
    nearest = distance;
  }
  return best;
}

// Fills secret rooms without an entrance, because nobody could ever find them.
void fillLostSecrets(Generation& generator) {
  auto& secrets = generator.secretRoomsArray;
  // The index does not advance after an erase, because the next secret has moved into its place. A
  // secret with a hidden zone is removed together with the entry right behind it, so the two must
  // stay next to each other in the array.
  for (std::size_t i = 0; i < secrets.size();) {
    const auto& secret = *secrets[i];
    if (secret.pseudoSecret || !secret.secretTilesCorridor.empty()) {
      ++i;
      continue;
    }
    const auto first = secrets.begin() + std::ptrdiff_t(i);
    const auto last = first + (secret.hasHiddenZone ? 2 : 1);
    for (auto room = first; room != last; ++room)
      for (const auto& [x, y] : (*room)->secretTiles)
        generator.floor->SetTile(x, y, TileTypes::empty);
    secrets.erase(first, last);
  }
}

}  // namespace

void Generation::BuildSecretCorridor_Cave() {
  for (const auto& secret : secretRoomsArray) {
    if (secret->pseudoSecret) continue;
    const auto opening = findOpening(*this, *secret);
    if (!opening) continue;
    RoomSides side = opening->side;
    // The opening may lie on a side without a door, in which case the room picks another side for
    // that cell.
    if (secret->manualRoom->doorOffset(side) == -1)
      side = secret->manualRoom->GetNearestDir(*secret, opening->cell);
    BuildCorridorFunction_Cave(*secret, opening->cell, side, true);
    if (!std::ranges::count(secret->neighbourDirections, side))
      secret->neighbourDirections.push_back(side);
  }
  fillLostSecrets(*this);
}

// Walks from the door towards the target and records the cells that are not floor yet, starting
// with the door point. The floor itself is left unchanged, and the walk depends on that: if a
// recorded cell became floor at once, nextStep would turn straight back to it. Once the cursor is
// on floor with more floor beside it, it stays on floor and records nothing more, until it meets
// the target or runs out of steps.
void Generation::BuildCorridorFunction_Cave(Room& r1, Int2 targetPoint, RoomSides dir,
                                            bool secretRoom) {
  constexpr int longest = 41;  // steps
  auto* secret = secretRoom ? dynamic_cast<RoomSecret*>(&r1) : nullptr;
  Int2 cursor = GetDoorPoint(r1, dir);
  for (int step = 0; step < longest && cursor != targetPoint; ++step) {
    if (!floor->TileEquals(cursor.x, cursor.y, TileTypes::floor) && secret) {
      secret->secretTiles.push_back(cursor);
      secret->secretTilesCorridor.push_back(cursor);
    }
    cursor = nextStep(*floor, cursor, targetPoint);
  }
}

// --- Corners ---

void Generation::BuildCorners_Cave() {
  if (destrCorners.empty()) return;
  constexpr struct {
    bool (Generation::*reserve)(int, int, bool);
    float angle;
  } corners[] = {{&Generation::CheckCorner_LD, 90},
                 {&Generation::CheckCorner_RD, -180},
                 {&Generation::CheckCorner_LT, 0},
                 {&Generation::CheckCorner_RT, -90}};
  for (int x = 0; x < floor->GetWidth(); ++x)
    for (int y = 0; y < floor->GetHeight(); ++y) {
      if (!floor->TileEquals(x, y, TileTypes::floor) || !dice().shareChance(0.65f)) continue;
      // The predicate also occupies cells when it succeeds, so the search has to stop at the first
      // match; a cell gets one corner piece at most.
      const auto corner = std::ranges::find_if(
          corners, [&](const auto& kind) { return (this->*kind.reserve)(x, y, true); });
      if (corner == std::end(corners)) continue;
      const auto& model =
          destrCorners.size() == 1 ? destrCorners[0] : placing::pickTemplate(destrCorners);
      engine::spawn(model, {engine::Vec2(Int2{x, y}), corner->angle});
    }
}

namespace {

// Occupies the cell of a corner and the two beside it, along the walls.
bool reserveCorner(Generation& generator, Int2 corner, Int2 inward, bool needsFloor) {
  // For corner (4, 7) and inward (1, 1), block is (4, 7), (5, 7), (4, 8); walls is (3, 7), (4, 6),
  // (3, 8), (5, 6); inside is (5, 7), (4, 8), (5, 8). Nothing is occupied until all checks have
  // passed, so a refused corner leaves no trace and the next kind can be tried on the same cell.
  const Int2 x{inward.x, 0}, y{0, inward.y};
  const auto isFloor = [&](Int2 cell) {
    return generator.floor->TileEquals(cell.x, cell.y, TileTypes::floor);
  };
  const auto isTaken = [&](Int2 cell) { return generator.GetOccupied(cell.x, cell.y); };
  const std::array block{corner, corner + x, corner + y};
  const std::array walls{corner - x, corner - y, corner - x + y, corner + x - y};
  const std::array inside{corner + x, corner + y, corner + inward};
  if (std::ranges::any_of(block, isTaken) || std::ranges::any_of(walls, isFloor)) return false;
  if (needsFloor && !std::ranges::all_of(inside, isFloor)) return false;
  for (Int2 cell : block) generator.occupy(cell);
  return true;
}

}  // namespace

bool Generation::CheckCorner_LD(int x, int y, bool additionalCheck) {
  return reserveCorner(*this, {x, y}, {1, 1}, additionalCheck);
}

bool Generation::CheckCorner_RD(int x, int y, bool additionalCheck) {
  return reserveCorner(*this, {x, y}, {-1, 1}, additionalCheck);
}

bool Generation::CheckCorner_LT(int x, int y, bool additionalCheck) {
  return reserveCorner(*this, {x, y}, {1, -1}, additionalCheck);
}

bool Generation::CheckCorner_RT(int x, int y, bool additionalCheck) {
  return reserveCorner(*this, {x, y}, {-1, -1}, additionalCheck);
}
