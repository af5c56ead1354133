/*
 * Finds the spots on a generated floor where things may stand, and places breakables and monsters
 * there. The tests on single cells feed `freeCells`, which `freeWalls` and `clearings` narrow down
 * to places by a wall and places in the open. Launchers are judged by following lanes of floor
 * cells. Random choices draw from `dice()`, the floor's random sequence, so adding, dropping or
 * reordering a draw changes what comes after it. A monster from `placeMonster` still needs a level
 * and `registerMonster`, unless it is a wanderer.
 */
#include "game/dungeon/generation/placing.h"

#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/dungeon/furnishing/placeholders.h"
#include "game/dungeon/generation/palace_room.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/flow/tower/tower_mods.h"
#include "game/foundation/cell_at.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/net/custom_network.h"

using engine::Int2;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace placing {

float randomAngle() { return float(dice().range(0, 360)); }

// A list of one entry costs no draw. The result refers into the list, so it must not outlive the
// list.
const Ref<SceneObject>& pickTemplate(const Templates& list) {
  return list.size() == 1 ? list[0] : dice().pick(list);
}

Int2 centreCell(const GenerationRoom& room) { return {int(room.centerX()), int(room.centerY())}; }

bool isInOrBeside(const GenerationRoom& room, Int2 cell) {
  return cell.x >= room.x1 - 1 && cell.x <= room.x2 + 1 && cell.y >= room.y1 - 1 &&
         cell.y <= room.y2 + 1;
}

void occupyAround(Generation& floor, Vec2 point) {
  for (int x = -1; x <= 1; ++x)
    for (int y = -1; y <= 1; ++y) floor.occupy(cellAt(point) + Int2{x, y});
}

// The sides are tried in the order -x, -y, +x, +y, which gives 0, 90, 180 and 270 degrees. In a
// corner the earlier side wins: with walls at -x and -y the result is 0.
std::optional<float> wallAngle(const Floor& floor, Int2 cell) {
  constexpr Int2 walls[] = {{-1, 0}, {0, -1}, {1, 0}, {0, 1}};
  for (int i = 0; i < 4; ++i)
    if (floor.TileEquals(cell.x + walls[i].x, cell.y + walls[i].y, c::TileTypes::wall))
      return float(90 * i);
  return {};
}

bool isFarFromHeroes(const Generation& floor, Int2 cell) {
  // The limit is squared, so it lies just over 7 cells away: an offset of (5, 5) gives 50 and is
  // still too near, while (7, 2) gives 53 and is far enough.
  return (cell - floor.charPos).squaredLength() > 50;
}

bool isInHandMadeRoom(const Generation& floor, Int2 cell) {
  return std::ranges::any_of(
      floor.rooms, [&](const auto& room) { return room->manualRoom && room->contains(cell); });
}

static std::vector<Int2> freeCells(const Generation& floor) {
  // Works on a copy, so the floor's own list keeps all its cells.
  std::vector<Int2> cells = floor.availableTiles;
  std::erase_if(cells, [&](Int2 cell) {
    return floor.GetOccupied(cell.x, cell.y) || !isFarFromHeroes(floor, cell) ||
           isInHandMadeRoom(floor, cell);
  });
  return cells;
}

// The neighbours of a cell, in order around it, beginning at a corner.
constexpr std::array<Int2, 8> ring{
    {{-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}}};

// Counts the separate groups of open cells around this one. A side cell is counted where its group
// ends, that is, where the next corner or the next side is not open. In a corridor from left to
// right both neighbours end a group, which gives 2, so blocking the cell would cut the path. A
// fully open ring gives 0.
bool canBeWalkedRound(const Floor& floor, Int2 cell) {
  const auto isOpen = [&](std::size_t i) {
    const Int2 at = cell + ring[i % ring.size()];
    return floor.TileEquals(at.x, at.y, c::TileTypes::floor);
  };
  int ways = 0;
  // Odd indices in `ring` are the sides and even ones the corners. An open corner alone is no way
  // through, so it is not counted.
  for (std::size_t side = 1; side < ring.size(); side += 2)
    ways += isOpen(side) && !(isOpen(side + 1) && isOpen(side + 2));
  return ways <= 1;
}

// The list is a snapshot: things placed afterwards do not remove their cells from it. A cell in a
// corner can appear twice, once for each wall.
std::vector<Generation::WallPoint> freeWalls(const Generation& floor) {
  std::vector<Generation::WallPoint> whole, others;
  for (Int2 cell : freeCells(floor)) {
    if (!canBeWalkedRound(*floor.floor, cell)) continue;
    for (int angle = 0; angle < 360; angle += 90) {
      // Swapping x and y of a step along one axis gives the direction along the wall.
      const Int2 ahead = cellAt(Vec2::fromAngle(float(angle))), along{ahead.y, ahead.x};
      const auto isWall = [&](Int2 at) {
        return floor.floor->TileEquals(at.x, at.y, c::TileTypes::wall);
      };
      const Int2 wall = cell - ahead;
      if (!isWall(wall) || isWall(cell + ahead)) continue;
      // A wall is whole if the cells on both sides of the wall cell are walls too. The others are
      // returned only if no whole wall was found.
      auto& list = isWall(wall - along) && isWall(wall + along) ? whole : others;
      list.push_back({cell, float(angle)});
    }
  }
  return whole.empty() ? others : whole;
}

std::vector<GenerationRoom> clearings(const Generation& floor) {
  std::vector<GenerationRoom> found;
  for (Int2 cell : freeCells(floor))
    if (std::ranges::all_of(ring, [&](Int2 step) {
          return floor.floor->TileEquals(cell.x + step.x, cell.y + step.y, c::TileTypes::floor);
        }))
      found.emplace_back(cell.x - 1, 2, cell.y - 1, 2);
  return found;
}

// Follows three parallel lanes, each up to its first cell that is not floor. The middle one must
// be long enough, counted from the starting cell. The outer ones may be blocked at once, but like
// the middle one they must not pass within `spread` of the heroes' start.
bool mayShootFrom(const Generation& floor, Vec2 point, float angle) {
  constexpr int shortest = 3;  // free cells in front
  constexpr float spread = 2;  // cells; heroes stand side by side, and some launchers are wide
  const Vec2 ahead = Vec2::fromAngle(angle);
  const Int2 cell = cellAt(point), step = cellAt(ahead);
  for (int side = -1; side <= 1; ++side) {
    int length = 0;
    for (Int2 at = cell + Int2{step.y, step.x} * side;
         floor.floor->TileEquals(at.x, at.y, c::TileTypes::floor); at = at + step, ++length)
      if (distance(Vec2(at), floor.charPos) <= spread) return false;
    if (side == 0 && length < shortest) return false;
  }
  return true;
}

void removeStrayLaunchers(const Generation& floor) {
  for (const auto& room : floor.rooms) {
    if (!room->manualRoom) continue;
    for (const auto& launcher : room->manualRoom->object().getAllInChildren<TrapArrow>()) {
      SceneObject& object = launcher->object();
      const Vec2 at = object.position();
      const Int2 behind = cellAt(at - object.forward());
      // A launcher also goes if its lanes are too short or reach the heroes' start.
      if (floor.floor->TileEquals(behind.x, behind.y, c::TileTypes::floor) ||
          !mayShootFrom(floor, at, object.angle()))
        engine::destroy(Ref(&object));
    }
  }
}

float patchNoise(Generation& floor, Int2 cell, int shift, int locationWeight) {
  const int location = GameManager::Instance ? int(GameManager::Instance->location) : 0;
  const float depth = float(floor.CurrentDeep());
  // The offset moves the sample along both axes. At depth 3, location 2, weight 2 and shift 0 it
  // is 9 + 4 = 13, so cell (7, 2) samples (2.0, 1.5). Dividing by 10 keeps neighbouring cells
  // close together in the noise, which makes the patches.
  const float offset = depth * depth + float(locationWeight * location + shift);
  return engine::gradientNoise((float(cell.x) + offset) / 10, (float(cell.y) + offset) / 10);
}

Ref<SceneObject> spawnByName(const Ref<SceneObject>& model, Vec2 at, float angle) {
  return CustomNetwork::Instantiate(model->templateName(), at, angle);
}

void placeBreakable(Generation& floor, Int2 cell, int tier, InTheOpen inTheOpen) {
  const struct {
    const Templates &atWall, &upright;
    float turned;
  } tiers[] = {{floor.destrObjectsOnWall_1, floor.destrObjects1, 0.2f},
               {floor.destrObjectsOnWall_2, floor.destrObjects2, 0.35f},
               {floor.destrObjectsOnWall_3, floor.destrObjects3, 0.5f}};
  // `tier` is used as an index, so it must be 1 to 3.
  const auto& [atWall, upright, turned] = tiers[tier - 1];
  const bool falls = inTheOpen == InTheOpen::FallsWithWall;
  const auto wall = wallAngle(*floor.floor, cell);
  // A wall beside the cell decides first, and such a thing never falls through `falls`. Otherwise
  // the tier's share gets a turned thing at a multiple of 45 degrees, and the rest stand upright.
  if (wall && !atWall.empty())
    floor.CreateOnWall(atWall, cell, *wall, false, -1);
  else if (!floor.destrObjectRandomRotation90.empty() && dice().shareChance(turned))
    floor.CreateOnWall(floor.destrObjectRandomRotation90, cell, float(45 * dice().range(0, 8)),
                       falls, -1);
  else
    floor.CreateOnWall(upright, cell, 0, falls, -1);
  floor.occupy(cell);
}

// --- Monsters ---

const Templates& monstersHere(Generation& floor) {
  // Static, because the function returns a reference that must stay valid after the call.
  static const Templates none;
  const auto& levels = floor.monstersLevelLists;
  if (levels.empty()) return none;
  // Depths beyond the list use its last entry: with 5 entries, depth 8 gives index 4. Depths below
  // 1 use the first.
  const int entry = std::clamp(floor.CurrentDeep(), 1, int(levels.size())) - 1;
  return levels[std::size_t(entry)].mobsList;
}

// The choices are tried in order, so the wanderers' tenth applies to what the common monsters
// leave over. The object is null if the list for this depth is empty, and callers must expect
// that.
PlacedMonster placeMonster(Generation& floor, Int2 cell, Wanderers wanderers) {
  if (const Templates& common = floor.GenerateOnAnyFloor.mobsList;
      !common.empty() && dice().shareChance(0.08f))
    return {spawnByName(pickTemplate(common), cell)};
  if (wanderers == Wanderers::Allowed && TowerMod::isActive(TowerMod::ModTypes::AnyMobs) &&
      dice().shareChance(0.1f)) {
    floor.PlaceWanderer(cell);
    return {.isWanderer = true};
  }
  const Templates& list = monstersHere(floor);
  if (list.empty()) return {};
  const auto& model = pickTemplate(list);
  return {spawnByName(model, cell, randomAngle())};
}

// On the first floor level 2 becomes 4 and level 40 becomes 25. Deeper floors and endless runs
// keep the level as it is.
int fairLevel(Generation& floor, int level) {
  const int depth = GameManager::Instance ? GameManager::Instance->curDungLvl : floor.CurrentDeep();
  return depth <= 1 && !GameManager::isEndless() ? std::clamp(level, 4, 25) : level;
}

void registerMonster(const Ref<SceneObject>& object) {
  // The creature is initialised before the manager gets to know it.
  object->get<Creature>()->Init();
  if (GameManager::Instance) GameManager::Instance->AddMob(object->get<AIController>(), true);
}

void resolve(const Generation& floor, const std::vector<Ref<RandomMob>>& placeholders) {
  for (const auto& spot : placeholders) {
    if (dice().unit() <= floor.chanceOfEnemy) {
      // The location must be set before `Init`, which starts the placeholder's work.
      spot->next = FileBasedPrefs::GetString(keys::loc, "");
      spot->Init();
    } else {
      spot->object().setActive(false);
    }
  }
}

}  // namespace placing
