// Part of Generation: content for rooms that are still too empty, and for floors without rooms.
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/generation/placing.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/trap_rules.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/monsters/mob.h"

using c::TileTypes;
using engine::Int2;
using engine::Vec2;
using placing::dice;
using Mod = TowerMod::ModTypes;
using Room = GenerationRoom;

// --- Rooms that stayed too empty ---

namespace {

// Stands for "no cell found" and must be ruled out before a cell is used.
constexpr Int2 noSpace{-1, -1};

// Tries each corner once, pairing it with its own check and the angle for that corner. x2 and y2
// lie just outside the room, hence the - 1.
void fillCorners(Generation& floor, const Room& room) {
  if (floor.destrCorners.empty() || room.containersCount > 5) return;
  const struct {
    bool (Generation::*reserve)(int, int, bool);
    Int2 cell;
    float angle;
  } corners[] = {{&Generation::CheckCorner_LD, {room.x1, room.y1}, 90},
                 {&Generation::CheckCorner_RD, {room.x2 - 1, room.y1}, -180},
                 {&Generation::CheckCorner_LT, {room.x1, room.y2 - 1}, 0},
                 {&Generation::CheckCorner_RT, {room.x2 - 1, room.y2 - 1}, -90}};
  // Emptier rooms start with a higher chance, and each placed thing lowers it by 0.1. If every
  // corner succeeds, the chances run 0.58, 0.48, 0.38 and 0.28.
  float chance = room.containersCount < 2 ? 0.58f : 0.4f;
  for (const auto& [reserve, cell, angle] : corners) {
    // The draw comes first, so the corner check is called only for a corner that would be filled.
    if (!dice().shareChance(chance) || !(floor.*reserve)(cell.x, cell.y, false)) continue;
    engine::spawn(placing::pickTemplate(floor.destrCorners), {Vec2(cell), angle});
    chance -= 0.1f;
  }
}

// A cell at a wall takes a wall piece whenever there are any. Any other cell mostly stays empty
// and passes a draw at 0.15 first; then a draw at 0.25 picks a piece turned in steps of 45
// degrees, if such pieces exist. Returns whether something was placed, so that the caller can
// count it.
bool tryBreakable(Generation& floor, Int2 cell) {
  const auto wall = placing::wallAngle(*floor.floor, cell);
  if (wall && !floor.destrObjectsOnWall_1.empty())
    floor.CreateOnWall(floor.destrObjectsOnWall_1, cell, *wall, false, -1);
  else if (!dice().shareChance(0.15f))
    return false;
  else if (!floor.destrObjectRandomRotation90.empty() && dice().shareChance(0.25f))
    floor.CreateOnWall(floor.destrObjectRandomRotation90, cell, float(45 * dice().range(0, 8)),
                       false, -1);
  else
    floor.CreateOnWall(floor.destrObjects1, cell, 0, false, -1);
  return true;
}

void addBreakables(Generation& floor, Room& room) {
  if (room.containersCount > 2) return;
  // Failed attempts count too, so a room may gain fewer things than attempts, or none.
  for (int attempts = dice().range(1, 4); attempts > 0; --attempts) {
    const Int2 cell = floor.GetEmptySpaceInRoom(room);
    if (cell == noSpace || !tryBreakable(floor, cell)) continue;
    ++room.containersCount;
    floor.occupy(cell);
  }
}

void addMonsters(Generation& floor, Room& room, bool hasStairs) {
  const int depth = FileBasedPrefs::GetInt(keys::realDeep, 0);
  // Depths 0 to 2 ask for one monster, 3 to 7 for two, and 8 or more for three.
  const int least = depth < 3 ? 1 : depth < 8 ? 2 : 3;
  if (room.monstersCount >= least) return;
  // The loop does not stop once the minimum is reached, so a room may end up with more monsters,
  // or with fewer if attempts fail.
  for (int attempts = dice().range(least, least + 4); attempts > 0; --attempts) {
    const Int2 cell = floor.GetEmptySpaceInRoom(room);
    const bool isBesideHeroes = distance(Vec2(cell), floor.charPos) < 5;
    if (cell == noSpace || isBesideHeroes) continue;
    const auto monster = placing::placeMonster(floor, cell, placing::Wanderers::Never).object;
    if (!monster) continue;
    const int level = Generation::GetRandomMobLvl(true);
    // The room with the stairs gets stronger monsters: the bonus is added before fairLevel adjusts
    // the sum. The level is set before the monster is registered.
    monster->get<Creature>()->lvl =
        placing::fairLevel(floor, level + (hasStairs ? dice().range(3, 8) : 0));
    placing::registerMonster(monster);
    ++room.monstersCount;
    // Marks the cell as taken, so that later steps do not build on it.
    floor.occupy(cell);
  }
}

}  // namespace

void Generation::ReBuildRoomsContent() {
  for (int i = 0; i < int(rooms.size()); ++i) {
    Room& room = *rooms[std::size_t(i)];
    // Hand-made rooms keep exactly the content they came with.
    if (room.manualRoom) continue;
    fillCorners(*this, room);
    // The first room gets things in its corners but no further breakables or monsters.
    if (i == 0) continue;
    addBreakables(*this, room);
    addMonsters(*this, room, i == stairsRoomIndex);
  }
}

// --- Floors without rooms ---

namespace {

bool isFree(const Generation& floor, Int2 cell) {
  return floor.floor->TileEquals(cell.x, cell.y, TileTypes::floor) &&
         !floor.GetOccupied(cell.x, cell.y);
}

float squaredDistanceFromHeroes(const Generation& floor, Int2 cell) {
  return (cell - floor.charPos).squaredLength();
}

// The limit is a squared distance, about 7.07 cells. Offsets of 5 and 5 give 50 and pass; 4 and 5
// give 41 and fail.
bool mayHoldDanger(const Generation& floor, Int2 cell) {
  return isFree(floor, cell) && squaredDistanceFromHeroes(floor, cell) >= 50;
}

// Places the heroes in the first random cell that is far enough from all monsters, else in the
// farthest one found. Hand-made rooms already have their monsters.
bool startHeroes(Generation& floor) {
  constexpr float enough = 7;
  std::vector<Vec2> monsters;
  for (const auto& mob : engine::findAll<Mob>())
    if (!traps::isCompanion(*mob)) monsters.push_back(mob->object().position());
  std::optional<Int2> best;
  float farthest = -1;
  // Ends as soon as a cell reaches the full distance, or after 139 draws with the best cell so
  // far.
  for (int pick = 0; pick < 139 && farthest < enough && !floor.nonWallTiles.empty(); ++pick) {
    const Int2 cell = dice().pick(floor.nonWallTiles);
    if (!isFree(floor, cell)) continue;
    // Capping the distance at enough makes the first free cell win when no monster is near. If the
    // nearest monster is 3 away, the cell is only remembered; if it is 9 away, the value is 7 and
    // the search ends.
    float nearest = enough;
    for (Vec2 monster : monsters) nearest = std::min(nearest, distance(monster, cell));
    if (nearest <= farthest) continue;
    farthest = nearest;
    best = cell;
  }
  // Without any free cell the generation starts over, and false tells RandomGen to stop working on
  // this attempt.
  if (!best) {
    floor.RestartGeneration();
    return false;
  }
  // Stairs, monsters and traps all measure their distance from charPos, so it must be set before
  // they are placed.
  floor.charPos = *best;
  floor.CreateCharacter(float(best->x), float(best->y), true);
  floor.occupy(*best);
  return true;
}

// Whether stairs fit here. Furniture of a hand-made room must not stand on the steps.
bool hasSpaceForSteps(const Generation& floor, Int2 cell) {
  return isFree(floor, cell) &&
         std::ranges::none_of(engine::findAll<Container>(), [&](const auto& container) {
           // The blocked area reaches 1.8 down but only 0.3 up: a container one cell below the
           // stairs prevents them, one directly above does not.
           const Vec2 off = Vec2(container->object().position()) - cell;
           return std::abs(off.x) < 1.1f && off.y < 0.3f && off.y > -1.8f;
         });
}

// Returns a random cell far from the heroes, else the farthest one found. The distance required
// shrinks with each cell that is too near.
Int2 findStairsCell(const Generation& floor) {
  // If no draw fits, the heroes' own cell is the result.
  Int2 best{int(floor.charPos.x), int(floor.charPos.y)};
  // Both are squared distances: 200 means about 14.1 cells.
  float farthest = 0, enough = 200;
  for (int pick = 0; pick < 79; ++pick) {
    const Int2 cell = dice().pick(floor.nonWallTiles);
    const float way = squaredDistanceFromHeroes(floor, cell);
    // A cell that is far enough needs only space for the steps. If it lacks that, it is skipped
    // without lowering the demand.
    if (way >= enough) {
      if (hasSpaceForSteps(floor, cell)) return cell;
      continue;
    }
    // After 78 draws that were too near, 122 is enough, about 11 cells.
    --enough;
    // The fallback is stricter than the direct hit above: it must beat the best so far and have at
    // least 4 floor neighbours.
    if (way <= farthest || !hasSpaceForSteps(floor, cell) ||
        floor.GetNeighbourFloor(cell.x, cell.y).size() < 4)
      continue;
    best = cell;
    farthest = way;
  }
  return best;
}

// With maxMobsDefault 20 the draw lies between 14 and 20. For 20 at depth 10, the depth adds 5,
// MobsMany turns 25 into 36, and hand-made rooms, which bring their own monsters, halve that to
// 18. MobsMany counts only if the size grows with depth.
int plannedMonsters(Generation& floor) {
  const GenerationManager& settings = *floor.GenerManager;
  int count = dice().range(settings.maxMobsDefault * 7 / 10, settings.maxMobsDefault);
  if (settings.autoIncreaseSizeWithDeep) {
    const int depth = floor.CurrentDeep();
    count += depth > 50 ? 15 : depth > 25 ? 10 : depth >= 9 ? 5 : 0;
    if (TowerMod::isActive(Mod::MobsMany)) count = count * 145 / 100;
  }
  return floor.AllManualRooms.empty() ? count : count / 2;
}

engine::Ref<engine::SceneObject> placeTrap(Generation& floor, Int2 cell) {
  // A trap on the ground needs a cell that heroes can walk round, or it would bar the way.
  const auto onGround = [&](const placing::Templates& traps) -> engine::Ref<engine::SceneObject> {
    if (traps.empty() || !placing::canBeWalkedRound(*floor.floor, cell)) return {};
    const auto& model = placing::pickTemplate(traps);
    // Square plates are aligned with the paving.
    return placing::spawnByName(model, cell, float(90 * dice().range(0, 4)));
  };
  const bool isCommon = dice().shareChance(0.8f);
  // The rarer traps appear from depth 4 on. Below that, such a draw leaves the cell free.
  if (!isCommon && (floor.CurrentDeep() <= 3 || floor.trapsObjects2.empty())) return {};
  // The cell is taken even if no trap fits in the end, so nothing else is placed there later.
  floor.occupy(cell);
  if (!isCommon) return onGround(floor.trapsObjects2);
  // On the first floor a wall trap needs an extra draw at 0.5, except in endless mode.
  const bool mayShoot =
      floor.CurrentDeep() > 1 || dice().shareChance(0.5f) || GameManager::isEndless();
  const auto wall = placing::wallAngle(*floor.floor, cell);
  return mayShoot && wall && placing::mayShootFrom(floor, cell, *wall)
             ? floor.CreateOnWall(floor.trapsOnWalls, cell, *wall, true, -1)
             : onGround(floor.trapsObjects1);
}

}  // namespace

bool Generation::RandomGen() {
  // The heroes come first, because the stairs are placed by their distance from them. If either
  // fails, the floor is not filled any further.
  if (!Gen2(true) || (!ignoreStairs && !Gen2(false))) return false;
  if (!rooms.empty()) {
    TryBuildCharacterDeadBody();
    PlaceAltars(-1);
    PlaceGate();
  }
  // Monsters choose before traps, and traps before breakables; each step accepts only cells that
  // are still free.
  RandomEnemies();
  RandomTraps();
  RandomEnvironment();
  BuildDecorations(false);
  ApplyManualRoomCustomOverlayTilesForAllRooms();
  TryBuildHeroes();
  if (GameManager::Instance) GameManager::Instance->Recalculate_AI_Range();
  return true;
}

bool Generation::Gen2(bool character) {
  if (character) return startHeroes(*this);
  // findStairsCell draws from this list without checking it.
  if (nonWallTiles.empty()) return false;
  const Int2 cell = findStairsCell(*this);
  CreateStairs(float(cell.x), float(cell.y));
  occupy(cell);
  return true;
}

void Generation::RandomEnemies() {
  int missing = plannedMonsters(*this);
  // The limit on draws ends the search on crowded floors, which may then hold fewer monsters than
  // planned.
  for (int pick = 0; pick < 120 && missing > 0 && !availableTiles.empty(); ++pick) {
    const Int2 cell = dice().pick(availableTiles);
    if (!mayHoldDanger(*this, cell)) continue;
    const auto [monster, isWanderer] =
        placing::placeMonster(*this, cell, placing::Wanderers::Allowed);
    // A wanderer counts towards the plan, but without an object there is nothing to level,
    // register or give a cell to.
    if (monster || isWanderer) --missing;
    if (!monster) continue;
    monster->get<Creature>()->lvl = GetRandomMobLvl(true);
    placing::registerMonster(monster);
    occupy(cell);
  }
}

void Generation::RandomTraps() {
  const float chance = TowerMod::isActive(Mod::TrapsPower) ? 0.12f : 0.04f;
  for (int x = 0; x < floor->GetWidth(); ++x)
    for (int y = 0; y < floor->GetHeight(); ++y) {
      // Each suitable cell is drawn separately, so the number of traps grows with the open area.
      if (!mayHoldDanger(*this, {x, y}) || !dice().shareChance(chance)) continue;
      const auto trap = placeTrap(*this, {x, y});
      // Only offline do traps become children of the generator's object.
      if (trap && !GameManager::isOnline()) trap->setParent(&object());
    }
}

void Generation::RandomEnvironment() {
  for (int x = 0; x < floor->GetWidth(); ++x)
    for (int y = 0; y < floor->GetHeight(); ++y) {
      if (!isFree(*this, {x, y}) || !dice().shareChance(0.036f)) continue;
      // One draw splits three ways: 87% for the first kind, 10% for the second and 3% for the
      // third. A draw of 0.9 gives the second.
      const float draw = dice().unit();
      placing::placeBreakable(*this, {x, y},
                              draw < 0.87f   ? 1
                              : draw < 0.97f ? 2
                                             : 3,
                              placing::InTheOpen::FallsWithWall);
    }
}
